/*
 * Turns a saved pass into a model that answers when it ends and whether a daily reward is due, and
 * back into a record. Rewards are counted by their time stamps, and the last one marks the pass as
 * used.
 */
#include "domain/userdata/buff/UserMonthlyFeeModel.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/data/shop/DataMonthlyFee.h"
#include "domain/userdata/buff/UserMonthlyFeeEntity.h"
#include "master/shop/MonthlyFeeMaster.h"

UserMonthlyFeeModel::UserMonthlyFeeModel(const Ref<UserMonthlyFeeEntity>& entity, Ref<DataMonthlyFee> data)
    : _uid(entity->Uid),
      _id(entity->Id),
      _data(std::move(data)),
      _day(_data->Master()->Day),
      _isUsed(entity->Used == 1),
      _createTime(DateTime::FromTicks(entity->CreateTimeStamp, DateKind::Utc)) {
  if (entity->RewardStamps) _rewardStamps = entity->RewardStamps.Copy();
}

bool UserMonthlyFeeModel::IsActive() const { return EndTime() > App::Ntp()->UtcNow(); }

bool UserMonthlyFeeModel::IsDailyReward(DateTime current) const {
  if (IsAllRewarded()) return false;
  // The first calendar day is day 0. With one stamp on day 3, 1 <= 3 holds, so rewards stay due
  // until there are four stamps.
  if (current >= _createTime) return _rewardStamps.Count() <= (current.Date() - _createTime.Date()).Days();
  // Bought by a clock that was ahead.
  return _rewardStamps.empty() || DateTime::FromUnixMs(_rewardStamps.Last()).Date() != current.Date();
}

void UserMonthlyFeeModel::AddRewardStamp(int64_t stamp) {
  _rewardStamps.Add(stamp);
  if (IsAllRewarded()) Used();
}

Ref<UserMonthlyFeeEntity> UserMonthlyFeeModel::ToEntity() const {
  auto entity = New<UserMonthlyFeeEntity>();
  entity->Uid = _uid;
  entity->Id = _id;
  entity->CreateTimeStamp = _createTime.Ticks();
  entity->RewardStamps = _rewardStamps.Copy();
  entity->Used = _isUsed ? 1 : 0;
  return entity;
}
