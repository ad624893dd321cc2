/*
 * Picks, once a frame, what the node's box has to cover and then resizes and moves the box. A
 * `_room` other than zero selects the gauge, zero the figure. Where the hero, the camera or an
 * active gauge is lacking, control falls through to the last line, which shrinks the box to
 * nothing.
 */
#include "battle/view/overlay/HeroClearing.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/overlay/HpGaugeBar.h"
#include "engine/ui/Box.h"
#include "master/define/CharacterEnums.h"

void HeroClearing::LateUpdate() {
  const auto hero = BattleManager::PlayersHero();
  const bool isOfGauge = _room != Vec2(0);
  if (hero && !isOfGauge && BattleManager::Instance()->Camera()) return CoverFigure(*hero);
  if (hero && isOfGauge && hero->HpBar() && hero->HpBar()->IsActive()) return CoverGauge(hero->HpBar()->GetNode());
  Box::Of(GetNode())->SetSize({});
}

void HeroClearing::CoverFigure(const GoCharacterHero& hero) {
  constexpr float widthOfHeight = 0.8f, middle = 0.38f;  // the camera's slant lowers what is near
  const auto& camera = BattleManager::Instance()->Camera()->Camera();
  const Vec3 feet = camera->WorldToScreen(hero.GetPosition(E_CharacterPosition::Bottom));
  const Vec3 head = camera->WorldToScreen(hero.GetPosition(E_CharacterPosition::Top));
  // Both points are in screen units, so the division by the node's own scale keeps the box from
  // being scaled twice: 200 apart at scale 2 gives a height of 100 and a width of 80.
  const float height = std::round((head.y - feet.y) / GetNode().WorldScale().y);
  Box::Of(GetNode())->SetSize({height * widthOfHeight, height});
  GetNode().SetPosition(glm::mix(feet, head, middle));
}

void HeroClearing::CoverGauge(const Node& gauge) {
  Box::Of(GetNode())->SetSize(_room);
  GetNode().SetPosition(gauge.Position());
}
