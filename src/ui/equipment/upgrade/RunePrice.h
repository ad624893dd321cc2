#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/equipment/EquipViews.h"

class UserItemModel;

/// A price in runes on a window's button, and how many the player holds. Its piece is `RunePriceRow`.
class RunePrice : public Component {
public:
  void Initialize(int32_t itemId, int32_t needRune);
  int32_t NeedRune() const { return _needRune; }
  /// As the store has it now.
  Ref<UserItemModel> Holding() const;
  bool CanPay() const;
  void Pay();

private:
  void UpdateView();

  int32_t _itemId = 0, _needRune = 0;
  Handle<CostButton> _price;
  Handle<Text> _currentRune;
  Handle<Image> _runeImg;
  FIELDS(_price, _currentRune, _runeImg)
};
