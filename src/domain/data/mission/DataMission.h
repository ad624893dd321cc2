#pragma once
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Ref.h"
#include "master/mission/MissionMaster.h"

enum class E_Contents : int32_t;
enum class E_Mission : int32_t;
enum class E_MissionCategory : int32_t;
class DataRewardGroup;
class DataRewardItem;

/// What a mission asks for, what it pays and when it runs. Times are Unix milliseconds of the server's clock.
class DataMission : public Object {
public:
  explicit DataMission(Ref<MissionMaster> master);

  const Ref<MissionMaster>& Master() const { return _master; }
  int32_t MissionId() const { return _master->MissionId; }
  E_MissionCategory Category() const { return _category; }
  E_Mission Mission() const { return _mission; }
  /// The part of the game where it is done; `Unknown` for what is open from the start.
  E_Contents Contents() const;
  /// Whether the target is a place in a ranking, which is reached from above.
  bool IsRank() const;
  int32_t TargetValue() const { return _master->TargetValue; }
  int32_t Index() const { return _master->index; }
  int32_t Order() const { return _master->Order; }
  int32_t Param() const { return _master->Param; }
  int32_t Param2() const { return _master->Param2; }
  int32_t Param3() const { return _master->Param3; }

  const Ref<DataRewardGroup>& RewardGroup() const { return _rewardGroup; }
  /// The group's first item; null where it has none.
  Ref<DataRewardItem> Reward() const;

  std::string Desc() const;
  /// Empty without a check time.
  std::string DescCheckTime() const;
  /// False where "3/10" would mislead: ranks and stages to reach.
  bool IsShowProgress() const;

  bool IsPeriod() const { return _isPeriod; }
  int64_t Start() const { return _start; }
  int64_t End() const { return _end; }
  DateTime StartDate() const { return _startDate; }
  DateTime EndDate() const { return _endDate; }
  bool IsReady(int64_t currentMs) const { return !_isPeriod || (_start <= currentMs && currentMs < _end); }
  bool IsEnd(int64_t currentMs) const { return _isPeriod && _end < currentMs; }

  /// Whether the mission can't be completed before `CheckTime`.
  bool IsCheckTime() const;
  DateTime CheckTime() const;
  /// Whether that moment has passed, or there is none.
  bool IsMissionCheck() const;
  /// The seconds that each player has for a mission of the category `CreateTime`.
  int64_t CheckTimeForCreateTime() const { return _master->CheckTime; }

  /// Such a mission's period begins when the player gets it; other categories stay as they are.
  void InitByModel(DateTime createTime);

private:
  Ref<MissionMaster> _master;
  Ref<DataRewardGroup> _rewardGroup;
  E_MissionCategory _category;
  E_Mission _mission;
  int64_t _start, _end;
  bool _isPeriod;
  DateTime _startDate, _endDate;
};
