#pragma once
#include "domain/cloud/remote/DataRemoteGiftEntity.h"
#include "engine/core/Subject.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;

/// The mailbox: the operators' gifts for this player and for all of the server, each id once, in the order of their
/// arrival. Which of them are opened stands in the player's save.
class GiftManager : public Object {
public:
  /// Begins anew, switched off, without gifts and without subscribers of `OnGift`.
  void Initialize(Ref<SDKFirebaseDatabase> db);
  void Start() { On(); }
  void On();
  void Off() { _listeners.clear(); }
  void ReleaseEvent() { Off(); }

  const List<Ref<DataRemoteGiftEntity>>& Gifts() const { return _gifts; }
  Observable<Ref<DataRemoteGiftEntity>>& OnGift() { return _subjectGift; }
  /// With the gift's id.
  Observable<std::string>& OnGiftRemove() { return _subjectGiftRemove; }

private:
  DatabaseQuery::Handler With(void (GiftManager::*handle)(const Ref<DataRemoteGiftEntity>&));
  bool Holds(const Ref<DataRemoteGiftEntity>& gift) const;
  void Add(const Ref<DataRemoteGiftEntity>& gift);
  void Remove(const Ref<DataRemoteGiftEntity>& gift);
  void Replace(const Ref<DataRemoteGiftEntity>& gift);

  std::optional<DatabaseReference> _root, _rootAll;
  std::vector<Ref<DatabaseListener>> _listeners;
  List<Ref<DataRemoteGiftEntity>> _gifts;
  Subject<Ref<DataRemoteGiftEntity>> _subjectGift;
  Subject<std::string> _subjectGiftRemove;
};
