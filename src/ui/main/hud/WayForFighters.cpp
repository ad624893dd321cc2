#include "ui/main/hud/WayForFighters.h"

#include "battle/root/BattleManager.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Time.h"

void WayForFighters::LateUpdate() {
  constexpr float fadesInSecond = 4;
  const auto& battle = BattleManager::Instance();
  const bool isFight = battle && battle->Phase() == BattlePhase::Fighting && !battle->DataWorld()->IsParkingStage();
  _group->SetTouchable(!isFight);
  _group->SetAlpha(MoveTowards(_group->Alpha(), isFight ? 0 : 1, fadesInSecond * Time::Delta(Clock::Real)));
}
