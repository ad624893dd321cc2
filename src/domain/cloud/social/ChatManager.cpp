/*
 * Carries chat lines between the player and the database and holds those to be shown. `Initialize`
 * sets the channel and clears what the last one left; only then can `On` attach the listeners. A
 * received line passes `Hear`, which filters and dates it, then `AddChat`, which sorts it in and
 * tells the subscribers; local system lines enter at `AddChat`. A sent line isn't added on
 * sending: it goes to the database and comes back through the listener.
 */
#include "domain/cloud/social/ChatManager.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/social/DataChat.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/save/CommonLocalCacheSaveData.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Waits.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/database/Database.h"
#include "platform/database/PushKeys.h"

namespace {
// Fetched beyond the starting count, as room for lines that arrive out of order.
constexpr int32_t lateLines = 20;

/// The hero whose look the player wears.
int32_t ChatIconHero() {
  uint32_t look = PlaySession::CurrentUser()->AppearanceCharacterUid();
  // Uid 0 means no chosen look; then, or if that hero isn't found, the current hero stands in.
  auto hero = look != 0 ? App::Repository()->Character()->Get(look) : nullptr;
  return hero ? hero->HeroId : PlaySession::CurrentHero()->CurrentHeroId();
}

bool IsChatOlderThan(int32_t seconds, const DataChat& chat) {
  return (App::Ntp()->UtcNow() - chat.Time()).TotalSeconds() > seconds;
}

void ShowChatOnScreen(const DataChat& chat, E_FrameColor color) {
  if (auto canvas = App::SystemTextCanvas())
    canvas->Show(chat.IsSystem() ? chat.Notice() : chat.GetMessage(), color).Forget();
}

/// False for an old line, or one that the device has shown before.
bool AnnounceOperator(const DataChat& chat) {
  Preferences& shown = SaveDataManager::Store();
  if (IsChatOlderThan(GlobalConfigMaster::GetInt(E_GlobalConfig::GMChatPassSec), chat)) return false;
  // Only a line with a key can be remembered as shown.
  if (!chat.Key().empty() && shown.Has(chat.Key())) return false;
  ShowChatOnScreen(chat, E_FrameColor::Orange);
  if (!chat.Key().empty()) shown.SetInt(chat.Key(), 1);
  return true;
}

/// Shows the notices that the player shouldn't miss on screen. False for those that are no news any more.
bool Announce(const DataChat& chat) {
  if (chat.IsGm() && GlobalConfigMaster::GetInt(E_GlobalConfig::ShowGmMessageBySystemText) == 1) {
    return AnnounceOperator(chat);
  }
  // These lines still go to the chat, just not on screen: ordinary ones, and invitations while the
  // option is off or the player is in a raid.
  if (!chat.IsRaidInvitation() || !OptionSaveData::Instance()->IsNotifyRaidCreate || App::Raid()->IsRaidEntered())
    return true;
  if (IsChatOlderThan(GlobalConfigMaster::GetInt(E_GlobalConfig::RaidCrateNotifyPassSec), chat)) return false;
  ShowChatOnScreen(chat, E_FrameColor::Blue);
  return true;
}
}  // namespace

void ChatManager::Initialize(Ref<SDKFirebaseDatabase> db, DatabaseReference root) {
  ReleaseEvent();
  _db = std::move(db);
  _root = std::move(root);
  _messages.Clear();
  // Without it, the next `On` sets a fresh boundary from its first snapshot.
  _before.reset();
  _subjectChat.Close();
  _subjectLost.Close();
  _chatBlockTs = 0;  // it may have been another account's
  _badWords = BadWords(App::Firebase()->Remote()->BadWord());
}

void ChatManager::On() {
  if (!_root || !_listeners.empty()) return;
  // The database keeps lines in the order in which they were sent. One that was long under way, or whose sender's clock
  // is behind, comes to stand before others that are there already.
  const int32_t shown = GlobalConfigMaster::GetInt(E_GlobalConfig::ChatStartCount);
  auto latest = _root->LimitToLast(shown + lateLines);
  _listeners.push_back(latest.OnValue([this, shown](auto& lines) {
    const auto all = lines.ToMap();
    // `_before` is the last key that is too old to show. With 30 to show, up to 50 lines are
    // fetched; of 50, index 50 - 30 - 1 = 19 is taken, which leaves 20 to 49. With 30 lines or
    // fewer, the empty key lets all through.
    if (!_before) _before = all.size() > size_t(shown) ? all[all.size() - size_t(shown) - 1].first : "";
  }));
  _listeners.push_back(latest.OnChildAdded([this](auto& child) {
    // An older line can enter the window when a newer one is deleted; its key isn't greater, so it
    // is dropped.
    if (!_before || child.Key() > *_before) Hear(child);
  }));
  if (!_checkSendBlock) return;
  auto block = _db->Root().Child("account").Child(UserAccount::Instance()->Uid).Child("chat_block");
  _listeners.push_back(block.OnValue([this](auto& node) { _chatBlockTs = node.Value().ToInteger(_chatBlockTs); }));
}

void ChatManager::SetServerPrefix(int32_t server) {
  // With the default format, server 3 falls back to `[3] ` where no localized prefix exists.
  const std::string format = GlobalConfigMaster::GetString("RaidNickPrefix", "[{0}] ");
  _prefixNick = Localize::Get("ServerChatPrefix_" + std::to_string(server), Localize::WithArgs(format, server));
}

std::string ChatManager::ChannelName() const { return _chanelLocal ? Localize::Get(*_chanelLocal) : ""; }

// ---- Sending

bool ChatManager::SendChat(const std::string& msg) { return Send(New<DataChat>(ChatIconHero(), msg)); }

bool ChatManager::SendChat(const Ref<UserEquipModel>& equip) {
  return Send(New<DataChat>(ChatIconHero(), equip->ToEntity()));
}

bool ChatManager::SendSystem(E_LocalizeForFixed localize, const std::string& argMsg, const std::string& openid) {
  return Send(New<DataChat>(localize, argMsg, openid));
}

// True means that the line is on its way or that the player was told of the block; false means
// cooldown or no channel. System lines pass the block but not the cooldown.
bool ChatManager::Send(Ref<DataChat> chat) {
  if (!chat->IsSystem() && App::Ntp()->UnixTimeMs() < _chatBlockTs) {
    std::string end = ProjectUtil::GetTimeFormatShort(DateTime::FromUnixMs(_chatBlockTs).ToLocal());
    PopupExtension::ShowOkText(App::Popup(), Localize::Get(E_Localize::SendChatBlock) + "\n" + end).Forget();
    return true;
  }
  if (_isCooltime || !_root) return false;

  chat->SetPrefixNick(_prefixNick);
  WriteAsync(chat).Forget();
  // Starts with the attempt, so a line that fails to arrive costs the wait as well.
  _isCooltime = true;
  Timer(GlobalConfigMaster::GetFloat(E_GlobalConfig::ChatCoolTime), Clock::Real).Subscribe(this, [this] {
    _isCooltime = false;
  });
  return true;
}

Task<> ChatManager::WriteAsync(Ref<DataChat> chat) {
  // Both attempts write to this one key, so the second can't add a duplicate line.
  const DatabaseReference place = _root->Push();
  WriteResult result = co_await place.SetJsonAsync(Json::Write(*chat->Dto()));
  // The server takes a line with the sender's present rank only, of which this game may not have heard yet.
  if (result == WriteResult::Failed && chat->Rank() != 0 && _db->Database()->IsAnswering()) {
    chat->ForgetRank();
    result = co_await place.SetJsonAsync(Json::Write(*chat->Dto()));
  }
  // A lost system line is dropped silently; for others, the subscribers and the player are told.
  if (result != WriteResult::Failed || chat->IsSystem()) co_return;
  _subjectLost.Send(chat);
  co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_NETWORK_FUNC);
}

// ---- Receiving

void ChatManager::Hear(const DatabaseSnapshot& child) {
  auto dto = SDKFirebaseDatabase::Decode<DataChat::DTO>(child);
  if (!dto || CommonLocalCacheSaveData::Instance()->IsBlockUser(dto->uid)) return;
  // Attaching a listener again delivers known lines again.
  if (_messages.Find([&](auto& known) { return known->Key() == child.Key(); })) return;
  if (dto->ts == 0) dto->ts = PushKeys::TimeOf(child.Key());  // an operator writes lines by hand
  dto->ts = std::min(dto->ts, App::Ntp()->UnixTimeMs());      // or it would stay below all that is said after it
  Ref<DataChat> chat;
  try {
    chat = New<DataChat>(dto);
  } catch (const std::exception&) {  // with equipment that makes no sense
    return;
  }
  chat->SetKey(child.Key());
  AddChat(chat);
}

void ChatManager::AddSystemChatByLocal(const std::string& msg, const std::string& openid, int64_t ts) {
  AddChat(New<DataChat>(msg, openid, ts));
}

void ChatManager::AddSystemChatByLocal(E_LocalizeForFixed localize, const std::string& argMsg,
                                       const std::string& openid) {
  AddChat(New<DataChat>(localize, argMsg, openid));
}

void ChatManager::AddChat(Ref<DataChat> chat) {
  // The list is sorted, so the first line is the oldest. It goes before the new one comes, which
  // keeps the count within the maximum; the test for an empty list covers a maximum of 0.
  if (!_messages.empty() && _messages.Count() >= GlobalConfigMaster::GetInt(E_GlobalConfig::ChatMaxCount)) {
    _messages.RemoveAt(0);
  }
  _messages.Add(chat);
  _messages.SortBy([](auto& line) { return line->Timestamp(); });
  // A line that is no news stays in the list; only the signal is withheld.
  if (Announce(*chat)) _subjectChat.Send(chat);
}

void ChatManager::BlockUser(const Ref<DataChat>& chat) {
  // Takes effect in `Hear` for later lines; those already listed stay.
  CommonLocalCacheSaveData::Instance()->AddBlockUser(chat->OpenId(), chat->Nick());
}
