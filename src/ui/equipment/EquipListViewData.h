#pragma once
#include <functional>

#include "engine/core/List.h"

enum class E_EquipType : int32_t;
class UserEquipModel;
struct EquipMaster;
struct UserEquipEntity;

/// A piece or rune in an `EquipListView`. A model works out all stats and abilities, and of a thousand pieces a list
/// shows thirty: an entry from the store makes its model when that is first asked for.
class EquipListViewData : public Object {
public:
  using Entries = List<Ref<EquipListViewData>>;

  static Entries Of(const List<Ref<UserEquipModel>>& pieces);
  // The player's equipment in the order of the store, without what the tables no longer have.
  static Entries OfType(E_EquipType type);
  static Entries OfGrade(int32_t grade);
  /// Best grade first, then the new ones, then by id, then the latest.
  static void SortForInventory(const Entries& entries, const List<uint32_t>& newUids);

  uint32_t Uid() const { return _uid; }
  int32_t EquipId() const { return _equipId; }
  /// With the over grade counted in.
  int32_t Grade() const { return _grade; }
  const Ref<UserEquipModel>& Data();

  bool IsSelected = false, IsChecked = false;

private:
  static Entries FromStore(const std::function<bool(const EquipMaster& row, int32_t grade)>& isWanted);

  Ref<UserEquipEntity> _record;
  Ref<UserEquipModel> _data;
  uint32_t _uid = 0;
  int32_t _equipId = 0, _grade = 0, _addMaxLevel = 0;
};
