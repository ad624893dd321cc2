/*
 * Creates level tables on first request and hands out the same object afterwards. Requests by
 * member go through the cache by name, so both ways lead to one table, while ids have a cache of
 * their own.
 */
#include "domain/rules/growth/UnionLevelTableManager.h"

#include "domain/data/growth/DataUnionLevelTable.h"
#include "master/define/E_UnionTable.h"
#include "master/define/EquipEnums.h"

Ref<DataUnionLevelTable> UnionLevelTableManager::Get(E_UnionTable table, int32_t zeroCount) {
  // Drops and prices ask at every kill: a member finds its table without its name.
  auto& found = _cachesForMember.Ensure(table);
  // The call fills only `_caches`, so the reference into `_cachesForMember` stays good. If the
  // name was asked for before, its table comes back with its earlier zero count.
  if (!found) found = Get(ToText(table), zeroCount);
  return found;
}

Ref<DataUnionLevelTable> UnionLevelTableManager::Get(const std::string& table, int32_t zeroCount) {
  auto& found = _caches.Ensure(table);
  if (!found) found = New<DataUnionLevelTable>(table, zeroCount);
  return found;
}

Ref<DataUnionLevelTable> UnionLevelTableManager::Get(int32_t id) {
  auto& found = _cachesForId.Ensure(id);
  if (!found) found = New<DataUnionLevelTable>(id, 0);
  return found;
}

Ref<DataUnionLevelTable> UnionLevelTableManager::GetEquip(E_EquipType equipType) {
  switch (equipType) {
    // The 1 takes effect only if this is the first request for the table.
    case E_EquipType::Weapon: return Get(E_UnionTable::EquipWeapon, 1);
    case E_EquipType::Helmet: return Get(E_UnionTable::EquipHelmet, 1);
    case E_EquipType::Armor: return Get(E_UnionTable::EquipArmor, 1);
    case E_EquipType::Boots: return Get(E_UnionTable::EquipShoes, 1);
    case E_EquipType::Ring: return Get(E_UnionTable::EquipRing, 1);
    case E_EquipType::Necklace: return Get(E_UnionTable::EquipNecklace, 1);
    default: return Get(E_UnionTable::EquipNecklace, 0);
  }
}

// All three must go together: a member left in its cache would keep returning the old table
// without asking by name. Tables that callers still hold live on.
void UnionLevelTableManager::Clear() {
  _caches.Clear();
  _cachesForMember.Clear();
  _cachesForId.Clear();
}
