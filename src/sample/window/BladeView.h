#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "sample/hud/CountingNumber.h"

/// One weapon: what it can do, a button that makes it better for coins, and one that puts it on or takes it off.
class BladeView : public Component {
  Handle<CountingNumber> _power, _attack, _price;
  Handle<Text> _level;
  Handle<Slider> _progress;
  Handle<Node> _cell, _badge;  // the badge tells that it is worn
  Handle<Button> _upgrade, _equip;
  int32_t _currentLevel = 45, _maxLevel = 100;
  FIELDS(_power, _attack, _price, _level, _progress, _cell, _badge, _upgrade, _equip, _currentLevel, _maxLevel)

protected:
  void Awake() override;

private:
  void Upgrade();
  void Equip(bool isWorn);
  void Show();
  int64_t Price() const { return int64_t(_currentLevel) * 278 - 10; }
};
