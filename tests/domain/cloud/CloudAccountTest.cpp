/*
 * Plays a guest's path through linking, logging in and being sent back to the title, against a
 * test server that can be stopped, restarted and written to directly. A typical test puts a value
 * into a server node, lets game time pass with Play or NextDialog, and then looks at the popup,
 * the title moves or the node itself. Tests of the device session first bring up its watch, so
 * that a later change on the server is what raises the dialog. The last tests send requests to the
 * game server and check that a rename survives a lost answer.
 */
#include <gmock/gmock.h>

#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/OnlinePlayer.h"
#include "domain/cloud/account/AccountLink.h"
#include "domain/cloud/account/DB_DeviceCheckUseCase.h"
#include "domain/cloud/account/DB_OfflineUseCase.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/api/EnvApi.h"
#include "domain/cloud/api/ShopApi.h"
#include "domain/cloud/api/UserApi.h"
#include "domain/cloud/database/DB_AdminUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/rules/pay/NickChangeUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/DoctorManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/log/UserLogRepository.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/data/Files.h"
#include "engine/net/Network.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/popup/PopupManager.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "master/url/IUrl.h"
#include "platform/Platform.h"

namespace {
struct CloudAccount : testing::Test {
  OnlinePlayer player;

  // Initialize has to come before Start. The second of play afterwards lets the first values
  // arrive, so a popup seen later comes from a later change.
  void Watch() {
    App::Device()->Initialize(player.Db());
    App::Device()->Start();
    player.Play(1);
  }
};
}  // namespace

TEST_F(CloudAccount, AGuestIsLinkedFoundAgainAndUnlinked) {
  auto auth = App::Firebase()->Auth();
  auto link = App::AccountLink();
  EXPECT_EQ(auth->GetLinkAuth(), E_Auth::Guest);
  EXPECT_FALSE(player.Run(link->GetAuthCredential()));
  EXPECT_FALSE(player.Run(link->GameCenterLoginAsync()));

  ASSERT_TRUE(player.Run(link->CommonPlatformLoginAsync(E_Auth::Google, true)));
  // The login only yields a credential; this call ties it to the guest's account. That is why the
  // Google login after the sign-out finds the same Uid again.
  player.Run(App::Platform().Account->LinkAsync(*player.Run(link->GetAuthCredential(E_Auth::Google))));
  auth->SignOut();
  EXPECT_FALSE(auth->IsPlatformLink());
  EXPECT_EQ(player.Run(link->GooglePlayLoginAsync())->Id, player.Uid());
  EXPECT_EQ(auth->GetLinkAuth(), E_Auth::Google);

  // Without a server, unlinking has to report false and leave the link in place, as the same call
  // succeeds once the server is back.
  player.StopServer();
  EXPECT_FALSE(player.Run(auth->UnlinkAsync(true)));
  EXPECT_FALSE(player.Run(auth->ReLoginAsync()));
  EXPECT_THAT(player.NextDialog(), testing::HasSubstr(Localize::Get(E_Localize::ErrorPlatformLogin)));

  player.StartServer();
  EXPECT_TRUE(player.Run(auth->UnlinkAsync(true)));
  EXPECT_THAT(player.NextDialog(), testing::HasSubstr(Localize::Get(E_Localize::CompleteUnlink)));
  EXPECT_FALSE(auth->IsPlatformLink());
  // The guest login returns the old Uid, so unlinking gives up the link but not the account.
  EXPECT_EQ(player.Run(auth->SignInGuest())->Id, player.Uid());
  // Each call that raised this count must have lowered it again, the failed ones included.
  EXPECT_EQ(ConnectingCounter::ConnectCount().Get(), 0);
}

TEST_F(CloudAccount, WhoIsLinkedToAnAccountThatTheDeviceMadeUpIsAskedForOneOfTheirOwn) {
  // A reference to the platform's own slot: assigning to it below also changes the account that
  // the game code gets to see.
  auto& device = App::Platform().DeviceAccount;
  auto account = App::Platform().Account;
  const std::string uid = player.Uid();
  ASSERT_TRUE(player.Run(device->SignInAsync()));
  player.Run(account->LinkAsync(*device->GetCredential()));
  EXPECT_TRUE(App::Firebase()->Auth()->IsPlatformLink());

  // This account has a callback that supplies the player's own credential. With it in place, the
  // link made before no longer counts as a platform link.
  device = New<DeviceAccount>(New<Keychain>(Files::HomeFolder() + "/platform/keychain"),
                              [](std::string) -> Task<std::optional<Credential>> {
                                co_return Credential{.Email = "ann@example.org", .Secret = "her password"};
                              });
  EXPECT_FALSE(App::Firebase()->Auth()->IsPlatformLink());
  ASSERT_TRUE(player.Run(App::AccountLink()->CommonPlatformLoginAsync(E_Auth::Google, false)));
  player.Run(App::AccountLink()->RenewMadeUpAsync());
  player.Run(account->LinkAsync(*device->GetCredential()));
  EXPECT_TRUE(App::Firebase()->Auth()->IsPlatformLink());
  App::Firebase()->Auth()->SignOut();
  // The new credential must lead to the old Uid: the player changes the way of signing in and
  // keeps the account.
  EXPECT_EQ(player.Run(account->SignInAsync(*device->GetCredential()))->Id, uid);
}

TEST_F(CloudAccount, ASecondLoginSendsTheFirstDeviceToTheTitle) {
  Watch();
  EXPECT_FALSE(App::Popup()->IsPopup()) << "its own login";
  player.LogInElsewhere();
  EXPECT_THAT(player.NextDialog(), testing::HasSubstr(Localize::Get(E_Localize::DeviceDiffentToTitle)));
  EXPECT_EQ(player.Scenes().TitleMoves, 1);
  EXPECT_FALSE(player.Get("1/log_db/" + player.Uid()).IsNull());
}

TEST_F(CloudAccount, AnotherSessionOfTheSameDeviceCountsUnlessTheSettingsSayOtherwise) {
  std::string session = "1/device/" + player.Uid() + "/Login/Session";
  auto devices = New<DB_DeviceCheckUseCase>();
  // Stamp writes a login for this device, and the status read back shows the session token that
  // came with it.
  player.Run(devices->Stamp(""));
  EXPECT_THAT(player.Run(devices->GetStatusAsync())->Session, testing::MatchesRegex("[A-Za-z0-9]{8}"));
  Watch();
  EXPECT_FALSE(App::Popup()->IsPopup());
  // Only the session changes here while the rest of the login node stays, so the dialog is due to
  // the session alone.
  player.Put(session, "other");
  player.NextDialog();

  player.ChangeSettings([](JsonValue& settings) { settings.Ensure("global_int").Ensure("DisableSessionToken") = 1; });
  player.Put(session, "a third");
  player.Play(1);
  EXPECT_FALSE(App::Popup()->IsPopup());
}

TEST_F(CloudAccount, AServerThatWasRestoredUnderTheOpenGameSendsNobodyToTheTitle) {
  const std::string mark = "1/device/" + player.Uid() + "/Login";
  // Stamps a new login on the server and adds it to the logins that the device remembers as its
  // own.
  const auto logIn = [&](int32_t playTime) {
    player.Run(New<DB_DeviceCheckUseCase>()->Stamp(""));
    App::Device()->GoOnFrom(App::Device()->Logins(), playTime);
  };
  logIn(0);
  // Taken between the two logins, so the copy holds the session of the first one. Putting it back
  // later looks like a server restored from a backup.
  const JsonValue copy = player.Get(mark);
  logIn(60);
  Watch();
  player.Put(mark, copy);
  player.Play(1);
  EXPECT_FALSE(App::Popup()->IsPopup()) << "nobody has signed in elsewhere";
  EXPECT_EQ(player.Get(mark + "/Session"), JsonValue(App::Device()->SessionToken())) << "or it would take no save";
  // The device must not have grown deaf: a login that is not among its own still has to raise the
  // dialog.
  player.LogInElsewhere();
  player.NextDialog();
}

TEST_F(CloudAccount, AnOperatorEndsTheSessionOnOneServer) {
  std::string status = "account/" + player.Uid() + "/server_status/";
  // Both nodes exist before the watch begins, so the writes below are changes and not first
  // values.
  for (auto server : {"1", "2"}) player.Put(status + server, 0);
  Watch();
  player.Put(status + "2", 5);
  player.Play(1);
  EXPECT_FALSE(App::Popup()->IsPopup());
  player.Put(status + "1", 77);
  EXPECT_THAT(player.NextDialog(), testing::HasSubstr(Localize::Get(E_Localize::MoveTitleByAdmin)));
  EXPECT_EQ(player.Scenes().TitleMoves, 1);
}

TEST_F(CloudAccount, AnOperatorReachesAGameThatIsStillLoading) {
  player.Put("account/" + player.Uid() + "/server_status/1", 0);  // by the login
  // The operator's write falls between Initialize and Start. A device that took its starting value
  // only in Start would miss it.
  App::Device()->Initialize(player.Db());
  player.Put("account/" + player.Uid() + "/server_status/1", 1);
  App::Device()->Start();
  EXPECT_THAT(player.NextDialog(), testing::HasSubstr(Localize::Get(E_Localize::MoveTitleByAdmin)));
}

TEST_F(CloudAccount, EachCommandOfTheOperatorsRunsOnce) {
  for (auto [key, name] :
       {std::pair("WatchLog", "WatchLog"), {"a", "RemoveWorldRecord"}, {"b", "SaveLog"}, {"c", "?"}}) {
    player.Put("1/doctor/" + player.Uid() + "/" + key + "/T", name);
  }
  // Sets the record to 9 before each run, so the result tells whether the removal ran: 1 if it
  // did, 9 if it was skipped.
  auto execute = [&] {
    auto user = PlaySession::CurrentUser();
    user->Saved().BestRecordWorld = 9;
    App::Doctor()->Initialize(player.Db());
    App::Doctor()->Start();
    player.Play(1);
    player.Run(App::Doctor()->ExecuteAsync(user));
    return user->BestRecordWorld();
  };
  EXPECT_EQ(execute(), 1) << "the first world there is";
  EXPECT_TRUE(App::Doctor()->IsWatch());
  // The stamp remembers the key of each command, even the unknown one. The key of SaveLog has the
  // device appended, so it is marked as done for this device only.
  EXPECT_THAT(PlaySession::CurrentUser()->DoctorStamp().Items(),
              testing::ElementsAre("WatchLog", "a", "b" + UserAccount::Instance()->Device, "c"));
  EXPECT_EQ(App::LogRepository()->GetLogCount(), 2) << "the first two are uploaded";
  // All four keys are stamped by now, so the 9 stays and the log does not grow.
  EXPECT_EQ(execute(), 9);
  EXPECT_EQ(App::LogRepository()->GetLogCount(), 2);
}

TEST_F(CloudAccount, TheTimeOfLeavingIsKeptUntilItIsCleared) {
  auto offline = New<DB_OfflineUseCase>();
  int64_t now = App::Ntp()->UnixTimeMs();
  player.Run(offline->Stamp(now));
  EXPECT_EQ(player.Run(offline->GetOffTime()), now);
  player.Run(offline->Clear());
  EXPECT_EQ(player.Run(offline->GetOffTime()), 0);
}

TEST_F(CloudAccount, TheGameServerUnderstandsEachCall) {
  // Only the first call needs this address; the requests below work with it cleared. It is static,
  // so it would otherwise outlast the test.
  ConnectUrl::Url = player.ServerAddress() + "/game/";
  player.Run(New<Api::Env::Connect::UseCase>()->ConnectAsync());
  ConnectUrl::Url.clear();
  EXPECT_EQ(App::Url()->Master(), player.ServerAddress() + "/files/Master/");

  auto rename = New<Api::User::ChangeNick::Request>();
  rename->CurrentNick = "Ann", rename->TargetNick = "Anna";
  EXPECT_EQ(player.Run(rename->ConnectAsync())->Code, 0);
  auto names = player.Run(New<DB_AdminUseCase>()->GetChangNickLog(1, player.Uid()));
  EXPECT_EQ(names.First()->from + ">" + names.First()->to, "Ann>Anna");

  auto receipt = New<Api::Shop::Purchase::Request>();
  receipt->PurchaseKey = "gems", receipt->Receipt = "t1";
  EXPECT_EQ(player.Run(receipt->ConnectAsync())->Product->transactionId, "t1");

  // A login code of 1500 comes back as a cooltime of 500: the pause travels inside the code.
  player.Put("account/" + player.Uid() + "/login_code/1", 1500);
  auto paused = player.Run(New<Api::User::Login::Request>()->ConnectAsync());
  EXPECT_TRUE(paused->IsCooltime());
  EXPECT_EQ(paused->Cooltime(), 500);
}

TEST_F(CloudAccount, ANewNameWhoseAnswerWasLostArrivesWhateverTheOldOneIs) {
  for (const char* old : {"Ben", "Sir Ben of Old"}) {
    player.BecomeAnother(old);
    const std::string wanted = std::string(old) + "jamin";
    // The request gets through but its answer does not, so the caller sees an exception although
    // the server may have renamed the player already. The open claim is what lets FinishAsync
    // settle this later.
    Network::SetSignal(Network::Signal::LosesAnswers);
    EXPECT_ANY_THROW(player.Run(New<NickChangeUseCase>()->AskAsync(old, wanted, 0)));
    // The signal is static and has to be good again before FinishAsync, which needs the server's
    // answer.
    Network::SetSignal(Network::Signal::Good);
    player.Run(New<NickChangeUseCase>()->FinishAsync());
    EXPECT_EQ(player.User()->NickName(), wanted);
    EXPECT_EQ(OpenClaim::Find(OpenClaim::Nick), "");
  }
  player.TakeErrors();
}
