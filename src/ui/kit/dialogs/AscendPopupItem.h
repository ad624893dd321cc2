#pragma once
#include "domain/data/growth/DataAscendUpgrade.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"

/// An ascension upgrade in short: its icon, and what a level brings. Its piece is `AscendUpgradeRow`.
class AscendPopupItem : public Component {
public:
  void Initialize(Ref<DataAscendUpgrade> data, bool showPrice);
  /// What so many levels add; at first it is one.
  void ShowGain(int32_t levels);
  const Ref<DataAscendUpgrade>& Data() const { return _data; }
  void SetData(Ref<DataAscendUpgrade> data) { _data = std::move(data); }
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }

private:
  Ref<DataAscendUpgrade> _data;

  Handle<Image> _icon;
  Handle<Text> _name, _maxTip;
  Maybe<Text> _price;
  Handle<Button> _button;
  Handle<Node> _max;
  FIELDS(_icon, _price, _name, _button, _max, _maxTip)
};
