#pragma once
#include "domain/userdata/log/LogEntities.h"

struct RepositoryLogStore;

/// The log records that haven't been uploaded yet, each kind in the order of its arrival. With no line for days only
/// the latest stay: all of them are written to the device with each new one, and no server would take more at once.
class UserLogRepository : public Object {
public:
  static constexpr int32_t MostOfAKind = 2000;

  const List<Ref<UserLogGachaEntity>>& GetGachaAll() const { return _entitiesGacha; }
  const List<Ref<UserLogItemEntity>>& GetItemAll() const { return _entitiesItem; }
  const List<Ref<UserLogFusionEntity>>& GetFusionAll() const { return _entitiesFusion; }
  const List<Ref<UserLogEntity>>& GetSimpleAll() const { return _entitiesDefault; }

  /// Replaces the records of this kind.
  template <class Entity>
  void Set(const List<Ref<Entity>>& entities) {
    const int32_t surplus = entities ? entities.Count() - MostOfAKind : 0;
    int32_t place = 0;
    ListOf(static_cast<Entity*>(nullptr)) =
        entities ? entities.Where([&](auto& entity) { return place++ >= surplus && entity; }) : List<Ref<Entity>>();
  }
  template <class Entity>
  void Add(const Ref<Entity>& entity) {
    auto& list = ListOf(entity.get());
    if (list.Count() >= MostOfAKind) list.RemoveAt(0);
    list.Add(entity);
  }
  template <class Entity>
  void Remove(const Ref<Entity>& entity) {
    ListOf(entity.get()).Remove(entity);
  }

  /// Replaces those of all kinds.
  void Set(const Ref<RepositoryLogStore>& store);
  bool Any() const { return GetLogCount() > 0; }
  int32_t GetLogCount() const;
  void Clear();

  /// The batch that goes up next: the last one, where nobody knows whether it has arrived, else all records under the
  /// new key. The device has it before it is sent, so that after a kill it goes to the same place.
  Ref<RepositoryLogStore> BeginUpload(std::string newKey);
  /// It isn't sent any more. False where the player has gone since, or has read it from the device.
  bool EndUpload(const Ref<RepositoryLogStore>& batch);
  /// Null where none is open.
  const Ref<RepositoryLogStore>& Upload() const { return _upload; }

  /// Writes the device's copy with the next frame, once for all who ask until then.
  void SaveSoon();
  /// Writes it now, if anybody has asked.
  void SavePending();

  /// Repeated uses that aren't among the records yet.
  struct UseRun {
    Ref<UserLogItemEntity> First, Last;
    int32_t Length = 0;
    int64_t Key = -1;
  };
  UseRun& OpenRun() { return _openRun; }

private:
  void Save();

  List<Ref<UserLogGachaEntity>>& ListOf(UserLogGachaEntity*) { return _entitiesGacha; }
  List<Ref<UserLogItemEntity>>& ListOf(UserLogItemEntity*) { return _entitiesItem; }
  List<Ref<UserLogFusionEntity>>& ListOf(UserLogFusionEntity*) { return _entitiesFusion; }
  List<Ref<UserLogEntity>>& ListOf(UserLogEntity*) { return _entitiesDefault; }

  List<Ref<UserLogGachaEntity>> _entitiesGacha;
  List<Ref<UserLogItemEntity>> _entitiesItem;
  List<Ref<UserLogFusionEntity>> _entitiesFusion;
  List<Ref<UserLogEntity>> _entitiesDefault;
  Ref<RepositoryLogStore> _upload;
  UseRun _openRun;
  bool _isSavePending = false;
};

using IUserLogRepository = UserLogRepository;
