/*
 * A click casts the skill; Update then counts the wait down.
 */
#include "sample/hud/SkillButton.h"

#include "engine/core/Time.h"
#include "engine/scene/NodeTweens.h"
#include "framework/ui/ButtonClickEventHelper.h"

void SkillButton::Awake() {
  ButtonClickEventHelper::OnClickEvent(Get<Button>()).Subscribe(this, [this] { Cast(); });
}

void SkillButton::Cast() {
  // A cast that finds nobody returns false and costs no wait.
  if (IsReady() && Get<Skill>()->Cast()) _left = _seconds;
}

void SkillButton::Update() {
  if (IsReady()) return;
  _left -= Time::Delta();
  _shade->SetFillAmount(std::max(0.0f, _left / _seconds));
  // Only the frame that ends the wait gets here.
  if (IsReady()) ScaleTo(&GetNode(), 1.15f, 0.12f).Loop(2, true).On(Clock::Real);
}
