#pragma once
#include "engine/core/List.h"
#include "engine/core/Subject.h"
#include "engine/core/Task.h"

enum class E_EventPassType : int32_t;
class BattleManager;
class DataRewardItem;
class EventPassHandler;
class UserDataModel;

/// Counts the points of all event passes during one battle scene. Once initialised it writes back whenever the battle
/// saves, and clears itself when the battle is released.
class EventPassManager : public Object {
public:
  /// It has ended when it returns. Nothing counts before `Start`.
  Task<> InitializeAsync(Handle<BattleManager> battle, Ref<UserDataModel> userDataModel);
  void Start();
  void Clear();
  void SaveRepository();

  const List<Ref<EventPassHandler>>& GetAll() const { return _caches; }
  /// Null where there is no such pass.
  Ref<EventPassHandler> Get(int32_t key) const;
  List<Ref<EventPassHandler>> GetByEventType(E_EventPassType passType) const;

  /// What the ascension passes have gained in this battle, which an ascension ends.
  List<Ref<DataRewardItem>> GetAscendEventItems() const;

  /// Nothing raises it at present.
  Observable<>& OnRefresh() { return _subjectRefresh; }

private:
  Subscriptions _dispose;
  List<Ref<EventPassHandler>> _caches;
  Subject<> _subjectRefresh;
};
