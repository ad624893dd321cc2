/*
 * Rolls whether a pick-up falls, draws which one, and converts between drop rows, items and types.
 * The roll and the draw are separate calls that both filter rows by the hero's hit points, but
 * only the draw looks at limits and cooldowns, so it can still give null after a successful roll.
 * Each draw is recorded by row id in two maps, with cooldowns measured in the play time of the
 * session.
 */
#include "domain/data/drop/DataBattleFieldDrop.h"

#include "base/App.h"
#include "domain/data/reward/DataItem.h"
#include "domain/session/PlaySession.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "framework/util/SharedRandom.h"
#include "framework/util/WeightedChoice.h"
#include "master/define/E_BattleFieldDropType.h"
#include "master/item/BattleFieldDropMaster.h"
#include "master/item/ItemMaster.h"

namespace {
struct PickUpItem {
  E_BattleFieldDropType Type;
  int32_t ItemId;
};

// Searched by type in ConvertItem and by item id in ConvertType. The first match wins, so a type
// or an id that is listed twice would not convert back to itself.
constexpr PickUpItem PickUpItems[] = {{E_BattleFieldDropType::Heal, 10001},    {E_BattleFieldDropType::Boom, 10002},
                                      {E_BattleFieldDropType::Magnet, 10003},  {E_BattleFieldDropType::BigCoin, 10004},
                                      {E_BattleFieldDropType::Freeze, 10005},  {E_BattleFieldDropType::Mana, 10006},
                                      {E_BattleFieldDropType::Thunder, 10007}, {E_BattleFieldDropType::Star, 10008}};

float PlayTimeOfBattle() { return App::Session() ? App::Session()->PlayTime() : 0; }

// Compares whole percent, both bounds included: a rate of 0.304 counts as 30 and still fits a band
// from 0 to 30.
bool IsInHpBand(const BattleFieldDropMaster& row, float hpRate) {
  int32_t percent = RoundEven(hpRate * 100.0f);
  return row.HpAreaMin <= percent && percent <= row.HpAreaMax;
}
}  // namespace

DataBattleFieldDrop::DataBattleFieldDrop(std::string key)
    : _key(std::move(key)), _masters(BattleFieldDropMaster::By<&BattleFieldDropMaster::Key>(_key)) {
  if (!App::Session()) return;
  for (auto& row : _masters) {
    if (row->StartDelay > 0) _dicCoolTime.Set(row->id, PlayTimeOfBattle() + float(row->StartDelay));
  }
}

bool DataBattleFieldDrop::IsDropCheck(std::optional<float> hpRate) const {
  if (!hpRate) return false;
  int32_t chance = 0;
  for (auto& row : _masters) {
    if (IsInHpBand(*row, *hpRate)) chance += row->Prob;
  }
  // The chances of all rows in the band add up, so 300 and 800 make 1100 and pass with any roll.
  // The test for 0 is needed because a roll of 0 would otherwise pass when no row fits.
  return chance != 0 && chance >= Random::Shared().Range(0, 1000);
}

Ref<BattleFieldDropMaster> DataBattleFieldDrop::Drop(std::optional<float> hpRate) {
  if (!hpRate) return nullptr;
  float now = PlayTimeOfBattle();
  auto weightOf = [&](const BattleFieldDropMaster& row) {
    bool isUsedUp = row.LimitCount > 0 && _dicChoiceCount.Get(row.id) >= row.LimitCount;
    bool isCooling = row.Cooltime > 0 && _dicCoolTime.Get(row.id) > now;
    // A weight of 0 keeps a row out of the draw. A LimitCount of 2 does so after two falls, while
    // 0 sets no limit.
    return IsInHpBand(row, *hpRate) && !isUsedUp && !isCooling ? row.Prob : 0;
  };
  auto chosen = PickByWeight(_masters, weightOf, *SharedRandom::Instance());
  if (!chosen) return nullptr;

  if (chosen->LimitCount > 0) ++_dicChoiceCount.Ensure(chosen->id);
  // A row with a Cooltime of 15 that falls at 40 is out until 55, and may fall again at exactly
  // 55.
  _dicCoolTime.Set(chosen->id, now + float(chosen->Cooltime));
  return chosen;
}

Ref<DataItem> DataBattleFieldDrop::ConvertItem(const Ref<BattleFieldDropMaster>& master) {
  // An unknown type name is treated as Treasure, which has no entry among the pick-ups and so ends
  // in null.
  auto type = ParseEnum(master->Type, E_BattleFieldDropType::Treasure);
  if (type == E_BattleFieldDropType::Item) return New<DataItem>(master->Value, 0);
  for (auto& pickUp : PickUpItems) {
    if (pickUp.Type == type) return New<DataItem>(pickUp.ItemId, 0);
  }
  return nullptr;
}

E_BattleFieldDropType DataBattleFieldDrop::ConvertType(const Ref<DataItem>& item) {
  for (auto& pickUp : PickUpItems) {
    if (pickUp.ItemId == item->ItemId()) return pickUp.Type;
  }
  return E_BattleFieldDropType::Heal;
}

bool DataBattleFieldDrop::IsBattleFieldItem(const Ref<DataItem>& item) {
  return item->Master() && item->Master()->ItemType == "BattleField";
}
