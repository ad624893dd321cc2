#include "domain/userdata/log/UserLogRepository.h"

#include "domain/userdata/log/RepositoryLogStore.h"
#include "engine/core/FrameLoop.h"

void UserLogRepository::Set(const Ref<RepositoryLogStore>& store) {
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
  _openRun = {};
}

void UserLogRepository::SaveSoon() {
  if (std::exchange(_isSavePending, true)) return;
  FrameLoop::Post([self = Handle(this)] { self->SavePending(); });
}

void UserLogRepository::SavePending() {
  if (std::exchange(_isSavePending, false)) New<RepositoryLogStore>()->UpdateWithSave(Ref(this));
}
