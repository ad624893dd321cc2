#pragma once
#include <optional>

#include "engine/core/Tween.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/ui/EventTriggerHandler.h"
#include "ui/kit/price/PayNeedCountView.h"

class DataAbilityUpgrade;

/// One ability that is bought level by level: what it gives, what the next step adds, and its price. Its piece is
/// `UpgradeRow`.
class AbilityUpgradeRow : public Component {
public:
  void Initialize(Ref<DataAbilityUpgrade> upgrade, int32_t payItemId);
  /// The same ability at another level, or with another step.
  void UpdateView(Ref<DataAbilityUpgrade> upgrade);
  /// A flash over the row.
  void UpgradeEffect();
  const Ref<DataAbilityUpgrade>& Data() const { return _upgrade; }
  /// Of the button.
  EventTriggerHandler& Touch() const { return *_touch; }
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }

private:
  Ref<DataAbilityUpgrade> _upgrade;
  int32_t _payItemId = 0;
  std::optional<Tween> _tw;

  Handle<Text> _name, _level, _current, _next;
  Handle<Node> _nextRoot;
  Handle<PayNeedCountView> _price;
  Handle<Button> _button;
  Handle<EventTriggerHandler> _touch;
  Handle<Image> _icon, _glowEffect;
  FIELDS(_icon, _name, _level, _current, _next, _nextRoot, _price, _button, _touch, _glowEffect)
};
