#pragma once
#include <functional>

#include "framework/save/SaveData.h"

enum class E_EquipType : int32_t;
class UserEquipModel;

/// What this device still shows as "new". Marks of pieces reach it with the save that holds the pieces, those of slots
/// and events only along with them.
struct NewFlagSaveData : SaveData<NewFlagSaveData> {
  List<uint32_t> Equips;
  List<int32_t> NewEquipType;
  List<int32_t> NewEvent;
  List<uint32_t> Runes;
  bool TimeSale = false;
  FIELDS(Equips, NewEquipType, NewEvent, Runes, TimeSale)
  TYPE(Brisolt.UserData.User.NewFlagSaveData)

  /// Runs work that changes many marks, and notes them once at its end.
  void NoteOnceAfter(const std::function<void()>& work);

  void AddEquip(uint32_t uid) { Mark(Equips, uid); }
  bool IsEquipNew(uint32_t uid) const { return Equips.Contains(uid); }
  void RemoveEquip(uint32_t uid) { Unmark(Equips, uid); }
  void AddRune(uint32_t uid) { Mark(Runes, uid); }
  bool IsRuneNew(uint32_t uid) const { return Runes.Contains(uid); }
  void RemoveRune(uint32_t uid) { Unmark(Runes, uid); }
  bool IsNew(const Ref<UserEquipModel>& equip) const;

  void AddEventNew(int32_t id);
  bool IsEventNew(int32_t id) const { return NewEvent.Contains(id); }

  /// Offers that have turned while nobody saw it.
  void SetTimeSaleNew(bool isNew) {
    if (std::exchange(TimeSale, isNew) != isNew) Note();
  }

  void AddNewSlot(E_EquipType slot);
  bool IsNewSlot(E_EquipType slot) const { return NewEquipType.Contains(int32_t(slot)); }
  void StampSlot(E_EquipType type) { NewEquipType.Remove(int32_t(type)); }

private:
  void Mark(const List<uint32_t>& marks, uint32_t uid);
  void Unmark(const List<uint32_t>& marks, uint32_t uid);

  bool _isNotePutOff = false;
};
