#pragma once
#include "engine/core/List.h"

class UserTreasureModel;
class UserTreasureRepository;
struct UserTreasureEntity;

/// Reads and opens the player's boxes.
class UserTreasureUseCase : public Object {
public:
  UserTreasureUseCase();

  List<Ref<UserTreasureModel>> GetAll() const;
  /// Null where no such box is held.
  Ref<UserTreasureModel> GetModel(uint32_t uid) const;
  bool IsExist(uint32_t uid) const;

  uint32_t Add(const Ref<UserTreasureEntity>& entity);
  void Remove(const Ref<UserTreasureEntity>& entity);
  /// Takes the box out of the store. False where it isn't held: then the caller must grant nothing.
  bool Use(const Ref<UserTreasureEntity>& entity);

private:
  Ref<UserTreasureRepository> _repository;
};
