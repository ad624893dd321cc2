#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "sample/hud/CountingNumber.h"

/// One weapon: what it can do, and a button that makes it better for coins.
class BladeView : public Component {
  Handle<CountingNumber> _power, _attack, _price;
  Handle<Text> _level;
  Handle<Slider> _progress;
  Handle<Node> _cell;
  Handle<Button> _upgrade;
  int32_t _currentLevel = 45, _maxLevel = 100;
  FIELDS(_power, _attack, _price, _level, _progress, _cell, _upgrade, _currentLevel, _maxLevel)

protected:
  void Awake() override;

private:
  void Upgrade();
  void Show();
  int64_t Price() const { return int64_t(_currentLevel) * 278 - 10; }
};
