#include "battle/view/overlay/HeroClearing.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/BattleCamera.h"
#include "engine/ui/Box.h"

void HeroClearing::LateUpdate() {
  constexpr float widthOfHeight = 0.8f, middle = 0.38f;  // the camera's slant lowers what is near
  auto& battle = BattleManager::Instance();
  const auto hero = battle && battle->PlayerManager() ? battle->PlayerManager()->ControlHero() : nullptr;
  if (!hero || !battle->Camera()) return;

  const auto& camera = battle->Camera()->Camera();
  const Vec3 feet = camera->WorldToScreen(hero->GetPosition(E_CharacterPosition::Bottom));
  const Vec3 head = camera->WorldToScreen(hero->GetPosition(E_CharacterPosition::Top));
  const float height = std::round((head.y - feet.y) / GetNode().WorldScale().y);
  Box::Of(GetNode())->SetSize({height * widthOfHeight, height});
  GetNode().SetPosition(glm::mix(feet, head, middle));
}
