#pragma once
#include <string>

#include "engine/core/Ref.h"
#include "engine/core/Task.h"

class IconLoader;
struct ItemMaster;

/// A count of one item or currency, as it is held, shown or asked as a price. An id without a row has no name,
/// description or icon.
class DataItem : public Object {
public:
  DataItem(int32_t itemId, int64_t count);

  const Ref<ItemMaster>& Master() const { return _master; }
  int32_t ItemId() const { return _itemId; }
  int64_t Count() const { return _count; }
  void SetCount(int64_t count) { _count = count; }
  void Update(int64_t count) { _count = count; }

  /// In the language of the moment.
  std::string Name() const;
  std::string Desc() const;
  std::string Icon() const;
  bool IsHideInventory() const;

  const Ref<::IconLoader>& IconLoader();
  Task<> LoadIconAsync();

private:
  Ref<ItemMaster> _master;
  int32_t _itemId;
  int64_t _count;
  Ref<::IconLoader> _iconLoader;  // made at first use: most items are never shown
};
