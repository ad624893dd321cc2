/*
 * Holds the handlers of the event passes for one battle and passes calls on to them.
 * `InitializeAsync` drops what was held before, builds the handlers and ties write-back to the
 * store's saving and the battle's release. `Start` must come after it, since it reaches only the
 * handlers already in the list.
 */
#include "battle/missions/EventPassManager.h"

#include "battle/missions/EventPassHandler.h"
#include "battle/root/BattleManager.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/mission/UserEventPassUseCase.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "master/define/ItemEnums.h"
#include "master/define/MissionEnums.h"

Task<> EventPassManager::InitializeAsync(Handle<BattleManager> battle, Ref<UserDataModel>) {
  Clear();
  for (auto& model : New<UserEventPassUseCase>()->GetAll()) {
    // Passes of an unknown type give null and are left out, so the loops below need no check.
    if (auto handler = EventPassHandler::Get(model)) _caches.Add(handler);
  }
  _dispose.Add(RepositoryStoreLocal::OnSaving().Subscribe([this] { SaveRepository(); }));
  _dispose.Add(battle->OnReleased().Subscribe([this] {
    // The write must come first: once the list is empty, there is nothing left to write back.
    SaveRepository();
    Clear();
  }));
  co_return;
}

void EventPassManager::Start() {
  for (auto& handler : _caches) handler->Start();
}

void EventPassManager::Clear() {
  // `Get` hands out shared references, so a handler may outlive the list; releasing it ends its
  // listening.
  for (auto& handler : _caches) handler->Release();
  _caches.Clear();
  _dispose.Dispose();
}

void EventPassManager::SaveRepository() {
  for (auto& handler : _caches) handler->UpdateRepository();
}

Ref<EventPassHandler> EventPassManager::Get(int32_t key) const {
  return _caches.Find([&](auto& handler) { return handler->Model()->Key() == key; });
}

List<Ref<EventPassHandler>> EventPassManager::GetByEventType(E_EventPassType passType) const {
  return _caches.Where([&](auto& handler) { return handler->Model()->Data()->EventPassType() == passType; });
}

List<Ref<DataRewardItem>> EventPassManager::GetAscendEventItems() const {
  // The last of its steps may just have been reached, so whether it still earns points doesn't tell.
  auto paid =
      GetByEventType(E_EventPassType::Ascend).Where([](auto& handler) { return handler->Model()->LastGetPoint() > 0; });
  return paid.Select([](auto& handler) {
    auto& pass = *handler->Model();
    return New<DataRewardItem>(E_ItemType::Item, pass.Data()->EventItemId(), pass.LastGetPoint());
  });
}
