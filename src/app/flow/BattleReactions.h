#pragma once
#include "app/flow/FightPause.h"
#include "app/flow/FlowPart.h"

class UserBestStage;
class UserMainSkillModel;
struct UserTreasureEntity;

/// How a battle answers to its screen, to windows, to the app and to the player's progress, for as long as its scene
/// lasts.
class BattleReactions : public FlowPart {
public:
  using FlowPart::FlowPart;

  // Each once, during the set-up.
  void WatchScreen();
  void WatchApp();
  void WatchPlayer();
  /// Brings the screen saver up where nobody has touched the screen for long and no fight runs.
  void Rest() const;

  /// A main skill has taken another's slot; either may be null. It counts at once only on the idle stage.
  void ChangeSkill(const Ref<UserMainSkillModel>& added, const Ref<UserMainSkillModel>& removed);

private:
  void HoldTime(const std::string& layer, bool holds) const;
  void TellThatAutoBattleWaits() const;
  void Pause();
  /// The idle stage goes on for hours without anything else that saves.
  void SaveWhileIdle() const;
  /// What has opened behind it is announced now.
  void LeaveScreenSaver() const;
  void Resume() const;
  void Keep(const Ref<UserTreasureEntity>& treasure) const;
  void ReportBestStage(const Ref<UserBestStage>& season, const Ref<UserBestStage>& difficulty) const;

  double _pausedAt = 0;  // real seconds
  std::optional<FightPause> _behindWindows;
};
