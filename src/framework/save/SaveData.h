#pragma once
#include <string>

#include "engine/core/Fields.h"
#include "framework/save/SaveDataManager.h"

/// A piece of the player's state on this device, stored as a whole under the full name of its type:
///
///   struct OptionSaveData : SaveData<OptionSaveData> {
///     int32_t LanguageIndex = 0;
///     FIELDS(LanguageIndex)
///     TYPE(Brisolt.UserData.Option.OptionSaveData)
///   };
template <class T>
struct SaveData : Record {
  /// Records of one server don't show on another, except those of `SaveDataManager::IsForAllServers`.
  static std::string SaveKey() { return SaveDataManager::KeyOf(New<T>()->FullTypeName()); }
  static bool IsExist() { return SaveDataManager::Store().Has(SaveKey()); }

  /// The stored record; a new one where there is none or it can't be read.
  static Ref<T> Load() {
    Ref<T> record = New<T>();
    return SaveDataManager::Load(SaveKey(), *record) ? record : New<T>();
  }
  /// When it returns, the record outlives a kill. False where the device doesn't take it: the game goes on with it, and
  /// the next save of anything stores it too.
  bool Save() { return SaveDataManager::Save(SaveDataManager::KeyOf(FullTypeName()), *this); }
  /// It reaches the device with the next save of anything: for what is only true together with that.
  void Note() { SaveDataManager::Note(SaveDataManager::KeyOf(FullTypeName()), *this); }
  static void Delete() { SaveDataManager::Delete(SaveKey()); }
};
