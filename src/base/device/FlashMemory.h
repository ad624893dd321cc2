#pragma once
#include <cstdint>
#include <string>
#include <utility>

#include "engine/core/Object.h"

/// What outlives a change of scene, but not a login.
struct FlashMemory : Object {
  bool AutoBattle = false;
  bool AutoBattleFail = false;               ///< A defeat has ended the automatic battle, and that isn't shown yet.
  bool DifficultyFail = false;               ///< A defeat has set the difficulty back, and that isn't told yet.
  std::string DefeatReason;                  ///< Where the last boss has won, and why, until that is told.
  int32_t ChallengeKey = 0, DungeonKey = 0;  ///< Entered last.
  int32_t SceneMoveCount = 0;

  void Initialize() { *this = {}; }
  void SetAutoBattle(bool isOn) {
    AutoBattle = isOn;
    AutoBattleFail = false;
  }
  void BattleFail() {
    if (std::exchange(AutoBattle, false)) AutoBattleFail = true;
  }
  void ClearAutoBattleFail() { AutoBattleFail = false; }
  void BattleFailReset() { ClearAutoBattleFail(); }
};
