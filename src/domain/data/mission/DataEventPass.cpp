/*
 * Joins an event pass's table row with its reward steps and words its texts by pass type. The
 * constructor reads the row, and later calls work from the members it set, while the ascension
 * bonus and boss points come from tables shared by all passes. The bonus lines in the info text
 * use the same rate function that callers can ask for a single stage.
 */
#include "domain/data/mission/DataEventPass.h"

#include <cmath>

#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/world/DataWorld.h"
#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/E_UnionTable.h"
#include "master/define/MissionEnums.h"
#include "master/define/StageEnums.h"
#include "master/mission/EventPassMaster.h"
#include "master/mission/EventPassRewardMaster.h"
#include "master/text/Localize.h"

namespace {

int32_t StagesPerAscendBonus() { return GlobalConfigMaster::GetInt(E_GlobalConfig::EventPassAscendArea); }

std::string AscendBonusLines() {
  int32_t area = StagesPerAscendBonus();
  // An interval of 0 gives no lines instead of a division by zero. With a last stage of 1000 and
  // an interval of 300, the division gives 3 lines, for stages 300, 600 and 900.
  int32_t count = area == 0 ? 0 : GlobalConfigMaster::GetInt(E_GlobalConfig::MaxStage) / area;
  std::string lines;
  for (int32_t i = 1; i <= count; ++i) {
    if (i > 1) lines += '\n';
    auto [world, stage] = DataWorld::GetStageToWorld(i * area);
    lines += Localize::GetWithArgs(E_Localize::EventPassAscendBonusFormat, Format("{0}-{1}", world, stage),
                                   DataEventPass::GetAscendBonusRate(i * area));
  }
  return lines;
}

}  // namespace

DataEventPass::DataEventPass(int32_t key)
    : _key(key),
      _master(EventPassMaster::Get(key)),
      _rewardMasters(EventPassRewardMaster::By<&EventPassRewardMaster::GroupKey>(key).Copy()) {
  // The sort works on the copy made above, so the list that `By` returned keeps its order.
  _rewardMasters.SortBy([](auto& step) { return step->Index; });
  if (!_master) return;
  _type = ParseEnum<E_EventPassType>(_master->EventType);
  _start = _master->Start;
  _end = _master->End;
}

int32_t DataEventPass::EventItemId() const { return _master ? _master->EventItemId : 0; }
int32_t DataEventPass::PassItemId() const { return _master ? _master->PassItemId : 0; }
int32_t DataEventPass::PassItemId2() const { return _master ? _master->PassItemId2 : 0; }

std::string DataEventPass::InfoDesc() const {
  std::string info = TextOf("EventPassInfo_");
  // `_type` is `Ascend` by default, so without the check of `_master` a key without a row would
  // list bonuses too.
  return _master && _type == E_EventPassType::Ascend ? info + "\n" + AscendBonusLines() : info;
}

std::string DataEventPass::NeedPointText() const {
  if (_type == E_EventPassType::StageTarget) return Localize::Get(E_Localize::EventPassNeedPointStageTarget);
  if (_type == E_EventPassType::UserLevel) return Localize::Get(E_Localize::EventPassNeedPointUserLevel);
  return "";
}

std::string DataEventPass::GetCurrentStatusText(int64_t current, int64_t need) const {
  // Progress beyond the goal shows as the goal: 12 of 10 reads "10/10".
  current = std::min(current, need);
  if (_type == E_EventPassType::UserLevel) {
    return Localize::GetWithArgs(E_Localize::EventPassFormatUserLevel, current, need);
  }
  if (_type == E_EventPassType::StageTarget) {
    // The target is a running stage number, shown as world and stage; `current` doesn't appear in
    // this text.
    auto [world, stage] = DataWorld::GetStageToWorld(int32_t(need));
    return Localize::GetWithArgs(E_Localize::EventPassFormatStageTarget, world, stage);
  }
  return Format("{0}/{1}", current, need);
}

float DataEventPass::GetAscendBonusRate(int32_t stage) {
  // Only full intervals count: with one of 300, stages 300 to 599 all give level 1.
  int32_t level = ToInt32(std::floor(float(stage) / float(StagesPerAscendBonus())));
  int32_t thousandths = New<DataUnionLevelTable>(E_UnionTable::EventPassAscendBonus, 0)->GetLevel(level);
  // The integer division drops what is short of a full 500: 1700 / 500 is 3, times 500 is 1500,
  // which gives 1.5.
  return float(thousandths / 500 * 500) * 0.001f;
}

int32_t DataEventPass::GetBossKillPoint(int32_t stage) {
  // The stage itself is the level looked up here, without intervals.
  return New<DataUnionLevelTable>(E_UnionTable::EventPassBossKillPoint, 0)->GetLevel(stage);
}

std::string DataEventPass::TextOf(const char* keyPrefix) const {
  return _master ? Localize::Get(keyPrefix + std::to_string(_key)) : "";
}
