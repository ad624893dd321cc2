#pragma once
#include "engine/core/Tween.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "framework/ui/values/EaseSlider.h"

/// An enemy's shield, above its health. It glows while the shield grows back.
class ShieldGaugeBar : public Component {
public:
  void Initialize();
  void UpdateGauge(float rate);
  Task<> UpdateGaugeAsync(float rate);
  void ShowGrowAnimation();
  void HideGrowAnimation();

  FIELDS(_gauge, _grow)

private:
  Handle<EaseSlider> _gauge;
  Handle<CanvasGroup> _grow;
  std::optional<Tween> _glowing;
};
