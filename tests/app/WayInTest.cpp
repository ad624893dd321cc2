/*
 * Follows players from the first title to the end of the download, and back in after something has
 * gone wrong. A typical test plays until arrival, changes the device, the running game or the
 * server's folder, restarts and checks what the player finds. Arrival is a flag that the fixture
 * raises through ScDownloadPresenter::StartBattle and that WaitForArrival takes down again, so
 * each wait stands for a download of its own. Start steps run before the test goes on and set up
 * the title or server it needs. The last suite sends a newcomer through FaultyLine, once for each
 * pair of request and fault.
 */
#include <filesystem>
#include "TestGame.h"
#include "app/FaultyLine.h"
#include "app/KillBeforeSave.h"
#include "app/download/ScDownloadPresenter.h"
#include "app/start/Game.h"
#include "app/title/LoginUseCase.h"
#include "app/title/ScTitlePresenter.h"
#include "app/title/TitleAccount.h"
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/OnlinePlayer.h"
#include "domain/cloud/account/AccountLink.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/reward/BattleOutcome.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/buff/UserBuffAdsEntity.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/buff/UserBuffAdsUseCase.h"
#include "domain/userdata/buff/UserMonthlyFeeModel.h"
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/mission/UserEventPassUseCase.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "domain/userdata/save/OfflineSaveData.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/stamp/UserTimeStampRepository.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/data/Content.h"
#include "engine/data/Files.h"
#include "engine/net/Network.h"
#include "framework/input/InputBlockController.h"
#include "framework/master/MasterLoader.h"
#include "framework/scene/SceneManager.h"
#include "master/Tables.h"
#include "master/companion/PetMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Language.h"
#include "master/define/E_Localize.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/ItemEnums.h"
#include "master/mission/EventPassMaster.h"
#include "master/shop/ShopMaster.h"
#include "master/stage/WorldMaster.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "services/Client.h"
#include "ui/settings/account/UserNameChangePopup.h"

namespace {
using Fault = FaultyLine::Fault;

constexpr const char* outdatedTable = "\x80";  // without a row

// A current scene of another type, or none at all, casts to null and so counts as false.
template <class Presenter>
bool IsInScene() {
  return dynamic_cast<Presenter*>(SceneManager::CurrentScene().get());
}

/// The title of a server whose operator has changed this section of the settings.
Driver::Step TitleWith(std::string section, std::string json) {
  // Captures by value, because the step runs after the parameters are gone and may run again at a
  // later restart.
  return [=](Driver& driver) {
    JsonValue settings = JsonValue::Read(*Content::Read("Service/Settings.json"));
    // Replaces the section as a whole: what it held before is gone, while the other sections stay
    // as the game's content has them. The file is written before the title starts, so that the
    // title already meets the change.
    settings.Ensure(section) = JsonValue::Read(json);
    ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/settings.json", settings.Write()));
    Starts::Title(driver);
  };
}

/// Notes when the download has ended.
struct WayIn : testing::Test {
  // Raised by the download's end and lowered by whoever has waited for it. A test that loops on it
  // directly has to lower it itself before it waits again.
  bool hasArrived = false;
  WayIn() {
    // The handler is static and holds this fixture, which is why the destructor takes it away
    // again. It also serves the games that come after a restart.
    ScDownloadPresenter::StartBattle = [this] { hasArrived = true; };
  }
  ~WayIn() override { ScDownloadPresenter::StartBattle = nullptr; }

  void WaitForArrival(Driver& game) {
    // Reads and lowers the flag in one step. Otherwise the arrival before a restart would satisfy
    // the wait after it.
    game.WaitUntil([this] { return std::exchange(hasArrived, false); }, 60, "the end of the download");
  }

  /// The player is asked for another one, and has typed "Rowena".
  void ComeBackWithAForbiddenName(TestGame& game) {
    WaitForArrival(game);
    // "Tester" is the name that Starts::NewGame has given, so the settings now forbid the very
    // name this player has.
    game.Restart(TimeSpan::FromDays(1), TitleWith("single", R"({"bad_nick":"Tester"})"));
    game.Tap("start");
    game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::ChangeNickByBadWord)); });
    game.Tap("ok");
    // Stops before the name is confirmed, so that the caller can choose under what conditions
    // "yes" is tapped.
    game.Type("nickname", "Rowena");
  }
};

/// Does what a patient newcomer would do next.
void GoOn(Driver& game) {
  // Taps at most one button per call, so callers repeat it with a second's wait between, until
  // what they look for is there.
  if (InputBlockController::IsBlocking()) return;
  // The line is filled before the buttons are tried, so that a "yes" beneath it confirms a name. A
  // line that already has text is left alone.
  if (auto line = InputField::Edited(); line && line->GetText().empty()) line->SetText("Rowena");
  // The order matters where several are on the screen: a message is acknowledged before the window
  // or title below it gets a tap.
  for (const char* name : {"ok", "yes", "start", "guest"}) {
    if (!game.Shows(name) || !game.Find(name)->GetBelow<Button>()->IsInteractable()) continue;
    const auto group = game.Find(name)->GetAbove<CanvasGroup>();
    // A button in a group that is still fading, with an alpha other than 1, is passed over and
    // gets its turn in a later call.
    if (!group || group->Alpha() == 1) return game.TapAndGo(name);
  }
}

/// As if the game had ended right after the payment.
void ComeBackToAnOpenPurchase(TestGame& game) {
  // The receipt lies with the platform while the save knows nothing of the purchase, which is the
  // state between payment and delivery.
  const JsonValue receipts(JsonValue::Members{{New<DataShop>(3001)->PurchaseKey(), "paid-1"}});
  ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/platform/receipts.json", receipts.Write()));
  game.Restart({}, Starts::Title);
  game.Tap("start");
  // Returns with the message still open; the caller's tap on "ok" sets the delivery going.
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::PurchasePendingProcess)); });
}
}  // namespace

TEST_F(WayIn, ANewcomerGetsANameAndASaveAndComesBackWithOneTap) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  EXPECT_EQ(PlaySession::CurrentUser()->NickName(), "Tester");
  // A copy, since the restart may put another account in the place of the instance.
  const std::string uid = UserAccount::Instance()->Uid;

  // A mark on the device that shows at the end whether its own state has outlived the restart.
  App::NewFlag()->AddEquip(7);

  // Tables that have come to harm meanwhile hold nobody up, and an outdated one is fetched again.
  for (auto& table : Tables::All()) ASSERT_TRUE(Files::Write(MasterLoader::PathOf(table.Name), "torn"));
  const std::string oneValueTorn = "\x81\xA1k\x91\x80";  // a row whose number is none
  // This and the next write must follow the loop, which tears every table and would undo them.
  ASSERT_TRUE(Files::Write(MasterLoader::PathOf("GlobalConfigMaster"), oneValueTorn));
  ASSERT_TRUE(Files::Write(MasterLoader::PathOf("PetMaster"), outdatedTable));
  game.Restart();
  WaitForArrival(game);
  EXPECT_EQ(UserAccount::Instance()->Uid, uid);
  // The outdated table had no rows, so a list with content proves that it was replaced.
  EXPECT_FALSE(PetMaster::GetList().empty());
  EXPECT_TRUE(App::NewFlag()->IsEquipNew(7));
}

TEST_F(WayIn, TheServersCopyTakesThePlaceOfASaveThatCannotBeReadOrIsAnotherPlayers) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  // Only the entry of the save is spoiled. The account stays on the device, so the server can
  // still tell whose copy is wanted.
  SaveDataManager::Store().SetText(RepositoryStoreLocal::SaveKey(), "dG9ybg==");
  game.Restart();
  WaitForArrival(game);
  EXPECT_EQ(PlaySession::CurrentUser()->NickName(), "Tester");
  game.TakeErrors();

  const auto save = RepositoryStoreLocal::Load();
  // This save can be read well enough, but its OpenId belongs to somebody else, so it must not be
  // taken for this player's.
  save->UserData->OpenId = "NEIGHBOUR1";
  save->UserData->Nickname = "Neighbour";
  save->Save();
  App::NewFlag()->AddEquip(7);
  game.Restart();
  WaitForArrival(game);
  EXPECT_EQ(PlaySession::CurrentUser()->NickName(), "Tester");
  // The mark was set beside the neighbour's save and must not pass to the player who takes over.
  EXPECT_FALSE(App::NewFlag()->IsEquipNew(7));
}

TEST_F(WayIn, OnANewDeviceTheHeroGoesOnCastingByHimself) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  const auto& options = OptionSaveData::Instance();
  options->AutoSkill = true;
  // Puts a save with casting switched on into the cloud, against which the device's own choice is
  // set below.
  ASSERT_TRUE(game.Await(New<DB_UserDataUseCase>()->SaveAsync(false)));
  for (const bool isNew : {true, false}) {
    // Switched off in each round, as the first one ends with it switched on. Without a local save
    // the cloud's true has to win; with one, the device's false has to stay. The expected value is
    // therefore isNew itself.
    options->AutoSkill = false;
    options->Save();
    if (isNew) RepositoryStoreLocal::Delete();
    game.Restart();
    WaitForArrival(game);
    EXPECT_EQ(OptionSaveData::Instance()->AutoSkill, isNew);
  }
}

TEST_F(WayIn, WhoeverHasLostAllHeroesBeginsWithTheFirst) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  App::Repository()->Character()->Set(List<Ref<UserCharacterEntity>>());
  // The experience tells a mended save from a fresh one: a new player would have a hero as well,
  // but not these 7 points.
  App::Repository()->User()->Get()->Exp = 7;
  New<RepositoryStoreLocal>()->UpdateWithSave();
  game.Restart();
  WaitForArrival(game);
  EXPECT_TRUE(PlaySession::CurrentHero());
  EXPECT_EQ(PlaySession::CurrentUser()->Exp(), 7);
}

TEST_F(WayIn, AGuestOfWhomAFileHasComeToHarmIsStillTheSamePlayer) {
  for (const char* file : {"/preferences", "/keys.json", "/platform/keychain/key", "/platform/keychain/secrets"}) {
    SCOPED_TRACE(file);
    TestGame game({.Start = Starts::NewGame});
    WaitForArrival(game);
    // A sum that no newcomer has, sent to the cloud below, so that finding it again proves that
    // the same account was reached.
    App::Repository()->User()->Get()->FreeGem = 4321;
    game.Await(New<DB_UserDataUseCase>()->SaveAsync(true));
    game.Restart({}, [=](Driver& driver) {
      // The store is closed before its files are touched, so that the running game neither holds
      // them open nor writes over the damage.
      SaveDataManager::CloseStore();
      // Writes that are still waiting beside the preferences go too, or they could cover up the
      // torn file.
      Files::Delete(Files::HomeFolder() + "/preferences-wal");
      EXPECT_TRUE(Files::Write(Files::HomeFolder() + file, "torn"));
      Starts::Title(driver);
    });
    game.TapAndGo("start");
    WaitForArrival(game);
    EXPECT_EQ(PlaySession::CurrentUser()->FreeGem(), 4321);
    game.TakeErrors();
  }
}

TEST_F(WayIn, AGuestWhomTheServerNoLongerKnowsCanSignInAnew) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  game.Restart({}, [](Driver& driver) {
    // Done between the end of the old game and the new title, so the device still has its account
    // while the server has lost it.
    ASSERT_TRUE(Files::Delete(Files::HomeFolder() + "/server"));
    Starts::Title(driver);
  });
  game.WaitUntil([&] { return game.Shows("guest"); });
}

TEST_F(WayIn, WhoseAccountIsDeletedBehindTheOpenTitleCanSignInAnew) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  // The title is brought up while the account still exists; only then is it deleted, so the
  // title's knowledge is out of date when start is tapped.
  game.Restart({}, Starts::Title);
  game.Skip(TimeSpan::FromMinutes(2));
  const std::string token = game.Await(App::Platform().Account->TokenAsync());
  // Goes straight to the server with the player's own token, past the game. Any status but 200
  // would leave the account in place and the test without its subject.
  ASSERT_EQ(Client(game.Server()).Ask("POST", "/auth/accounts:delete", R"({"idToken":")" + token + "\"}").Status, 200);
  game.Tap("start");
  game.WaitUntil([&] { return game.Shows("ok"); });
  game.Tap("ok");
  game.WaitUntil([&] { return game.Shows("guest"); }, 10, "the offer");
}

TEST_F(WayIn, ALoginOfSomebodyWhomTheServerDoesNotKnowLeadsToTheTitle) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  App::Firebase()->Auth()->SignOut();
  game.Await(App::Firebase()->Auth()->SignInGuest());  // who has made no player yet
  // Not awaited, because the login shows a message that the test itself has to tap away.
  New<LoginUseCase>()->LoginAsync().Forget();
  game.WaitUntil([&] { return game.Shows(Localize::Get("SYSTEM_ERROR_NETWORK_NOT_FOUND_USER")); });
  game.Tap("ok");
  // Both are asked for, since the scene may be there before its buttons are.
  game.WaitUntil([&] { return IsInScene<ScTitlePresenter>() && game.Shows("start"); });
  game.TakeErrors();
}

TEST_F(WayIn, NothingWaitsForATimeThatOnlyAWrongClockHasShown) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  // Four stamps are set 30 days ahead, each in the unit of its field: milliseconds for the patrol
  // and the purchase, ticks for the login bonus, seconds for the buff.
  const DateTime ahead = App::Ntp()->UtcNow().AddDays(30);
  App::Repository()->User()->Get()->PatrolTs = ahead.UnixMs();
  auto reset = New<UserTimeStampEntity>();
  reset->Key = ToText(E_TIMESTAMP::LOGIN_BONUS);
  reset->Tick = ahead.Ticks();
  New<UserTimeStampUseCase>()->Set(reset);
  auto buff = New<UserBuffAdsEntity>();
  buff->Key = 1;
  buff->EndStamp = ahead.UnixSeconds();
  New<UserBuffAdsUseCase>()->Set(buff);
  const auto weekly = New<DataShop>(ShopMaster::By<&ShopMaster::Type>("MistrelShop").First());
  auto purchase = New<ShopLog>();
  purchase->Id = weekly->ShopId();
  purchase->Ts = ahead.UnixMs();
  App::Repository()->User()->Get()->ShopLog.Add(purchase);
  New<RepositoryStoreLocal>()->UpdateWithSave();

  game.Restart();
  WaitForArrival(game);
  // A start of the patrol that lies in the future has to be brought back to the present at the
  // latest.
  EXPECT_LE(PlaySession::CurrentUser()->PatrolTs(), App::Ntp()->UnixTimeMs());
  game.Skip(TimeSpan::FromDays(1));
  // One day on, the stored stamp would still lie 29 days ahead, so the bonus is due only if the
  // stamp was put right.
  EXPECT_TRUE(New<UserTimeStampUseCase>()->IsDue(E_TIMESTAMP::LOGIN_BONUS));
  EXPECT_LE(New<UserBuffAdsUseCase>()->GetModel(1)->GetRemainTime(App::Ntp()->UnixTime()), 1800) << "as a new one";
  // Makes seven days together with the one before, still 23 short of the false stamp. The weekly
  // purchase stops counting only if its time was corrected.
  game.Skip(TimeSpan::FromDays(6));
  EXPECT_EQ(weekly->BuyCountForLimited(PlaySession::CurrentUser()->ShopLog()), 0);
}

TEST_F(WayIn, AClockThatIsBehindForADayEndsNeitherPassesNorTheMissionsOfTheFirstWeeks) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  New<UserMonthlyFeeUseCase>()->Add(1);
  New<UserMissionUseCase>()->Add(1301);
  New<RepositoryStoreLocal>()->UpdateWithSave();
  // The two shifts add up to one day. In between the game arrives and saves with the clock 100
  // days behind, and nothing that this save holds may make the pass or the mission seem over
  // afterwards.
  for (int32_t days : {-100, 101}) {
    game.Restart(TimeSpan::FromDays(days));
    WaitForArrival(game);
    New<RepositoryStoreLocal>()->UpdateWithSave();
  }
  EXPECT_TRUE(New<UserMonthlyFeeUseCase>()->GetModel(1)->IsActive());
  EXPECT_FALSE(New<UserMissionUseCase>()->GetModel(1301)->IsTimeOver(App::Ntp()->UtcNow()));
}

TEST_F(WayIn, WhoeverStoodOnAStageThatTheTablesHaveLostGoesOnBeforeIt) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  // The numbers come from the tables, so the rows below stay right when worlds or stages are
  // added.
  const int32_t stages = DataWorld::GetStageCount(2), lastWorld = DataWorld::GetStageToWorld(10'000).World;
  // Each row pairs the place that was reached with the one expected. The last stage of world 2
  // stays as it is, one beyond it falls back to it, and the unknown world 999 leads to the last
  // stage of the last world.
  const std::pair<WorldStage, WorldStage> rows[] = {{{2, stages}, {2, stages}},
                                                    {{2, stages + 1}, {2, stages}},
                                                    {{999, 1}, {lastWorld, DataWorld::GetStageCount(lastWorld)}}};
  for (auto& [reached, expected] : rows) {
    auto& user = *App::Repository()->User()->Get();
    user.LastWorld = reached.World;
    user.LastStageIndex = reached.StageIndex;
    // Has to be back at 0 in each row, even in the first, where the stage itself stands.
    user.LastDifficulty = 7;
    New<RepositoryStoreLocal>()->UpdateWithSave();
    game.Restart();
    WaitForArrival(game);
    auto now = PlaySession::CurrentUser();
    EXPECT_EQ(WorldStage(now->LastWorld(), now->LastStageIndex()), expected);
    EXPECT_EQ(now->LastDifficulty(), 0);
  }
}

TEST_F(WayIn, AVictoryThatWasLeftOpenIsPaidAlsoWhereTheTablesHaveItsStageNoMore) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  const int32_t gems = PlaySession::CurrentUser()->Gem();
  BattleOutcome outcome;
  outcome.World = WorldMaster::By<&WorldMaster::World>(2).First()->Key;
  // One more than world 2 has, so the outcome names a stage that no table knows.
  outcome.Stage = DataWorld::GetStageCount(2) + 1;
  outcome.IsClear = true;
  // Noted before the save, which carries the unpaid 5 gems over the restart.
  outcome.Owe({New<DataRewardItem>(E_ItemType::Gem, 5)});
  New<RepositoryStoreLocal>()->UpdateWithSave();
  game.Restart();
  WaitForArrival(game);
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems + 5);
  // The victory was in world 2, yet it moves nobody forward, as its stage is gone.
  EXPECT_EQ(PlaySession::CurrentUser()->LastWorld(), 1);
}

TEST_F(WayIn, TheTokensOfAVictoryThatWasLeftOpenCountForTheirPass) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  const auto collecting = EventPassMaster::GetList().Find([](auto& pass) { return pass->EventType == "BossDrop"; });
  BattleOutcome outcome(DataWorld(1, 1, 0, false), true, 1);
  // The 3 tokens are owed but not yet handed out, so the 3 points checked below can only come from
  // the payment after the restart. This time the stage exists.
  outcome.Owe({New<DataRewardItem>(E_ItemType::Item, collecting->EventItemId, 3)});
  New<RepositoryStoreLocal>()->UpdateWithSave();
  game.Restart();
  WaitForArrival(game);
  EXPECT_EQ(New<UserEventPassUseCase>()->GetModel(collecting->Key)->Point(), 3);
}

TEST_F(WayIn, APurchaseThatWasLeftOpenIsGivenAndToldOnce) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  ComeBackToAnOpenPurchase(game);
  game.Tap("ok");
  WaitForArrival(game);
  // A newcomer has bought nothing else, so paid gems can only stem from the open receipt.
  EXPECT_GT(PlaySession::CurrentUser()->PayGem(), 0);
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::PurchasePendingComplete)));
  game.Tap("ok");
  // A second message behind the first would mean that the purchase was told twice.
  EXPECT_FALSE(game.Shows("ok"));
}

TEST_F(WayIn, WhoeverIsSentToTheTitleByAFailedSaveStaysThere) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  ComeBackToAnOpenPurchase(game);
  App::Device()->SetSessionToken("outdated");  // as after a login elsewhere: the server refuses the save
  game.Tap("ok");
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::MoveTitleBySaveError)); });
  game.Tap("ok");
  // Leaves time for a way into the battle that was already under way to show itself. The flag was
  // lowered by the wait above, so a late arrival would be noticed.
  game.Wait(5);
  EXPECT_TRUE(IsInScene<ScTitlePresenter>());
  EXPECT_FALSE(hasArrived);
  // The failed save has already sent the player here; the message about another device must not
  // come on top.
  EXPECT_FALSE(game.Shows(Localize::Get(E_Localize::DeviceDiffentToTitle)));
}

TEST(TitleRestore, AFailedCheckOfThePlatformAccountLeadsOnToTheOfferOfANewSignIn) {
  OnlinePlayer player;
  ASSERT_TRUE(player.Run(App::AccountLink()->CommonPlatformLoginAsync(E_Auth::Google, true)));
  player.Run(App::Platform().Account->LinkAsync(player.Run(App::AccountLink()->GetGoogleCredential())));
  // Switches on the check that is to fail. It needs the server, as do the steps above, so the
  // server stops only afterwards.
  player.ChangeSettings([](JsonValue& settings) { settings.Ensure("global_int").Ensure("IsCheckPlatformLogin") = 1; });
  const std::string uid = player.Uid();

  player.StopServer();
  auto account = New<TitleAccount>();
  EXPECT_NO_THROW(player.Run(account->RestoreAsync()));
  EXPECT_TRUE(player.NextDialog().contains("Relogin Check"));
  // The failed check must not cost the device its account: the same uid is still stored.
  EXPECT_EQ(UserAccount::Load()->Uid, uid);
}

TEST(TitleLogin, WhereAnotherDeviceHasMadeTheAccountMeanwhileNothingIsOwedForTheTimeBefore) {
  OnlinePlayer player;
  const std::string listed = "account/" + player.Uid() + "/1", save = "1/userinfo/" + player.Uid();
  const JsonValue nick = player.Get(listed);
  // The entry is away just while the title restores the account, so the title believes that there
  // is no player yet. Putting it back afterwards plays the part of the other device.
  player.Put(listed, {});
  auto title = New<TitleAccount>();
  player.Run(title->RestoreAsync());
  player.Put(listed, nick);

  New<RepositoryStoreLocal>()->UpdateWithSave();  // of an earlier account
  // Leaves a stamp one day older than the account's beginning. Were it used, a whole day of
  // absence would be paid for.
  New<OfflineSaveData>()->Leave(App::Ntp()->UnixTimeMs());
  player.SkipDays(1);
  const int64_t begun = App::Ntp()->UnixTimeMs();
  player.LogInElsewhere();
  player.Put(save + "/SaveTs", begun);
  player.Put(save + "/Logins", JsonValue(JsonValue::List{"elsewhere 0"}));

  // What the title knew is out of date by now, so the first attempt only finds that out and the
  // second one logs in.
  EXPECT_EQ(player.Run(title->LoginAsync()), TitleAccount::LoginEnd::TryAgain);
  player.Run(New<LoginUseCase>()->LoginAsync());
  // The absence counts from the beginning of the account in the cloud, not from the stamp a day
  // earlier.
  EXPECT_EQ(OfflineSaveData::Load()->LastTick, begun);
}

TEST_F(WayIn, WithoutAnyAnswerOfTheServerTheTitleSaysSoAndTriesAgain) {
  for (Fault fault : {Fault::Cut, Fault::Hang, Fault::Rubbish}) {
    // Declared before the game, so that it is destroyed after it and the game keeps its way to the
    // server until the end.
    std::optional<FaultyLine> line;
    TestGame game({.Start = [&](Driver& driver) {
      line.emplace(driver.Server());
      // Each request line ends in " HTTP/1.1", so this word meets every request.
      line->Spoil(" HTTP", fault);
      // The closure owns the game that talks to the faulty address and so keeps it alive until the
      // driver closes.
      driver.AtClose([game = std::make_shared<Game>(line->Address())] {});
    }});
    game.WaitUntil([] { return IsInScene<ScTitlePresenter>(); });
    game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::RemoteConfigError)); }, 120, "word of it");
    // Mended before "yes" is tapped, so the same title has to recover without a restart.
    line->Spoil("");
    game.TapAndGo("yes");
    game.WaitUntil([&] { return game.Shows("guest"); }, 30, "the sign-in");
    game.TakeErrors();
  }
}

TEST_F(WayIn, ANewcomerIsKeptFromAServerInMaintenanceAndMayPickAnother) {
  // The times are those of an earlier maintenance.
  TestGame game(
      {.Start = TitleWith(
           "ServerLive", R"({"Servers":[{"ServerIndex":1,"Status":2,"MaintenanceEndTime":1000},{"ServerIndex":2}]})")});
  // Servers count from 1 and their buttons from 0: server 2 is "server[1]". The list has to come
  // to rest before the tap.
  auto pickServer = [&](int32_t server) {
    game.WaitUntil([&] { return game.Shows("servers"); });
    game.Settle();
    game.Tap(Format("server[{0}]", server - 1));
  };
  game.Tap("guest");
  game.Tap("yes");
  pickServer(1);
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::ServerMaintenance)); });
  game.Tap("ok");
  // Whoever gets as far as the question for a name has already been let in.
  EXPECT_FALSE(game.Shows("nickname"));

  ASSERT_TRUE(game.Shows("server"));
  game.Tap("server");
  pickServer(2);
  // What comes between the choice and the arrival is left to GoOn; up to 30 seconds may pass.
  for (int second = 0; second < 30 && !hasArrived; ++second) {
    GoOn(game);
    game.Wait(1);
  }
  ASSERT_TRUE(hasArrived);
  EXPECT_EQ(UserAccount::Instance()->Server, 2);
}

TEST_F(WayIn, ANoticeShowsOnlyWhereThePlayersLanguageHasAText) {
  // The notice has an English text alone, so the Korean player must see no window, not even an
  // empty one.
  for (auto [language, shows] : {std::pair(E_Language::Eng, true), {E_Language::Kor, false}}) {
    TestGame game({.Start = TitleWith("notice", R"({"List":[{"En":"Hello"}]})"), .Language = language});
    // Both languages wait the same fixed time, since the absence of a window cannot be waited for.
    game.Wait(1);
    EXPECT_EQ(game.Shows(Localize::Get(E_Localize::NoticePopupTitle)), shows);
  }
}

TEST_F(WayIn, EachServerHasASaveOfItsOwn) {
  TestGame game({.Start = TitleWith("ServerLive", R"({"Servers":[{"ServerIndex":1},{"ServerIndex":2}]})")});
  game.Tap("guest");
  game.Tap("yes");
  // The third entry comes back to server 1 after server 2 was played, and must find Ann again
  // without being asked for a name.
  for (auto [server, nick, isNew] : {std::tuple{1, "Ann", true}, {2, "Bo", true}, {1, "Ann", false}}) {
    game.WaitUntil([&] { return game.Shows("servers"); });
    game.Settle();
    game.Tap(Format("server[{0}]", server - 1));
    // A choice may lead either to the title, where start has to be tapped, or directly to the
    // question for a name.
    if (game.Shows("start") && !game.Shows("nickname")) game.Tap("start");
    if (isNew) {
      game.WaitUntil([&] { return game.Shows("nickname"); });
      game.Type("nickname", nick);
      game.TapAndGo("yes");
    }
    WaitForArrival(game);
    EXPECT_EQ(PlaySession::CurrentUser()->NickName(), nick);
    game.Restart({}, Starts::Title);
    // Opens the list of servers for the next round; after the last one it is still open for the
    // tap below the loop.
    game.Tap("server");
  }

  game.Tap("server[0]");
  game.TapAndGo("start");
  WaitForArrival(game);
  // Goes to the title out of the running game this time, so nothing is reset by a restart. Picking
  // server 2 there has to show Bo's data although Ann was playing just before.
  IScenes::Current().ToTitle();
  game.WaitUntil([&] { return game.Shows("server"); });
  for (const char* button : {"server", "server[1]", "setting"}) game.Tap(button);
  EXPECT_TRUE(game.Shows("Bo"));
}

TEST_F(WayIn, AnOutdatedGameGetsNoFurtherThanTheCallToUpdate) {
  TestGame game({.Start = TitleWith("Version", R"({"Default":{"AppVersion_AND":990000}})")});
  const std::string call = Localize::GetWithArgs(E_Localize::NeedToUpdateAppFormat, 990000, App::AppVersion());
  // The second round proves that the tap on "ok" brings the same message back instead of opening
  // the way in.
  for (int times = 0; times < 2; ++times) {
    game.Wait(1);
    EXPECT_TRUE(game.Shows(call));
    game.Tap("ok");
  }
}

TEST_F(WayIn, TheGraphicsThatWereChosenAtTheFirstTitleStay) {
  TestGame game({.Start = Starts::Title});
  game.Tap("setting");
  // Chosen before there is an account or a save, and so at risk when signing up creates them.
  game.Tap("low");
  game.Back();
  Starts::SignUp(game, "Rowena");
  WaitForArrival(game);
  EXPECT_EQ(PerformanceController::CurrentType(), PerformanceType::LowQuality);
}

TEST_F(WayIn, InKoreaBothTermsAreAcceptedOnce) {
  TestGame game({.Start = TitleWith("term_of_service", R"({"ServiceUrlKr":"a","PrivacyUrlKr":"b"})"),
                 .Language = E_Language::Kor});
  SaveDataManager::Store().Delete("TermOfService");  // which the driver has accepted
  game.Restart();
  game.Wait(1);
  auto confirm = game.Find("yes")->GetBelow<Button>();
  game.Tap("service/check");
  // With one of the two terms ticked, the button must still refuse.
  EXPECT_FALSE(confirm->IsInteractable());
  game.Back();
  game.Tap("privacy/check");
  game.Tap("yes");

  game.Restart();
  // Both were accepted before this restart, so nothing may be asked again.
  EXPECT_FALSE(App::Popup()->IsPopup());
}

TEST_F(WayIn, ANameThatHasBeenForbiddenIsChangedAtTheNextLogin) {
  TestGame game({.Start = Starts::NewGame});
  ComeBackWithAForbiddenName(game);
  game.TapAndGo("yes");
  WaitForArrival(game);
  EXPECT_EQ(PlaySession::CurrentUser()->NickName(), "Rowena");
}

TEST_F(WayIn, AForbiddenNameIsGoneAlsoWhereAKillKeepsTheAnswerFromTheGame) {
  TestGame game({.Start = Starts::NewGame});
  ComeBackWithAForbiddenName(game);
  // The server receives the new name and acts on it, while the game sees only a failure.
  Network::SetSignal(Network::Signal::LosesAnswers);
  game.TapAndGo("yes");
  game.WaitUntil([&] { return game.Shows("ok"); });
  Network::SetSignal(Network::Signal::Good);
  game.Restart({}, Starts::Title);
  game.Tap("start");
  // Arrives straight after start, without a second question: the name on the server is the new one
  // already.
  WaitForArrival(game);
  EXPECT_EQ(PlaySession::CurrentUser()->NickName(), "Rowena");
  game.TakeErrors();
}

TEST_F(WayIn, ANameThatTheServerHasForgottenIsThePlayersAgainUnlessItIsTaken) {
  // Crosses two questions: whether the name can still be had, and whether the save in the cloud
  // carries it or just the one on the device.
  for (auto [isTaken, isInCloud] : {std::pair(false, false), {true, false}, {false, true}, {true, true}}) {
    SCOPED_TRACE(Format("taken {0}, in the cloud {1}", int(isTaken), int(isInCloud)));
    TestGame game({.Start = Starts::NewGame});
    WaitForArrival(game);
    // As after a change of name that was lost when the server was set back to a backup.
    App::Repository()->User()->Get()->Nickname = "Rowena";
    New<RepositoryStoreLocal>()->UpdateWithSave();
    if (isInCloud) game.Await(New<DB_UserDataUseCase>()->SaveAsync(false));
    // Being forbidden by the settings stands in for being taken. Without that, the name has to
    // come back with no question at all.
    game.Restart({}, TitleWith("single", isTaken ? R"({"bad_nick":"Rowena"})" : "{}"));
    game.Tap("start");
    if (isTaken) {
      game.WaitUntil([&] { return game.Shows(Localize::Get("NickTakenMeanwhile")); });
      game.Tap("ok");
      game.Type("nickname", "Wilma");
      game.TapAndGo("yes");
    }
    WaitForArrival(game);
    const std::string nick = isTaken ? "Wilma" : "Rowena";
    EXPECT_EQ(PlaySession::CurrentUser()->NickName(), nick);
    // A second login shows that the name was stored and does not merely live in the session.
    game.Restart({}, Starts::NewGame);
    WaitForArrival(game);
    EXPECT_EQ(PlaySession::CurrentUser()->NickName(), nick);
    const std::string known = "/db/account/" + UserAccount::Load()->Uid + "/1.json";
    const std::string header = Format("Authorization: Bearer {0}\r\n", Driver::OperatorKey);
    // The server's own record has to agree. The body is JSON, hence the quotation marks around the
    // name.
    EXPECT_EQ(Client(game.Server()).Ask("GET", known, "", header).Body, '"' + nick + '"');
  }
}

TEST_F(WayIn, ANewcomerWhoseNameIsTakenCanChangeItAtOnce) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  // A device of another name starts out without the first player's files, while that player stays
  // on the server and holds the name "Tester".
  game.TakeDevice("tablet");
  game.Restart({}, Starts::Title);
  game.Tap("guest");
  game.Tap("yes");
  game.WaitUntil([&] { return game.Shows("nickname"); }, 60, "the question for a name");
  // Type adds to what the line holds. The first round makes it "Tester", the second adds nothing
  // and is refused again, and the "2" below makes it "Tester2".
  for (const char* typed : {"Tester", ""}) {
    game.Type("nickname", typed);
    game.TapAndGo("yes");
    game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::NICKNAME_DUPLICATION_WRONG)); }, 10,
                   "the refusal");
    game.Tap("ok");
    game.WaitUntil([&] { return game.Shows("nickname"); }, 10, "the question again");
  }
  game.Type("nickname", "2");
  game.TapAndGo("yes");
  WaitForArrival(game);
  EXPECT_EQ(PlaySession::CurrentUser()->NickName(), "Tester2");
}

TEST_F(WayIn, WhoHasMistypedTheirAddressIsAskedAgain) {
  TestGame game({.Start = Starts::Title});
  // The first address has the slip, the second is the right one. Both rounds have to be asked for
  // an account, so the first must not be remembered once its question for a name is closed.
  for (const char* address : {"an@example.org", "ann@example.org"}) {
    game.Wait(1);
    game.TapAndGo("google");
    Starts::GiveAccount(game, address, "her password");
    game.WaitUntil([&] { return game.Shows("nickname"); }, 60, "the question for a name");
    game.TapAndGo("close");
    // Waits for the windows to be gone as well, so that the next round taps the title and not
    // something in front of it.
    game.WaitUntil([&] { return game.Shows("google") && !App::Popup()->IsPopup(); }, 20, "the way back");
  }
}

TEST_F(WayIn, AForgottenPlayerWhoLooksAtAnotherServerKeepsTheirSaveOfTheFirst) {
  const auto title = TitleWith("ServerLive", R"({"Servers":[{"ServerIndex":1},{"ServerIndex":2}]})");
  TestGame game({.Start = title});
  const auto choose = [&](int32_t server) {
    game.WaitUntil([&] { return game.Shows("servers"); });
    game.Settle();
    game.Tap(Format("server[{0}]", server - 1));
    if (game.Shows("start") && !game.Shows("nickname")) game.TapAndGo("start");
    game.WaitUntil([&] { return game.Shows("nickname"); });
  };
  const auto enter = [&] {
    // Used before and after the server has forgotten the player, so both visits to server 1 take
    // the same path and only the save makes the difference.
    choose(1);
    game.Type("nickname", "Ann");
    game.TapAndGo("yes");
    WaitForArrival(game);
  };
  const auto signInAsGuest = [&] {
    game.Tap("guest");
    game.Tap("yes");
  };
  signInAsGuest();
  enter();
  App::Repository()->User()->Get()->FreeGem = 100;
  New<RepositoryStoreLocal>()->UpdateWithSave();
  game.Restart({}, [&](Driver& driver) {
    // Comes first, because the title step writes its changed settings into this very folder.
    std::filesystem::remove_all(Files::HomeFolder() + "/server");
    title(driver);
  });
  signInAsGuest();
  choose(2);
  // The player turns back at the question for a name, so no player is made on server 2 and the
  // save of server 1 must not be given up for it.
  game.TapAndGo("close");
  game.Wait(5);
  game.TapAndGo("ok");
  game.Wait(1);
  game.TapAndGo("server");
  enter();
  EXPECT_EQ(PlaySession::CurrentUser()->FreeGem(), 100);
  game.TakeErrors();
}

TEST_F(WayIn, AServerThatHasForgottenThePlayerLeavesThemTheirSave) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  App::Repository()->User()->Get()->FreeGem = 4321;
  New<RepositoryStoreLocal>()->UpdateWithSave();
  // Kept to prove below that the player really has a new account and was not simply recognized.
  const std::string former = UserAccount::Load()->Uid;
  game.Restart({}, [](Driver& driver) {
    std::filesystem::remove_all(Files::HomeFolder() + "/server");
    Starts::Title(driver);
    Starts::SignUp(driver, "Tester");
  });
  WaitForArrival(game);
  EXPECT_NE(UserAccount::Load()->Uid, former);
  EXPECT_EQ(PlaySession::CurrentUser()->FreeGem(), 4321);
  // The save was taken over once; this login shows that it now belongs to the new account for
  // good.
  game.Restart({}, Starts::NewGame);
  WaitForArrival(game);
  EXPECT_EQ(PlaySession::CurrentUser()->FreeGem(), 4321);
  game.TakeErrors();
}

TEST_F(WayIn, AForgottenPlayerKeepsSaveAndOpenPurchaseAlsoWhereTheAnswerToTheNewAccountIsLost) {
  for (bool isKilled : {false, true}) {
    SCOPED_TRACE(isKilled);
    TestGame game({.Start = Starts::NewGame});
    WaitForArrival(game);
    // Noted before the save, so that the open purchase and the gems are both on the device when
    // the server forgets the player.
    PurchaseDelivery::NoteOpen(New<DataShop>(3001)->PurchaseKey(), "paid", true);
    App::Repository()->User()->Get()->FreeGem = 4321;
    New<RepositoryStoreLocal>()->UpdateWithSave();
    game.Restart({}, [](Driver& title) {
      std::filesystem::remove_all(Files::HomeFolder() + "/server");
      Starts::Title(title);
      title.Tap("guest");
      title.Tap("yes");
      title.WaitUntil([&] { return title.Shows("nickname"); }, 60, "the question for a name");
      title.Type("nickname", "Tester");
    });
    // Set after the name is typed, so that it is the request behind "yes" whose answer goes
    // missing. The server may have made the account while the game believes that it failed.
    Network::SetSignal(Network::Signal::LosesAnswers);
    game.TapAndGo("yes");
    game.WaitUntil([&] { return game.Shows("ok"); });
    Network::SetSignal(Network::Signal::Good);
    // One round goes on in the same game, the other ends it here and has only what the device has
    // stored.
    if (isKilled) game.Restart({}, Starts::Title);
    for (int second = 0; second < 60 && !hasArrived; ++second) {
      GoOn(game);
      game.Wait(1);
    }
    // Lowers the flag as well, since the wait after the restart must not be content with this
    // arrival.
    ASSERT_TRUE(std::exchange(hasArrived, false));
    game.Restart({}, Starts::NewGame);
    WaitForArrival(game);
    EXPECT_EQ(PlaySession::CurrentUser()->FreeGem(), 4321);
    // The purchase was open before the account was lost, so paid gems show that it was delivered
    // to the new one.
    EXPECT_GT(PlaySession::CurrentUser()->PayGem(), 0);
    game.TakeErrors();
  }
}

TEST_F(WayIn, AForgottenPlayerKeepsTheSavesOfAllServers) {
  const auto title = TitleWith("ServerLive", R"({"Servers":[{"ServerIndex":1},{"ServerIndex":2}]})");
  TestGame game({.Start = title});
  // The first round makes a save on each server, with 100 and 200 gems. The second signs in anew
  // after the server has forgotten everything and has to find both sums.
  for (const bool isForgotten : {false, true}) {
    game.Tap("guest");
    game.Tap("yes");
    for (const int32_t server : {1, 2}) {
      game.WaitUntil([&] { return game.Shows("servers"); });
      game.Settle();
      game.Tap(Format("server[{0}]", server - 1));
      // From the second server on, the list was opened from a title that already has an account,
      // so start has to be tapped after the choice.
      if (server == 2) game.TapAndGo("start");
      game.WaitUntil([&] { return game.Shows("nickname"); });
      game.Type("nickname", "Ann");
      game.TapAndGo("yes");
      WaitForArrival(game);
      EXPECT_EQ(PlaySession::CurrentUser()->FreeGem(), isForgotten ? 100 * server : 0);
      App::Repository()->User()->Get()->FreeGem = 100 * server;
      New<RepositoryStoreLocal>()->UpdateWithSave();
      game.Restart({}, [&](Driver& driver) {
        // Waits until both servers have been played, as the first round would otherwise lose its
        // account halfway.
        if (server == 2) std::filesystem::remove_all(Files::HomeFolder() + "/server");
        title(driver);
      });
      if (server == 1) game.Tap("server");
    }
  }
  game.TakeErrors();
}

TEST_F(WayIn, AForgottenPlayerKeepsTheSaveAlsoWhereAKillComesBeforeItIsWritten) {
  TestGame game({.Start = Starts::NewGame});
  WaitForArrival(game);
  App::Repository()->User()->Get()->FreeGem = 4321;
  New<RepositoryStoreLocal>()->UpdateWithSave();
  std::optional<KillBeforeSave> kill;
  game.Restart({}, [&](Driver& driver) {
    std::filesystem::remove_all(Files::HomeFolder() + "/server");
    Starts::Title(driver);
    // Subscribed after the title and before signing up. The condition is met at once, so the first
    // whole save from here on is the one that the kill forestalls.
    kill.emplace([] { return true; });
    Starts::SignUp(driver, "Tester");
  });
  WaitForArrival(game);
  // The game above went on undisturbed; now the device goes back to the copy taken just before
  // that save, and the player comes in from there.
  kill->Come(game, Starts::NewGame);
  WaitForArrival(game);
  EXPECT_EQ(PlaySession::CurrentUser()->FreeGem(), 4321);
  game.TakeErrors();
}

TEST_F(WayIn, OverASlowLineANewDeviceFetchesNoTableThatCameWithTheGame) {
  TestGame game({.Start = [](Driver& driver) {
    Starts::Title(driver);
    // Slowed only once the title is up, so the time measured below is that of signing up and
    // downloading.
    Network::SetSignal(Network::Signal::Slow);
    Starts::SignUp(driver, "Rowena");
  }});
  // The ten seconds are the actual check, in place of the usual 60: fetching the tables over this
  // line would take longer.
  game.WaitUntil([&] { return hasArrived; }, 10, "the end of the download");
}

TEST_F(WayIn, AFirstStartOnAFullDiskIsToldOfItAndGetsInOnceThereIsRoom) {
  const auto tables = [] { return Files::DataFolder() + "/Master"; };
  TestGame game({.Start = [=](Driver& driver) {
    // A plain file lies where the folder of the tables should be.
    ASSERT_TRUE(Files::Write(tables(), ""));  // nothing can be written below it
    Starts::Title(driver);
  }});
  const auto goOnUntil = [&](const std::function<bool()>& isThere) {
    for (int second = 0; second < 100 && !isThere(); ++second) {
      GoOn(game);
      game.Wait(1);
    }
    // Asks once more after the loop, so that what appears in the last second still counts.
    return isThere();
  };
  ASSERT_TRUE(goOnUntil([&] { return game.Shows(Localize::Get("SYSTEM_ERROR_FILE_DOWNLOAD")); }));
  // Makes room while the game is running; the player has to get in from the same screen, without a
  // restart.
  ASSERT_TRUE(Files::Delete(tables()));
  EXPECT_TRUE(goOnUntil([&] { return hasArrived; }));
  for (auto& error : game.TakeErrors()) EXPECT_THAT(error, testing::StartsWith("Can't ")) << "but for the files";
}

TEST_F(WayIn, ANameMustKeepTheRules) {
  TestGame game;
  // A blank inside, a dot and single Korean letters are refused as characters. The "a" between
  // blanks and an invisible space is too short, nine syllables are too many, and a forbidden word
  // is found inside a longer name.
  const std::pair<const char*, E_Localize> rows[] = {{"a b", E_Localize::INPUT_INVALID_CHR},
                                                     {"a.b", E_Localize::INPUT_INVALID_CHR},
                                                     {"ㄱㄴ", E_Localize::INPUT_INVALID_CHR},
                                                     {" a\u200B ", E_Localize::INPUT_NICK_MORE_2},
                                                     {"가나다라마바사아자", E_Localize::INPUT_NICK_MAX},
                                                     {"TheAdmin", E_Localize::INPUT_NICK_BAD_WORD}};
  for (auto [name, message] : rows) {
    auto window = game.Open<UserNameChangePopup>("", true);
    game.Type("nickname", name);
    game.Tap("yes");
    EXPECT_TRUE(game.Shows(Localize::Get(message))) << name;
    game.Tap("ok");
    EXPECT_TRUE(InputField::Edited()) << "the name can be mended at once";
    game.Tap("close");
    // Closing the window answers with an empty name, which shows that none of the refused ones got
    // through.
    EXPECT_EQ(game.Await(window.Answer), "");
  }
}

// The parameter is the word that marks a request by its first line, and the fault it meets.
struct WayInOverABadLine : WayIn, testing::WithParamInterface<std::tuple<const char*, Fault>> {};

TEST_P(WayInOverABadLine, ThePlayerIsToldAndGetsInWhenItIsMended) {
  auto [step, fault] = GetParam();
  std::optional<FaultyLine> line;
  TestGame game({.Start = [&](Driver& driver) {
    line.emplace(driver.Server());
    line->Spoil(step, fault);
    // Gives the download something to fetch; the requests for tables might otherwise not be made,
    // and their faults would go untested.
    EXPECT_TRUE(Files::Write(MasterLoader::PathOf("PetMaster"), outdatedTable));
    driver.AtClose([game = std::make_shared<Game>(line->Address())] {});
  }});
  game.WaitUntil([] { return IsInScene<ScTitlePresenter>(); });
  // Stops as soon as a request was spoiled and a message is up, because another GoOn would tap
  // that message away before it is checked.
  for (int second = 0; second < 200 && !(line->SpoiledCount() > 0 && game.Shows("ok")); ++second) {
    GoOn(game);
    game.Wait(1);
  }
  // At 0 the request was not made within the 200 rounds, and the rest of the test would prove
  // nothing.
  ASSERT_GT(line->SpoiledCount(), 0);
  ASSERT_TRUE(game.Shows("ok")) << "no word of the failure";

  // From here on the same game has to find its way in, with no restart to help it.
  line->Spoil("");
  for (int second = 0; second < 100 && !hasArrived; ++second) {
    GoOn(game);
    game.Wait(1);
  }
  ASSERT_TRUE(hasArrived);
  EXPECT_EQ(PlaySession::CurrentUser()->NickName(), "Rowena");
  game.TakeErrors();
}

// Nine requests times three faults make 27 tests. "== HTTP" meets a path that ends in two equals
// signs right before the version.
INSTANTIATE_TEST_SUITE_P(AtEachStep, WayInOverABadLine,
                         testing::Combine(testing::Values("accounts:signUp", "/db/account/", "/userid/",
                                                          "live_qv/create", "live_qv/login", "MasterListMD5", "== HTTP",
                                                          "ResourceList", "Bundles/master"),
                                          testing::Values(Fault::Cut, Fault::Hang, Fault::Rubbish)));
