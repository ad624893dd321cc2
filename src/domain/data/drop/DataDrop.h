#pragma once
#include "engine/core/List.h"

class DataRewardItem;
struct DropMaster;
struct UserTreasureEntity;

/// A group of drop rows, to be rolled.
class DataDrop : public Object {
public:
  struct DropResult {
    List<Ref<UserTreasureEntity>> Treasures;
    List<Ref<DataRewardItem>> Items;

    /// The treasures, then the items.
    List<Ref<DataRewardItem>> ToRewards() const;
  };

  explicit DataDrop(int32_t groupid);
  /// Null for a key below 1, which means "none" in the tables.
  static Ref<DataDrop> TryCreate(int32_t groupid);

  int32_t GroupId() const { return _groupId; }
  const List<Ref<DropMaster>>& Masters() const { return _masters; }

  /// Rolls the rows in random order; of those with the same `Stage` only the first that gives something counts.
  DropResult Drop() const;
  static DropResult Drop(const Ref<DropMaster>& master);
  /// As rewards; none for null.
  static List<Ref<DataRewardItem>> Roll(const Ref<DataDrop>& drop);

private:
  /// Whether the row added anything.
  static bool RollInto(DropResult& result, const DropMaster& row);

  int32_t _groupId;
  List<Ref<DropMaster>> _masters;
};
