/*
 * Creates, finds and removes the player's missions, joining each stored record with its master row
 * to form a model. The repository hands out copies, so a changed model leaves the store as it was
 * until Update writes it back.
 */
#include "domain/userdata/mission/UserMissionUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/mission/DataMission.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "master/define/MissionEnums.h"
#include "master/mission/MissionMaster.h"

namespace {

// A mission whose row is gone still gets a model, but without data. GetAll leaves such models out,
// while GetModel returns them.
Ref<UserMissionModel> MissionModelOf(const Ref<UserMissionEntity>& entity) {
  auto row = MissionMaster::Get(entity->MissionId);
  return New<UserMissionModel>(entity, row ? New<DataMission>(row) : nullptr);
}

}  // namespace

UserMissionUseCase::UserMissionUseCase() : _repository(App::Repository()->Mission()) {}

List<Ref<UserMissionModel>> UserMissionUseCase::GetAll() const {
  List<Ref<UserMissionModel>> missions;
  for (auto& entity : _repository->GetAll()) {
    if (auto mission = MissionModelOf(entity); mission->Data()) missions.Add(mission);
  }
  return missions;
}

Ref<UserMissionModel> UserMissionUseCase::GetModel(int32_t missionId) const {
  auto entity = _repository->Get(missionId);
  return entity ? MissionModelOf(entity) : nullptr;
}

Ref<UserMissionModel> UserMissionUseCase::GetNext(const Ref<UserMissionModel>& model) const {
  const Ref<DataMission>& before = model->Data();
  if (!before) return nullptr;

  // Searches only the missions the player has: index 2 follows index 1 of the same group and
  // category. Null can thus mean that the next one exists but isn't stored.
  for (auto& entity : _repository->GetAll()) {
    auto row = MissionMaster::Get(entity->MissionId);
    bool follows = row && row->Group == before->Master()->Group && row->index == before->Index() + 1 &&
                   ParseEnum<E_MissionCategory>(row->Category) == before->Category();
    if (follows) return MissionModelOf(entity);
  }
  return nullptr;
}

bool UserMissionUseCase::Add(int32_t missionId) {
  auto entity = New<UserMissionEntity>();
  entity->MissionId = missionId;
  // Stored as UTC ticks because the model reads the field back that way.
  entity->CreateTimeStamp = App::Ntp()->UtcNow().Ticks();
  return _repository->Add(entity);
}

// The repository removes by mission id alone, so a model with outdated progress works too.
bool UserMissionUseCase::Remove(const Ref<UserMissionModel>& model) { return _repository->Remove(model->ToEntity()); }

void UserMissionUseCase::Set(const Ref<UserMissionEntity>& entity) { _repository->Set(entity); }

void UserMissionUseCase::Update(const Ref<UserMissionModel>& model) { Set(model->ToEntity()); }
