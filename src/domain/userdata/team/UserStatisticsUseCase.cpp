/*
 * Lends counters out as models and takes them back: the caller counts on its own copy, and
 * `Update` writes the total over the stored one.
 */
#include "domain/userdata/team/UserStatisticsUseCase.h"

#include "base/App.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/team/UserStatisticsModel.h"
#include "domain/userdata/team/UserStatisticsRepository.h"

UserStatisticsUseCase::UserStatisticsUseCase() : _repository(App::Repository()->Statistics()) {}

Ref<UserStatisticsModel> UserStatisticsUseCase::Get(const std::string& key) const {
  auto entity = _repository->Get(key);
  return entity ? New<UserStatisticsModel>(entity) : New<UserStatisticsModel>(key);
}

void UserStatisticsUseCase::Update(const Ref<UserStatisticsModel>& model) {
  // Stored with an empty key, all nameless counters would share one record.
  if (!model->Key().empty()) _repository->Set(model->ToEntity());
}

void UserStatisticsUseCase::Remove(const std::string& key) { _repository->Remove(key); }

void UserStatisticsUseCase::Clear() { _repository->Clear(); }
