#include "ui/main/hud/WayForFighters.h"

#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/view/overlay/ScreenArea.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Time.h"
#include "engine/physics/Collider.h"
#include "engine/render/components/Camera.h"
#include "master/define/CharacterEnums.h"

void WayForFighters::LateUpdate() {
  constexpr float fadesInSecond = 4;
  _group->SetAlpha(MoveTowards(_group->Alpha(), HidesAFighter() ? 0 : 1, fadesInSecond * Time::Delta(Clock::Real)));
}

bool WayForFighters::HidesAFighter() const {
  const auto& battle = BattleManager::Instance();
  if (!battle || battle->Phase() != BattlePhase::Fighting || battle->DataWorld()->IsParkingStage()) return false;
  const Rect own = ScreenArea::Of(GetNode());
  const auto& camera = *battle->Util()->WorldCamera();
  const auto isBeneath = [&](const GoCharacterBase& fighter) {
    const Vec3 side = Right * fighter.Collider()->WorldBounds().Extents().x;
    const Vec2 foot(camera.WorldToScreen(fighter.Position() - side));
    const Vec2 head(camera.WorldToScreen(fighter.GetPosition(E_CharacterPosition::Top) + side));
    return ScreenArea::Overlap(own, {glm::min(foot, head), glm::abs(head - foot)});
  };
  if (auto hero = BattleManager::PlayersHero(); hero && isBeneath(*hero)) return true;
  return std::ranges::any_of(battle->EnemyManager()->FieldEemies().Items(), [&](auto& enemy) {
    auto monster = dynamic_cast<const GoCharacterEnemy*>(enemy.get());
    return monster && monster->IsBoss() && !monster->IsDie() && isBeneath(*monster);
  });
}
