#pragma once
#include "engine/core/List.h"
#include "engine/core/Task.h"

class IRepository;
class UserCharacterModel;
class UserDataModel;
struct UserPresetEntity;

/// Keeps loadouts under a number and brings them back: the hero, its equipment, runes and pets, the equipped main
/// skills and the chosen set of hero abilities.
class UserPresetUseCase : public Object {
public:
  UserPresetUseCase();

  /// Both are null where the preset is empty.
  Ref<UserPresetEntity> Get(int32_t index) const;
  Ref<UserCharacterModel> GetCharacter(int32_t index) const;

  void Set(int32_t index, const Ref<UserCharacterModel>& hero, const Ref<UserDataModel>& user);
  void Remove(int32_t index);

  /// Whether the preset's hero and equipment are still there. With `showMessage` a dialog tells what is missing.
  bool CheckValid(int32_t index, bool showMessage) const;
  bool HasLostRunes(int32_t index) const;
  /// Changes both models, stores the hero and renews it in the battle; storing the account is the caller's part. Runes,
  /// pets and skills that are gone leave their slots empty. False, and nothing changes, unless `CheckValid`.
  Task<bool> Load(int32_t presetIndex, Ref<UserCharacterModel> hero, Ref<UserDataModel> user);

private:
  void EquipSkills(const UserPresetEntity& preset, UserDataModel& user) const;

  Ref<IRepository> _stores;
};
