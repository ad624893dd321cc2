/*
 * Puts a signed-in player with an account on top of the offline one, and an operator who reads and
 * writes the server's database directly. The base class connects the cloud and signs a guest in;
 * the constructor then fetches the settings, picks the server and creates the account, in this
 * order. What the operator writes reaches the game only while frames pass, so a test plays on
 * after a Put.
 */
#include "domain/OnlinePlayer.h"

#include "base/device/UserAccount.h"
#include "domain/cloud/account/DB_DeviceCheckUseCase.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/api/UserApi.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/RaidLocalCacheSaveData.h"
#include "framework/popup/PopupManager.h"
#include "platform/Platform.h"
#include "services/Client.h"

namespace {
Player::Options AsOnline(Player::Options options) {
  options.online = true;
  return options;
}

Task<Ref<Api::User::Login::Response>> LogInOn(std::string device) {
  auto login = New<Api::User::Login::Request>();
  login->Device = std::move(device);
  return login->ConnectAsync();
}
}  // namespace

OnlinePlayer::OnlinePlayer(Options options) : Player(AsOnline(options)) {
  // The base class is complete by now, so its own start runs without these counts.
  IScenes::Set(_scenes);
  if (!Run(App::Firebase()->Remote()->UpdateAsync(false))) throw std::runtime_error("the server has no settings");
  Db()->SetServer(1);
  CreateAccount("Ann");
}

Ref<SDKFirebaseDatabase> OnlinePlayer::Db() const { return App::Firebase()->Database(); }

std::string OnlinePlayer::Uid() const { return UserAccount::Instance()->Uid; }

// Creates the account for whoever is signed in, then logs in. The uid must be in the common
// request before the login, and the login's session is stamped for this device. LogInElsewhere
// logs in without a stamp.
void OnlinePlayer::CreateAccount(const std::string& nick) {
  auto account = UserAccount::Load();
  auto create = New<Api::User::Create::Request>();
  create->Nick = nick;
  create->Device = account->Device;
  auto created = Run(create->ConnectAsync());
  account->Uid = Request::GetCommonRequest()->Uid = created->Uid;
  account->UserOpenId = created->SupportId;
  account->Save();

  auto user = User();
  user->Saved().Nickname = created->Nick;
  user->Saved().OpenId = created->SupportId;
  Store(user);
  Run(New<DB_DeviceCheckUseCase>()->Stamp(Run(LogInOn(account->Device))->Session));
}

void OnlinePlayer::BecomeAnother(const std::string& nick, const std::optional<Credential>& account) {
  App::Firebase()->Auth()->SignOut();
  Run(account ? App::Platform().Account->SignInAsync(*account) : App::Firebase()->Auth()->SignInGuest());
  // The belongings stay, but the raid and the open purchases of the player before must not pass to
  // the next.
  RaidLocalCacheSaveData::Delete();
  User()->Saved().OpenIAP.Clear();
  CreateAccount(nick);
}

void OnlinePlayer::LogInElsewhere() { Run(LogInOn("another-device")); }

std::string OnlinePlayer::NextDialog() {
  // PlayUntil itself answers the dialogs and adds their texts. The counter moves on by one a call,
  // so if two were answered meanwhile, the next two calls give them in order.
  PlayUntil([this] { return Dialogs.size() > _dialogsGiven && !App::Popup()->IsPopup(); });
  return Dialogs[_dialogsGiven++];
}

void OnlinePlayer::ChangeSettings(const std::function<void(JsonValue&)>& change) {
  JsonValue settings = Get("union/remote");
  change(settings);
  Put("union/remote", settings);
  Run(App::Firebase()->Remote()->UpdateAsync(false));
}

JsonValue OnlinePlayer::Operate(const char* method, const std::string& path, const std::string& body) const {
  // The path is joined as it is, so it has no slash in front.
  auto answer = Client(ServerAddress()).Ask(method, "/db/" + path + ".json?auth=" + OperatorKey, body);
  if (answer.Status != 200) throw std::runtime_error(path + ": " + answer.Body);
  return answer.Json();
}
