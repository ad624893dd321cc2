#include "domain/cloud/raid/RaidManager.h"

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/raid/DB_RaidBattleUseCase.h"
#include "domain/cloud/raid/DB_RaidRoomUseCase.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IScenes.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RaidLocalCacheSaveData.h"
#include "engine/core/Utf16.h"
#include "engine/core/Waits.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/popup/PopupManager.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"

namespace {
/// Pasted ids come with blanks around them, and with invisible ones inside.
std::string CleanRoomId(std::string id) {
  constexpr std::string_view zeroWidthSpace = "\u200B";
  for (size_t at; (at = id.find(zeroWidthSpace)) != id.npos;) id.erase(at, zeroWidthSpace.size());
  return std::string(Utf16::Trim(id));
}

/// Also saves what has been dropped for it.
void ChangePoints(E_RecoveryType type, void (*change)(UserRecoveryModel& points)) {
  auto counters = New<UserRecoveryUseCase>();
  auto points = counters->GetModel(type);
  change(*points);
  counters->Update(points);
  IBattleProgress::Current().SaveInPassing().Forget();
}

void GiveBackOne(UserRecoveryModel& points) { points.GiveBack(1); }

/// Answers whether the database has taken it, and tells the player where it hasn't.
Task<bool> TellWhereNotTaken(Task<bool> write) {
  const bool isTaken = co_await write;
  if (!isTaken) co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC);
  co_return isTaken;
}

Task<> ShowRefusalAsync(RoomEnterResult result, int32_t equipLevel = 0) {
  auto popup = App::Popup();
  switch (result) {
    case RoomEnterResult::NotFoundRoom:
      return PopupExtension::ShowErrorAsync(popup, E_Localize::ErrorCantFindRaidId, 163);
    case RoomEnterResult::MaxUser: return PopupExtension::ShowErrorAsync(popup, E_Localize::ErrorRaidMaxUser, 285);
    case RoomEnterResult::Closed: return PopupExtension::ShowErrorAsync(popup, E_Localize::RaidClosed, 506);
    case RoomEnterResult::LowEntryEquipLevel:
      return PopupExtension::ShowOkText(popup,
                                        Localize::GetWithArgs(E_Localize::CantRaidEntryByEquipLevel, equipLevel));
    case RoomEnterResult::InvalidServer:
      return PopupExtension::ShowErrorAsync(popup, E_Localize::RaidEnterErrorInvaildServer, 505);
    default: return PopupExtension::ShowErrorAsync(popup, "Entry Error", 0);
  }
}
}  // namespace

RaidManager::Raid::Raid() : Chat(New<ChatManager>()) {}

Task<> RaidManager::InitializeAsync(Ref<SDKFirebaseDatabase> db) {
  _db = std::move(db);
  _listListeners.clear();
  _rooms.Clear();
  ReleaseCurrentRaid(false);
  DB_RaidRoomUseCase::BeginToNoteRewards();
  ReturnCreationPoint();
  TakeEntryPoint();
  co_await ReturnAsync();
}

// ---- Entering and leaving

Task<bool> RaidManager::CreateRoom(Ref<UserDataModel> user, Ref<UserCharacterModel> character, int32_t level,
                                   bool isPublic, int32_t entryLevel) {
  if (!MayEnter(true)) {
    if (!_isEntering) ReturnCreationPoint();
    co_return false;
  }
  const FlagScope busy(_isEntering);
  auto room = co_await New<DB_RaidRoomUseCase>()->CreateRoom(user, character, level, isPublic, entryLevel);
  if (!room) {
    ReturnCreationPoint();
    App::Popup()->ShowOk("SYSTEM", "System Error").Forget();
    co_return false;
  }
  Enter(room);
  _subjectRaidCreate.Send();
  co_return true;
}

Task<bool> RaidManager::JoinRoom(std::string roomid, Ref<UserDataModel> user, Ref<UserCharacterModel> character) {
  if (!MayEnter(true)) co_return false;
  const FlagScope busy(_isEntering);
  auto [result, room] = co_await New<DB_RaidRoomUseCase>()->EnterRoom(CleanRoomId(roomid), user, character);
  if (!room) {
    co_await ShowRefusalAsync(result, character->GetEquipLevelAvg());
    co_return false;
  }
  Enter(room);
  _subjectRaidJoin.Send();
  co_return true;
}

Task<bool> RaidManager::ReEnterRoom(std::string roomid, bool isShowError) {
  if (!MayEnter(isShowError)) co_return false;
  const FlagScope busy(_isEntering);
  Ref<DataRaidRoom> room;
  auto refusal = RoomEnterResult::NotFoundRoom;
  try {
    room = co_await New<DB_RaidRoomUseCase>()->ReEnterRoom(roomid);
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception&) {
    refusal = RoomEnterResult::Failed;  // it may be there, with a reward in it: the device goes on remembering it
  }
  if (room) {
    JoinRoomEventRegist(room);
    EndLastBattleAsync().Forget();
    co_return true;
  }
  if (refusal == RoomEnterResult::NotFoundRoom) ForgetRoom();
  if (isShowError) co_await ShowRefusalAsync(refusal);
  co_return false;
}

Task<bool> RaidManager::ReturnAsync() {
  if (_raid.IsGone) {
    ReleaseCurrentRaid(false);
    ForgetRoom();
  }
  auto remembered = [] { return RaidLocalCacheSaveData::Load()->RaidId; };
  if (!IsRaidEntered() && !remembered().empty()) co_await ReEnterRoom(remembered(), false);
  co_return IsRaidEntered() || remembered().empty();
}

Task<bool> RaidManager::WaitUntilKnownAsync() {
  const Connecting connecting;
  const Task<> known = _raid.Known.Wait();
  co_return co_await WhenAny(known, Delay(15, Clock::Real)) == 0;
}

bool RaidManager::MayEnter(bool isShowError) {
  if (_isEntering) return false;
  CheckCurrentRaidEnd();
  if (IsRaidEntered() && isShowError) {
    PopupExtension::ShowErrorAsync(App::Popup(), E_Localize::ErrorAlreadyRaidEntry, 165).Forget();
  }
  return !IsRaidEntered();
}

void RaidManager::CheckCurrentRaidEnd() {
  if (IsRaidEntered() && (IsRewarded() || IsRaidFailed())) ReleaseCurrentRaid(true);
}

/// Of a room that was paid for and doesn't stand.
void RaidManager::ReturnCreationPoint() {
  if (OpenClaim::Find(OpenClaim::RaidCreation).empty()) return;
  OpenClaim::Drop(OpenClaim::RaidCreation);
  ChangePoints(E_RecoveryType::RaidCreate, GiveBackOne);
}

/// Of a room that the player has entered, where a kill came before the payment.
void RaidManager::TakeEntryPoint() {
  const std::string entered = OpenClaim::Find(OpenClaim::RaidEntry);
  if (entered.empty() || entered != RaidLocalCacheSaveData::Load()->RaidId) return;
  OpenClaim::Drop(OpenClaim::RaidEntry);
  ChangePoints(E_RecoveryType::Raid, [](auto& points) { points.UsePoint(1); });
}

/// The server knows the room no more, as when it was set back to a backup. Unless the player has had the raid's reward,
/// they get back what they have paid.
void RaidManager::ForgetRoom() {
  const auto room = RaidLocalCacheSaveData::Load();
  SaveDataManager::Store().Delete(RaidLocalCacheSaveData::SaveKey());  // together with the points
  if (room->RaidId.empty() || DB_RaidRoomUseCase::HasHadRewardSince(room->Ts)) return;
  ChangePoints(room->IsOwner ? E_RecoveryType::RaidCreate : E_RecoveryType::Raid, GiveBackOne);
}

void RaidManager::Enter(Ref<DataRaidRoom> room) {
  OpenClaim::Drop(OpenClaim::RaidCreation);
  auto cache = New<RaidLocalCacheSaveData>();
  cache->RaidId = room->RoomId();
  cache->Ts = App::Ntp()->UnixTimeMs();
  cache->IsOwner = room->OwnerUid() == UserAccount::Instance()->Uid;
  cache->Save();
  JoinRoomEventRegist(std::move(room));
}

void RaidManager::ReleaseCurrentRaid(bool deleteCache) {
  if (!IsRaidEntered()) return;
  WatchRoomList(false);
  _raid.Chat->Off();  // a window may still hold it
  _raid = {};
  _subjectRaidClosed.Send();
  if (deleteCache) RaidLocalCacheSaveData::Delete();
}

// ---- In the room

Task<> RaidManager::StartRaid() {
  if (IsRaidEntered()) co_await TellWhereNotTaken(New<DB_RaidRoomUseCase>()->StartRaid(_raid.Room->RoomId()));
}

Task<> RaidManager::SetPublic() {
  if (IsRaidEntered()) co_await TellWhereNotTaken(New<DB_RaidRoomUseCase>()->Public(_raid.Room->RoomId()));
}

Task<> RaidManager::BattleStart(Ref<DataRaidBattleRoom> room) {
  if (!IsRaidEntered()) co_return;
  const Ref<DataRaidRoom> raid = _raid.Room;
  // First the last battle's result, where it is still untold: this battle's will take its place, if there is still
  // anything to fight.
  if (!co_await TellWhereNotTaken(SettleResultAsync()) || room->IsClear() || raid->IsClear()) co_return;
  const bool isBegun =
      co_await TellWhereNotTaken(New<DB_RaidBattleUseCase>()->BattleStart(raid->RoomId(), room->Index()));
  // The player will have to rest for it. So a stage that another member has won meanwhile is fought, as it still pays;
  // a boss that is down has nothing to give.
  if (isBegun && !raid->IsClear()) co_await IScenes::Current().MoveToSceneForRaid(room);
}

void RaidManager::NoteResult(int32_t index, bool isClear, int64_t bossDamage, int32_t monsterKillCount) const {
  if (!IsRaidEntered()) return;
  auto log = New<DataRaidBattleNodeLog>(isClear ? E_RaidBattleStatus::Clear : E_RaidBattleStatus::GameOver, index);
  log->BossDamage = bossDamage;
  log->Kill = monsterKillCount;
  auto cache = RaidLocalCacheSaveData::Load();
  // One that is untold is this battle's, too. By its key it can't count twice.
  if (!cache->Result)
    cache->ResultKey = New<DB_RaidBattleUseCase>()->GetBattleReference(_raid.Room->RoomId()).Push().Key();
  cache->Result = log;
  cache->Note();
}

Task<> RaidManager::BattleResult(int32_t index, bool isClear, int64_t bossDamage, int32_t monsterKillCount) {
  if (!IsRaidEntered()) co_return;
  NoteResult(index, isClear, bossDamage, monsterKillCount);
  std::ignore = SaveDataManager::Store().Flush();
  const Connecting connecting;
  const Task<> told = KeepTellingAsync();
  if (co_await WhenAny(told, Delay(5, Clock::Real)) != 0)
    PopupExtension::ShowOk(App::Popup(), "RaidResultKept").Forget();
}

Task<bool> RaidManager::SettleResultAsync() {
  const Connecting connecting;
  co_return co_await TellResultAsync();
}

/// Whoever asks meanwhile waits for the same answer.
Task<bool> RaidManager::TellResultAsync() {
  if (!_telling || _telling->IsDone()) _telling = SendResultAsync();
  return *_telling;
}

Task<bool> RaidManager::SendResultAsync() {
  const auto untold = RaidLocalCacheSaveData::Load();
  if (!untold->Result) co_return true;
  if (!ProjectUtil::IsNetworkable()) co_return false;  // the write would wait behind a message
  try {
    // One that is refused will never count, and mustn't hold the player up.
    if (!co_await New<DB_RaidBattleUseCase>()->BattleResult(untold->RaidId, untold->ResultKey, untold->Result))
      ForgetResult(untold->ResultKey);
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception&) {
    co_return false;
  }
  const Task<> heard = Until([] { return !RaidLocalCacheSaveData::Load()->Result; });
  co_return co_await WhenAny(heard, Delay(15, Clock::Real)) == 0;
}

/// The device remembers the player's last result until the room's log has it.
void RaidManager::ForgetResult(const std::string& key) {
  const auto cache = RaidLocalCacheSaveData::Load();
  if (!cache->Result || cache->ResultKey != key) return;
  cache->Result = nullptr;
  cache->Save();
}

/// Until the others know it, however long the line is down. Of a later battle it tells nothing.
Task<> RaidManager::KeepTellingAsync() {
  const std::string key = RaidLocalCacheSaveData::Load()->ResultKey;
  const auto isUntold = [&] {
    const auto cache = RaidLocalCacheSaveData::Load();
    return IsRaidEntered() && cache->Result && cache->ResultKey == key;
  };
  while (isUntold() && !co_await TellResultAsync()) co_await Delay(5, Clock::Real);
}

/// A kill or another device has ended it. Where nothing tells how, it was broken off: the others would see the player
/// in it for as long as a battle may take. One with the boss is left open, as the server takes one result for each, and
/// a victory may still come from the other device.
Task<> RaidManager::EndLastBattleAsync() {
  if (!RaidLocalCacheSaveData::Load()->Result) {
    co_await _raid.Known.Wait();
    const auto running =
        GetLogByBattlePlaying().Find([](auto& log) { return log->Uid == UserAccount::Instance()->Uid; });
    if (!running || running->Index == 0) co_return;
    NoteResult(running->Index, false, 0, 0);
  }
  co_await KeepTellingAsync();
}

Task<bool> RaidManager::RewardAsync(bool isClear) {
  auto member = FindUser(UserAccount::Instance()->Uid);
  if (_isRewarding || !member || member->RewardTs() >= 1) co_return false;
  const FlagScope busy(_isRewarding);
  if (!co_await New<DB_RaidRoomUseCase>()->Reward(_raid.Room->RoomId(), isClear)) co_return false;
  member->Rewarded();
  co_return true;
}
