#pragma once
#include "engine/core/List.h"

enum class E_EquipType : int32_t;
class UserEquipModel;
class UserEquipRepository;
struct UserEquipEntity;

/// Reads and changes the player's runes. Ascension does not raise their level cap. Runes that the tables no longer have
/// are passed over and stay in the save.
class UserEquipRuneUseCase : public Object {
public:
  UserEquipRuneUseCase();

  // New models, in the order of the store.
  List<Ref<UserEquipModel>> GetAll() const;
  List<Ref<UserEquipModel>> GetAll(E_EquipType type) const;
  List<Ref<UserEquipModel>> GetAllByGrade(int32_t grade) const;
  /// Null where there is no such rune.
  Ref<UserEquipModel> GetModel(uint32_t uid) const;
  /// Of the owned runes of this id's type.
  int32_t GetHighestLevel(int32_t equipId) const;
  int32_t Count() const;

  uint32_t Add(Ref<UserEquipEntity> entity);
  void Set(Ref<UserEquipEntity> entity);
  void Update(const Ref<UserEquipModel>& model);
  /// Takes its "new" mark away too.
  void Remove(const Ref<UserEquipModel>& model);
  void Remove(uint32_t uid);

private:
  Ref<UserEquipRepository> _repository;
};
