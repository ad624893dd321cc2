/*
 * Describes one reward and turns a closed chest into its content. A `Treasure` carries a chest
 * group's id in place of an item id; OpenChest draws from that group, and InitTreasure overwrites
 * id, kind, amount and seed with the result. The chest entity can stay beside the content and then
 * supplies name and description, while a separate flag tells whether the box is shown. ItemFormOf
 * decides for names, icons and log counts whether a reward can be treated as an item.
 */
#include "domain/data/reward/DataRewardItem.h"

#include "domain/data/reward/DataItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/Item.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "framework/util/SeedRandom.h"
#include "master/define/ConstExtension.h"
#include "master/define/ItemEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/item/EquipMaster.h"
#include "master/item/RewardMaster.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/shop/MonthlyFeeMaster.h"
#include "master/text/Localize.h"

namespace {
/// The item under which a reward is shown; nothing for kinds with descriptors of their own.
std::optional<int32_t> ItemFormOf(E_ItemType type, int32_t itemId) {
  // Only an `Item` is known by its own id. A currency gets its item id from the kind alone, and 0
  // from the conversion means that there is no item form.
  if (type == E_ItemType::Item) return itemId;
  const int32_t currency = ConstExtension::ConvertItemId(type);
  return currency != 0 ? std::optional(currency) : std::nullopt;
}

/// What so many units are worth at the stage where the player stands. Before a login nobody knows.
int64_t CoinsOfStage(int64_t count) {
  auto user = PlaySession::CurrentUser();
  if (!user || user->LastWorld() < 1) return count;
  // The division comes before the last multiplication to round down to whole tens: a base of 37
  // and a count of 3 make 111, then 11, then 110.
  return DataWorld::GetBaseCoin(user->LastWorld(), user->LastStageIndex()) * count / 10 * 10;
}
}  // namespace

DataRewardItem::DataRewardItem(int32_t id, E_ItemType type, int64_t value, int32_t seed)
    : _itemId(id), _itemType(type), _itemValue(value), _seed(seed) {
  // A closed chest gets an entity with just its group id, which is enough for Name and Desc to
  // find the box's texts before anything is drawn.
  if (!IsClosedChest()) return;
  _treasureData = New<UserTreasureEntity>();
  _treasureData->TreasureId = id;
  _isShowTreasure = true;
}

DataRewardItem::DataRewardItem(const Ref<RewardMaster>& reward)
    : DataRewardItem(reward->TargetId, ConstExtension::ConvertItemType(reward->ItemType), reward->Count) {
  // Worked out once, here: the amount does not follow when the player later reaches another stage.
  if (_itemType == E_ItemType::CoinStage) _itemValue = CoinsOfStage(reward->Count);
}

DataRewardItem::DataRewardItem(const Ref<UserTreasureEntity>& treasure, bool showTreasure)
    : _itemType(E_ItemType::Treasure) {
  InitTreasure(treasure);
  // Has to come after InitTreasure, which turns the flag on for content with a box and would
  // override the caller's choice.
  _isShowTreasure = showTreasure;
}

bool DataRewardItem::IsClosedChest() const { return _itemType == E_ItemType::Treasure; }

// Opening replaces the kind, so a second call does nothing unless the content is itself a
// `Treasure`. If the draw gives null, the chest stays closed.
void DataRewardItem::OpenChest(const Ref<SeedRandom>& random) {
  if (IsClosedChest()) InitTreasure(TreasureGenerateSystem::GenerateByGroupId(_itemId, Ref<IRandom>(random)));
}

void DataRewardItem::InitTreasure(const Ref<UserTreasureEntity>& treasure) {
  if (!treasure) return;
  _itemId = treasure->ItemId;
  _itemType = E_ItemType(treasure->ItemType);
  _itemValue = treasure->ItemValue;
  _seed = treasure->Seed;
  // Content with no box id has taken over the values by now, but leaves the chest entity and the
  // flag as they were.
  if (treasure->TreasureId == 0) return;
  _treasureData = treasure;
  _isShowTreasure = true;
}

bool DataRewardItem::IsInTables() const {
  switch (_itemType) {
    case E_ItemType::Equip: return bool(EquipMaster::Get(_itemId));
    case E_ItemType::Character: return bool(HeroMaster::Get(_itemId));
    case E_ItemType::MonthlyFee: return bool(MonthlyFeeMaster::Get(_itemId));
    // Here the id names a group, so one row in that group is enough.
    case E_ItemType::Treasure: return !TreasureGroupMaster::By<&TreasureGroupMaster::GroupKey>(_itemId).empty();
    default: return true;
  }
}

std::string DataRewardItem::Name() const {
  // The box's name wins for as long as there is a chest entity, even after opening or
  // HideTreasure. The flag plays no part.
  if (_treasureData) return Localize::Get("TreasureName_" + std::to_string(_treasureData->TreasureId));
  auto item = ConvertDataItem();
  return item ? item->Name() : "Unknown";
}

std::string DataRewardItem::Desc() const {
  if (_treasureData) return Localize::Get("TreasureDesc_" + std::to_string(_treasureData->TreasureId));
  auto item = ConvertDataItem();
  return item ? item->Desc() : "Unknown";
}

Ref<DataItem> DataRewardItem::ConvertDataItem() const {
  auto itemId = ItemFormOf(_itemType, _itemId);
  return itemId ? New<DataItem>(*itemId, _itemValue) : nullptr;
}

bool DataRewardItem::IsItemForIcon() const { return ItemFormOf(_itemType, _itemId).has_value(); }

Ref<Item> DataRewardItem::ToLogItem(const Ref<UserItemUseCase>& usecase,
                                    const Ref<UserMainSkillUseCase>& skillUseCase) const {
  int64_t held = 0;
  if (_itemType == E_ItemType::Equip) {
    // Equipment is logged with its uid in place of a count, so SetRewardedUid has to come first;
    // until then this is 0.
    held = _uidForRewarded;
  } else if (_itemType == E_ItemType::Skill && skillUseCase) {
    if (auto skill = skillUseCase->GetModel(_itemId)) held = skill->CardCount();
  } else if (usecase) {
    held = usecase->GetHasCount(ConvertDataItem());
  }
  return New<Item>(int32_t(_itemType), _itemId, _itemValue, held);
}
