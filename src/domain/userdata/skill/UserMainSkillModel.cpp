#include "domain/userdata/skill/UserMainSkillModel.h"

#include "base/App.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/growth/LevelRefund.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/userdata/log/GoodsMoves.h"
#include "domain/userdata/skill/UserMainSkillEntity.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/hero/MainSkillMaster.h"

UserMainSkillModel::UserMainSkillModel(const Ref<UserMainSkillEntity>& entity)
    : _id(entity->Id),
      _cardCount(entity->Count),
      _level(entity->Level),
      _awakenLevel(entity->ALevel),
      _data(New<DataMainSkill>(_id, _level, _awakenLevel)),
      _tableAwakening(App::LevelTable()->Get(Master()->AwakenTable)) {}

Ref<MainSkillMaster> UserMainSkillModel::Master() const { return _data->Master(); }

int32_t UserMainSkillModel::MaxLevel() const {
  int32_t perAwakening = GlobalConfigMaster::GetInt(E_GlobalConfig::AddLevelByAwakeLevel);
  return Master()->MaxLevel + std::max(_awakenLevel - 1, 0) * perAwakening;
}

void UserMainSkillModel::LevelUp() {
  if (IsMaxLevel()) return;
  TellMove("skill levels", 1);
  _data->UpdateLevel(++_level, _awakenLevel);
}

void UserMainSkillModel::ResetLevel() {
  TellMove("skill levels", 1 - _level);
  _level = 1;
  _data->UpdateLevel(_level, _awakenLevel);
}

List<Ref<DataRewardItem>> UserMainSkillModel::GetUsedItem() const {
  return ProjectUtil::Summed(RefundOfLevels(*New<DataPayGroup>(Master()->LevelUpTable), 2, _level));
}

void UserMainSkillModel::AddLevelByHeroSkill(int32_t level) { _data->SetAddLevelByHeroSkill(level); }

int32_t UserMainSkillModel::NeedCount() const { return _tableAwakening->GetLevel(_awakenLevel + 1); }

int32_t UserMainSkillModel::TotalCardCount() const { return _tableAwakening->Sum(_awakenLevel) + _cardCount; }

bool UserMainSkillModel::IsMaxAwakenLevel() const {
  return _awakenLevel >= GlobalConfigMaster::GetInt(E_GlobalConfig::SkillAwakeningMaxLevel);
}

void UserMainSkillModel::Awakening() {
  if (!CanAwakening()) return;
  TellMove("skill cards", -NeedCount());
  TellMove("awakenings", 1);
  if (_level == 0) TellMove("skill levels", _level = 1);
  _cardCount -= NeedCount();
  _data->UpdateLevel(_level, ++_awakenLevel);
}

Ref<UserMainSkillEntity> UserMainSkillModel::ToEntity() const {
  auto entity = New<UserMainSkillEntity>();
  entity->Id = _id;
  entity->Level = _level;
  entity->Count = _cardCount;
  entity->ALevel = _awakenLevel;
  return entity;
}
