#include "ui/main/hud/WayForFighters.h"

#include "battle/root/BattleManager.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Time.h"

void WayForFighters::LateUpdate() {
  constexpr float fadesInSecond = 4;
  const auto& battle = BattleManager::Instance();
  // Behind it the battle soon names the next stage, while the victory still shows.
  if (battle && battle->Phase() <= BattlePhase::Fighting) _isFight = !battle->DataWorld()->IsParkingStage();
  _group->SetTouchable(!_isFight);
  _group->SetAlpha(MoveTowards(_group->Alpha(), _isFight ? 0 : 1, fadesInSecond * Time::Delta(Clock::Real)));
}
