#include <algorithm>

#include "base/App.h"
#include "base/device/UserAccount.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/raid/DB_RaidBattleUseCase.h"
#include "domain/cloud/raid/DB_RaidRoomUseCase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/data/social/DataChat.h"
#include "domain/userdata/ascend/UserAscendCharacterEntity.h"
#include "framework/util/StringUtility.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"

namespace {
constexpr int64_t MostDamage = 1'000'000'000'000'000;  // of one fight: the toughest boss has less
constexpr int32_t MostKills = 10'000;

/// Null for what is no record: a single field is what a late write leaves behind of a node that is gone.
template <class T>
Ref<T> RaidRecordOf(const DatabaseSnapshot& node) {
  return node.ChildCount() > 1 ? SDKFirebaseDatabase::Decode<T>(node) : nullptr;
}

/// A member's hero is published as it was then.
int64_t JoinedAt(const DataRaidUser::DTO& member) {
  return member.Characters && !member.Characters.empty() && member.Characters.First()
             ? member.Characters.First()->TimeStamp
             : 0;
}

std::string BattleLineOf(const DataRaidBattleNodeLog& log, const std::string& member) {
  using enum E_Localize;
  const std::string nick = StringUtility::NameInText(member);
  bool isBoss = log.Index == 0;
  auto ofBoss = [&](E_Localize key) { return Localize::GetWithArgs(key, nick, log.BossDamage); };
  auto ofRoom = [&](E_Localize key) { return Localize::GetWithArgs(key, nick, log.Index, log.BossDamage); };
  switch (log.StatusEnum()) {
    case E_RaidBattleStatus::Start: return ofRoom(isBoss ? RaidSystemBossStart : RaidSystemRoomStart);
    case E_RaidBattleStatus::GameOver:
      if (isBoss) return ofBoss(RaidSystemBossGameOver);
      return ofRoom(log.BossDamage >= 1 ? RaidSystemRoomGameOverByBoss : RaidSystemRoomGameOver);
    case E_RaidBattleStatus::Clear: return isBoss ? ofBoss(RaidSystemBossClear) : ofRoom(RaidSystemRoomClear);
  }
  return "";
}
}  // namespace

// ---- The player's room

void RaidManager::JoinRoomEventRegist(Ref<DataRaidRoom> room) {
  _raid = {};
  _raid.Room = room;
  UpdateRoom(room->Dto());
  _raid.Chat->Initialize(_db, _db->GetRaidRoot().Child("RaidChat").Child(room->RoomId()));
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  if (server && !server->RaidPath.empty()) _raid.Chat->SetServerPrefix(_db->Server());
  if (room->StartTs() > 0) AddLine(Localize::Get(E_Localize::RaidSystemRaidStart), room->StartTs());

  auto rooms = New<DB_RaidRoomUseCase>();
  auto members = rooms->GetUserReference(room->RoomId());
  auto battles = New<DB_RaidBattleUseCase>()->GetBattleReference(room->RoomId());
  _raid.Listeners = {
      rooms->GetRoomReference(room->RoomId()).OnValue([this](auto& node) { HearRoom(node); }),
      members.OnChildAdded([this](auto& child) { HearUser(child); }),
      // Battles are told by the names of their members, so these must be known first.
      members.OnValue([this, battles, isFirst = true](auto&) mutable {
        if (!std::exchange(isFirst, false)) return;
        _raid.Listeners.push_back(battles.OnChildAdded([this](auto& log) { HearBattleLog(log); }));
        _raid.Listeners.push_back(battles.OnValue([this](auto&) { _raid.Known.Set(); }));
      }),
  };
  if (_sendEvent) _subjectRoomEnter.Send(room);
}

void RaidManager::HearUser(const DatabaseSnapshot& child) {
  auto dto = RaidRecordOf<DataRaidUser::DTO>(child);
  if (!dto) return;
  if (dto->uid == UserAccount::Instance()->Uid && DB_RaidRoomUseCase::IsRewardOwed(dto->reward)) dto->reward = 0;
  auto user = New<DataRaidUser>(dto);
  _raid.Users.Add(user);
  AddLine(Localize::GetWithArgs(E_Localize::RaidSystemUserEnter, StringUtility::NameInText(user->Nick())),
          JoinedAt(*dto));
  if (_sendEvent) _subjectUserEnter.Send(user);
}

void RaidManager::HearRoom(const DatabaseSnapshot& node) {
  _raid.IsGone = !node.Exists();
  auto dto = SDKFirebaseDatabase::Decode<DataRaidRoom::DTO>(node);
  if (!dto) return;
  const int64_t start = _raid.Room->StartTs();
  if (dto->StartTs == 0) dto->StartTs = start;  // an automatic start isn't written down
  UpdateRoom(dto);
  if (_raid.Room->StartTs() != start) AddLine(Localize::Get(E_Localize::RaidSystemRaidStart), _raid.Room->StartTs());
  if (_sendEvent) _subjectRoomInfoUpdate.Send(_raid.Room);
}

void RaidManager::HearBattleLog(const DatabaseSnapshot& child) {
  auto log = SDKFirebaseDatabase::Decode<DataRaidBattleNodeLog>(child);
  if (!log) return;
  // Members write what they like, and all of it is added up: a loss below zero would heal the boss for good, and a
  // fight that begins after the end would hold everybody in the raid.
  log->BossDamage = std::clamp<int64_t>(log->BossDamage, 0, MostDamage);
  log->Kill = std::clamp(log->Kill, 0, MostKills);
  log->Time = std::min(log->Time, _raid.Room->CloseTime().UnixMs());
  _raid.BattleLogs.Add(log);
  ForgetResult(child.Key());
  auto member = FindUser(log->Uid);
  const auto battleRoom = _raid.Room->FindBattleRoom(log->Index);
  // Whoever still fights the boss when it is down can't bring it down again.
  const bool isOfFallenBoss = log->Index == 0 && battleRoom && battleRoom->IsClear();
  if (!isOfFallenBoss) AddLine(BattleLineOf(*log, member ? member->Nick() : "Unknown"), log->Time);
  if (battleRoom) battleRoom->AddLog(log, _sendEvent);
  if (_sendEvent) _subjectBattleLog.Send(log);
}

/// Any member can write that the raid is cleared. Of the player's own one its battles tell.
void RaidManager::UpdateRoom(const Ref<DataRaidRoom::DTO>& dto) {
  dto->ClearTs = 0;
  _raid.Room->Update(dto);
}

void RaidManager::AddLine(const std::string& text, int64_t ts) {
  _raid.Chat->AddSystemChatByLocal(text, DataChat::Raid, ts);
}

// ---- The list of rooms

void RaidManager::WatchRoomList(bool on) {
  if (on != _listListeners.empty()) return;
  if (!on) {
    _listListeners.clear();
    if (GlobalConfigMaster::GetInt(E_GlobalConfig::RaidListShowMin) == 0) _rooms.Clear();
    return;
  }
  int32_t count = GlobalConfigMaster::GetInt(E_GlobalConfig::RaidWatchRoomCount);
  auto newest = New<DB_RaidRoomUseCase>()->GetRoomReference().OrderByChild("CreateTs").LimitToLast(count);
  _listListeners = {newest.OnChildAdded([this](auto& child) { HearListedRoom(child); }),
                    newest.OnChildChanged([this](auto& child) { HearListedRoomChange(child); })};
}

Ref<DataRaidRoom> RaidManager::FindListedRoom(const std::string& roomid) const {
  return _rooms.Find([&](auto& room) { return room->RoomId() == roomid; });
}

void RaidManager::HearListedRoom(const DatabaseSnapshot& child) {
  // One from an earlier watch may have filled up or been cleared since.
  if (FindListedRoom(child.Key())) return HearListedRoomChange(child);
  auto dto = RaidRecordOf<DataRaidRoom::DTO>(child);
  if (!dto) return;
  auto room = New<DataRaidRoom>(dto, child.Key());
  _rooms.Add(room);
  if (_sendEvent) _subjectRoomListAdd.Send(room);
}

void RaidManager::HearListedRoomChange(const DatabaseSnapshot& child) {
  auto room = FindListedRoom(child.Key());
  auto dto = RaidRecordOf<DataRaidRoom::DTO>(child);
  if (!room || !dto) return;
  room->Update(dto);
  if (_sendEvent) _subjectRoomListUpdate.Send(room);
}
