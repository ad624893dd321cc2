#pragma once
#include <string>

#include "engine/core/List.h"

enum class E_TIMESTAMP : int32_t;
class UserTimeStampModel;
class UserTimeStampRepository;
struct UserTimeStampEntity;

/// Gates what may happen only now and then: ask `IsDue`, and `Stamp` when the action runs.
class UserTimeStampUseCase : public Object {
public:
  UserTimeStampUseCase();

  bool IsDue(E_TIMESTAMP type) const;
  void Stamp(E_TIMESTAMP type);

  /// Never null: a key that isn't stored gives a model that was never stamped.
  Ref<UserTimeStampModel> GetModel(E_TIMESTAMP type) const;
  Ref<UserTimeStampModel> GetModel(const std::string& key) const;
  List<Ref<UserTimeStampModel>> GetAll() const;

  void Set(const Ref<UserTimeStampEntity>& entity);
  void Update(const Ref<UserTimeStampModel>& model);

private:
  Ref<UserTimeStampRepository> _repository;
};
