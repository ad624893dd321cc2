#pragma once
#include <vector>

#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

class DataItem;
class DataPay;
class UserDataModel;

/// One item of a price.
class PayNeedCountViewItem : public Component {
  Handle<Text> _text;
  Handle<Image> _icon;
  FIELDS(_text, _icon)

public:
  Task<> InitializeAsync(Ref<DataItem> item, bool isHas);
  void Mark(int64_t count, bool isHas);
};

/// A price, red as long as the player lacks it: the battle goes on behind a window, and fills the purse. Items beyond
/// its slots don't show. Its pieces are `PriceRow` and `ButtonPrice`. It is filled when a call returns.
class PayNeedCountView : public Component {
  Subscription _following;
  std::vector<Handle<PayNeedCountViewItem>> _items;
  FIELDS(_items)

public:
  Task<> InitializeAsync(Ref<UserDataModel> user, Ref<DataPay> pay);
  Task<> InitializeAsync(Ref<UserDataModel> user, List<Ref<DataItem>> items);
  /// A price of one item, for the session's player.
  void Show(int32_t itemId, int64_t count);
};
