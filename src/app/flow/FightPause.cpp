/*
 * Holds game time at zero through a layer of its own for as long as the object lives, and sets it
 * again each frame while the battle is in its fighting phase.
 */
#include "app/flow/FightPause.h"

#include "app/flow/AutoBattle.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTimeScaleController.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/FrameLoop.h"
#include "master/define/StageEnums.h"

FightPause::FightPause(const Ref<BattleManager>& battle) {
  const DataWorld& world = *battle->DataWorld();
  if (world.IsParkingStage() || world.WorldType() == E_WorldType::Raid || battle->Phase() >= BattlePhase::Ending)
    return;
  static int32_t last = 0;
  // The running number gives each pause its own layer, so ending "Window1" doesn't touch
  // "Window2".
  _layer = "Window" + std::to_string(++last);
  _time = battle->TimeScale();
  Hold(*battle);
  _watching = EveryFrame().Subscribe([this, battle] { Hold(*battle); });
}

void FightPause::Hold(const BattleManager& battle) {
  if (App::FlashMemory()->AutoBattle && AutoBattle::HasReadRewards()) return End();
  // Before that it is being built, which takes time.
  if (_time && battle.Phase() == BattlePhase::Fighting) _time->SetGlobalTimeScale(_layer, 0);
}

void FightPause::End() {
  _watching.Dispose();
  // Emptying the handle first lets Hold and the destructor both call this, with one restore in
  // all.
  if (auto time = std::exchange(_time, {})) time->RestoreGlobalTimeScale(_layer);
}
