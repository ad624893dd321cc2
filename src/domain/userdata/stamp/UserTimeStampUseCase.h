#pragma once
#include <string>

#include "engine/core/List.h"
#include "master/define/AppEnums.h"

class UserTimeStampModel;
class UserTimeStampRepository;
struct UserTimeStampEntity;

/// Gates what may happen only now and then: take the model, ask `IsTimeAvailable`, and when the action runs, `Stamp`
/// and `Update`.
class UserTimeStampUseCase : public Object {
public:
  explicit UserTimeStampUseCase(Ref<UserTimeStampRepository> repository) : _repository(std::move(repository)) {}

  /// Never null: a key that isn't stored gives a model that was never stamped.
  Ref<UserTimeStampModel> GetModel(E_TIMESTAMP type) const { return GetModel(ToText(type)); }
  Ref<UserTimeStampModel> GetModel(const std::string& key) const;
  List<Ref<UserTimeStampModel>> GetAll() const;

  void Set(const Ref<UserTimeStampEntity>& entity);
  void Update(const Ref<UserTimeStampModel>& model);

private:
  Ref<UserTimeStampRepository> _repository;
};
