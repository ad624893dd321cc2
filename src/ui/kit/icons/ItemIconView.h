#pragma once
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/icons/IconView.h"

class DataItem;
class UserItemModel;

/// An item with its count. Its piece is `ItemCell`.
class ItemIconView : public IconView {
  Handle<Text> _count;
  Maybe<Image> _frame;
  FIELDS(_count, _frame)

public:
  Task<> InitializeAsync(Ref<UserItemModel> model, bool useCountFormatX = true);
  /// A count of 1 or less shows only with `showAllways`.
  Task<> InitializeAsync(Ref<DataItem> data, bool useCountFormatX = true, bool showAllways = false);
  void SetEmpty();
};
