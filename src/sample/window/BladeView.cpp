/*
 * Lets the player upgrade a weapon or put it on. Show derives the figures from _currentLevel, so
 * it must follow each change.
 */
#include "sample/window/BladeView.h"

#include "engine/core/Format.h"
#include "engine/scene/NodeTweens.h"
#include "engine/ui/InterfaceTweens.h"
#include "sample/hud/Purse.h"

void BladeView::Awake() {
  _upgrade->OnClick().Subscribe(this, [this] { Upgrade(); });
  // The badge's own active flag is the record of whether the weapon is worn.
  _equip->OnClick().Subscribe(this, [this] { Equip(!_badge->IsSelfActive()); });
  Equip(true);
  Show();
}

void BladeView::Equip(bool isWorn) {
  _badge->SetActive(isWorn);
  _equip->GetNode().Find("label")->Get<Text>()->SetText(isWorn ? "Take off" : "Equip");
}

void BladeView::Upgrade() {
  if (!Purse::Current().Pay(Price())) {
    Shake(&_upgrade->GetNode(), {.Strength = Vec3(14, 0, 0), .Vibrato = 20}, 0.3f).On(Clock::Real);
    return;
  }
  // Raised after paying, as the price depends on it: 12500 at level 45, 12778 at 46.
  ++_currentLevel;
  ScaleTo(_cell, 1.15f, 0.1f).Loop(2, true).On(Clock::Real);
  Show();
}

void BladeView::Show() {
  _power->Show(int64_t(_currentLevel) * 277 + 15);
  _attack->Show(int64_t(_currentLevel) * 183 + 5);
  _price->Show(Price());
  _level->SetText(Format("Level {0} of {1}", _currentLevel, _maxLevel));
  _cell->Find("level")->Get<Text>()->SetText(Format("Lv {0}", _currentLevel));
  FillTo(_progress, float(_currentLevel) / float(_maxLevel), 0.3f).On(Clock::Real);
  // Upgrade doesn't test the highest level; the button is switched off there instead.
  _upgrade->SetInteractable(_currentLevel < _maxLevel);
}
