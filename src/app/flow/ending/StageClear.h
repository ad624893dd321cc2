#pragma once
#include "app/flow/ending/StageEnding.h"
#include "domain/session/SceneParam.h"

/// What follows a beaten stage. Its rewards and the step forward are saved together, before anything is shown.
class StageClear : public StageEnding {
public:
  using StageEnding::StageEnding;

  Task<> BattleClearProcess();

private:
  /// For a game that is killed before the fanfare is over.
  void KeepOutcome() const;
  void Freeze();
  Task<> ClearNormalAsync();
  Task<> JumpInBossRushAsync();
  /// Answers the panel of the mode, at which the player comes back.
  Task<E_StartPanel> SettleModeAsync();
  Task<> BattleClearProcessCommon(bool checkNextStage);

  Rewards ClearRewards() const;
  void LogClear(const Rewards& rewards) const;
  /// False at the end of the last world, where the player stays.
  bool Advance();
  bool IsCloudSaveForced() const;
  Task<> TellOfTheEndAsync();
  Task<> ShowAdvertAsync();
  bool IsAdvertWanted() const;
};
