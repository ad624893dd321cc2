#pragma once
#include "app/flow/BattleFlow.h"
#include "app/flow/ending/SceneMoves.h"
#include "battle/root/BattleManager.h"
#include "engine/core/TimeSpan.h"
#include "tools/driver/Driver.h"

/// As behind the screen saver, whatever window is open. The way there may take its time.
inline void GoToNextBattle(Driver& game, TimeSpan way = {}) {
  const Handle<BattleManager> before = BattleManager::Instance();
  BattleFlow::Current()->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
  game.WaitUntil([&] { return before->Phase() == BattlePhase::Left; }, 20, "the way");
  if (way > TimeSpan()) game.Skip(way);
  game.WaitUntil(
      [&] {
        return !before && BattleManager::IsExist() && BattleManager::Instance()->Phase() == BattlePhase::Fighting;
      },
      20, "the next battle");
}
