/*
 * Keeps the records that wait for upload and writes them to the device. BeginUpload moves them
 * into a batch, which stays in _upload until EndUpload lets it go.
 */
#include "domain/userdata/log/UserLogRepository.h"

#include "domain/userdata/log/RepositoryLogStore.h"
#include "engine/core/FrameLoop.h"

void UserLogRepository::Set(const Ref<RepositoryLogStore>& store) {
  _upload = store->Upload;
  Set(store->Fusion);
  Set(store->Item);
  Set(store->Gacha);
  Set(store->Simple);
}

int32_t UserLogRepository::GetLogCount() const {
  // A batch under way still counts until EndUpload.
  return _entitiesGacha.Count() + _entitiesItem.Count() + _entitiesFusion.Count() + _entitiesDefault.Count() +
         (_upload ? _upload->GetAll().Count() : 0);
}

void UserLogRepository::Clear() {
  _entitiesGacha.Clear();
  _entitiesItem.Clear();
  _entitiesDefault.Clear();
  _entitiesFusion.Clear();
  _upload = nullptr;
  _openRun = {};
}

Ref<RepositoryLogStore> UserLogRepository::BeginUpload(std::string newKey) {
  // An unfinished batch keeps its old key, and the new one is dropped.
  if (_upload) return _upload;
  auto batch = New<RepositoryLogStore>();
  // Must come before Clear, which empties the lists and also resets _upload; that is why _upload
  // is set afterwards.
  batch->Update(Ref(this));
  batch->Key = std::move(newKey);
  Clear();
  _upload = batch;
  Save();
  return batch;
}

bool UserLogRepository::EndUpload(const Ref<RepositoryLogStore>& batch) {
  if (_upload != batch) return false;
  _upload = nullptr;
  Save();
  return true;
}

void UserLogRepository::SaveSoon() {
  if (std::exchange(_isSavePending, true)) return;
  FrameLoop::Post([self = Handle(this)] { self->SavePending(); });
}

void UserLogRepository::SavePending() {
  // A Save in between has already lowered the flag, so the posted call then writes nothing.
  if (_isSavePending) Save();
}

void UserLogRepository::Save() {
  _isSavePending = false;
  New<RepositoryLogStore>()->UpdateWithSave(Ref(this));
}
