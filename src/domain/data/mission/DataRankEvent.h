#pragma once
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/List.h"
#include "master/define/MissionEnums.h"

class IconLoader;
struct RankEventMaster;
struct RankRewardMaster;

/// The reward bands, texts and period of a ranking event. Times are Unix milliseconds. A key without a row has none of
/// them and is never ready.
class DataRankEvent : public Object {
public:
  explicit DataRankEvent(int32_t key);

  int32_t Key() const { return _key; }
  const Ref<RankEventMaster>& Master() const { return _master; }
  /// The best ranks first.
  const List<Ref<RankRewardMaster>>& RewardMasters() const { return _rewardMasters; }
  E_Ranking RankingType() const { return _rankingType; }
  std::string Name() const;
  std::string Tip() const;

  int64_t Start() const { return _start; }
  int64_t End() const { return _end; }
  DateTime StartDate() const { return DateTime::FromUnixMs(_start); }
  DateTime EndDate() const { return DateTime::FromUnixMs(_end); }
  DateTime CheckDate() const { return DateTime::FromUnixMs(_checkStart); }
  bool IsReady(int64_t currentMs) const { return _start <= currentMs && currentMs < _end; }
  /// Whether ranks are being settled.
  bool IsCheck(int64_t currentMs) const { return _checkStart < currentMs; }

  /// Whether the player has opened the mode in which the event is played.
  bool CanEntry() const;
  std::string GetMessageNeedUnlock() const;

  std::string Icon() const;
  const Ref<::IconLoader>& IconLoader() const;
  /// Starts to load; `IconLoader` tells the result.
  void LoadIcon() const;

private:
  int32_t _key;
  Ref<RankEventMaster> _master;
  List<Ref<RankRewardMaster>> _rewardMasters;
  E_Ranking _rankingType = E_Ranking::Stage;
  int64_t _start = 0, _end = 0, _checkStart = 0;
  mutable Ref<::IconLoader> _iconLoader;
};
