/*
 * Fills the saved and uploaded form of the user log from the repository and lists its records
 * again for viewers. Set copies, Update also stamps server and time, and UpdateWithSave also
 * writes to the device.
 */
#include "domain/userdata/log/RepositoryLogStore.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "master/define/AppEnums.h"

void RepositoryLogStore::Set(const Ref<IUserLogRepository>& repository) {
  // Copies are needed because BeginUpload clears the repository's lists right after it has filled
  // a batch from them.
  Item = repository->GetItemAll().Copy();
  Gacha = repository->GetGachaAll().Copy();
  Fusion = repository->GetFusionAll().Copy();
  Simple = repository->GetSimpleAll().Copy();
  Upload = repository->Upload();
  Version = App::AppVersion();
}

void RepositoryLogStore::Update(const Ref<IUserLogRepository>& repository) {
  Set(repository);
  Stamp();
}

void RepositoryLogStore::UpdateWithSave(const Ref<IUserLogRepository>& repository) {
  Update(repository);
  Save();
}

void RepositoryLogStore::ClearWithSave() {
  // Only the records go; an open Upload stays.
  Item = {};
  Gacha = {};
  Fusion = {};
  Simple = {};
  Stamp();
  Save();
}

List<Ref<LogEntityBase>> RepositoryLogStore::GetAll() const {
  List<Ref<LogEntityBase>> all;
  auto add = [&](const auto& records) {
    if (!records) return;
    for (Ref<LogEntityBase> record : records) {
      if (!record) continue;
      // Written into the records themselves, which are shared and not copied.
      record->Server = Server;
      record->Version = Version;
      record->Device = Device;
      all.Add(record);
    }
  };
  add(Item);
  add(Gacha);
  add(Fusion);
  add(Simple);
  return all;
}

void RepositoryLogStore::Stamp() {
  Server = App::Firebase()->Database()->Server();
  ts = App::Ntp()->UnixTimeMs();
  Platform = int32_t(E_OSType::Android);
}
