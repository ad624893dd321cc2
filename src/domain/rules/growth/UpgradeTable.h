#pragma once
#include "engine/core/Fields.h"
#include "engine/core/List.h"

class DataItem;
class UserDataModel;
class UserItemUseCase;

/// The price of an upgrade as columns; item id 0 leaves a pair unused.
struct UnionLevelMaster : Record {
  int32_t NeedCoin = 0;
  int32_t NeedItem1 = 0, NeedItemCount1 = 0, NeedItem2 = 0, NeedItemCount2 = 0, NeedItem3 = 0, NeedItemCount3 = 0;
  int32_t NeedItem4 = 0, NeedItemCount4 = 0, NeedItem5 = 0, NeedItemCount5 = 0;
  FIELDS(NeedCoin, NeedItem1, NeedItemCount1, NeedItem2, NeedItemCount2, NeedItem3, NeedItemCount3, NeedItem4,
         NeedItemCount4, NeedItem5, NeedItemCount5)
};

/// One material of a price. The item's own count is 0.
struct NeedItem {
  Ref<DataItem> Item;
  int32_t NeedCount = 0;
};

/// The price of one upgrade step in coins and materials.
class UpgradeTable : public Object {
public:
  explicit UpgradeTable(const Ref<UnionLevelMaster>& master);

  int32_t NeedCoin() const { return _needCoin; }
  const List<NeedItem>& NeedItems() const { return _needItems; }

  /// Whether the materials are there; coins aren't checked.
  bool IsHaveItem(const Ref<UserItemUseCase>& use) const;
  /// The coins, where any are needed, before the materials.
  List<NeedItem> GetNeedItemsForUI(const Ref<UserDataModel>& model) const;

private:
  int32_t _needCoin;
  List<NeedItem> _needItems;
};
