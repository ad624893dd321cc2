/*
 * Builds light list entries from ready models or from the store, and sorts them. On the way from
 * the store only uid, id and grade are copied and the record is kept, so filtering and sorting
 * need no model; `Data` makes it on first demand.
 */
#include "ui/equipment/EquipListViewData.h"

#include <algorithm>
#include <tuple>
#include <unordered_set>

#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "master/define/EquipEnums.h"
#include "master/item/EquipMaster.h"

EquipListViewData::Entries EquipListViewData::Of(const List<Ref<UserEquipModel>>& pieces) {
  return pieces.Select([](auto& piece) {
    auto entry = New<EquipListViewData>();
    entry->_uid = piece->Uid();
    entry->_equipId = piece->EquipId();
    entry->_grade = piece->DataEquip()->Grade();
    entry->_data = piece;
    return entry;
  });
}

EquipListViewData::Entries EquipListViewData::OfType(E_EquipType type) {
  // The table names the type in text, so the wanted type is turned into text once, not for each
  // row.
  return FromStore([name = ToText(type)](const EquipMaster& row, int32_t) { return row.EquipType == name; });
}

EquipListViewData::Entries EquipListViewData::OfGrade(int32_t grade) {
  return FromStore([grade](const EquipMaster&, int32_t its) { return its == grade; });
}

EquipListViewData::Entries EquipListViewData::FromStore(
    const std::function<bool(const EquipMaster& row, int32_t grade)>& isWanted) {
  // The same for all entries; each keeps it for the model that may be made later.
  const int32_t addMaxLevel = New<UserEquipUseCase>()->GetAscendAddMaxLevel();
  Entries entries;
  for (auto& record : App::Repository()->Equip()->GetAll()) {
    const auto row = EquipMaster::Get(record->EquipId);
    if (!row) continue;
    // Grade 4 with an over grade of 2 counts as 6, so `OfGrade(6)` finds it and `OfGrade(4)`
    // doesn't.
    const int32_t grade = row->Grade + record->OverGrade;
    if (!isWanted(*row, grade) || !DataEquip::Exists(record->EquipId)) continue;
    auto entry = New<EquipListViewData>();
    entry->_record = record;
    entry->_uid = record->Uid;
    entry->_equipId = record->EquipId;
    entry->_grade = grade;
    entry->_addMaxLevel = addMaxLevel;
    entries.Add(std::move(entry));
  }
  return entries;
}

void EquipListViewData::SortForInventory(const Entries& entries, const List<uint32_t>& newUids) {
  const std::unordered_set<uint32_t> fresh(newUids.Items().begin(), newUids.Items().end());
  auto ranked = entries.Select([&](const Ref<EquipListViewData>& entry) {
    // The smallest key comes first: -6 before -5, false (new) before true, and ~ turns the order
    // of uids round, so 9 precedes 7.
    return std::pair(std::tuple(-entry->_grade, !fresh.contains(entry->_uid), entry->_equipId, ~entry->_uid), entry);
  });
  ranked.SortBy([](auto& entry) { return entry.first; });
  // Writes back into the caller's own list; `ranked` holds the entries too, so overwriting loses
  // none.
  std::ranges::transform(ranked.Items(), entries.Items().begin(), [](auto& entry) { return entry.second; });
}

const Ref<UserEquipModel>& EquipListViewData::Data() {
  // Only entries from the store get here without a model; those made by `Of` have one but no
  // record.
  if (!_data) _data = New<UserEquipModel>(_record, _addMaxLevel);
  return _data;
}
