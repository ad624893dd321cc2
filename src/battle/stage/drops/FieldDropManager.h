#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Node.h"

class DataItem;
class DataWorld;
class GoDropItem;
class GoDropItemIcon;
class PoolTransform;
class Prefab;
struct UserTreasureEntity;

/// Puts coins, pick-ups and treasures on the field, sends them to the control hero, and tells what has arrived. It
/// grants nothing itself.
class FieldDropManager : public Object {
public:
  FieldDropManager();
  ~FieldDropManager() override;
  Task<> InitializeAsync(int32_t healItemDropProb, Ref<DataWorld> world);

  /// A coin of a custom event is neither tracked nor told of: the caller listens to it.
  Handle<GoDropItem> DropCoin(Vec3 position, bool isCustomEvent = false);
  /// Empty where the field was cleared while the icon loaded.
  Task<Handle<GoDropItem>> DropBattleFieldItemAsync(Vec3 position, int32_t itemId);
  /// In the boss rush it is picked up at once.
  Task<> DropTreasureAsync(Vec3 position, Ref<UserTreasureEntity> treasure);

  /// Sends all that lies there now.
  void MoveToPlayerOnce();
  // The same, and for good the new drops of these kinds.
  void MoveToPlayer();
  void MoveToPlayerCoin();
  void MoveToPlayerCoinTreasure();
  /// Also those whose icon hasn't come yet: the stage ends, and counts them up.
  void PickUpTreasures();
  /// At once, however far they still have to fly.
  void PickUpCoins();
  /// Tells of them now, and lets them fly on for the eye.
  void CountCoins();

  /// Those that the hero will still get.
  const List<Ref<UserTreasureEntity>>& Treasures() const { return _treasures; }
  bool IsExistFieldDrop() const { return !_caches.empty(); }
  int32_t FieldDropCount() const { return _caches.Count(); }
  int32_t GetCount(int32_t itemId) const;
  /// The tracked drops are lost.
  void Clear();

  Observable<>& OnGetCoin() { return _subjectGetCoin; }
  /// Nothing raises it: healing comes as a pick-up.
  Observable<>& OnGetHeal() { return _subjectGetHeal; }
  Observable<Ref<DataItem>>& OnGetBattleFieldItem() { return _subjectGetBattleFieldItem; }
  Observable<Ref<UserTreasureEntity>>& OnGetTreasure() { return _subjectGetTreasure; }
  /// The last tracked drop has been picked up.
  Observable<>& OnDropGetComplete() { return _subjectComplete; }

private:
  Handle<GoDropItemIcon> MakeIconDrop(Vec3 position) const;
  void Track(Handle<GoDropItemIcon> drop, bool flies, std::function<void()> tell);

  Ref<PoolTransform> _poolCoin;
  Ref<Prefab> _dropItemPrefab;
  static bool IsCoin(const Handle<GoDropItem>& drop);

  List<Handle<GoDropItem>> _caches, _countedCoins;
  List<Ref<UserTreasureEntity>> _treasures;
  int32_t _clearCount = 0;  // by which a drop notices that its stage has gone while its icon loaded
  bool _moveToPlayer = false, _moveToPlayerCoinOnly = false, _moveToPlayerTreasureOnly = false;

  Subject<> _subjectGetCoin, _subjectGetHeal, _subjectComplete;
  Subject<Ref<DataItem>> _subjectGetBattleFieldItem;
  Subject<Ref<UserTreasureEntity>> _subjectGetTreasure;
};
