/*
 * Mirrors two nodes of the database, one under the player's uid and one shared by all, in a single
 * list and tells subscribers of arrivals and removals. `With` decodes each child before a handler
 * sees it. `Initialize` must come before `On`, which does nothing without the nodes.
 */
#include "domain/cloud/social/GiftManager.h"

#include "base/device/UserAccount.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "engine/core/Log.h"

void GiftManager::Initialize(Ref<SDKFirebaseDatabase> db) {
  ReleaseEvent();
  _root = db->GetCollection("gift").Child(UserAccount::Load()->Uid);
  _rootAll = db->GetCollection("gift_all");
  _gifts.Clear();
  _subjectGift.Close();
}

void GiftManager::On() {
  // A second call adds no second set of listeners. `Off` keeps the gifts, so children reported
  // again after it are dropped by their id in `Add`.
  if (!_root || !_listeners.empty()) return;
  _listeners = {_root->OnChildAdded(With(&GiftManager::Add)), _root->OnChildRemoved(With(&GiftManager::Remove)),
                _rootAll->OnChildAdded(With(&GiftManager::Add)), _rootAll->OnChildRemoved(With(&GiftManager::Remove)),
                _rootAll->OnChildChanged(With(&GiftManager::Replace))};
}

/// A listener that hands on each child as a gift, and drops those that are none or can't be granted.
DatabaseQuery::Handler GiftManager::With(void (GiftManager::*handle)(const Ref<DataRemoteGiftEntity>&)) {
  return [this, handle](const DatabaseSnapshot& child) {
    Ref<DataRemoteGiftEntity> gift;
    try {
      gift = New<DataRemoteGiftEntity>(SDKFirebaseDatabase::Decode<DataRemoteGiftEntity::DTO>(child));
    } catch (const std::exception& error) {
      return LogWarning(error.what());
    }
    (this->*handle)(gift);
  };
}

bool GiftManager::Holds(const Ref<DataRemoteGiftEntity>& gift) const {
  return bool(_gifts.Find([&](auto& held) { return held->GiftId() == gift->GiftId(); }));
}

void GiftManager::Add(const Ref<DataRemoteGiftEntity>& gift) {
  if (Holds(gift)) return;
  _gifts.Add(gift);
  _subjectGift.Send(gift);
}

void GiftManager::Remove(const Ref<DataRemoteGiftEntity>& gift) {
  _gifts.RemoveIf([&](auto& held) { return held->GiftId() == gift->GiftId(); });
  _subjectGiftRemove.Send(gift->GiftId());
}

void GiftManager::Replace(const Ref<DataRemoteGiftEntity>& gift) {
  if (!Holds(gift)) return;
  // The old gift must go first, or `Add` would drop the new one as a duplicate. The new one thus
  // moves to the end of the list.
  Remove(gift);
  Add(gift);
}
