#pragma once
#include <string>

#include "engine/core/Subject.h"

class DataCharacterPet;
struct UserPetEntity;

/// A working copy of one pet. Cards buy its levels; at level 0 it isn't obtained yet.
class UserPetModel : public Object {
public:
  /// The pet must have a row.
  explicit UserPetModel(const Ref<UserPetEntity>& entity);

  int32_t Id() const;
  const Ref<DataCharacterPet>& Data() const { return _data; }
  std::string Name() const;
  /// Whether lists show it: some pets are secret until their first card.
  bool IsShow() const;

  int32_t CardCount() const;
  /// For the next level.
  int32_t NeedCount() const;
  void Add(int32_t count);
  void Remove(int32_t count) { Add(-count); }

  int32_t Level() const;
  bool IsMaxLevel() const;
  bool CanLevelUp() const { return !IsMaxLevel() && CardCount() >= NeedCount(); }
  /// Spends the cards; does nothing unless `CanLevelUp`.
  void LevelUp();
  Observable<>& OnLevelUp() { return _subjectLevelUp; }

  /// Follows another copy of the same pet.
  void Update(const Ref<UserPetModel>& other);
  Ref<UserPetEntity> ToEntity() const;

private:
  Ref<UserPetEntity> _saved;
  Ref<DataCharacterPet> _data;
  Subject<> _subjectLevelUp;
};
