#pragma once
#include "app/flow/FlowPart.h"
#include "domain/data/world/DataWorld.h"

class UserMissionModel;

/// The buttons of one stage of the normal world: quest, review, difficulty and boss.
class NormalWorld : public FlowPart {
public:
  using FlowPart::FlowPart;

  Task<> ShowAsync();
  /// Until the stage ends.
  void Wire();

private:
  Task<> ShowQuestAsync(Ref<UserMissionModel> quest);
  Task<> PressQuestAsync();
  Task<std::pair<std::vector<std::string>, Rewards>> ClaimQuestsAsync();
  Task<> ReviewAsync();
  Task<> LowerDifficultyAsync();
  Task<> CallBossAsync();
  Task<> PrepareBossAsync(Ref<DataWorld> boss);

  bool _questProcess = false, _reviewProcess = false, _isButtonProcess = false;
};
