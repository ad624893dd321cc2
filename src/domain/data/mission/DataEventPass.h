#pragma once
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/List.h"
#include "master/define/MissionEnums.h"

struct EventPassMaster;
struct EventPassRewardMaster;

/// The steps, texts and period of an event pass. Times are Unix milliseconds; an end of 0 is none. A key without a row
/// has no steps, texts or items.
class DataEventPass : public Object {
public:
  explicit DataEventPass(int32_t key);

  int32_t Key() const { return _key; }
  const Ref<EventPassMaster>& Master() const { return _master; }
  /// By rising `Index`.
  const List<Ref<EventPassRewardMaster>>& RewardMasters() const { return _rewardMasters; }
  E_EventPassType EventPassType() const { return _type; }
  int32_t EventItemId() const;
  int32_t PassItemId() const;
  int32_t PassItemId2() const;

  int64_t Start() const { return _start; }
  int64_t End() const { return _end; }
  DateTime StartDate() const { return DateTime::FromUnixMs(_start); }
  DateTime EndDate() const { return DateTime::FromUnixMs(_end); }
  bool IsReady(int64_t currentMs) const { return _start <= currentMs && (_end == 0 || currentMs < _end); }

  std::string Name() const { return TextOf("EventPassName_"); }
  std::string Tip() const { return TextOf("EventPassDesc_"); }
  /// An ascension pass lists its bonus by stage below the text.
  std::string InfoDesc() const;
  /// The caption over the needed amounts; empty for passes that count plain points.
  std::string NeedPointText() const;
  std::string GetCurrentStatusText(int64_t current, int64_t need) const;

  /// The extra share of points for an ascension from this stage, in steps of 0.5.
  static float GetAscendBonusRate(int32_t stage);
  static int32_t GetBossKillPoint(int32_t stage);

private:
  std::string TextOf(const char* keyPrefix) const;

  int32_t _key;
  Ref<EventPassMaster> _master;
  List<Ref<EventPassRewardMaster>> _rewardMasters;
  E_EventPassType _type = E_EventPassType::Ascend;
  int64_t _start = 0, _end = 0;
};
