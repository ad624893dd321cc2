/*
 * Sets and clears marks of what is new, without doubles. For pieces and runes a real change is
 * followed by `Note`, unless `NoteOnceAfter` is running, which does it at the end.
 */
#include "domain/userdata/save/NewFlagSaveData.h"

#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "framework/util/FlagScope.h"
#include "master/define/EquipEnums.h"

bool NewFlagSaveData::IsNew(const Ref<UserEquipModel>& equip) const {
  if (!equip) return false;
  // Runes have a list of their own, so the same uid can stand in both.
  return equip->DataEquip()->EquipType() == E_EquipType::Rune ? IsRuneNew(equip->Uid()) : IsEquipNew(equip->Uid());
}

void NewFlagSaveData::AddEventNew(int32_t id) {
  if (!IsEventNew(id)) NewEvent.Add(id);
}

void NewFlagSaveData::AddNewSlot(E_EquipType slot) {
  if (!IsNewSlot(slot)) NewEquipType.Add(int32_t(slot));
}

void NewFlagSaveData::Mark(const List<uint32_t>& marks, uint32_t uid) {
  if (marks.Contains(uid)) return;
  marks.Add(uid);
  if (!_isNotePutOff) Note();
}

void NewFlagSaveData::Unmark(const List<uint32_t>& marks, uint32_t uid) {
  if (marks.Remove(uid) && !_isNotePutOff) Note();
}

void NewFlagSaveData::NoteOnceAfter(const std::function<void()>& work) {
  {
    const FlagScope putOff(_isNotePutOff);
    work();
  }
  // Comes also where the work has changed nothing.
  Note();
}
