/*
 * Applies level-ups, resets and awakenings to a private copy of one skill's saved record. Each
 * change of level or awakening is passed on to the `DataMainSkill` too, so that both agree, and
 * gains and costs are reported through `TellMove`. The store notices nothing of this until the
 * result of `ToEntity` is handed to it.
 */
#include "domain/userdata/skill/UserMainSkillModel.h"

#include "base/App.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/growth/LevelRefund.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "domain/userdata/save/OwnCopy.h"
#include "domain/userdata/skill/UserMainSkillEntity.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/hero/MainSkillMaster.h"

// The order of the members matters: `_data` is built from values read out of `_saved`, and the
// awakening table is found through `Master()`, which needs `_data`.
UserMainSkillModel::UserMainSkillModel(const Ref<UserMainSkillEntity>& entity)
    : _saved(OwnCopy(entity)),
      _data(New<DataMainSkill>(Id(), Level(), AwakenLevel())),
      _tableAwakening(App::LevelTable()->Get(Master()->AwakenTable)) {}

int32_t UserMainSkillModel::Id() const { return _saved->Id; }

int32_t UserMainSkillModel::Level() const { return _saved->Level; }

int32_t UserMainSkillModel::CardCount() const { return _saved->Count; }

int32_t UserMainSkillModel::AwakenLevel() const { return _saved->ALevel; }

void UserMainSkillModel::Add(int32_t count) { _saved->Count += count; }

Ref<MainSkillMaster> UserMainSkillModel::Master() const { return _data->Master(); }

// The first awakening only learns the skill, so the cap grows from the second on. With a base of
// 10 and 5 per awakening, 0 or 1 awakenings give 10, and 3 give 10 + 2 * 5 = 20.
int32_t UserMainSkillModel::MaxLevel() const {
  int32_t perAwakening = GlobalConfigMaster::GetInt(E_GlobalConfig::AddLevelByAwakeLevel);
  return Master()->MaxLevel + std::max(AwakenLevel() - 1, 0) * perAwakening;
}

void UserMainSkillModel::LevelUp() {
  if (IsMaxLevel()) return;
  TellMove("skill levels", 1);
  _data->UpdateLevel(++_saved->Level, AwakenLevel());
}

void UserMainSkillModel::ResetLevel() {
  // Reported before the level is overwritten, as a loss: from level 7 it is 1 - 7 = -6.
  TellMove("skill levels", 1 - Level());
  _saved->Level = 1;
  _data->UpdateLevel(Level(), AwakenLevel());
}

List<Ref<DataRewardItem>> UserMainSkillModel::GetUsedItem() const {
  // Starts at 2 because level 1 comes with the first awakening and isn't paid for as a level.
  return ProjectUtil::Summed(RefundOfLevels(*New<DataPayGroup>(Master()->LevelUpTable), 2, Level()));
}

void UserMainSkillModel::AddLevelByHeroSkill(int32_t level) { _data->SetAddLevelByHeroSkill(level); }

int32_t UserMainSkillModel::NeedCount() const { return _tableAwakening->GetLevel(AwakenLevel() + 1); }

int32_t UserMainSkillModel::TotalCardCount() const { return _tableAwakening->Sum(AwakenLevel()) + CardCount(); }

bool UserMainSkillModel::IsMaxAwakenLevel() const {
  return AwakenLevel() >= GlobalConfigMaster::GetInt(E_GlobalConfig::SkillAwakeningMaxLevel);
}

void UserMainSkillModel::Awakening() {
  if (!CanAwakening()) return;
  TellMove("skill cards", -NeedCount());
  TellMove("awakenings", 1);
  if (Level() == 0) TellMove("skill levels", _saved->Level = 1);
  Remove(NeedCount());
  // The awakening level rises last. `NeedCount()` depends on it, so raised any earlier, the cards
  // taken would be the price of the following awakening.
  _data->UpdateLevel(Level(), ++_saved->ALevel);
}

Ref<UserMainSkillEntity> UserMainSkillModel::ToEntity() const { return OwnCopy(_saved); }
