#include "domain/data/mission/DataMission.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Mission.h"
#include "master/define/ItemEnums.h"
#include "master/define/MissionEnums.h"
#include "master/item/ItemMaster.h"
#include "master/text/Localize.h"

namespace {

/// Whether the player uses the mission's item from the inventory, and not at a place of its own.
bool IsUsedFromInventory(const MissionMaster& mission) {
  auto item = ItemMaster::Get(mission.Param);
  if (!item || mission.Param2 > 0) return false;
  auto use = E_ItemParamType(item->ParamInt);
  return use != E_ItemParamType::None && use != E_ItemParamType::GoToShop;
}

}  // namespace

DataMission::DataMission(Ref<MissionMaster> master)
    : _master(std::move(master)),
      _rewardGroup(New<DataRewardGroup>(_master->Reward)),
      _category(ParseEnum<E_MissionCategory>(_master->Category)),
      _mission(ParseEnum<E_Mission>(_master->MissionType)),
      _start(_master->Start),
      _end(_master->End),
      _isPeriod(_start > 0 || _end > 0) {
  if (!_isPeriod) return;
  _startDate = DateTime::FromUnixMs(_start);
  _endDate = DateTime::FromUnixMs(_end);
}

Ref<DataRewardItem> DataMission::Reward() const {
  const auto& rewards = _rewardGroup->RewardsForDisplay();
  return rewards.empty() ? nullptr : rewards.First();
}

std::string DataMission::Desc() const {
  auto text = [](const std::string& key, const auto&... values) {
    constexpr std::string_view once = " ×1";  // goes without saying
    std::string words = Localize::WithArgs(Localize::Get(key), values...);
    if (words.ends_with(once)) words.resize(words.size() - once.size());
    return words;
  };
  auto numbered = [](const char* key, int32_t number) { return Localize::Get(key + std::to_string(number)); };

  std::string key = "Mission" + _master->MissionType;
  switch (_mission) {
    case E_Mission::UpgradeEquip:
    case E_Mission::UpgradeEquipTarget:
    case E_Mission::UseShopPayGacha:
    case E_Mission::GetEquip: return text(key + std::to_string(Param()), TargetValue());
    case E_Mission::StageClearTarget:
    case E_Mission::StageClearTargetCount: {
      const auto [world, stage] = DataWorld::GetStageToWorld(TargetValue());
      return text(key, world, stage);
    }
    case E_Mission::WorldClearCount:
      return text(key, Param(), Param2(), numbered("WorldDifficulty_", Param3()), TargetValue());
    case E_Mission::ChallengeTowerClear: return text(key, numbered("ChallengeBattleTitle_", Param()), TargetValue());
    case E_Mission::CharacterGrowLevelUp:
    case E_Mission::CharacterLevelUp:
      return Param() != 0 ? text(key + "WithParam", TargetValue(), Param()) : text(key, TargetValue());
    case E_Mission::UseItem:
      if (IsUsedFromInventory(*_master)) key = "MissionUseItemByInventory";
      return text(key, New<DataItem>(Param(), 0)->Name(), TargetValue());
    case E_Mission::AscendTarget: return text(key, Param(), TargetValue());
    default: return text(key, TargetValue(), Param());
  }
}

std::string DataMission::DescCheckTime() const {
  if (!IsCheckTime()) return "";
  return Localize::WithArgs(Localize::Get("MissionCheckTime" + _master->MissionType),
                            ProjectUtil::GetTimeFormatShort(CheckTime().ToLocal()));
}

bool DataMission::IsRank() const {
  return _mission == E_Mission::RankStage || _mission == E_Mission::RankDefence || _mission == E_Mission::RankNoDieBoss;
}

bool DataMission::IsShowProgress() const {
  return !IsRank() && _mission != E_Mission::StageClearTarget && _mission != E_Mission::WorldClear;
}

bool DataMission::IsCheckTime() const { return _master->CheckTime > 0 && _category != E_MissionCategory::CreateTime; }

DateTime DataMission::CheckTime() const {
  return IsCheckTime() ? DateTime::FromUnixMs(_master->CheckTime) : DateTime();
}

bool DataMission::IsMissionCheck() const { return !IsCheckTime() || App::Ntp()->UtcNow() > CheckTime(); }

void DataMission::InitByModel(DateTime createTime) {
  if (_category != E_MissionCategory::CreateTime) return;
  _isPeriod = true;
  _start = _end = 0;

  bool isForLaterPlayers = GlobalConfigMaster::GetInt(E_GlobalConfig::MissionCreateTimeMode) == 1 &&
                           _master->Start > 0 && createTime < DateTime::FromUnixMs(_master->Start);
  if (isForLaterPlayers) return;

  _end = createTime.UnixMs() + CheckTimeForCreateTime() * 1000;
  _startDate = DateTime::FromUnixMs(0);
  _endDate = DateTime::FromUnixMs(_end);
}
