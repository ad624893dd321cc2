#pragma once
#include <optional>

#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Color.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/values/EaseText.h"

enum class E_PayType : int32_t;
class DataItem;

/// What the player holds of one currency or item; yellow where no more can be held. Its piece is `CurrencyPill`.
class CurrencyViewItem : public Component {
public:
  void Initialize(E_PayType currency, int64_t value, bool showPlusButton = false);
  void Initialize(const Ref<DataItem>& item);

  Observable<>& OnClick() { return _button->OnClick(); }  ///< Without a sound.
  /// Counts to a new amount.
  void SetCount(int64_t count);
  int32_t ItemIndex() const { return _itemIndex; }
  void SetItemIndex(int32_t itemId) { _itemIndex = itemId; }

private:
  void Jump();
  void MarkIfFull(int64_t count);

  int32_t _itemIndex = 0;
  int64_t _count = 0;
  std::optional<Color> _originColor;

  Handle<EaseText> _easeText;
  Handle<Image> _icon;
  Handle<Node> _plusButton;
  Handle<Button> _button;
  Maybe<Text> _static;               // tells paid gems from all gems
  Maybe<AnimationClipPlayer> _gain;  // plays when more comes in
  FIELDS(_easeText, _icon, _plusButton, _button, _static, _gain)
};
