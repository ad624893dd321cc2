/*
 * Creates drops, keeps them in _caches until they are picked up, and turns each pick-up into the
 * event of its kind. InitializeAsync must have finished before anything falls, as it provides the
 * coin pool and the prefab. Picked coins go back to the pool, whereas icon drops are copies that
 * get destroyed. Since icons load asynchronously, _clearCount and _treasures tell after the wait
 * whether a drop is still wanted.
 */
#include "battle/stage/drops/FieldDropManager.h"

#include "base/App.h"
#include "base/scene/PoolTransform.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/drops/GoDropItem.h"
#include "battle/stage/drops/GoDropItemIcon.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataTreasure.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/assets/IAssetLoader.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"

FieldDropManager::FieldDropManager() = default;
FieldDropManager::~FieldDropManager() = default;

Task<> FieldDropManager::InitializeAsync(int32_t, Ref<DataWorld> world) {
  bool isDefence = world->WorldType() == E_WorldType::Defence;
  auto coin = co_await App::Loader()->LoadAsync<Prefab>(isDefence ? "FieldScoreDefence" : "Coin");
  _poolCoin = New<PoolTransform>(&coin->Template());
  _dropItemPrefab = co_await App::Loader()->LoadAsync<Prefab>("DropItem");
  co_await _poolCoin->PreloadAsync(10, 5);
}

Handle<GoDropItem> FieldDropManager::DropCoin(Vec3 position, bool isCustomEvent) {
  auto node = _poolCoin->Rent();
  if (!node) return nullptr;
  node->SetPosition(position);
  auto coin = node->Get<GoDropItem>();
  if (!isCustomEvent) _caches.Add(coin);
  // Listens for a single pick-up only: the coin goes back to the pool, and a lasting subscription
  // would pile up with each reuse.
  coin->OnGet().SubscribeOnce(this, [this, isCustomEvent](Handle<GoDropItem> picked) {
    _poolCoin->Return(&picked->GetNode());
    if (isCustomEvent) return;
    _caches.Remove(picked);
    // A coin that CountCoins has already told of is just struck off the list, so it isn't told of
    // twice.
    if (!_countedCoins.Remove(picked)) _subjectGetCoin.Send();
    if (_caches.empty()) _subjectComplete.Send();
  });
  // Comes after the position and the listener are set, because enabling can start the throw, which
  // begins from where the node stands.
  node->SetActive(true);
  if (_moveToPlayer || _moveToPlayerCoinOnly) coin->MoveToPlayerAsync().Forget();
  return coin;
}

Task<Handle<GoDropItem>> FieldDropManager::DropBattleFieldItemAsync(Vec3 position, int32_t itemId) {
  // Clear raises the counter, so a difference after loading means that the field this item was
  // meant for is gone.
  int32_t stage = _clearCount;
  auto item = New<DataItem>(itemId, 0);
  co_await item->LoadIconAsync();
  if (stage != _clearCount) co_return nullptr;

  auto drop = MakeIconDrop(position);
  drop->Initialize(item);
  Track(drop, _moveToPlayer, [this, itemId] { _subjectGetBattleFieldItem.Send(New<DataItem>(itemId, 0)); });
  co_return drop;
}

Task<> FieldDropManager::DropTreasureAsync(Vec3 position, Ref<UserTreasureEntity> treasure) {
  if (BattleManager::Instance()->IsBossRushMode()) co_return _subjectGetTreasure.Send(treasure);

  // Entered before the icon loads, so that PickUpTreasures can also award a treasure which has no
  // drop on the field yet.
  _treasures.Add(treasure);
  bool isItem = E_ItemType(treasure->ItemType) == E_ItemType::Item;
  auto item = isItem ? New<DataItem>(treasure->ItemId, treasure->ItemValue) : nullptr;
  auto box = isItem ? nullptr : New<DataTreasure>(treasure);
  co_await (isItem ? item->LoadIconAsync() : box->LoadIconAsync());
  if (!_treasures.Contains(treasure)) co_return;  // picked up or lost without it

  auto drop = MakeIconDrop(position);
  if (isItem) {
    drop->Initialize(item);
  } else {
    drop->Initialize(box);
  }
  // The treasure leaves the list before it is told of, so listeners find in Treasures() only those
  // still to come.
  Track(drop, _moveToPlayer || _moveToPlayerTreasureOnly, [this, treasure] {
    _treasures.Remove(treasure);
    _subjectGetTreasure.Send(treasure);
  });
}

Handle<GoDropItemIcon> FieldDropManager::MakeIconDrop(Vec3 position) const {
  auto node = _dropItemPrefab->CopyTo(Scenes::Active()->Top());
  node->SetPosition(position);
  return node->Get<GoDropItemIcon>();
}

void FieldDropManager::Track(Handle<GoDropItemIcon> drop, bool flies, std::function<void()> tell) {
  _caches.Add(drop);
  if (flies) drop->MoveToPlayerAsync().Forget();
  drop->OnGet().SubscribeOnce(this, [this, tell = std::move(tell)](Handle<GoDropItem> picked) {
    // Told before the completion event, so whoever waits for the last drop has already heard what
    // it was.
    tell();
    _caches.Remove(picked);
    if (picked) picked->GetNode().Destroy();
    if (_caches.empty()) _subjectComplete.Send();
  });
  // Its icon has had its time. One that waited for it any longer could never be picked up.
  if (!drop->IsThrown()) drop->Play();
}

void FieldDropManager::MoveToPlayer() {
  _moveToPlayer = true;
  MoveToPlayerOnce();
}

// Everything on the field is sent, whatever its kind; the flag narrows only the drops that fall
// later.
void FieldDropManager::MoveToPlayerCoin() {
  _moveToPlayerCoinOnly = true;
  MoveToPlayerOnce();
}

void FieldDropManager::MoveToPlayerCoinTreasure() {
  _moveToPlayerTreasureOnly = true;
  MoveToPlayerCoin();
}

void FieldDropManager::MoveToPlayerOnce() {
  // Needs no copy of the list: MoveToPlayerAsync waits at least a frame before it flies, so no
  // drop leaves _caches within this loop.
  for (auto& drop : _caches) {
    if (drop) drop->MoveToPlayerAsync().Forget();
  }
}

void FieldDropManager::PickUpTreasures() {
  // Works on a copy, since a pick-up takes the drop out of _caches.
  for (auto& drop : _caches.Copy()) {
    auto* icon = dynamic_cast<GoDropItemIcon*>(drop.get());
    if (icon && !icon->IsPickUp()) icon->PickUp();
  }
  // Tells of the treasures that no pick-up has removed. The list is emptied first, so an icon that
  // finishes loading later finds its treasure missing and makes no drop.
  for (auto& unseen : std::exchange(_treasures, {})) _subjectGetTreasure.Send(unseen);
}

void FieldDropManager::PickUpCoins() {
  for (auto& drop : _caches.Copy()) {
    if (IsCoin(drop)) drop->PickUp();
  }
}

// With three coins in flight this tells of three at once, and their arrival then tells of none. A
// second call skips them, and only new coins are added.
void FieldDropManager::CountCoins() {
  for (auto& drop : _caches.Copy()) {
    if (!IsCoin(drop) || _countedCoins.Contains(drop)) continue;
    _countedCoins.Add(drop);
    _subjectGetCoin.Send();
  }
}

bool FieldDropManager::IsCoin(const Handle<GoDropItem>& drop) {
  return drop && !dynamic_cast<GoDropItemIcon*>(drop.get());
}

int32_t FieldDropManager::GetCount(int32_t itemId) const {
  return int32_t(std::ranges::count_if(_caches.Items(), [&](auto& drop) {
    auto* icon = dynamic_cast<GoDropItemIcon*>(drop.get());
    // An icon drop that carries no DataItem isn't counted.
    return icon && icon->DataItem() && icon->DataItem()->ItemId() == itemId;
  }));
}

void FieldDropManager::Clear() {
  // Makes pick-ups that are still loading give up; emptying _treasures does the same for
  // treasures.
  ++_clearCount;
  _treasures.Clear();
  _countedCoins.Clear();
  // The list is swapped out before the nodes are destroyed, so nothing that happens meanwhile can
  // disturb the loop. No completion event is sent, and coins of custom events stay, as they aren't
  // in the list.
  for (auto& drop : std::exchange(_caches, {})) {
    if (drop) drop->GetNode().Destroy();
  }
}
