/*
 * Turns the shared record of a raid into battle rooms, progress and deadlines. The constructor
 * stores the record, looks up the level's row and draws the rooms once; later records go through
 * `Update`, which replaces the data but not the rooms. Progress comes from the logs in those rooms
 * and the stored clear time, deadlines from the stored start or, until there is one, from the
 * automatic start. `DataRaidRoomExtension` converts the record to and from JSON.
 */
#include "domain/data/raid/DataRaidRoom.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/drop/DataDrop.h"
#include "domain/data/enemy/DataEnemyReinforce.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Log.h"
#include "framework/util/SeedRandom.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/mode/RaidMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/WorldMaster.h"

namespace {
/// The stages of a world besides that of its boss.
std::vector<Ref<StageBattleMaster>> ShuffledRaidStages(int32_t world, SeedRandom& random) {
  // Each stage takes one random key in table order, and sorting by key shuffles them: keys 70, 12
  // and 45 for stages 1, 2 and 3 give the order 2, 3, 1.
  List<std::pair<int32_t, Ref<StageBattleMaster>>> drawn;
  for (auto& row : StageBattleMaster::By<&StageBattleMaster::World>(world)) {
    if (row->Index > 0) drawn.Add({random.RandomForSeedIndex(), row});
  }
  drawn.SortBy([](auto& entry) { return entry.first; });
  std::vector<Ref<StageBattleMaster>> stages;
  for (auto& [key, row] : drawn) stages.push_back(row);
  return stages;
}

int32_t LongestBattle(int32_t world) {
  // Timeouts of 90 and 180 seconds with a wait of 10 give 190.
  int32_t limit = 0;
  for (auto& row : StageBattleMaster::By<&StageBattleMaster::World>(world)) limit = std::max(limit, row->Timeout);
  return limit + GlobalConfigMaster::GetInt(E_GlobalConfig::RaidCloseWaitBattleUserSec);
}

template <class T>
T RoomField(const JsonValue& dic, const char* name) {
  if (auto* value = dic[name].As<T>()) return *value;
  if (!dic[name].IsNull()) throw DataError(std::string(name) + " of a raid room is of another kind");
  return {};
}
}  // namespace

DataRaidRoom::DataRaidRoom(const Ref<DTO>& dto, std::string roomId)
    : _roomId(std::move(roomId)),
      _heroForIcon(DataCharacterHero::CreateHeroForIcon(dto->HeroId)),
      _master(RaidMaster::Get(dto->RaidLevel)) {
  // Must come before the draw, which takes its seed from `_dto`, and before the return, so that a
  // room of an unknown level still holds its record.
  Update(dto);
  if (!_master) return;
  // Capped at the number of ordinary rooms: 5 required with only 3 rooms becomes 3.
  _unlockRoomCount = std::min(_master->BossUnlockCount, _master->RoomCount);
  auto worlds = WorldMaster::By<&WorldMaster::Key>(_master->TargetId);
  if (worlds.empty()) return;
  _battleSeconds = LongestBattle(worlds[0]->World);
  DrawBattleRooms(worlds[0]->World);
  if (_master->ClearDrop >= 1) _clearDrop = New<DataDrop>(_master->ClearDrop);
  if (_master->ClearDropOwner >= 1) _clearDropOwner = New<DataDrop>(_master->ClearDropOwner);
}

/// All members draw in this order, whatever the version of their app: it must never change.
void DataRaidRoom::DrawBattleRooms(int32_t world) {
  auto& raid = *_master;
  // The cast keeps the low 32 bits of the millisecond stamp.
  auto seed = int32_t(_dto.CreateTs);
  SeedRandom random(seed);
  auto stages = ShuffledRaidStages(world, random);
  auto pick = [](const Ref<DataEnemyReinforce>& group) { return New<DataEnemyReinforceEntity>(group->Pick()); };

  auto bossReinforce = raid.ReinforceBoss.empty() ? nullptr : pick(New<DataEnemyReinforce>(raid.ReinforceBoss, seed));
  _battleRooms.Add(
      New<DataRaidBattleRoom>(0, world, 0, random.Range(raid.BossLevelMin, raid.BossLevelMax), bossReinforce));
  if (stages.empty()) {
    if (raid.RoomCount > 0) LogError("the world of raid " + std::to_string(raid.Key) + " has no stages");
    return;
  }

  auto reinforcements = New<DataEnemyReinforce>(raid.Reinforce, seed);
  for (int32_t i = 0, reinforced = 0; i < raid.RoomCount; ++i) {
    // Wraps round when rooms outnumber stages: with 3 stages, the fourth room reuses the first.
    auto& stage = *stages[size_t(i) % stages.size()];
    Ref<DataEnemyReinforceEntity> reinforce;
    // The tests run from left to right, so a stage with a kill target, or a maximum already
    // reached, uses up no draw. Another order would shift the draws that follow.
    if (stage.TargetMonsterKill == 0 && reinforced < raid.ReinforceMax && random.Range(0, 1001) <= raid.ReinforceProb) {
      reinforce = pick(reinforcements);
      ++reinforced;
    }
    int32_t level = random.Range(raid.LevelMin, raid.LevelMax);
    _battleRooms.Add(New<DataRaidBattleRoom>(i + 1, stage.World, stage.Index, level, reinforce));
  }
}

Ref<DataRaidRoom::DTO> DataRaidRoom::CreateRoom(const Ref<UserDataModel>& user,
                                                const Ref<UserCharacterModel>& character, int32_t level, bool isPublic,
                                                int32_t entryEquipLevel) {
  auto master = RaidMaster::Get(level);
  if (!master) return nullptr;
  auto dto = New<DTO>();
  dto->RaidLevel = level;
  dto->Public = isPublic;
  dto->OwnerUid = UserAccount::Instance()->Uid;
  dto->CreateTs = ProjectUtil::ConvertTickForFirebaseBug(App::Ntp()->UnixTimeMs());
  dto->HeroId = character->CurrentHeroId();
  dto->UserCount = 1;
  dto->MaxUser = master->MaxUser;
  dto->Nick = user->NickName();
  dto->EntryEquipLevel = entryEquipLevel;
  return dto;
}

/// Its owner can write any start, and a raid without an end would hold its members for good.
void DataRaidRoom::Update(const Ref<DTO>& dto) {
  _dto = *dto;
  // Reads `CreateTs` from the record just stored. With creation at 1000 and the automatic start at
  // 61000, a start of 500 becomes 1000 and one of 90000 becomes 61000; 0 stays "not yet".
  if (_dto.StartTs != 0) _dto.StartTs = std::min(std::max(_dto.StartTs, _dto.CreateTs), AutoStartTime().UnixMs());
}

Ref<DataRaidRoom::DTO> DataRaidRoom::Dto() const {
  // A copy, so changes by the caller don't reach the room. The hero is the one made at
  // construction, which `Update` doesn't replace.
  auto dto = New<DTO>(_dto);
  dto->Public = IsPublic();
  dto->HeroId = _heroForIcon->HeroId();
  return dto;
}

// ---- Progress

Ref<DataRaidBattleRoom> DataRaidRoom::FindBattleRoom(int32_t index) const {
  return _battleRooms.Find([&](auto& room) { return room->Index() == index; });
}

bool DataRaidRoom::IsBossUnlock() const {
  return std::ranges::count_if(_battleRooms.Items(), [](auto& room) { return room->IsClear(); }) >= _unlockRoomCount;
}

bool DataRaidRoom::IsClear() const {
  if (_dto.ClearTs >= 1) return true;
  // Without a master no rooms are drawn, so the null test also keeps `_master` from being read.
  // Damage adds up over members: 40, 35 and 30 clear a boss of 100.
  auto boss = FindBattleRoom(0);
  return boss && (boss->TotalBossDamage() >= _master->BossHp || boss->IsClear());
}

// ---- Time

DateTime DataRaidRoom::AutoStartTime() const {
  return CreateTime().AddSeconds(GlobalConfigMaster::GetInt(E_GlobalConfig::RaidAutoStartTimeSec));
}

void DataRaidRoom::ForceStartByAuto() {
  // Takes the scheduled time rather than the present one, so members who notice it at different
  // moments get the same start.
  if (_dto.StartTs <= 0 && ProjectUtil::IsCloseTime(AutoStartTime())) _dto.StartTs = AutoStartTime().UnixMs();
}

DateTime DataRaidRoom::CloseTime() const {
  if (!_master) return CreateTime();
  // With the automatic start 600 seconds after creation and a timeout of 3600, an unstarted raid
  // closes at 4200; started at 100, it closes at 3700.
  return (_dto.StartTs != 0 ? StartTime() : AutoStartTime()).AddSeconds(_master->Timeout);
}

bool DataRaidRoom::IsClosedSince(int32_t seconds) const {
  return ProjectUtil::IsCloseTime(CloseTime().AddSeconds(seconds));
}

bool DataRaidRoom::IsClosedForList() const {
  // The negative offset moves the check ahead: with 300, it holds from 300 seconds before the
  // close.
  return IsClosedSince(-GlobalConfigMaster::GetInt(E_GlobalConfig::RaidRoomListRemainTime));
}

// ---- In transactions

JsonValue::Members DataRaidRoomExtension::ToDic(const Ref<DataRaidRoom::DTO>& dto) {
  // These names must match those in `ToRaidRoomDTO`, which reads a misspelt one as 0 or empty.
  return {{"RaidLevel", dto->RaidLevel},
          {"Public", dto->Public},
          {"OwnerUid", dto->OwnerUid},
          {"CreateTs", dto->CreateTs},
          {"ClearTs", dto->ClearTs},
          {"StartTs", dto->StartTs},
          {"HeroId", dto->HeroId},
          {"Nick", dto->Nick},
          {"UserCount", dto->UserCount},
          {"MaxUser", dto->MaxUser},
          {"EntryEquipLevel", dto->EntryEquipLevel}};
}

Ref<DataRaidRoom::DTO> DataRaidRoomExtension::ToRaidRoomDTO(const JsonValue& dic) {
  // Numbers are read as 64 bits and narrowed for the smaller fields.
  auto number = [&](const char* name) { return RoomField<int64_t>(dic, name); };
  auto dto = New<DataRaidRoom::DTO>();
  dto->RaidLevel = int32_t(number("RaidLevel"));
  dto->Public = int32_t(number("Public"));
  dto->OwnerUid = RoomField<std::string>(dic, "OwnerUid");
  dto->CreateTs = number("CreateTs");
  dto->ClearTs = number("ClearTs");
  dto->StartTs = number("StartTs");
  dto->HeroId = int32_t(number("HeroId"));
  dto->Nick = RoomField<std::string>(dic, "Nick");
  dto->UserCount = int32_t(number("UserCount"));
  dto->MaxUser = int32_t(number("MaxUser"));
  dto->EntryEquipLevel = int32_t(number("EntryEquipLevel"));
  return dto;
}
