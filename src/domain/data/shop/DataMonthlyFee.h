#pragma once
#include <string>

#include "engine/core/List.h"

class DataAccountSkill;
class DataAccountSkillGroup;
class DataRewardGroup;
struct MonthlyFeeMaster;

/// A monthly pass: a reward at once, one on each day of its term, and bonuses while it runs.
class DataMonthlyFee : public Object {
public:
  /// Without a row it has neither name nor rewards.
  explicit DataMonthlyFee(int32_t id);
  explicit DataMonthlyFee(Ref<MonthlyFeeMaster> master);
  void Initialize();

  const Ref<MonthlyFeeMaster>& Master() const { return _master; }
  int32_t Id() const { return _id; }
  const std::string& Name() const { return _name; }
  /// Null where the pass brings no bonuses.
  const Ref<DataAccountSkillGroup>& SkillGroup() const { return _skillGroup; }
  List<Ref<DataAccountSkill>> Skills() const;

  const Ref<DataRewardGroup>& RewardDirect() const { return _rewardDirect; }
  const Ref<DataRewardGroup>& RewardDaily() const { return _rewardDaily; }

private:
  Ref<MonthlyFeeMaster> _master;
  int32_t _id = 0;
  std::string _name;
  Ref<DataAccountSkillGroup> _skillGroup;
  Ref<DataRewardGroup> _rewardDirect, _rewardDaily;
};
