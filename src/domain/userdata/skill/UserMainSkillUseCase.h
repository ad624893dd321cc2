#pragma once
#include "engine/core/List.h"

enum class E_MainSkillSlot : int32_t;
class DataMainSkill;
class UserCharacterModel;
class UserDataModel;
struct UserMainSkillEntity;
class UserMainSkillModel;
class UserMainSkillRepository;

/// Reads and changes the player's main skills. Stored skills without a row are passed over and stay in the save.
/// Lists made for a hero carry the extra levels that its abilities give to learned skills.
class UserMainSkillUseCase : public Object {
public:
  using Models = List<Ref<UserMainSkillModel>>;

  UserMainSkillUseCase();

  /// Null where the skill isn't owned.
  Ref<UserMainSkillModel> GetModel(int32_t id) const;
  /// The owned skills in the store's order, or with `all` every skill of the game by id.
  Models GetAll(bool all = false) const;
  Models GetAll(const Ref<UserCharacterModel>& hero, bool all) const;
  Models GetHaveSkills(const Ref<UserCharacterModel>& hero) const { return GetAll(hero, false); }
  Models GetAllOnlyObtained(const Ref<UserCharacterModel>& hero) const { return GetHaveSkills(hero); }
  /// What stands in the slots of a kind that are open to this hero, with 0 for an empty one. It may open fewer than the
  /// one before, whose further skills then wait in the player's list.
  static List<int32_t> OpenSlots(const UserDataModel& user, const UserCharacterModel& hero, E_MainSkillSlot slot);
  /// Of all kinds: attack, support, active.
  static List<int32_t> OpenSlots(const UserDataModel& user, const UserCharacterModel& hero);
  static bool IsEquipMainSkill(const UserDataModel& user, const UserCharacterModel& hero,
                               const UserMainSkillModel& skill);
  /// The skills in the open slots of all kinds, by id.
  Models GetEquipSkills(const Ref<UserDataModel>& user, const Ref<UserCharacterModel>& hero) const;

  /// Gives the hero the skills that are equipped and owned now.
  void ApplyTo(const Ref<UserCharacterModel>& hero, const Ref<UserDataModel>& user) const;
  static List<Ref<DataMainSkill>> DataOf(const Models& models);

  void Set(const Ref<UserMainSkillEntity>& entity);
  /// Adds cards.
  void Add(int32_t id, int32_t count);
  void Update(const Ref<UserMainSkillModel>& model);

private:
  Ref<UserMainSkillRepository> _repository;
};
