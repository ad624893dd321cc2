/*
 * Carries a player from a remembered sign-in to a running session. Restoring, choosing a server
 * and logging in share one list of the servers on which the account exists; it is null until a
 * read succeeds, and a step that needs it and finds it null reads it. Choosing a server turns
 * saves, database and requests to it, so that comes before the login, which creates an account
 * where the list lacks the noted server. The session's services are connected only after a login
 * that isn't paused.
 */
#include "app/title/TitleAccount.h"

#include "app/scene/SceneMove.h"
#include "app/title/LoginUseCase.h"
#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "domain/cloud/account/AccountLink.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/remote/DataRemoteServer.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/cloud/social/GiftManager.h"
#include "domain/session/AppDomain.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/DoctorManager.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/Entropy.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/Preferences.h"
#include "engine/runtime/Engine.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/network/Request.h"
#include "framework/save/SaveDataManager.h"
#include "master/PopupExtension.h"
#include "master/define/E_Language.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "platform/Platform.h"
#include "platform/PlatformError.h"
#include "platform/device/Device.h"
#include "ui/kit/OpenWindow.h"
#include "ui/settings/account/ServerSelectPopup.h"
#include "ui/settings/account/UserNameChangePopup.h"

namespace {

// Sixteen random bytes give 32 hex digits. The dashes go in from the back, so that each offset
// still counts undashed digits: 20, 16, 12 and 8 yield groups of 8-4-4-4-12, 36 characters in all.
std::string NewDeviceId() {
  std::string id = Ciphers::ToHex(Entropy::Bytes(16));
  for (size_t dash : {20, 16, 12, 8}) id.insert(dash, "-");
  return id;
}
}  // namespace

bool TitleAccount::CanRestore() { return App::Firebase()->Auth()->IsSignIn(); }

Task<> TitleAccount::RestoreAsync() {
  auto auth = App::Firebase()->Auth();
  // Who has signed in counts, not whom the device noted: a guest may have gone on with a linked account, and the saves
  // on the device may have come to harm.
  if (UserAccount::Load()->Uid != auth->CurrentUser()->Id) AccountSave(auth->CurrentUser()->Id);
  if (auth->IsPlatformLink() && App::Firebase()->Remote()->GlobalInt()->IsCheckPlatformLogin == 1) {
    co_await App::AccountLink()->CommonPlatformLoginAsync(auth->GetLinkAuth(), false);
    co_await App::Firebase()->Reported(CheckPlatformUid());  // without it, the account that the device knows goes on
  }
  // The reason is carried out of the handler, because C++ allows no co_await inside a catch block
  // and the popup has to be awaited.
  std::string failure;
  try {
    co_return co_await ReadAccountsAsync();
  } catch (const PlatformError& error) {
    failure = error.what();
  }
  if (!auth->IsPlatformLink()) co_return;  // the login reads them again

  co_await PopupExtension::ShowOkText(App::Popup(), "Relogin Check\n\nReason : " + failure);
  // Where this fails, the list of accounts stays as it was and the message isn't waited for; a
  // later step that finds the list null reads it.
  if (!co_await auth->ReLoginAsync())
    co_return PopupExtension::ShowOkText(App::Popup(), "Error : Relogin Fail").Forget();
  AccountSave(auth->CurrentUser()->Id);
  co_await ReadAccountsAsync();
}

/// The platform's account may by now belong to another player than the one whom this device knows.
Task<> TitleAccount::CheckPlatformUid() {
  Connecting indicator;
  auto before = App::Firebase()->Auth()->CurrentUser();
  // Copied before the sign-in below, since the comparison needs the user who was current until
  // then.
  const std::string oldId = before ? before->Id : "";
  auto credential = co_await App::AccountLink()->GetAuthCredential();
  if (!credential) co_return;
  auto user = co_await App::Platform().Account->SignInAsync(*credential);
  if (!user)
    co_return App::Firebase()->Report(
        std::make_exception_ptr(std::runtime_error("sign in user null " + ToText(Device::Kind()))));

  auto remote = App::Firebase()->Remote();
  if (oldId != user->Id && remote->IsCheckDifferentLinkUser())
    co_await New<DB_UserDataUseCase>()->DifferentLinkUserAsync(oldId);
  // The user before the sign-in was compared above; here it is the one whom the device has noted.
  // If they match, the saves stay untouched.
  if (user->Id == UserAccount::Instance()->Uid) co_return;
  if (remote->IsUidDifferentClear()) SaveDataManager::DeleteAll();
  AccountSave(user->Id);
}

Task<> TitleAccount::ReadAccountsAsync() { _accounts = co_await New<DB_UserDataUseCase>()->GetServerAccounts(); }

void TitleAccount::AccountSave(const std::string& uid) {
  auto account = UserAccount::Load();
  const auto user = App::Firebase()->Auth()->CurrentUser();
  // With A noted on the device, a user B whose Former is A counts as the same player and keeps
  // server and open ids. A user C without that Former starts with both cleared.
  const bool isSamePlayer = account->Uid == uid || (user && account->Uid == user->Former);
  if (!isSamePlayer) {  // so neither the saves on this device are theirs, nor the server
    account->UserOpenId = account->FormerOpenId = "";
    account->Server = 0;
  }
  account->Uid = uid;
  if (account->Device.empty()) account->Device = NewDeviceId();
  account->Save();
}

// ---- Servers

int32_t TitleAccount::ServerCount() {
  auto& list = App::Firebase()->Remote()->Server();
  return list ? list->Servers.Count() : 0;
}

bool TitleAccount::HasUnseenServer() {
  auto& list = App::Firebase()->Remote()->Server();
  return list && list->Servers.Find([](auto& server) {
    return server->IsNew == 1 && !ServerSelectPopup::HasSeen(server->ServerIndex);
  });
}

void TitleAccount::SetServer(int32_t server) {
  auto account = UserAccount::Load();
  account->Server = server;
  account->Save();
  // The prefix is the server's number as text. It changes before the device notes are read again,
  // so that this read already runs under the new prefix; choosing the same server twice skips
  // both.
  if (std::string prefix = std::to_string(server); prefix != SaveDataManager::SaveKeyPrefix()) {
    SaveDataManager::SetSaveKeyPrefix(std::move(prefix));
    App::ReadDeviceNotes();
  }
  App::Firebase()->Database()->SetServer(server);
  Request::GetCommonRequest()->Server = server;
  // Sent last, so that listeners find account, saves, database and requests already on the new
  // server.
  _subjectServerChanged.Send();
}

Task<int32_t> TitleAccount::SelectServerAsync() {
  if (!_accounts) co_await ReadAccountsAsync();
  auto list = App::Firebase()->Remote()->Server();
  if (!list) {
    co_await PopupExtension::ShowOk(App::Popup(), E_Localize::ServerMaintenance);
    Engine::Quit();
    co_return -1;
  }
  // With one server or none listed, server 1 is taken without asking. A negative answer from the
  // popup changes nothing and goes back to the caller.
  int32_t server = 1;
  if (ServerCount() > 1) server = co_await OpenWindow<ServerSelectPopup>(_accounts, list);
  if (server >= 0) SetServer(server);
  co_return server;
}

// ---- The way in

Task<TitleAccount::LoginEnd> TitleAccount::LoginAsync() {
  if (!_accounts) co_await ReadAccountsAsync();
  auto account = UserAccount::Load();
  // The server noted on the device proves no account there; only the list does. With accounts on 1
  // and 3 and server 2 noted, one is created on 2 first.
  if (!std::ranges::count(_accounts.Items(), account->Server, &ServerAccount::Server)) {
    if (!co_await CreateAccountAsync(account->Uid)) co_return LoginEnd::TryAgain;
    // Added by hand, so that a further login attempt finds the account and doesn't create it
    // again.
    _accounts.Add({account->Server});
  }
  auto answer = co_await New<LoginUseCase>()->LoginAsync();
  if (!answer) throw DataError("the account has no save");
  // Leaves before the session starts, so no service is connected and no login time is stamped.
  if (answer->IsCooltime()) co_return LoginEnd::Paused;
  StartSession();
  App::StampLogin();
  co_return LoginEnd::Entered;
}

Task<bool> TitleAccount::CreateAccountAsync(std::string uid) {
  auto database = App::Firebase()->Database();
  // An entry for the uid isn't enough, a save has to be found as well. The list is then read anew,
  // so that the next attempt can find the account instead of creating it.
  if ((co_await database->ReadAsync(database->GetCollection("userid").Child(uid))).Exists() &&
      co_await New<DB_UserDataUseCase>()->GetAsync()) {  // made elsewhere meanwhile: the login chooses the save
    co_await ReadAccountsAsync();
    co_return false;
  }
  const auto kept = UserCreateUseCase::KeptSave();
  const std::string known = kept ? kept->UserData->Nickname : "";
  std::string nick = co_await OpenWindow<UserNameChangePopup>(known, true);
  // Runs until a nickname is accepted or the popup comes back empty. A refused name is handed to
  // the next popup.
  while (!nick.empty() && !co_await New<UserCreateUseCase>()->ConnectAsync(nick)) {
    co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NICKNAME_DUPLICATION_WRONG);
    nick = co_await OpenWindow<UserNameChangePopup>(known, true, nick);
  }
  if (!nick.empty()) {
    App::Platform().Account->Settle();
    co_return true;
  }
  // A slip in the address leads here, too: it can be given anew. Who has played on this device, on any server, stays.
  if (_accounts.empty() && UserAccount::Load()->UserOpenId.empty()) {
    // Comes before both sign-outs, because the deletion looks for the user who is still signed in.
    co_await ForgetEmptyAccountAsync();
    App::Platform().DeviceAccount->SignOut();
    App::Firebase()->Auth()->SignOut();
    SceneMove::ToTitle();
    co_return false;
  }
  PopupExtension::ShowOk(App::Popup(), E_Localize::NEED_INPUT_NICKNAME).Forget();
  co_return false;
}

/// A guest who later links theirs to that address would be told that it has progress of its own, and lose theirs to it.
Task<> TitleAccount::ForgetEmptyAccountAsync() {
  const auto user = App::Firebase()->Auth()->CurrentUser();
  if (!user || !user->IsNew || !user->Former.empty()) co_return;
  try {
    co_await ReadAccountsAsync();  // another device may have named it while the question was open
    if (!_accounts.empty()) co_return;
    const auto account = App::Platform().Account;
    // The service wants a fresh sign-in. The device may still hold another address, of somebody who plays.
    const auto proof = App::Platform().DeviceAccount->GetCredential();
    if (proof && proof->Email == user->Email) co_await account->SignInAsync(*proof);
    // The current user is read again after the sign-in and compared by id, so that nobody but the
    // user from the start of this method is deleted.
    if (const auto now = account->CurrentUser(); now && now->Id == user->Id) co_await account->DeleteAsync();
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception&) {  // the line is down: then it stays
  }
}

void TitleAccount::StartSession() {
  App::Platform().CrashReports->SetUser(UserAccount::Instance()->Uid);
  auto database = App::Firebase()->Database();
  const std::string language(ToText(E_Language(OptionSaveData::Instance()->LanguageIndex)));
  App::Chat()->Initialize(database, database->GetCollection("chat").Child(language));
  // The union channel is addressed from the database's root and is given the current server as a
  // prefix. The selector gets it only in this case, ahead of the other two.
  if (App::Firebase()->Remote()->IsChatUnion()) {
    App::ChatUnion()->Initialize(database, database->Root().Child("union/chat").Child(language));
    App::ChatUnion()->SetServerPrefix(database->Server());
    App::InitChatSelector({App::ChatUnion(), App::Chat(), App::RaidNotifyChat()});
  } else {
    App::InitChatSelector({App::Chat(), App::RaidNotifyChat()});
  }
  App::Gift()->Initialize(database);
  App::Device()->Initialize(database);
  App::Doctor()->Initialize(database);
  // Back to its defaults, so that no automatic battle or untold defeat from an earlier login
  // reaches this session.
  App::FlashMemory()->Initialize();

  New<UserTimeStampUseCase>()->Stamp(E_TIMESTAMP::REMOTE_CONFIG_FETCH);
}
