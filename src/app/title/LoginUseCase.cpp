#include "app/title/LoginUseCase.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/rules/BattleBreakSaveData.h"
#include "domain/cloud/account/DB_DeviceCheckUseCase.h"
#include "domain/cloud/api/E_StatusCode.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/rules/pay/NickChangeUseCase.h"
#include "domain/rules/reward/BattleOutcome.h"
#include "domain/rules/reward/CouponUseCase.h"
#include "domain/session/AppDomain.h"
#include "domain/session/DeviceManager.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/RepositoryLogStore.h"
#include "domain/userdata/log/UserLogRepository.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/OfflineSaveData.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/OwnCopy.h"
#include "domain/userdata/save/RaidLocalCacheSaveData.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Numbers.h"
#include "engine/core/Waits.h"
#include "engine/data/DataError.h"
#include "framework/input/BackKeyBlocker.h"
#include "framework/network/Request.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/PlatformError.h"
#include "ui/kit/OpenWindow.h"
#include "ui/settings/account/UserNameChangePopup.h"

namespace {
/// What the player is told when the server's copy replaces the device's.
std::optional<E_Localize> ReplacementNotice(E_StatusCode code, bool hasLocalSave) {
  if (code == E_StatusCode::Rollback) return E_Localize::RepairRollbackUserData;
  if (code == E_StatusCode::Repair) return E_Localize::RepairUserData;
  if (code == E_StatusCode::DifferentDevice && hasLocalSave) return E_Localize::AskLatestDeviceDataLoad;
  return {};
}

/// The logins of which the other device knows nothing.
List<std::string> FindOwnLogins(const RepositoryStoreLocal& save, const RepositoryStoreLocal& other) {
  List<std::string> own;
  for (auto& login : save.Logins) other.Logins.Contains(login) ? own.Clear() : own.Add(login);
  return own;
}

/// The `PlayTime` at each of them. A save lists only its latest ones, which may all have come after what the other
/// device knows.
std::vector<int32_t> FindOwnWay(const RepositoryStoreLocal& save, const RepositoryStoreLocal& other) {
  const auto own = FindOwnLogins(save, other);
  std::vector<int32_t> way;
  for (auto& login : own) way.push_back(ParseInt32(login.substr(login.find(' ') + 1)).value_or(0));
  const bool isKnown = own.Count() < save.Logins.Count() || (!way.empty() && way.front() > other.UserData->PlayTime);
  return isKnown ? way : std::vector<int32_t>();
}

/// The `PlayTime` from which the other device has gone on, and this one may have, too. The login there may have come
/// later: after play that the cloud hadn't heard of when this device began. This one may have gone back, to a save with
/// less play that the player has chosen.
std::optional<int32_t> FindParting(const RepositoryStoreLocal& here, const RepositoryStoreLocal& there) {
  if (!here.UserData || !there.UserData || !here.Logins || !there.Logins) return {};
  const auto wayThere = FindOwnWay(there, here);
  if (wayThere.empty()) return {};
  auto wayHere = FindOwnWay(here, there);
  wayHere.push_back(wayThere.front());
  return std::ranges::min(wayHere);
}

/// The `PlayTime` from which both saves have gone their own ways. What the player has given up by an earlier choice is
/// no longer at stake, and yet only in one of them.
int32_t FindFork(const RepositoryStoreLocal& here, const RepositoryStoreLocal& there, int32_t parting) {
  auto way = FindOwnWay(there, here);
  way.push_back(parting);
  return std::ranges::min(way);
}

std::string StageOf(const UserDataEntity& user) {
  if (user.LastDifficulty == 0)
    return Localize::WithArgs(Localize::Get("World_Normal"), user.LastWorld, user.LastStageIndex);
  return Localize::GetWithArgs(E_Localize::SurvivorWorldTextFormatWithDifficulty, user.LastWorld, user.LastStageIndex,
                               Localize::Get(Format("WorldDifficulty_{0}", user.LastDifficulty)));
}

/// What tells a save from another: where its hero stands, what is in its purse, when it was last played, and what is
/// lost with it.
std::string Describe(const RepositoryStoreLocal& save, int32_t fork) {
  const auto& user = *save.UserData;
  const auto time = [](int64_t seconds) {  // "0m" would say that there is nothing to lose
    return ProjectUtil::GetTimeString(TimeSpan::FromSeconds(seconds > 0 ? std::max<int64_t>(seconds, 60) : 0), true,
                                      true);
  };
  int32_t level = 1;
  if (save.Character) {
    for (auto& hero : save.Character) {
      if (hero && hero->Uid == user.CurrentCharacterUid) level = hero->Level;
    }
  }
  const int64_t gems = user.FlagGem == 1 ? int64_t(user.FreeGem) + user.PayGem : user.Gem;
  return Localize::WithArgs(Localize::Get("SaveToChoose"), StageOf(user), level,
                            time(std::max<int64_t>((App::Ntp()->UnixTimeMs() - save.SaveTs) / 1000, 1)),
                            time(user.PlayTime - fork), gems, user.Ruby, user.Coin);
}

/// Whether the device's save is that of somebody who has played here before, under another account, while the server
/// has the one of the player who comes now.
bool IsSaveOfAnother(const LoginUseCase::Answer& answer) {
  const auto here = RepositoryStoreLocal::Load()->UserData;
  const auto there = answer.UserData ? answer.UserData->UserData : nullptr;
  return here && there && !UserCreateUseCase::KeptSave() && !here->OpenId.empty() && !answer.OpenId.empty() &&
         here->OpenId != answer.OpenId && here->OpenId != there->OpenId;
}

/// The old one stays on the saves of the player's other servers, and on this one until it is written.
void SetOpenId(UserAccount& account, UserDataEntity& user, const std::string& id) {
  if (account.UserOpenId != id) account.FormerOpenId = std::exchange(account.UserOpenId, id);
  user.OpenId = id;
}

/// Nothing of theirs is owed to the player who comes now.
void ForgetFormerPlayer() {
  SaveDataManager::DeletePrefixed();
  App::ReadDeviceNotes();
  App::LogRepository()->Clear();
}

/// Whether the device lacks the end of its own last session, which the cloud has: over a full disk, or after a power
/// cut.
bool LacksLatestPlay(const RepositoryStoreLocal& here, const Ref<RepositoryStoreLocal>& there) {
  return there && there->GoesOnFrom(here) && there->Logins.Last() == here.Logins.Last() && !here.GoesOnFrom(*there);
}

/// On a new device the hero goes on casting and dashing by himself: the player was told of these switches once.
void TakeSwitches(const RepositoryStoreLocal& save) {
  if (save.AutoSkill == 0 || RepositoryStoreLocal::IsExist()) return;
  auto& options = OptionSaveData::Instance();
  options->AutoSkill = save.AutoSkill == 2;
  options->AutoDash = save.AutoDash == 2;
  options->Save();
}

/// What the other device has had no answer to is finished here.
void TakeQuestions(const RepositoryStoreLocal& save) {
  CouponUseCase::Owe(save.OpenCoupons);
  if (OpenClaim::Find(OpenClaim::LeagueResult).empty()) OpenClaim::Note(OpenClaim::LeagueResult, save.LeagueResult);
}

/// A result that the other members of the player's raid haven't heard of is told by the device that goes on.
void KeepRaid(const Ref<RaidLocalCacheSaveData>& raid, const Ref<RaidLocalCacheSaveData>& other) {
  if (raid->RaidId == other->RaidId && !raid->Result) {
    raid->Result = other->Result;
    raid->ResultKey = other->ResultKey;
  }
  raid->Save();
}

void TakeOver(const Ref<RepositoryStoreLocal>& save) {
  TakeSwitches(*save);
  BattleBreakSaveData::Delete();  // these belong to the save that is replaced
  BattleOutcome::Drop();
  for (auto kind : {OpenClaim::RaidCreation, OpenClaim::RaidEntry, OpenClaim::News, OpenClaim::Nick})
    OpenClaim::Drop(kind);
  (save->Away ? save->Away : New<OfflineSaveData>())->Save();
  if (save->Raid) KeepRaid(save->Raid, RaidLocalCacheSaveData::Load());
  OpenClaim::Note(OpenClaim::Ascension, save->OpenChoice);
  OpenClaim::Note(OpenClaim::RaidReward, save->RaidReward);
  OpenClaim::Note(OpenClaim::BattleEntry, save->OpenEntry);
  TakeQuestions(*save);
  save->Save();
}

/// Without the mark of this login the other device would take its own save for the later one.
void MarkAsLatest(RepositoryStoreLocal& chosen, int32_t playTime) {
  App::Device()->GoOnFrom(chosen.Logins, playTime);
  chosen.Logins = App::Device()->Logins();
}

/// What the entry into a room has cost on the other save is paid by this one, too, as the player goes on there.
void PayForRoom(const RepositoryStoreLocal& save, const RepositoryStoreLocal& other) {
  const auto type = other.Raid->IsOwner ? E_RecoveryType::RaidCreate : E_RecoveryType::Raid;
  const auto counterIn = [type](const RepositoryStoreLocal& any) {
    DropHoles(any.Recovery);
    auto counter = any.Recovery.Find([type](auto& each) { return each->RecoveryTypeEnum() == type; });
    if (!counter) any.Recovery.Add(counter = New<UserRecoveryEntity>());  // full, as its last use is that long ago
    counter->RecoveryType = int32_t(type);
    return counter;
  };
  const auto own = counterIn(save);
  const auto points = New<UserRecoveryModel>(own, 0), paid = New<UserRecoveryModel>(counterIn(other), 0);
  if (points->GetPointByTimeElapsed() > paid->GetPointByTimeElapsed()) points->UsePoint(1);
  *own = *points->ToEntity();
}

/// What the far side counts as given is owed once more to the save that the player has chosen. Its mark tells from
/// where on it is at stake again, should a server that was restored forget the choice.
void GoOnWithout(const RepositoryStoreLocal& other, RepositoryStoreLocal& chosen, int32_t parting) {
  if (other.UserData->Gifts) CouponUseCase::Owe(other.UserData->Gifts);
  PurchaseDelivery::Owe(*chosen.UserData, PurchaseDelivery::OnlyIn(*other.UserData, *chosen.UserData));
  PurchaseDelivery::TakeOpen(*chosen.UserData, *other.UserData);
  UserPvpUseCase::OweRewards(chosen.PVP, other.PVP);
  TakeQuestions(other);
  // The room that was entered last still has the player in it.
  if (const auto own = RaidLocalCacheSaveData::Load(); other.Raid) {
    const bool isOwnLast = own->Ts >= other.Raid->Ts;
    if (!isOwnLast) PayForRoom(chosen, other);
    chosen.Raid = isOwnLast ? own : other.Raid;
    KeepRaid(chosen.Raid, isOwnLast ? other.Raid : own);
  }
  MarkAsLatest(chosen, parting);
  chosen.Save();
}

/// The other device needn't ask again about all that it had sent by now: its way ends here, before the chosen one.
/// Where the cloud doesn't hear of the choice, it may go on by itself, and both remain to be chosen from.
Task<> TellOfChoiceAsync(Ref<RepositoryStoreLocal> other, Ref<RepositoryStoreLocal> chosen) {
  const auto own = FindOwnLogins(*chosen, *other);
  App::Device()->GoOnFrom(other->Logins, other->UserData->PlayTime);
  chosen->Logins = App::Device()->Logins().Copy();
  chosen->Logins.AddRange(own);
  if (co_await New<DB_UserDataUseCase>()->PassOnAsync(chosen)) chosen->Save();
}

/// The device forgets with its own save what only that has brought. So the cloud has to know before that it is owed:
/// the player may go on with the other device next, whose save would replace this one.
Task<> PassOnPurchasesAsync(const UserDataEntity& here, Ref<RepositoryStoreLocal> chosen, int32_t parting) {
  const auto owed = PurchaseDelivery::OnlyIn(here, *chosen->UserData, parting);
  if (owed.empty()) co_return;
  PurchaseDelivery::Owe(*chosen->UserData, owed);
  MarkAsLatest(*chosen, chosen->UserData->PlayTime);
  if (!co_await New<DB_UserDataUseCase>()->PassOnAsync(chosen))
    throw PlatformError("the cloud doesn't take what was bought on this device");
}

/// The player may be on the other device next, which has to hear of what the last session here has paid and couldn't
/// send any more.
Task<> TellOfSaveAsync(Ref<RepositoryStoreLocal> known) {
  const auto save = RepositoryStoreLocal::Load();
  if (!known || known->SaveTs == save->SaveTs) co_return;
  MarkAsLatest(*save, save->UserData->PlayTime);
  save->Save();
  co_await New<DB_UserDataUseCase>()->SendSavedAsync();
}

/// Whether the server was set back to a backup and has forgotten the latest change of name, for which the player has
/// paid. It lets nobody speak or join a raid under another name than it knows.
bool IsNickForgotten(const std::string& known) {
  const auto user = RepositoryStoreLocal::Load()->UserData;
  const bool isUnderWay = !OpenClaim::Find(OpenClaim::Nick).empty();
  return user && !known.empty() && user->Nickname != known && !isUnderWay;
}

/// False where the name of the device's save is somebody else's by now.
Task<bool> TakeNickAgainAsync() {
  const std::string nick = RepositoryStoreLocal::Load()->UserData->Nickname;
  if (!co_await New<NickChangeUseCase>()->AskAsync(nick, nick, 0)) co_return false;
  OpenClaim::Drop(OpenClaim::Nick);
  co_return true;
}

/// Why the name can't be had; nothing where the server has taken it.
Task<std::optional<E_Localize>> TryNickAsync(std::string current, std::string wanted, E_Localize whyNotCurrent) {
  if (wanted.empty()) co_return E_Localize::NEED_INPUT_NICKNAME;
  if (wanted == current) co_return whyNotCurrent;
  if (!co_await New<NickChangeUseCase>()->AskAsync(current, wanted, 0))
    co_return E_Localize::NICKNAME_DUPLICATION_WRONG;
  co_return std::nullopt;
}
}  // namespace

Task<Ref<LoginUseCase::Answer>> LoginUseCase::LoginAsync() {
  auto account = UserAccount::Load();
  auto request = New<Api::User::Login::Request>();
  request->Device = account->Device;
  request->LCount = account->LCount;
  Request::GetCommonRequest()->Uid = account->Uid;
  auto answer = co_await request->ConnectAsync();

  if (!answer->IsCooltime()) {  // a paused login must not end the session of the device that is playing
    co_await New<DB_DeviceCheckUseCase>()->Stamp(answer->Session);
    if (IsSaveOfAnother(*answer)) ForgetFormerPlayer();
  }
  App::LogRepository()->Set(RepositoryLogStore::Load());
  New<UserLogUseCase>()->Log(E_LogEvent::Login, {answer->Code, answer->ChangeNick});
  if (answer->IsCooltime()) {
    co_await PopupExtension::ShowOkText(
        App::Popup(), Localize::GetWithArgs(E_Localize::LoginErrorCooltimeFormat, answer->Cooltime()));
    co_return answer;
  }

  const std::string nick = answer->UserData && answer->UserData->UserData ? answer->UserData->UserData->Nickname : "";
  if (!co_await ChooseSaveAsync(answer)) co_return nullptr;
  co_await TellOfSaveAsync(answer->UserData);
  if (IsNickForgotten(nick)) {
    if (!co_await TakeNickAgainAsync()) {
      co_await PopupExtension::ShowOk(App::Popup(), "NickTakenMeanwhile");
      co_await ChooseNickAsync(E_Localize::NICKNAME_DUPLICATION_WRONG);
    }
  } else if (answer->ChangeNick == 1) {
    co_await ChangeNickByBadWords();
  }
  co_await App::Rank()->InitializeAsync(account->Uid);

  auto save = RepositoryStoreLocal::Load();
  if (save->UserData->Server == 0) save->UserData->Server = Request::GetCommonRequest()->Server;
  if (!answer->OpenId.empty()) SetOpenId(*account, *save->UserData, answer->OpenId);
  // Who played elsewhere, or was torn out of the game, has been away since the last save.
  OfflineSaveData::Load()->Leave(save->SaveTs);
  save->ForgetFuture(App::Ntp()->UtcNow());
  App::Repository()->Set(save);
  App::Device()->GoOnFrom(save->Logins, save->UserData->PlayTime);
  account->LCount = answer->LCount;
  account->Save();
  co_return answer;
}

Task<bool> LoginUseCase::AskForSaveOfThisDeviceAsync(Ref<RepositoryStoreLocal> here, Ref<RepositoryStoreLocal> there,
                                                     int32_t parting) {
  const std::string thisDevice = Localize::Get("SaveOfThisDevice"), otherOne = Localize::Get("SaveOfOtherDevice");
  const int32_t fork = FindFork(*here, *there, parting);
  std::string question = Localize::WithArgs(Localize::Get("AskWhichSave"), thisDevice, Describe(*here, fork), otherOne,
                                            Describe(*there, fork));
  if (!PurchaseDelivery::OnlyIn(*there->UserData, *here->UserData).empty() ||
      !PurchaseDelivery::OnlyIn(*here->UserData, *there->UserData, parting).empty())
    question += "\n\n" + Localize::Get("PurchasesAreKept");
  const BackKeyBlocker::Scope blocked;  // it would choose the other one
  co_return co_await PopupExtension::ShowYesNo(App::Popup(), Localize::Get(E_Localize::WarningPopupTitle), question,
                                               thisDevice, otherOne);
}

Task<bool> LoginUseCase::ChooseSaveAsync(Ref<Answer> answer) {
  const auto here = RepositoryStoreLocal::Load();
  const bool hasLocalSave = bool(here->UserData);
  auto code = E_StatusCode(answer->Code);
  if (code == E_StatusCode::DifferentDevice) {
    if (auto newest = co_await New<DB_UserDataUseCase>()->ReceiveAsync()) answer->UserData = newest;
    // What this one couldn't send is newer. The other device asks for what it has played since.
    if (answer->UserData && here->GoesOnFrom(*answer->UserData)) co_return true;
  }
  if (!answer->UserData) {
    if (hasLocalSave) co_return true;
    auto copy = co_await New<DB_UserDataUseCase>()->GetAsync();
    if (copy) TakeOver(copy);
    co_return bool(copy);
  }
  if (code == E_StatusCode::Success && LacksLatestPlay(*here, answer->UserData)) {
    TakeOver(answer->UserData);
    co_return true;
  }
  // A backup or a copied folder makes two devices that are one to the server. An operator's save holds no logins.
  const auto parting = FindParting(*here, *answer->UserData);
  if (parting) code = E_StatusCode::DifferentDevice;
  const auto notice = ReplacementNotice(code, hasLocalSave);
  if (hasLocalSave && !notice) co_return true;
  if (!answer->UserData->UserData) throw DataError("the server's copy of the save has no account record");
  constexpr int32_t worthAsking = 10;  // seconds of play: some hold a reward
  const bool isAsked = parting && here->UserData->PlayTime - *parting >= worthAsking;
  if (isAsked && co_await AskForSaveOfThisDeviceAsync(here, answer->UserData, *parting)) {
    GoOnWithout(*answer->UserData, *here, *parting);
    co_await TellOfChoiceAsync(std::exchange(answer->UserData, here), here);
    co_return true;
  }
  if (parting) co_await PassOnPurchasesAsync(*here->UserData, answer->UserData, *parting);
  TakeOver(answer->UserData);
  if (notice && !isAsked) co_await PopupExtension::ShowOk(App::Popup(), *notice);
  co_return true;
}

Task<> LoginUseCase::ChangeNickByBadWords() {
  co_await PopupExtension::ShowOk(App::Popup(), E_Localize::ChangeNickByBadWord);
  co_await ChooseNickAsync(E_Localize::INPUT_NICK_BAD_WORD);
}

Task<> LoginUseCase::ChooseNickAsync(E_Localize whyNotCurrent) {
  auto save = RepositoryStoreLocal::Load();
  std::string& nick = save->UserData->Nickname;
  for (std::string wanted;;) {
    wanted = co_await OpenWindow<UserNameChangePopup>(nick, true, wanted);
    const auto refusal = co_await TryNickAsync(nick, wanted, whyNotCurrent);
    if (!refusal) {
      nick = wanted;
      OpenClaim::Drop(OpenClaim::Nick);
      save->Save();
      co_return;
    }
    co_await PopupExtension::ShowOk(App::Popup(), *refusal);
  }
}

Ref<RepositoryStoreLocal> UserCreateUseCase::KeptSave() {
  const auto account = UserAccount::Load();
  const auto save = RepositoryStoreLocal::Load();
  const std::string owner = save->UserData ? save->UserData->OpenId : "";
  return !owner.empty() && (owner == account->UserOpenId || owner == account->FormerOpenId) ? save : nullptr;
}

Task<bool> UserCreateUseCase::ConnectAsync(std::string nick) {
  auto account = UserAccount::Load();
  auto request = New<Api::User::Create::Request>();
  request->Nick = nick;
  request->Uid = account->Uid;
  request->Device = account->Device;
  request->ErrorHandler = [](const Error& error) {
    return error.Code == uint32_t(ErrorCode::NICKNAME_DUPLICATION_WRONG);
  };
  auto answer = co_await request->ConnectAsync();
  if (!answer) co_return false;
  auto save = KeptSave();
  if (!save) {
    ForgetFormerPlayer();
    save = answer->Repository;
    save->UserData->CreateTs = App::Ntp()->UnixTimeMs() / 1000 * 1000;
  }

  auto user = save->UserData;
  user->Nickname = answer->Nick;
  SetOpenId(*account, *user, answer->SupportId);
  user->Server = Request::GetCommonRequest()->Server;
  Request::GetCommonRequest()->Uid = account->Uid = answer->Uid;
  account->Save();

  App::Repository()->Set(save);
  New<RepositoryStoreLocal>()->UpdateWithSave();
  co_return true;
}

Task<Ref<LoginUseCase::Answer>> UpdateUseCase::UpdateAsync() {
  auto answer = co_await New<LoginUseCase>()->LoginAsync();
  co_await NextFrame();
  co_return answer;
}
