/*
 * Gathers what a subscription brings: its name, the rewards given directly and daily, and its
 * account bonuses.
 */
#include "domain/data/shop/DataMonthlyFee.h"

#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/shop/DataAccountSkill.h"
#include "master/shop/MonthlyFeeMaster.h"
#include "master/text/Localize.h"

DataMonthlyFee::DataMonthlyFee(int32_t id) : _master(MonthlyFeeMaster::Get(id)), _id(id) {
  // An unknown id keeps nothing but the id: no name, rewards or bonuses are set.
  if (_master) Initialize();
}

// The row must not be null. Its key is read through `_master`, because the parameter has already
// been moved from.
DataMonthlyFee::DataMonthlyFee(Ref<MonthlyFeeMaster> master) : _master(std::move(master)), _id(_master->Key) {
  Initialize();
}

void DataMonthlyFee::Initialize() {
  _name = Localize::Get(Format("MonthlyFeeName_{0}", _id));
  _rewardDirect = New<DataRewardGroup>(_master->RewardDirect);
  _rewardDaily = New<DataRewardGroup>(_master->RewardDaily);
  // A value below 1 means no bonuses; the group stays unset and Skills returns an empty list.
  if (_master->AccountSkill >= 1) _skillGroup = New<DataAccountSkillGroup>(_master->AccountSkill);
}

List<Ref<DataAccountSkill>> DataMonthlyFee::Skills() const {
  return _skillGroup ? _skillGroup->Skills() : List<Ref<DataAccountSkill>>();
}
