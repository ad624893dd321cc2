#pragma once
#include <optional>

#include "engine/core/Tween.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/price/PayNeedCountView.h"

class DataAbilityUpgrade;

/// One ability that is bought level by level with points: what it gives, what the next step adds, and its price. Its
/// piece is `UpgradeRow`.
class AbilityUpgradeRow : public Component {
public:
  void UpdateView();
  /// A flash over the row.
  void UpgradeEffect();
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }

protected:
  /// The icon is the caller's to load.
  void Show(Ref<DataAbilityUpgrade> upgrade, int32_t payItemId);

  Handle<Image> _icon;

private:
  Ref<DataAbilityUpgrade> _upgrade;
  int32_t _payItemId = 0;
  std::optional<Tween> _tw;

  Handle<Text> _name, _level, _current, _next;
  Handle<Node> _nextRoot;
  Handle<PayNeedCountView> _price;
  Handle<Button> _button;
  Handle<Image> _glowEffect;
  FIELDS(_icon, _name, _level, _current, _next, _nextRoot, _price, _button, _glowEffect)
};

/// Lights an overlay up and lets it fade, in place of the flash that is running.
void FlashOver(const Handle<Image>& overlay, std::optional<Tween>& running);
