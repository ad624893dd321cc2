/*
 * Puts up what a session needs, step by step: the app's domain with a valid clock, a save, an
 * account on the server, and a session at the stage where the user was last. The save takes its
 * time from the clock, so OpenDomainAsync has to end first. StartingSave only returns its save,
 * while the two steps after it read PlaySession::CurrentUser, so a user has to be current before
 * they run.
 */
#include "tools/driver/PlayerSetUp.h"

#include "base/device/UserAccount.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/time/NTP.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/session/AppDomain.h"
#include "domain/session/GoAppWatcher.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Waits.h"
#include "engine/data/Content.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/assets/IAssetLoader.h"
#include "framework/config/Config.h"
#include "framework/network/Request.h"
#include "framework/popup/PopupManager.h"
#include "platform/Platform.h"

namespace {
// Save, database, account and requests all take their server from here, so that they agree.
constexpr int32_t playerServer = 1;
}  // namespace

Task<> PlayerSetUp::OpenDomainAsync(std::string serverAddress) {
  // The platform's folder lies in the home folder, so another home has other platform data. Every
  // product costs the same 1000.
  App::CreateDomain(std::make_shared<Platform>(Platform::Options{.Address = serverAddress,
                                                                 .Folder = Files::HomeFolder() + "/platform",
                                                                 .Price = [](const std::string&) { return 1000; }}));
  Config::Instance()->Network->BaseURL = serverAddress + "/game/";

  App::Services().Watcher = Node::Create("GoAppWatcher")->Add<GoAppWatcher>();
  auto notices = co_await App::BuiltinLoader()->LoadAsync<Prefab>("SystemTextCanvas");
  App::Services().SystemTextCanvas = notices->CopyTo(Scenes::Permanent()->Top())->Get<SystemTextCanvas>();
  co_await App::Popup()->InitailzeAsync(App::BuiltinLoader());
  App::Ntp()->Start();
  // On a busy machine the server may miss the first question, and nobody else would ask again.
  while (!App::Ntp()->IsValid()) {
    constexpr float longestAnswer = 31;
    // Whichever comes first ends the wait: an answer after 2 seconds goes on at once, while 31
    // seconds of silence lead to another question and another round. Only a valid time ends the
    // loop.
    co_await WhenAny(Until([] { return App::Ntp()->IsValid(); }), Delay(longestAnswer, Clock::Real));
    if (!App::Ntp()->IsValid()) App::Ntp()->GetTimestamp();
  }
}

Ref<RepositoryStoreLocal> PlayerSetUp::StartingSave() {
  auto save = Json::Read<Ref<RepositoryStoreLocal>>(Content::Read("Service/StartingSave.json").value());
  auto& user = *save->UserData;
  user.Nickname = "Tester";
  user.OpenId = "TESTER01";
  user.Server = playerServer;
  // From seconds to milliseconds: 1700000000 becomes 1700000000000.
  user.CreateTs = App::Ntp()->UnixTime() * 1000;
  return save;
}

Task<> PlayerSetUp::GoOnlineAsync() {
  co_await App::Firebase()->InitializeAsync();
  App::Firebase()->Database()->SetServer(playerServer);
  auto account = UserAccount::Load();
  account->Uid = (co_await App::Firebase()->Auth()->SignInGuest())->Id;
  account->UserOpenId = PlaySession::CurrentUser()->OpenId();
  account->Device = "test-device";
  account->Server = playerServer;
  // Stored only when all four fields are set, so a later Load finds them together.
  account->Save();
  Request::GetCommonRequest()->Uid = account->Uid;
  Request::GetCommonRequest()->Server = playerServer;
}

Task<Ref<PlaySession>> PlayerSetUp::OpenSessionAsync() {
  auto user = PlaySession::CurrentUser();
  auto param = New<SceneParam>();
  // The stage has to be ready before Open takes the param.
  co_await param->InitializeNormalStageAsync(user->LastWorld(), user->LastStageIndex(), user->LastDifficulty());
  auto session = New<PlaySession>();
  session->Open(param);
  co_return session;
}
