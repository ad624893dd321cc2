#pragma once
#include "engine/core/List.h"

class UserCharacterUseCase;
class UserTeamModel;
class UserTeamRepository;
struct UserTeamEntity;

/// Turns stored pairs of uids into pairs of heroes, and back.
class UserTeamUseCase : public Object {
public:
  UserTeamUseCase(Ref<UserTeamRepository> repository, Ref<UserCharacterUseCase> characterUseCase)
      : _repository(std::move(repository)), _characterUseCase(std::move(characterUseCase)) {}

  /// Null where there is no such team.
  Ref<UserTeamModel> GetModel(int32_t index) const;
  Ref<UserTeamModel> GetModel(const Ref<UserTeamEntity>& entity) const;
  List<Ref<UserTeamModel>> GetAll() const;
  void Update(const Ref<UserTeamModel>& model);

private:
  Ref<UserTeamRepository> _repository;
  Ref<UserCharacterUseCase> _characterUseCase;
};
