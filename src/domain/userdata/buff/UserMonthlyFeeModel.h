#pragma once
#include "engine/core/DateTime.h"
#include "engine/core/List.h"

class DataMonthlyFee;
struct UserMonthlyFeeEntity;

/// One bought monthly pass: how long it runs and which daily rewards were had.
class UserMonthlyFeeModel : public Object {
public:
  UserMonthlyFeeModel(const Ref<UserMonthlyFeeEntity>& entity, Ref<DataMonthlyFee> data);

  uint32_t Uid() const { return _uid; }
  int32_t Id() const { return _id; }
  const Ref<DataMonthlyFee>& Data() const { return _data; }
  int32_t Day() const { return _day; }
  bool IsUsed() const { return _isUsed; }
  DateTime CreateTime() const { return _createTime; }
  DateTime EndTime() const { return _createTime + TimeSpan::FromDays(_day); }
  const List<int64_t>& RewardStamps() const { return _rewardStamps; }

  bool IsActive() const;
  /// One reward is due on each calendar day from the first; missed ones can be made up, one at a time.
  bool IsDailyReward(DateTime current) const;
  bool IsAllRewarded() const { return _rewardStamps.Count() >= _day; }

  /// Notes a daily reward, by its time in Unix ms.
  void AddRewardStamp(int64_t stamp);
  void Used() { _isUsed = true; }
  Ref<UserMonthlyFeeEntity> ToEntity() const;

private:
  uint32_t _uid;
  int32_t _id;
  Ref<DataMonthlyFee> _data;
  int32_t _day;
  bool _isUsed;
  DateTime _createTime;
  List<int64_t> _rewardStamps;
};
