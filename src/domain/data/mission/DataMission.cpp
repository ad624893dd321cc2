/*
 * Interprets a mission's table row: its parameters mean different things for different mission
 * types, so the description, the place to play and the progress display each choose by type. The
 * constructor takes the period from the row. For missions of the category `CreateTime`,
 * `InitByModel` must then replace it with one counted from the player's own start, before the
 * period is asked for.
 */
#include "domain/data/mission/DataMission.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataWorld.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Mission.h"
#include "master/define/ItemEnums.h"
#include "master/define/MissionEnums.h"
#include "master/define/StageEnums.h"
#include "master/item/ItemMaster.h"
#include "master/text/Localize.h"

namespace {

/// Whether the player uses the mission's item from the inventory, and not at a place of its own.
bool IsUsedFromInventory(const MissionMaster& mission) {
  auto item = ItemMaster::Get(mission.Param);
  // A `Param2` above 0 rules the inventory out, whatever the item's own use is.
  if (!item || mission.Param2 > 0) return false;
  auto use = E_ItemParamType(item->ParamInt);
  return use != E_ItemParamType::None && use != E_ItemParamType::GoToShop;
}

E_Contents ContentsOfMode(E_WorldType mode) {
  switch (mode) {
    case E_WorldType::Normal: return E_Contents::Unknown;
    case E_WorldType::League: return E_Contents::League;
    case E_WorldType::Raid: return E_Contents::Raid;
    case E_WorldType::Defence: return E_Contents::DefenceDungeon;
    case E_WorldType::NoDieBoss: return E_Contents::NoDieBoss;
    case E_WorldType::Challenge: return E_Contents::Challenge;
    case E_WorldType::Dungeon: return E_Contents::Dungeon_1;
    case E_WorldType::FarmingDungeon:
    case E_WorldType::Coin: return E_Contents::Dungeon;
  }
  // Reached by numbers that match no mode, since callers cast the mode from a table parameter.
  return E_Contents::Unknown;
}

}  // namespace

// `master` must not be null, as the initializers read it unchecked. They run in the order in which
// the header declares the members, so `_master` has to stay declared before those that read it,
// and `_start` and `_end` before `_isPeriod`.
DataMission::DataMission(Ref<MissionMaster> master)
    : _master(std::move(master)),
      _rewardGroup(New<DataRewardGroup>(_master->Reward)),
      _category(ParseEnum<E_MissionCategory>(_master->Category)),
      _mission(ParseEnum<E_Mission>(_master->MissionType)),
      _start(_master->Start),
      _end(_master->End),
      _isPeriod(_start > 0 || _end > 0) {
  // Without a period both dates keep their default value, so ask `IsPeriod` before showing them.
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
    // Only an amount of exactly one is cut: "Open a box ×1" becomes "Open a box", while "×10" and
    // "×11" don't end in a space, the sign and a 1. The size is in bytes, which suits the
    // multi-byte sign because both strings are measured the same way.
    if (words.ends_with(once)) words.resize(words.size() - once.size());
    return words;
  };
  auto numbered = [](const char* key, int32_t number) { return Localize::Get(key + std::to_string(number)); };

  // The type's name from the table is part of the text key: "PlayRaid" looks up "MissionPlayRaid".
  // Renaming a type therefore needs its texts renamed as well.
  std::string key = "Mission" + _master->MissionType;
  switch (_mission) {
    case E_Mission::UpgradeEquip:
    case E_Mission::UpgradeEquipTarget:
    case E_Mission::UseShopPayGacha:
    case E_Mission::LookAt:
    // These types have a text of their own for each parameter, so a parameter of 2 adds "2" to the
    // key. A new parameter value in the table needs a new text.
    case E_Mission::GetEquip: return text(key + std::to_string(Param()), TargetValue());
    case E_Mission::StageClearTarget:
    case E_Mission::StageClearTargetCount: {
      // The target is a running stage number, which players know as world and stage.
      const auto [world, stage] = DataWorld::GetStageToWorld(TargetValue());
      return text(key, world, stage);
    }
    case E_Mission::WorldClearCount:
      // The order of the values is the order of the text's placeholders: two parameters, the
      // difficulty's name, then the target.
      return text(key, Param(), Param2(), numbered("WorldDifficulty_", Param3()), TargetValue());
    case E_Mission::ChallengeTowerClear: return text(key, numbered("ChallengeBattleTitle_", Param()), TargetValue());
    case E_Mission::CharacterGrowLevelUp:
    case E_Mission::CharacterLevelUp:
      // A parameter of 0 means that the text has nothing more to name, so the shorter one is used.
      return Param() != 0 ? text(key + "WithParam", TargetValue(), Param()) : text(key, TargetValue());
    case E_Mission::UseItem:
      if (IsUsedFromInventory(*_master)) key = "MissionUseItemByInventory";
      // The item is created with an amount of 0 just to get its name; how many to use comes from
      // the target.
      return text(key, New<DataItem>(Param(), 0)->Name(), TargetValue());
    case E_Mission::AscendTarget: return text(key, Param(), TargetValue());
    case E_Mission::MonsterKill:  // each of a group counts anew, and may ask for fewer than the one before
      if (_master->Group > 0 && Index() > 1) key = "MissionMonsterKillMore";
      return text(key, TargetValue());
    default: return text(key, TargetValue(), Param());
  }
}

E_Contents DataMission::Contents() const {
  switch (_mission) {
    // The parameter is itself the number of a content and is cast without a check, so the table
    // must use the values of `E_Contents`.
    case E_Mission::LookAt: return E_Contents(Param());
    // Here the parameter is a game mode, which has to be translated first.
    case E_Mission::PlayWorldType: return ContentsOfMode(E_WorldType(Param()));
    case E_Mission::PlayDungeon:
    case E_Mission::FarmingDungeonClear: return E_Contents::Dungeon;
    case E_Mission::PlayDungeonGroup: return E_Contents::Dungeon_1;
    case E_Mission::PlayChallenge:
    case E_Mission::ChallengeTowerClear: return E_Contents::Challenge;
    case E_Mission::PlayDefence:
    case E_Mission::RankDefence: return E_Contents::DefenceDungeon;
    case E_Mission::PlayNoDieBoss:
    case E_Mission::RankNoDieBoss: return E_Contents::NoDieBoss;
    case E_Mission::PlayLeague: return E_Contents::League;
    case E_Mission::PlayRaid:
    case E_Mission::RaidCreate:
    case E_Mission::RaidJoin: return E_Contents::Raid;
    case E_Mission::RankStage: return E_Contents::Ranking;
    case E_Mission::Ascend:
    case E_Mission::AscendTarget:
    case E_Mission::UpgradeAscend:
    case E_Mission::UpgradeAscendTarget: return E_Contents::Ascend;
    case E_Mission::LabAbility: return E_Contents::LabAbility;
    case E_Mission::Patrol: return E_Contents::Patrol;
    case E_Mission::VarkelUpgrade: return E_Contents::VarkelUpgrade;
    case E_Mission::EquipSkill:
    case E_Mission::FusionEquip: return E_Contents::EquipFusion;
    case E_Mission::UpgradeEquipRubyLevel: return E_Contents::EquipRubySystem;
    case E_Mission::UpgradeLegend: return E_Contents::EquipLegend;
    case E_Mission::UpgradeMythic: return E_Contents::EquipMythic;
    case E_Mission::UpgradeAbyss: return E_Contents::EquipAbyss;
    case E_Mission::UseEquipRenewal: return E_Contents::EquipRenewal;
    case E_Mission::SkillUpgrade:
    case E_Mission::SkillUpgradeTarget:
    case E_Mission::SkillAwaken: return E_Contents::Skill;
    case E_Mission::UseGem:
    case E_Mission::UseEnergy:
    case E_Mission::UseShopEquip:
    case E_Mission::UseShopSkill:
    case E_Mission::UseShopPet:
    case E_Mission::UseShopPayGacha:
    case E_Mission::UseShopPackage:
    case E_Mission::UseShopPurchase:
    case E_Mission::PlayGacha: return E_Contents::Shop;
    case E_Mission::MonsterKill:
    case E_Mission::MonsterCombo:
    case E_Mission::BossKill:
    case E_Mission::StageClearTarget:
    case E_Mission::StageClearCount:
    case E_Mission::StageClearTargetCount:
    case E_Mission::UpgradeEquip:
    case E_Mission::UpgradeEquipTarget:
    case E_Mission::UseSkill:
    case E_Mission::PlayNormal:
    case E_Mission::ChangeEquip:
    case E_Mission::GetEquip:
    case E_Mission::UserLevel:
    case E_Mission::WorldClear:
    case E_Mission::WorldClearCount:
    case E_Mission::LoginCount:
    case E_Mission::CharacterGrowLevelUp:
    case E_Mission::CharacterLevelUp:
    case E_Mission::UseCoin:
    case E_Mission::UseDash:
    case E_Mission::UseItem:
    case E_Mission::AutoBattle:
    case E_Mission::AutoSkill:
    // Types without a place of their own are listed by name instead of left to a default, which
    // lets a compiler warn when a new type is missing from the switch.
    case E_Mission::PetUpgradeTarget: return E_Contents::Unknown;
  }
  // For a value that is none of the listed types.
  return E_Contents::Unknown;
}

std::string DataMission::DescCheckTime() const {
  if (!IsCheckTime()) return "";
  // The moment is kept in UTC and turned into the device's local time only for display.
  return Localize::WithArgs(Localize::Get("MissionCheckTime" + _master->MissionType),
                            ProjectUtil::GetTimeFormatShort(CheckTime().ToLocal()));
}

bool DataMission::IsRank() const {
  return _mission == E_Mission::RankStage || _mission == E_Mission::RankDefence || _mission == E_Mission::RankNoDieBoss;
}

bool DataMission::IsShowProgress() const {
  // `StageClearTargetCount` still shows its progress, although `Desc` words it just like
  // `StageClearTarget`.
  return !IsRank() && _mission != E_Mission::LookAt && _mission != E_Mission::StageClearTarget &&
         _mission != E_Mission::WorldClear;
}

// The `CheckTime` column has two meanings. For the category `CreateTime` it is a duration in
// seconds, read by `CheckTimeForCreateTime`; for the others it is a moment in Unix milliseconds.
// Without the test of the category, a duration of 86400 would be taken for a moment shortly after
// the start of 1970.
bool DataMission::IsCheckTime() const { return _master->CheckTime > 0 && _category != E_MissionCategory::CreateTime; }

DateTime DataMission::CheckTime() const {
  // The default value stands for no check time, so callers should ask `IsCheckTime` before
  // comparing or showing it.
  return IsCheckTime() ? DateTime::FromUnixMs(_master->CheckTime) : DateTime();
}

// The clock is read only for missions with a check time, and comes from the app's time service.
// The exact moment itself doesn't count as passed yet.
bool DataMission::IsMissionCheck() const { return !IsCheckTime() || App::Ntp()->UtcNow() > CheckTime(); }

void DataMission::InitByModel(DateTime createTime) {
  if (_category != E_MissionCategory::CreateTime) return;
  _isPeriod = true;
  // An empty period, open at no time: `IsReady` is false whatever the time, and `IsEnd` is true
  // for any time above 0. It stays so if the method returns early below.
  _start = _end = 0;

  // In mode 1 the row's `Start` is no longer the beginning of a period but the earliest creation
  // time that qualifies. It is read from `_master` because `_start` has just been cleared. Players
  // created exactly at `Start` still get the mission.
  bool isForLaterPlayers = GlobalConfigMaster::GetInt(E_GlobalConfig::MissionCreateTimeMode) == 1 &&
                           _master->Start > 0 && createTime < DateTime::FromUnixMs(_master->Start);
  if (isForLaterPlayers) return;

  // Seconds become milliseconds: 86400 gives an end 86,400,000 ms after `createTime`. The product
  // is 64-bit, so long durations don't overflow. `_start` stays 0, which makes the mission ready
  // at once. Everything is computed from the row and the argument, so calling this again with the
  // same time changes nothing.
  _end = createTime.UnixMs() + CheckTimeForCreateTime() * 1000;
  _startDate = DateTime::FromUnixMs(0);
  _endDate = DateTime::FromUnixMs(_end);
}
