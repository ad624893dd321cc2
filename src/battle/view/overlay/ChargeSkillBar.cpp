/*
 * Lets an empty bar follow a hero, and holds the effect made under the bar's node so that both can
 * be hidden together.
 */
#include "battle/view/overlay/ChargeSkillBar.h"

#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"

void ChargeSkillBar::Initialize(Handle<Node> hero, Handle<Camera> worldCamera) {
  if (_text) _text->SetText("");
  _floatingElement = New<FloatingElement>(worldCamera, hero, &GetNode(), false);
  _floatingElement->Floating(false);
  _barImage->SetFillAmount(0);
}

void ChargeSkillBar::Hide() {
  GetNode().SetActive(false);
  // There is none until `CreateEffect` has run to its end.
  if (_fxReady) _fxReady->SetActive(false);
}

Task<> ChargeSkillBar::CreateEffect(std::string fx, Vec3 pos) {
  _fxReady = co_await BattleManager::Instance()->Util()->CreateEffectAsync(fx, pos, 0, &GetNode(), 1);
}
