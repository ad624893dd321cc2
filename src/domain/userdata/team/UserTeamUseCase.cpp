/*
 * Joins the team store with the hero use case: reading resolves each stored uid to a hero model,
 * and updating writes back only the number and uids. New heroes in a team model stay unknown to
 * the store until `Update`.
 */
#include "domain/userdata/team/UserTeamUseCase.h"

#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/team/UserTeamModel.h"
#include "domain/userdata/team/UserTeamRepository.h"

// An unknown number passes a null entity on, which the overload below answers with null.
Ref<UserTeamModel> UserTeamUseCase::GetModel(int32_t index) const { return GetModel(_repository->Get(index)); }

Ref<UserTeamModel> UserTeamUseCase::GetModel(const Ref<UserTeamEntity>& entity) const {
  if (!entity) return nullptr;
  return New<UserTeamModel>(entity->Index, _characterUseCase->GetModel(entity->Main),
                            _characterUseCase->GetModel(entity->Sub));
}

List<Ref<UserTeamModel>> UserTeamUseCase::GetAll() const {
  List<Ref<UserTeamModel>> models;
  for (auto& entity : _repository->GetAll()) models.Add(GetModel(entity));
  return models;
}

void UserTeamUseCase::Update(const Ref<UserTeamModel>& model) { _repository->Set(model->ToEntity()); }
