#pragma once
#include "battle/view/overlay/HpGaugeBar.h"
#include "battle/view/overlay/HpGaugeBarOverlap.h"
#include "battle/view/overlay/ScreenArea.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"

/// The gauge of a reinforced enemy, which names its special skills.
class EnemyReinforceHpBar : public HpGaugeBar {
public:
  void Initialize(const GaugeOwner& owner, bool isFloatingElement, bool smoothMove) override;

  Rect AreaOfNames() const { return ScreenArea::Of(*_specialRoot); }
  /// In each frame: they appear or fade a bit.
  void ShowNames(bool shown);

  FIELDS(_specialRoot, _names, _labelTemplate)

private:
  Handle<Node> _specialRoot;  // holds nothing but the labels
  Handle<CanvasGroup> _names;
  Handle<Text> _labelTemplate;
};

/// The same for a boss, in the fixed place at the top of the screen.
class EnemyBossHpBar : public HpGaugeBarOverlap2 {
public:
  static constexpr int32_t RageCallSeconds = 5;

  void Initialize(const GaugeOwner& owner, bool isFloatingElement, bool smoothMove) override;
  /// The stage's own clock tells the time: the gauge shows none.
  void SetTimerText(const std::string& remain) {}
  /// How much of the way to its rage lies behind the boss, and how many seconds before it: the last ones are counted in
  /// words. Without a call there is no such way.
  void ShowRage(float share, float seconds);

  FIELDS(_specialRoot, _labelTemplate, _rageRoot, _rageWay, _rageCall, _rageWords)

private:
  Handle<Node> _specialRoot, _rageRoot, _rageCall;
  Handle<Text> _labelTemplate, _rageWords;
  Handle<Slider> _rageWay;
  int32_t _secondsToRage = -1;  // as the words tell them
};
