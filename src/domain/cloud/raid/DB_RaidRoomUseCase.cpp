/*
 * Keeps raid rooms and the records of their members in the database: it makes rooms, lets players
 * in and settles who gets a reward. What several devices may change at once, such as a room's
 * places or a player's reward mark, goes through transactions; the rest is plain reads and writes.
 * Entering first takes a place in the room and then writes the member's record, which later
 * decides on re-entry and carries the reward mark. The marks noted in the save through `OpenClaim`
 * are the other half of a reward: both sides are compared before one is granted.
 */
#include "domain/cloud/raid/DB_RaidRoomUseCase.h"

#include <algorithm>
#include <iterator>
#include <sstream>

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/session/DeviceManager.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendCharacterEntityExtension.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/buff/UserBuffAdsRepository.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RaidLocalCacheSaveData.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/varkel/UserVarkelAbilityModel.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "framework/network/ConnectingCounter.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/mode/RaidMaster.h"

namespace {
constexpr int32_t roomIdAttempts = 3;

/// The marks of the latest rewards that the player has had, in their order; older ones count as had, too.
std::vector<int64_t> RewardsHad() {
  // Reading stops at the end of the text or at the first thing that isn't a number, so an empty
  // note gives an empty list.
  std::istringstream text(OpenClaim::Find(OpenClaim::RaidReward));
  return {std::istream_iterator<int64_t>(text), {}};
}

/// It enters the save together with the reward.
void NoteReward(int64_t mark) {
  constexpr size_t most = 20;
  std::vector<int64_t> had = RewardsHad();
  // Keeps the list sorted, which the others rely on: `front` is the oldest mark and `back` the
  // latest.
  had.insert(std::ranges::upper_bound(had, mark), mark);
  // With 20 marks noted, a 21st pushes out the oldest. The new `front` is then the limit up to
  // which everything counts as had.
  if (had.size() > most) had.erase(had.begin());
  std::string text;
  for (int64_t one : had) text += std::to_string(one) + " ";
  OpenClaim::Note(OpenClaim::RaidReward, text);
}

/// Whatever else a player types could lead to any place of the database.
bool IsRoomId(std::string_view id) {
  return id.size() == 6 && std::ranges::all_of(id, [](char c) { return c >= '0' && c <= '9'; });
}

// Padded with zeros, so that 42 becomes 000042 and passes `IsRoomId`.
std::string NewRoomId() { return Format("{0:D6}", Random::Shared().Range(0, 1'000'000)); }

/// However early it was started, a room lets nobody in from shortly before the latest time at which it can close.
bool IsClosedForEntry(const DataRaidRoom::DTO& room) {
  if (room.ClearTs > 0) return true;
  auto master = RaidMaster::Get(room.RaidLevel);
  if (!master) return true;
  // Half of the automatic start time plus the raid's own timeout: with 600 and 1800 seconds, entry
  // ends 2100 seconds after creation. Dividing by 2.0 keeps the half second of an odd setting.
  double seconds = GlobalConfigMaster::GetInt(E_GlobalConfig::RaidAutoStartTimeSec) / 2.0 + master->Timeout;
  return ProjectUtil::IsCloseTime(DateTime::FromUnixMs(room.CreateTs).AddSeconds(seconds));
}

// The order decides which refusal the player is told: one whose level is too low hears of that
// even where the room is also closed or full. A count of 0 stands for a room that isn't there, so
// it has to be ruled out before the other fields mean anything.
RoomEnterResult JudgeEntry(const DataRaidRoom::DTO& room, int32_t equipLevel) {
  if (room.UserCount == 0) return RoomEnterResult::NotFoundRoom;
  if (equipLevel < room.EntryEquipLevel) return RoomEnterResult::LowEntryEquipLevel;
  if (IsClosedForEntry(room)) return RoomEnterResult::Closed;
  return room.UserCount < room.MaxUser ? RoomEnterResult::Success : RoomEnterResult::MaxUser;
}

template <class Model>
auto EntitiesOfModels(const List<Ref<Model>>& models) {
  List<decltype(models[0]->ToEntity())> entities;
  for (auto& model : models) entities.Add(model->ToEntity());
  return entities;
}
}  // namespace

DB_RaidRoomUseCase::DB_RaidRoomUseCase()
    : _db(App::Firebase()->Database()),
      _rootMain(_db->GetRaidRoot().Child(Collection)),
      _rootUser(_db->GetRaidRoot().Child("RaidRoomUser")) {}

DatabaseReference DB_RaidRoomUseCase::GetMemberReference(const std::string& roomid) const {
  // Keyed by the account, so a player has one record in a room, and writing it again replaces it.
  return GetUserReference(roomid).Child(UserAccount::Instance()->Uid);
}

Task<Ref<DataRaidRoom>> DB_RaidRoomUseCase::CreateRoom(Ref<UserDataModel> user, Ref<UserCharacterModel> character,
                                                       int32_t level, bool isPublic, int32_t entryLevel) {
  auto dto = DataRaidRoom::CreateRoom(user, character, level, isPublic, entryLevel);
  if (!dto) co_return nullptr;
  auto create = [dto](JsonValue& room) {
    const bool isMade = room["OwnerUid"] == dto->OwnerUid && room["CreateTs"] == dto->CreateTs;
    if (isMade) return true;           // by an attempt whose answer was lost
    if (!room.IsNull()) return false;  // however old it is, battles that were fought there would count for this one
    room = DataRaidRoomExtension::ToDic(dto);
    return true;
  };
  std::string roomId = NewRoomId();
  // The id changes only where the transaction was cancelled, as it is when another room holds it.
  // After any other failure the same id is tried again: if the first attempt did arrive, `create`
  // recognises the room by its owner and creation time and reports success instead of making a
  // second one. This needs the one `dto` for all attempts.
  for (int32_t attempt = 0; attempt < roomIdAttempts; ++attempt) {
    Connecting connecting;
    const WriteResult result = co_await GetRoomReference(roomId).TransactAsync(create);
    if (result == WriteResult::Cancelled) roomId = NewRoomId();
    if (result != WriteResult::Done) continue;
    const bool isMember = co_await _db->SetDataAsync(GetMemberReference(roomId), CreateUser(user, character), true);
    co_return isMember ? New<DataRaidRoom>(dto, roomId) : nullptr;
  }
  co_return nullptr;
}

Task<DB_RaidRoomUseCase::Entry> DB_RaidRoomUseCase::EnterRoom(std::string roomId, Ref<UserDataModel> user,
                                                              Ref<UserCharacterModel> character) {
  if (!IsRoomId(roomId)) co_return Entry{RoomEnterResult::NotFoundRoom, nullptr};
  Connecting connecting;
  // Members are looked for first, since `JoinAsync` would count them a second time.
  if (DatabaseSnapshot member = co_await _db->ReadAsync(GetMemberReference(roomId)); member.Exists()) {
    int64_t server = member.Value()["server"].ToInteger();
    // A record whose server is 0 is let through.
    if (server != 0 && server != _db->Server()) co_return Entry{RoomEnterResult::InvalidServer, nullptr};
    auto room = co_await ReEnterRoom(roomId);
    co_return Entry{room ? RoomEnterResult::Success : RoomEnterResult::NotFoundRoom, room};
  }

  Entry entry = co_await JoinAsync(roomId, character->GetEquipLevelAvg());
  if (!entry.second) co_return entry;
  // Before the write: it may arrive though its answer doesn't, and the next try finds a member.
  if (!OpenClaim::NoteNow(OpenClaim::RaidEntry, roomId) ||
      !co_await _db->SetDataAsync(GetMemberReference(roomId), CreateUser(user, character), true))
    co_return Entry{RoomEnterResult::Failed, nullptr};
  co_return entry;
}

/// Takes one of the room's places.
Task<DB_RaidRoomUseCase::Entry> DB_RaidRoomUseCase::JoinAsync(std::string roomId, int32_t equipLevel) {
  auto result = RoomEnterResult::Failed;
  Ref<DataRaidRoom::DTO> dto;
  // The database may run this more than once when others change the room meanwhile. So `dto` and
  // `result` are set anew on each run, and those of the last one count.
  WriteResult write = co_await GetRoomReference(roomId).TransactAsync([&](JsonValue& room) {
    dto = DataRaidRoomExtension::ToRaidRoomDTO(room);
    result = JudgeEntry(*dto, equipLevel);
    if (result != RoomEnterResult::Success) return false;
    // Raises the count in the database and in `dto` alike, so the room that is handed back already
    // includes this player. With 3 of 4 places taken it writes 4, and the next to come gets
    // `MaxUser`. Other fields of the node stay as they are.
    room.Ensure("UserCount") = ++dto->UserCount;
    return true;
  });
  if (write == WriteResult::Done) co_return Entry{result, New<DataRaidRoom>(dto, roomId)};
  // A player who was judged fit but whose write failed has no place; passing on `Success` would
  // break the rule that it comes with a room.
  co_return Entry{result == RoomEnterResult::Success ? RoomEnterResult::Failed : result, nullptr};
}

Task<bool> DB_RaidRoomUseCase::IsMember(std::string roomId) {
  const Connecting connecting;
  // Asks for a single field that `CreateUser` fills, which spares loading the whole record with
  // its characters and skills.
  co_return IsRoomId(roomId) && (co_await _db->ReadAsync(GetMemberReference(roomId).Child("uid"))).Exists();
}

Task<bool> DB_RaidRoomUseCase::IsOver(std::string roomId) {
  if (!IsRoomId(roomId)) co_return true;
  DatabaseSnapshot node;
  try {
    node = co_await GetRoomReference(roomId).GetAsync();  // unnoticed: the chat asks for each of its lines
  } catch (const Cancelled&) {
    // Has to come before the general handler, so that a cancelled task ends instead of answering
    // false.
    throw;
  } catch (const std::exception&) {
    co_return false;
  }
  auto dto = SDKFirebaseDatabase::Decode<DataRaidRoom::DTO>(node);
  if (!dto) co_return true;
  const auto room = New<DataRaidRoom>(dto, roomId);
  co_return room->IsClear() || room->IsClosedForList();
}

Task<Ref<DataRaidRoom>> DB_RaidRoomUseCase::ReEnterRoom(std::string roomId) {
  if (!co_await IsMember(roomId)) co_return nullptr;
  auto dto = SDKFirebaseDatabase::Decode<DataRaidRoom::DTO>(co_await _db->ReadAsync(GetRoomReference(roomId)));
  // One of a level that the tables have lost can't be shown, and would keep the player from all others.
  co_return dto&& RaidMaster::Get(dto->RaidLevel) ? New<DataRaidRoom>(dto, roomId) : nullptr;
}

Ref<DataRaidUser::DTO> DB_RaidRoomUseCase::CreateUser(const Ref<UserDataModel>& user,
                                                      const Ref<UserCharacterModel>& character) const {
  auto& stores = *App::Repository();
  auto ascension = New<UserAscendUpgradeUseCase>();
  auto abilities = New<UserVarkelAbilityUseCase>()->GetModel(user->CurrentAbilitySlot());

  auto member = New<DataRaidUser::DTO>();
  member->nick = user->NickName();
  member->uid = UserAccount::Instance()->Uid;
  // `EnterRoom` compares this with the current server when the player comes back.
  member->server = _db->Server();
  member->heroId = character->CurrentHeroId();
  member->Characters = {UserAscendCharacterEntityExtension::Create(character, user)};
  member->AscendUpgrades = EntitiesOfModels(ascension->GetAll());
  member->AscendStatus = EntitiesOfModels(ascension->GetAllStatus());
  member->VarkelUpgrades = EntitiesOfModels(New<UserVarkelUpgradeUseCase>()->GetAll());
  if (abilities) member->VarkelAbilities = abilities->Abilities().Copy();
  member->HaveSkills = EntitiesOfModels(New<UserMainSkillUseCase>()->GetHaveSkills(character));
  member->BuffAds = stores.BuffAds()->GetAll();
  return member;
}

Task<bool> DB_RaidRoomUseCase::Reward(std::string roomid, bool isClear) {
  // Taken once, before the transaction: however often that runs, it writes the same mark, and
  // `mark == now` tells that this very call took the reward.
  const int64_t now = App::Ntp()->UnixTimeMs();
  int64_t mark = 0;
  Connecting connecting;
  WriteResult write = co_await GetMemberReference(roomid).Child("reward").TransactAsync([&](JsonValue& taken) {
    // Only a 0 is replaced. An earlier mark stays, so a second call gets the first one's time back
    // and can look it up among those noted in the save.
    if (taken == JsonValue(0)) taken = now;
    mark = taken.ToInteger();
    return mark != 0;
  });
  // Between two logins nobody goes on from the state that it would be granted to.
  const bool isHad = std::ranges::count(RewardsHad(), mark) > 0;
  // A mark from an earlier call is still paid where the save doesn't have it, as after a lost
  // answer. One that is noted already is refused, even if it equals `now`.
  if (write != WriteResult::Done || App::Device()->HasEnded() || isHad || (mark != now && !IsRewardOwed(mark)))
    co_return false;

  NoteReward(mark);
  // Not waited for, as the grant doesn't depend on it. Once it arrives, `IsClosedForEntry` turns
  // newcomers away.
  if (isClear) GetRoomReference(roomid).Child("ClearTs").SetAsync(App::Ntp()->UnixTimeMs()).Forget();
  co_return true;
}

bool DB_RaidRoomUseCase::IsRewardOwed(int64_t mark) {
  const std::vector<int64_t> had = RewardsHad();
  // With 100, 200 and 300 noted, 250 is owed; 200 is noted, and 90 lies before the oldest, so
  // neither is. An empty list can't tell, and nothing is owed.
  return !had.empty() && mark > had.front() && std::ranges::count(had, mark) == 0;
}

bool DB_RaidRoomUseCase::HasHadRewardSince(int64_t time) {
  const std::vector<int64_t> had = RewardsHad();
  // The latest mark is enough, as the list is sorted: with 100 and 300 noted, the answer for 250
  // is true.
  return had.empty() || had.back() > time;
}

void DB_RaidRoomUseCase::BeginToNoteRewards() {
  const std::vector<int64_t> had = RewardsHad();
  // A positive oldest mark means that the notes have begun; writing again would wipe them.
  if (!had.empty() && had.front() > 0) return;
  // With 0, an older version told that the last raid's reward was still to come.
  const int64_t last = had.empty() ? 0 : RaidLocalCacheSaveData::Load()->Ts;
  // Leaves a single mark as the limit. If the note held 0 and the remembered raid was entered at
  // 5000, a reward marked 5200 is still owed, while those up to 5000 count as had. Without such a
  // time the limit is the present.
  OpenClaim::Note(OpenClaim::RaidReward, std::to_string(last > 0 ? last : App::Ntp()->UnixTimeMs()));
}

Task<bool> DB_RaidRoomUseCase::StartRaid(std::string roomId) {
  // Updates this one field, where setting the node would wipe the rest of the room.
  return _db->UpdateChildAsync(GetRoomReference(roomId), {{"/StartTs", App::Ntp()->UnixTimeMs()}}, true);
}

Task<bool> DB_RaidRoomUseCase::Public(std::string roomId) {
  return _db->UpdateChildAsync(GetRoomReference(roomId), {{"/Public", 1}}, true);
}
