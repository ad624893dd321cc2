#include "domain/userdata/log/UserLogRepository.h"

#include "domain/userdata/log/RepositoryLogStore.h"
#include "engine/core/FrameLoop.h"

void UserLogRepository::Set(const Ref<RepositoryLogStore>& store) {
  _uploads.clear();
  Set(store->Fusion);
  Set(store->Item);
  Set(store->Gacha);
  Set(store->Simple);
}

int32_t UserLogRepository::GetLogCount() const {
  return _entitiesGacha.Count() + _entitiesItem.Count() + _entitiesFusion.Count() + _entitiesDefault.Count();
}

void UserLogRepository::Clear() {
  _entitiesGacha.Clear();
  _entitiesItem.Clear();
  _entitiesDefault.Clear();
  _entitiesFusion.Clear();
  _uploads.clear();
  _openRun = {};
}

Ref<RepositoryLogStore> UserLogRepository::BeginUpload() {
  auto uploads = std::exchange(_uploads, {});
  auto batch = New<RepositoryLogStore>();
  batch->Update(Ref(this));
  Clear();
  _uploads = std::move(uploads);
  _uploads.push_back(batch);
  return batch;
}

void UserLogRepository::EndUpload(const Ref<RepositoryLogStore>& batch, bool isDone) {
  if (std::erase(_uploads, batch) == 0) return;  // the player has gone, or has read them from the device since
  if (isDone) return New<RepositoryLogStore>()->UpdateWithSave(Ref(this));
  batch->Add(*this);
  Set(batch->Fusion);
  Set(batch->Item);
  Set(batch->Gacha);
  Set(batch->Simple);
}

void UserLogRepository::SaveSoon() {
  if (std::exchange(_isSavePending, true)) return;
  FrameLoop::Post([self = Handle(this)] { self->SavePending(); });
}

void UserLogRepository::SavePending() {
  if (std::exchange(_isSavePending, false)) New<RepositoryLogStore>()->UpdateWithSave(Ref(this));
}
