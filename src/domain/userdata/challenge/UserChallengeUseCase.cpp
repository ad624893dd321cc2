/*
 * Opens challenge towers for the player and joins their progress with the table rows. `GetAll`
 * first stores a record for each due challenge that lacks one, then builds models from everything
 * stored. The opening time in the record is kept from then on and goes into the challenge's data
 * together with the account's creation time.
 */
#include "domain/userdata/challenge/UserChallengeUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/world/DataChallenge.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/challenge/UserChallengeModel.h"
#include "domain/userdata/challenge/UserChallengeRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "framework/time/TimeUtility.h"
#include "master/mode/ChallengeBattleMaster.h"

namespace {

Ref<UserChallengeEntity> NewChallenge(int32_t key, int64_t now) {
  auto entity = New<UserChallengeEntity>();
  entity->Key = key;
  entity->Create = now;
  return entity;
}

// A limit of 0 or less is open, and both limits are included: from 100 to 200, times 100 and 200
// are due and 201 isn't.
bool IsChallengeDue(const ChallengeBattleMaster& row, int64_t now) {
  return (row.Start <= 0 || row.Start <= now) && (row.End <= 0 || now <= row.End);
}

}  // namespace

UserChallengeUseCase::UserChallengeUseCase(Ref<UserDataModel> user)
    : _user(std::move(user)), _repository(App::Repository()->Challenge()) {}

List<Ref<UserChallengeModel>> UserChallengeUseCase::GetAll(int64_t currentUnixTimeSec) {
  for (auto& row : ChallengeBattleMaster::GetList()) {
    // The check for a record keeps a later call from setting the opening time anew and losing the
    // stage.
    if (IsChallengeDue(*row, currentUnixTimeSec) && !_repository->Get(row->Key)) {
      Set(NewChallenge(row->Key, currentUnixTimeSec));
    }
  }

  List<Ref<UserChallengeModel>> challenges;
  for (auto& entity : _repository->GetAll()) {
    if (auto challenge = GetModel(entity->Key)) challenges.Add(challenge);
  }
  return challenges;
}

Ref<UserChallengeModel> UserChallengeUseCase::GetModel(int32_t key) const {
  auto row = ChallengeBattleMaster::Get(key);
  if (!row) return nullptr;

  auto entity = _repository->Get(key);
  // Until such a record is stored, each call starts it again at the present time.
  if (!entity) entity = NewChallenge(key, App::Ntp()->UnixTime());
  // The account's time is in milliseconds, while the opening time is in seconds, so it is
  // converted to match.
  int64_t accountCreated = TimeUtility::ConvertUnixMsToSec(_user->CreateTs());
  return New<UserChallengeModel>(entity, New<DataChallenge>(row, accountCreated, entity->Create));
}

void UserChallengeUseCase::Set(const Ref<UserChallengeEntity>& entity) { _repository->Set(entity); }

// Storing also notifies the repository's `OnUpdate` listeners, as does opening a challenge in
// `GetAll`.
void UserChallengeUseCase::Update(const Ref<UserChallengeModel>& model) { Set(model->ToEntity()); }
