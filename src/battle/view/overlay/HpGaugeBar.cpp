/*
 * Shows a character's health and lets a floor, set through `HoldUp`, stand in for it.
 * `UpdateGauge` and `HoldUp` store their values and leave it to `ShowHealth` to choose between
 * them. `Initialize` readies a bar for its next owner, so it clears the floor, the text and the
 * look of death.
 */
#include "battle/view/overlay/HpGaugeBar.h"

#include "engine/core/Time.h"
#include "engine/core/Tween.h"
#include "engine/ui/Box.h"
#include "master/text/Localize.h"

void HpGaugeBar::Initialize(const GaugeOwner& owner, bool isFloatingElement, bool smoothMove) {
  _least = {};
  SetHp(owner.HpRate);
  if (_text) _text->SetText("");
  if (_levelRoot) _levelRoot->SetActive(true);
  UpdateLevel(owner.Data->Level());

  _floatingElement = isFloatingElement ? New<FloatingElement>(_worldCamera, owner.Head, &GetNode(), false) : nullptr;
  if (_floatingElement) _floatingElement->Floating(smoothMove);
  Reset();
}

void HpGaugeBar::HideLevel() {
  if (_levelRoot) _levelRoot->SetActive(false);
}

void HpGaugeBar::UpdateLevel(int32_t level) {
  if (_level) _level->SetText(std::to_string(level));
}

Rect HpGaugeBar::Area() const {
  constexpr float widthOfLevel = 48;
  // The parent's scale is used because `Unfold` shrinks the node's own, which would make a folded
  // gauge seem to need less room.
  const Vec2 unit(GetNode().Parent()->WorldScale()), size = Box::Of(GetNode())->Size() * unit;
  const Vec2 level{_level ? widthOfLevel * unit.x : 0, 0};
  // The level widens the area to the left alone. At scale 2 a gauge 100 wide, centred at 500,
  // spans 400 to 600, and with a level 304 to 600.
  return {Vec2(GetNode().Position()) - size * 0.5f - level, size + level};
}

void HpGaugeBar::Unfold(bool hasRoom) {
  constexpr float timesInSecond = 8;
  GetNode().SetLocalScale(MoveTowards(GetNode().LocalScale().x, hasRoom ? 1 : 0, timesInSecond * Time::Delta()));
}

void HpGaugeBar::UpdateGauge(float rate, int64_t hp) {
  _lastChange = Time::Now(Clock::Game);
  _health = {rate, hp};
  ShowHealth();
  if (_isLast) GetNode().SetAsLastSibling();
}

void HpGaugeBar::HoldUp(float rate, int64_t hp) {
  // Must be read before `_least` is overwritten: when the floor is lifted, one more redraw has to
  // bring back the real health.
  const bool wasHeld = _least.Hp > _health.Hp;
  _least = {rate, hp};
  if (wasHeld || _least.Hp > _health.Hp) ShowHealth();
}

void HpGaugeBar::ShowHealth() {
  const bool isHeld = _least.Hp > _health.Hp;
  isHeld ? SetHp(_least.Rate) : EaseTo(_health.Rate);
  // Beside a number the hits would tell that it should have fallen.
  if (_text) _text->SetText(isHeld ? Localize::Get("GuardText") : std::to_string(_health.Hp));
}

Task<> HpGaugeBar::UpdateGaugeAsync(float rate) {
  _gauge->SetValue(rate);
  co_await _gauge->OnComplete().First();
}

Task<> HpGaugeBar::DieAsync() {
  if (!_animation) co_return;
  co_await Tween(this, 0.2f, [this, life = _life](float time) {
    // A bar may be reset for another owner while this still runs; the changed `_life` then keeps
    // the old death off it.
    if (life == _life) _animation->SetNormalizedTime(time);
  }).On(Clock::Real);
}

void HpGaugeBar::Reset() {
  ++_life;
  if (!_animation) return;
  _animation->Pause();
  _animation->SetNormalizedTime(0);
}
