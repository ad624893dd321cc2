#pragma once
#include "engine/core/List.h"

struct UserEventPassEntity;
class UserEventPassModel;
class UserEventPassRepository;

/// Reads and changes the player's progress in the event passes.
class UserEventPassUseCase : public Object {
public:
  UserEventPassUseCase();

  /// Every pass of the game; those that the player meets for the first time are stored.
  List<Ref<UserEventPassModel>> GetAll();
  /// Null where nothing is stored for the pass.
  Ref<UserEventPassModel> GetModel(int32_t key) const;

  /// Counts an item that was granted for the pass that collects it, if there is one.
  void AddEventItem(int32_t itemId, int64_t count);

  void Set(const Ref<UserEventPassEntity>& entity);
  void Update(const Ref<UserEventPassModel>& model);

private:
  Ref<UserEventPassRepository> _repository;
};
