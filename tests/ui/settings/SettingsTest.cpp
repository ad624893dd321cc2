/*
 * Drives the settings window, and at the end the log popup, as a player would, by taps and typed
 * text against a simulated network and a test server whose JSON files the tests rewrite. Outcomes
 * are read in up to three places: the running session, what is still there after a restart, and
 * the copy in the cloud or on the server. Most cases break off a purchase, a coupon, a rename or
 * an account link halfway and then check that gems and names come out right exactly once. The
 * helpers at the top are steps between known states, so their order matters: the settings are
 * opened from a battle, and a link is made from the open settings.
 */
#include "TestGame.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/BattleGame.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/title/ScTitlePresenter.h"
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "base/device/UserAccount.h"
#include "base/sound/SoundManager.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/rules/reward/CouponUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/RepositoryLogStore.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Format.h"
#include "engine/data/Content.h"
#include "engine/data/Files.h"
#include "engine/data/JsonValue.h"
#include "engine/data/Preferences.h"
#include "engine/net/Network.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Text.h"
#include "framework/master/MasterLoader.h"
#include "framework/save/SaveDataManager.h"
#include "framework/scene/SceneManager.h"
#include "master/define/E_Language.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/text/Localize.h"
#include "master/text/LocalizeMaster.h"
#include "platform/Platform.h"
#include "platform/account/DeviceAccount.h"
#include "platform/account/Keychain.h"
#include "platform/device/DeviceSheet.h"
#include "services/ServicesFixture.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"
#include "tools/players/SamplePlayers.h"
#include "ui/main/MainScreen.h"
#include "ui/settings/SettingPopup.h"
#include "ui/settings/account/LogPopup.h"
#include "ui/settings/account/ScAdminLogListView.h"

namespace {

/// As another player.
void TakeName(const std::string& server, const std::string& nick) {
  // Signs up a fresh guest over plain HTTP, past the game under test, and creates a player with
  // the name. The ASSERT ends just this helper when it fails; the calling test runs on with the
  // failure recorded.
  Client client(server);
  const auto guest = ServicesFixture::PlayerOf(client.Ask("POST", "/auth/accounts:signUp", "{}"));
  const JsonValue account = JsonValue::Members{{"Nick", nick}, {"Common", JsonValue::Members{{"Server", 1}}}};
  ASSERT_EQ(client.Ask("POST", "/game/live_qv/create", account.Write(), guest.Header()).Status, 200);
}

// Needs a running battle, since the window is reached through its menu. The half second lets the
// menu come up before the next tap.
void OpenSettings(Driver& game) {
  Starts::SkipStory(game);
  game.Tap("more");
  game.Wait(0.5);
  game.Tap("settings");
}

/// In the place of what was refused before.
void TypeAnew(Driver& game, const char* line, const std::string& text) {
  // A refused code is still in the field when its window is opened again, so the line is emptied
  // before the new text goes in.
  game.Find(line)->Get<InputField>()->SetText("");
  game.Type(line, text);
}

// While another scene is current the cast gives null and the condition stays false, so this can be
// called in the middle of a scene change. It can't tell a new title from one that already stood
// there; who restarts from the title must first let the old one go.
void WaitForTitle(Driver& game) {
  game.WaitUntil(
      [] {
        auto* title = dynamic_cast<ScTitlePresenter*>(SceneManager::CurrentScene().get());
        return title && title->IsStartAnimation();
      },
      60, "the title");
  game.Wait(1);
}

// The way back after a change that ended at the title. It taps "start", so it suits a player who
// already has an account on this device.
void ComeBack(Driver& game) {
  WaitForTitle(game);
  game.TapAndGo("start");
  Starts::WaitForBattle(game);
}

// Starts from the shipped settings and changes one flag, so the server keeps the rest of its
// configuration. The file has to be written before the battle starts, because the game gets its
// settings on the way there.
void BattleWithDataReset(Driver& driver) {
  JsonValue settings = JsonValue::Read(*Content::Read("Service/Settings.json"));
  settings.Ensure("single").Ensure("show_data_reset") = JsonValue(1);
  ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/settings.json", settings.Write()));
  Starts::FirstWorldBattle(driver);
}

// Expects the settings to be open and leaves them open, with the confirmation closed. Later
// sign-ins in these tests give the same address and password to reach the account that was linked
// here.
void LinkTheAccount(Driver& game) {
  game.Tap("link");
  game.Tap(Localize::Get(E_Localize::GooglePlay));
  Starts::GiveAccount(game, "ann@example.org", "her password");
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::AccountLinkComplete)); }, 10, "the link");
  game.Tap("ok");
}

// Asks the database anew instead of the session's user, so a value that has changed in memory but
// wasn't uploaded shows up as a difference.
int32_t FreeGemsInTheCloud(Driver& game) {
  return game.Await(New<DB_UserDataUseCase>()->GetAsync())->UserData->FreeGem;
}

/// Of the labels that show, those that hold an English text which reads otherwise in the present language.
std::vector<std::string> EnglishLabels() {
  // The texts are gathered in full before some are struck out again, because one row's translation
  // may equal another row's English; in a single loop the result would depend on the order of
  // rows. A word that reads "OK" in both languages goes in first and comes out second. With
  // English as the present language the set ends up empty and no label can be found, so callers
  // assert the language first.
  std::set<std::string> english;
  for (auto& row : LocalizeMaster::GetList()) english.insert(Localize::GetLocalizedText(row, E_Language::Eng));
  for (auto& row : LocalizeMaster::GetList()) english.erase(Localize::GetLocalizedText(row, Localize::Language()));
  std::vector<std::string> found;
  // The permanent scene is searched too, since what lives there isn't rebuilt with the title and
  // could keep a text of the old language.
  for (auto scene : {Scenes::Active(), Scenes::Permanent()}) {
    for (auto& label : scene->Top().GetAllBelow<Text>()) {
      // Compares the whole label. A text that is joined with a number or another sentence isn't
      // recognised.
      if (english.contains(label->GetText()))
        found.push_back(Screen::PathOf(label->GetNode()) + ": " + label->GetText());
    }
  }
  return found;
}

}  // namespace

TEST(SettingPopup, OptionsActAtOnceAndOutlastARestart) {
  TestGame game;
  App::Sound()->Initialize(App::Loader());
  game.Open<SettingPopup>(PlaySession::CurrentUser(), false);
  game.Tap("battery");
  EXPECT_EQ(PerformanceController::CurrentType(), PerformanceType::BatterySave);
  game.Tap("high");
  EXPECT_EQ(PerformanceController::CurrentType(), PerformanceType::HighQuality);
  // The two performance modes exclude each other: choosing the second must also take the mark off
  // the first.
  EXPECT_FALSE(game.Shows("battery/mark"));
  for (const char* option : {"forward", "autoMove", "sleep", "hideDamage", "touchMove"}) game.Tap(option);
  game.Drag("music", {-600, 0});
  EXPECT_EQ(App::Sound()->GetBgmVolume(), 0);
  game.Back();

  // Closing the window and restarting means that the values below come from storage, not from
  // objects that the window has changed in memory.
  game.Restart();
  auto options = OptionSaveData::Load();
  EXPECT_EQ(options->PerformanceTypeIndex, 1);
  EXPECT_EQ(options->DashTypeIndex, 2);
  EXPECT_EQ(options->MusicVolume, 0);
  EXPECT_TRUE(options->DisableAutoMove && options->IsIgnoreSleep && options->HideDamage);
  // "touchMove" was tapped once like the others but is expected to be off, so it starts out on.
  // HideDamageFlash wasn't tapped and guards against a mix-up with its neighbour HideDamage.
  EXPECT_FALSE(options->TouchMove || options->IsBatterSaveMode || options->HideDamageFlash);
}

TEST(SettingPopup, OptionsOutlastAGameThatIsClosedOverTheOpenWindow) {
  TestGame game;
  game.Open<SettingPopup>(PlaySession::CurrentUser(), false);
  game.Tap("hideDamage");
  // The window isn't closed first, so an option that was saved just on closing would be lost here.
  game.PutAway();
  game.Restart();
  EXPECT_TRUE(OptionSaveData::Load()->HideDamage);
}

TEST(SettingPopup, ACouponPaysOnceEachRefusalHasItsMessageAndANameCostsGems) {
  MainScreen game;
  ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/coupons.json",
                           R"({"WELCOME1":{"Gem":1500},"ANOTHER1":{"Gem":7},"LONGGONE":{"Gem":1,"Until":1000}})"));
  auto user = PlaySession::CurrentUser();
  // Set in both tests that enter a coupon through the window; those that call CouponUseCase
  // directly do without it.
  user->Saved().BestRecordWorld = 2;
  const int32_t gems = user->Gem();
  OpenSettings(game);
  // Return doesn't mean the same for both buttons: it sends a coupon, but for a name it merely
  // ends the line, and the purchase still needs a tap on "pay".
  auto enter = [&](const char* button, const char* line, const std::string& text) {
    game.Tap(button);
    TypeAnew(game, line, text);
    game.Press("Return");
    game.Wait(1.5);
  };
  // The spaces around the code must be trimmed, or the 1500 gems that are checked below wouldn't
  // arrive.
  enter("coupon", "code", " WELCOME1 ");
  game.Wait(1);
  // The number picks the message: a code used twice gives 31 and so the text
  // SYSTEM_ERROR_NETWORK_CODE_31, an unknown one 30, and one whose time is over 33.
  for (auto [code, error] : {std::pair{"WELCOME1", 31}, {"NOTHING1", 30}, {"LONGGONE", 33}}) {
    enter("coupon", "code", code);
    EXPECT_TRUE(game.Shows(Localize::Get(Format("SYSTEM_ERROR_NETWORK_CODE_{0}", error)))) << code;
    game.Tap("ok");
    game.Tap("coupon");
    EXPECT_EQ(game.Find("code")->Get<InputField>()->GetText(), code) << "a slip can be mended";
    game.Tap("close");
  }
  // The second try with the same code and the two bad codes have added nothing to the first 1500.
  // The cloud has to agree, so the reward was uploaded as well as shown.
  EXPECT_EQ(user->Gem(), gems + 1500);
  EXPECT_EQ(FreeGemsInTheCloud(game), user->FreeGem());

  // The name must belong to somebody else before it is asked for, so that the refusal comes from
  // the server after "pay" and not from the input field.
  TakeName(game.Server(), "Rowen");
  enter("rename", "nickname", "Rowen");
  EXPECT_TRUE(game.Shows("pay")) << "who ends a line hasn't looked at the price";
  game.TapAndGo("pay");
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::NICKNAME_DUPLICATION_WRONG)); });
  game.Tap("ok");
  game.Tap("rename");
  game.Type("nickname", "Rowena");
  // Read between the refused name and the accepted one, to show that the refusal was free. The
  // accepted name then costs 1000, which takes the balance from 1500 above the start to 500 above
  // it.
  EXPECT_EQ(user->Gem(), gems + 1500);
  game.TapAndGo("pay");
  game.Wait(1.5);
  EXPECT_EQ(game.TextOf("nick"), "Rowena");
  EXPECT_EQ(user->Gem(), gems + 500);

  App::Device()->SetSessionToken("outdated");  // as after a login elsewhere, of which this device hasn't heard
  enter("coupon", "code", "ANOTHER1");
  // The 7 gems of this coupon must not be credited to a session that has been superseded; closing
  // the message leads to the title instead.
  EXPECT_EQ(user->Gem(), gems + 500);
  game.Tap("ok");
  WaitForTitle(game);
}

TEST(SettingPopup, AKillWhileACouponIsRedeemedNeitherLosesItsGemsNorDoublesThem) {
  MainScreen game;
  ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/coupons.json",
                           R"({"C0":{"Gem":100},"C1":{"Gem":100},"C2":{"Gem":100},"C3":{"Gem":100}})"));
  // The kill comes after 0, 1, 2 and 3 frames, to hit the redemption before, during and after its
  // steps. A fresh code for each pass keeps an earlier redemption from hiding a loss.
  for (int32_t frames = 0; frames < 4; ++frames) {
    SCOPED_TRACE(frames);
    const int32_t gems = PlaySession::CurrentUser()->Gem();
    // Started without being awaited, because the restart has to cut into it.
    New<CouponUseCase>()->RedeemAsync(Format("C{0}", frames)).Forget();
    game.Wait(frames * Engine::StepSeconds);
    game.Restart();
    EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems + 100);
    // The first restart shows that the gems weren't lost. The second shows that the claim was
    // closed when it was paid, since a claim left open would add another 100.
    game.Restart();
    EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems + 100);
  }
}

TEST(SettingPopup, ACouponWhoseAnswerWasLostIsPaidWhereItIsEnteredAgain) {
  MainScreen game;
  ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/coupons.json", R"({"ONCEMORE":{"Gem":100}})"));
  // Stands for a redemption whose answer didn't arrive: the claim is on record but nothing has
  // been credited. The code is entered below in mixed case and must still be matched with this
  // claim, giving one reward and not two.
  ASSERT_TRUE(OpenClaim::NoteNow(OpenClaim::Coupon, "5 ONCEMORE"));
  const int32_t gems = PlaySession::CurrentUser()->Gem();
  EXPECT_EQ(game.Await(New<CouponUseCase>()->RedeemAsync("OnceMore")).size(), 1) << "what is shown to the player";
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems + 100);
}

TEST(SettingPopup, OffersNoLinkWhereItWouldOpenTheAccountNowhereElse) {
  MainScreen game;
  for (bool opensElsewhere : {true, false}) {
    // The replacement keeps its account in a keychain inside the game's own folder, which other
    // devices don't share. It isn't undone within the loop, so the case with the normal account
    // has to come first.
    if (!opensElsewhere)
      App::Platform().DeviceAccount = New<DeviceAccount>(New<Keychain>(Files::HomeFolder() + "/own"));
    OpenSettings(game);
    EXPECT_EQ(game.Shows("link"), opensElsewhere);
    game.Back();
  }
}

TEST(SettingPopup, CouponsWhoseAnswersWereLostArePaidUnderTheirOwnNamesBeforeAnotherOne) {
  MainScreen game;
  ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/coupons.json",
                           R"({"FIRST":{"Gem":100},"SECOND":{"Gem":20},"THIRD":{"Gem":3}})"));
  App::Device()->Initialize(App::Firebase()->Database());
  const int32_t gems = PlaySession::CurrentUser()->Gem();
  auto redeeming = New<CouponUseCase>()->RedeemAsync("FIRST");
  // Comes after the request has started but before its answer is awaited. The answer then finds a
  // device that is no longer in charge, so nothing may be paid out and the claim has to stay open.
  App::Device()->ReleaseEvent();  // another one has taken over
  EXPECT_TRUE(game.Await(redeeming).empty());
  EXPECT_TRUE(game.Await(New<CouponUseCase>()->RedeemAsync("SECOND")).empty());
  // With the device in charge again, the third coupon first settles the two open claims. The
  // joined string checks order, code and amount together: 100, 20 and 3, which is the 123 expected
  // after the restart.
  App::Device()->Initialize(App::Firebase()->Database());
  std::string paid;
  for (auto& [code, reward] : game.Await(New<CouponUseCase>()->RedeemAsync("THIRD")))
    paid += Format("{0} {1} ", code, reward->ItemValue());
  EXPECT_EQ(paid, "FIRST 100 SECOND 20 THIRD 3 ");
  game.Restart();
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems + 123);
  game.TakeErrors();
}

TEST(SettingPopup, WhoCannotUseACouponBehindAnEarlierOneHearsWhy) {
  MainScreen game;
  ASSERT_TRUE(OpenClaim::NoteNow(OpenClaim::Coupon, "5 FIRST"));
  App::Device()->SetSessionToken("outdated");  // as after a login elsewhere, of which this device hasn't heard
  EXPECT_TRUE(game.Await(New<CouponUseCase>()->RedeemAsync("SECOND")).empty());
  // An empty result by itself would tell the player nothing. The message must appear even though
  // the session is refused while there is still an earlier claim, and its "ok" must lead to the
  // title.
  game.Wait(1.5);
  game.Tap("ok");
  WaitForTitle(game);
}

TEST(SettingPopup, ALongMessageThatWasTakenForACouponIsForgotten) {
  MainScreen game;
  // Open claims are taken up again at a start. One that can't be a coupon has to be dropped there,
  // or it would stand before the coupons that come after it.
  ASSERT_TRUE(OpenClaim::NoteNow(OpenClaim::Coupon, "5 " + std::string(300, 'A')));
  game.Restart();
  EXPECT_EQ(OpenClaim::Find(OpenClaim::Coupon), "");
}

TEST(SettingPopup, AMessageThatIsPastedForACouponKeepsNoLaterOneFromBeingPaid) {
  MainScreen game;
  ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/coupons.json", R"({"WELCOME1":{"Gem":100}})"));
  const int32_t gems = PlaySession::CurrentUser()->Gem();
  PlaySession::CurrentUser()->Saved().BestRecordWorld = 2;
  OpenSettings(game);
  // The order is the point: the 300 letters come first, so a claim left behind by them would block
  // the real coupon. That one is typed in full-width characters and must be read as WELCOME1.
  for (const std::string& code : {std::string(300, 'A'), std::string("ＷＥＬＣＯＭＥ１")}) {
    game.Tap("coupon");
    TypeAnew(game, "code", code);
    game.Press("Return");
    game.Wait(1.5);
    // Just the long text is answered with a message. The full-width code doesn't begin with a
    // plain "A", so its pass skips this tap.
    if (code.starts_with("A")) game.Tap("ok");
  }
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems + 100);
}

TEST(SettingPopup, AMistakeInTheListOfCouponsKeepsNobodyFromPlaying) {
  // Two kinds of mistake: the first list is valid JSON but names a reward other than gems, the
  // second lacks its closing brace and can't be parsed at all.
  for (const char* coupons : {R"({"EMPTY":{"Coin":100}})", R"({"EMPTY":{"Gem":100})"}) {
    SCOPED_TRACE(coupons);
    MainScreen game;
    ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/coupons.json", coupons));
    // The open claim makes the game look the code up at login, which is where the bad list would
    // do its harm.
    ASSERT_TRUE(OpenClaim::NoteNow(OpenClaim::Coupon, "5 EMPTY"));
    game.Restart();
    game.Wait(3);
    EXPECT_FALSE(game.Shows("ok")) << "an error that leads back to the title, at each login";
    EXPECT_EQ(OpenClaim::Find(OpenClaim::Coupon), "");
    game.TakeErrors();
  }
}

TEST(SettingPopup, ACouponThatIsAnsweredWhenAnotherDeviceHasTakenOverIsPaidAtTheNextLogin) {
  MainScreen game;
  ASSERT_TRUE(Files::Write(Files::HomeFolder() + "/server/coupons.json", R"({"LATECOMER":{"Gem":100}})"));
  App::Device()->Initialize(App::Firebase()->Database());
  const int32_t gems = PlaySession::CurrentUser()->Gem();
  auto redeeming = New<CouponUseCase>()->RedeemAsync("LATECOMER");
  App::Device()->ReleaseEvent();
  EXPECT_TRUE(game.Await(redeeming).empty());
  // Nothing may be credited on a device that has lost its session; the gems have to wait for the
  // login below.
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems);
  game.Restart();
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems + 100);
}

TEST(SettingPopup, ANameOfWhichOnlyTheServerHasHeardIsBoughtAtTheNextStartOrGivenBack) {
  // A rename costs 1000. Who still has 1500 pays at the next start and keeps the new name with 500
  // left. Who is down to 500 can't pay and gets the old name back. If somebody has taken the old
  // name meanwhile, the player keeps the new one and the 500.
  for (auto [areGemsSpent, isOldNameTaken] : {std::pair(false, false), {true, false}, {true, true}}) {
    SCOPED_TRACE(isOldNameTaken);
    MainScreen game;
    const auto user = PlaySession::CurrentUser();
    // Brings the balance to exactly the given number and saves it for the restart. With 2000 gems
    // and a target of 1500, spent is 500 and is removed; with 300 it is -1200, so 1200 are added.
    auto keepGems = [&](int32_t gems) {
      const int32_t spent = user->Gem() - gems;
      spent < 0 ? user->AddGem(-spent, true) : user->RemoveGem(spent);
      New<UserDataUseCase>()->Update(user);
      New<RepositoryStoreLocal>()->UpdateWithSave();
    };
    const std::string old = user->NickName(), nick = areGemsSpent && !isOldNameTaken ? old : "Rowena";
    keepGems(1500);
    OpenSettings(game);
    game.Tap("rename");
    game.Type("nickname", "Rowena");
    // The request gets through and the server renames the player, but the game doesn't hear of it.
    // The question about a retry marks the moment at which both sides disagree.
    Network::SetSignal(Network::Signal::LosesAnswers);
    game.TapAndGo("pay");
    game.WaitUntil([&] { return game.Shows(Localize::Get("AskNetworkRetry")); });
    Network::SetSignal(Network::Signal::Good);
    if (areGemsSpent) keepGems(500);
    // Possible just now: until the server has carried out the rename, the old name is still in use
    // and would be refused to another player.
    if (isOldNameTaken) TakeName(game.Server(), old);
    // The second start shows that the matter was closed by the first. A charge or a rename that
    // ran again would change the gems or the name.
    for (int starts = 0; starts < 2; ++starts) {
      game.Restart();
      EXPECT_EQ(PlaySession::CurrentUser()->NickName(), nick);
      EXPECT_EQ(PlaySession::CurrentUser()->Gem(), 500);
      EXPECT_EQ(game.Await(New<DB_UserDataUseCase>()->GetServerAccounts()).First().Nick, nick) << "on the server";
    }
    game.TakeErrors();
  }
}

TEST(SettingPopup, WhoGivesUpOnANameKeepsTheOldOneAndItsPrice) {
  using Signal = Network::Signal;
  // Covers a network that is silent and one that loses answers. The last case goes without a
  // restart, so the running game has to put the name right by itself within the minute it is
  // given.
  for (auto [signal, restarts] :
       {std::pair{Signal::Silent, true}, {Signal::LosesAnswers, true}, {Signal::LosesAnswers, false}}) {
    MainScreen game;
    const auto user = PlaySession::CurrentUser();
    const std::string old = user->NickName();
    // Enough to pay for the name, so it is the "no" that brings the old one back and not a lack of
    // gems. Both saves are needed for the balance to outlast the restart.
    user->AddGem(1500, false);
    const int32_t gems = user->Gem();
    New<UserDataUseCase>()->Update(user);
    New<RepositoryStoreLocal>()->UpdateWithSave();
    OpenSettings(game);
    game.Tap("rename");
    game.Type("nickname", "Rowena");
    Network::SetSignal(signal);
    game.TapAndGo("pay");
    game.WaitUntil([&] { return game.Shows(Localize::Get("AskNetworkRetry")); }, 60, "the question");
    game.TapAndGo("no");
    game.Wait(1);
    // The connection has to be back before the restart or the wait, because the old name must be
    // restored on the server too.
    Network::SetSignal(Network::Signal::Good);
    if (restarts) {
      game.Restart();
    } else {
      game.Wait(60);
    }
    EXPECT_EQ(PlaySession::CurrentUser()->NickName(), old);
    EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems);
    EXPECT_EQ(game.Await(New<DB_UserDataUseCase>()->GetServerAccounts()).First().Nick, old) << "on the server";
    game.TakeErrors();
  }
}

TEST(SettingPopup, ANameThatTheServerRefusesWithAnErrorCostsNothingAndIsNotAskedForAgain) {
  MainScreen game;
  const std::string old = PlaySession::CurrentUser()->NickName(), file = Files::HomeFolder() + "/server/settings.json";
  const JsonValue settings = JsonValue::Read(*Content::Read("Service/Settings.json"));
  PlaySession::CurrentUser()->AddGem(1500, false);
  const int32_t gems = PlaySession::CurrentUser()->Gem();
  New<UserDataUseCase>()->Update(PlaySession::CurrentUser());
  New<RepositoryStoreLocal>()->UpdateWithSave();
  OpenSettings(game);
  JsonValue closed = settings;
  // With an empty list of servers the rename ends in an error rather than in a plain answer such
  // as "name taken".
  closed.Ensure("ServerLive").Ensure("Servers") = JsonValue(JsonValue::List{});
  ASSERT_TRUE(Files::Write(file, closed.Write()));
  game.Wait(1.5);  // the server looks once a second
  game.Tap("rename");
  game.Type("nickname", "Rowena");
  game.TapAndGo("pay");
  game.WaitUntil([&] { return game.Shows("ok"); });
  // Repaired before the restart on purpose: a rename that was still pending would now succeed. The
  // old name and full balance below therefore show that it was dropped.
  ASSERT_TRUE(Files::Write(file, settings.Write()));
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems);

  game.Restart();
  EXPECT_EQ(PlaySession::CurrentUser()->NickName(), old);
  EXPECT_EQ(PlaySession::CurrentUser()->Gem(), gems);
}

TEST(SettingPopup, TheNameThatThePlayerHasAlreadyCostsNothing) {
  MainScreen game;
  const auto user = PlaySession::CurrentUser();
  user->AddGem(1500, false);
  const int32_t gems = user->Gem();
  OpenSettings(game);
  game.Tap("rename");
  game.Type("nickname", user->NickName());
  // The player can afford the price, so an unchanged balance means that the purchase was
  // recognised as needless.
  game.TapAndGo("pay");
  game.Wait(1.5);
  EXPECT_EQ(user->Gem(), gems);
}

TEST(SettingPopup, SavingByHandWritesTheCloudAndABackupOnceAMinute) {
  MainScreen game;
  OpenSettings(game);
  PlaySession::CurrentUser()->Saved().FreeGem = 4321;
  game.Tap("save");
  game.Wait(1);
  EXPECT_EQ(FreeGemsInTheCloud(game), 4321);
  auto database = App::Firebase()->Database();
  auto backups = database->GetCollection(DB_UserDataUseCase::CollectionBackup);
  // The backup is a separate collection with the account's id as key, so the uploaded save alone
  // doesn't prove that it was written.
  EXPECT_TRUE(game.Await(database->ReadAsync(backups.Child(UserAccount::Load()->Uid))).Exists());
  EXPECT_TRUE(game.Shows("Your game is saved."));
  game.Tap("ok");

  // This second save falls within the same minute. The 1 must not reach the cloud, which still
  // holds 4321.
  PlaySession::CurrentUser()->Saved().FreeGem = 1;
  game.Tap("save");
  game.Tap("ok");
  EXPECT_EQ(FreeGemsInTheCloud(game), 4321);
}

TEST(SettingPopup, TheLanguageCanBeChangedAtTheTitle) {
  TestGame game({.Start = Starts::Title});
  WaitForTitle(game);
  for (const char* button : {"setting", "language", "日本語", "yes"}) game.Tap(button);
  // The old title is still up right after "yes" and would satisfy the wait below. These two
  // seconds let it go first.
  game.Wait(2);
  WaitForTitle(game);
  // Must hold before the labels are searched, as the search finds nothing while the language is
  // English.
  ASSERT_EQ(Localize::Language(), E_Language::Jpn);
  EXPECT_EQ(EnglishLabels(), std::vector<std::string>());
}

TEST(SettingPopup, AnotherLanguageLeavesNoOldTextAndAClearedCacheLosesNothing) {
  MainScreen game;
  const std::string openId = PlaySession::CurrentUser()->OpenId();
  PlaySession::CurrentUser()->Saved().FreeGem = 4321;
  OpenSettings(game);
  game.Tap("language");
  game.Tap("한국어");
  game.Tap("yes");
  WaitForTitle(game);
  ASSERT_EQ(Localize::Language(), E_Language::Kor);
  EXPECT_EQ(EnglishLabels(), std::vector<std::string>());
  ComeBack(game);
  EXPECT_EQ(EnglishLabels(), std::vector<std::string>());
  game.Ui().ShowScreenSaver(0);  // which has lived through the change
  game.Wait(1);
  EXPECT_EQ(EnglishLabels(), std::vector<std::string>());
  game.Ui().HideScreenSaver();
  game.Wait(1);

  // A file that no part of the game knows. Its absence later proves that the cache was really
  // emptied, while the account and the 4321 gems have to survive the same clearing.
  const std::string stray = Files::DataFolder() + "/stray";
  ASSERT_TRUE(Files::Write(stray, "x"));
  OpenSettings(game);
  game.Tap("cache");
  game.Tap("yes");
  WaitForTitle(game);
  MasterLoader::ClearCacheAll();  // as where the cache is cleared before much has been read
  game.Tap("setting");
  // The id must still be shown at the title, before a new login could have fetched it again.
  EXPECT_EQ(game.TextOf("uid"), openId);
  game.Back();
  ComeBack(game);
  EXPECT_FALSE(Files::Exists(stray));
  game.Restart();
  EXPECT_EQ(PlaySession::CurrentUser()->OpenId(), openId);
  EXPECT_EQ(PlaySession::CurrentUser()->FreeGem(), 4321);
}

TEST(SettingPopup, WhateverEndsAFightByItSaysSo) {
  BattleGame game(Starts::FirstWorldBattle);
  auto window = game.Open<SettingPopup>(PlaySession::CurrentUser(), false);
  BattleFlow::Current()->Scenes().MoveToSceneForBossStage(0, false).Forget();  // as the automatic battle does
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage); }, 20, "the boss's stage");
  // Pairs each question with the taps that lead to it. During the boss fight each has to be
  // followed by a second line that warns of the fight's end.
  const std::pair<E_Localize, std::vector<std::string>> ways[] = {{E_Localize::ASK_CHANGE_LANG, {"language", "日本語"}},
                                                                  {E_Localize::AskCacheClear, {"cache"}},
                                                                  {E_Localize::AskTitle, {"restart"}}};
  for (auto& [question, taps] : ways) {
    SCOPED_TRACE(taps.front());
    for (auto& button : taps) game.Tap(button);
    EXPECT_TRUE(game.Shows(Localize::Get(question) + "\n" + Localize::Get("AskTitleInBattle")));
    game.Tap("no");
  }
  // From here on leaving costs the player nothing, so the same button must ask its plain question
  // without the warning.
  game.Battle().Enter(BattlePhase::Ending);  // its result is settled on the way out
  game.Tap("restart");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::AskTitle)));
  game.Tap("no");
  // Declining the questions must leave the settings window itself open.
  EXPECT_FALSE(window.Answer.IsDone());
}

TEST(SettingPopup, TheDataResetEndsALinkedAccountWithItsOpenPurchaseAndKeepsTheOptions) {
  MainScreen game(BattleWithDataReset);
  const std::string uid = UserAccount::Instance()->Uid;
  OpenSettings(game);
  LinkTheAccount(game);
  const Ref<StoreProduct> product = App::Platform().Store->Products().at(0);
  App::Platform().Store->Purchase(product);
  game.WaitUntil([] { return bool(Scenes::FindFirst<DeviceSheet>()); });
  Scenes::FindFirst<DeviceSheet>()->GetNode().Find("buy")->Get<Button>()->Click();
  // The purchase is paid for but not yet handed over. The reset has to clear this receipt, or it
  // could be claimed by the next player on the device.
  game.WaitUntil([&] { return product->HasReceipt; });
  game.Tap("hideDamage");
  for (const char* button : {"reset", "yes", "yes"}) game.Tap(button);
  WaitForTitle(game);
  EXPECT_FALSE(App::Firebase()->Auth()->IsSignIn());
  EXPECT_FALSE(RepositoryStoreLocal::IsExist());
  EXPECT_TRUE(OptionSaveData::Load()->HideDamage);
  EXPECT_FALSE(product->HasReceipt);

  // The same address signs in again after the reset. Being asked for a name, and getting another
  // id, shows that the old account is gone and not merely signed out.
  game.Tap("google");
  game.WaitUntil([&] { return game.Shows("nickname"); }, 60, "the question for a name");
  EXPECT_NE(UserAccount::Load()->Uid, uid);
}

TEST(SettingPopup, AnAccountWhoseResetWasBrokenOffCanBeEnteredAndIsNotSweptAway) {
  MainScreen game;
  // Looks up the mark that a requested reset leaves under the account's id. The id is loaded at
  // each call, so the second check applies to the account that is in use after the restart.
  auto wish = [&] {
    auto database = App::Firebase()->Database();
    return game.Await(database->ReadAsync(database->Root().Child("reset_user").Child(UserAccount::Load()->Uid)))
        .Exists();
  };
  game.Skip(TimeSpan::FromMinutes(20));  // the service wants a fresh session
  ASSERT_TRUE(game.Await(New<DB_UserDataUseCase>()->DataResetAsync()));
  ASSERT_TRUE(wish());
  // The reset was asked for but the player comes back instead. Entering the account has to
  // withdraw the mark.
  game.Restart();
  EXPECT_FALSE(wish());
}

TEST(SettingPopup, ALinkedAccountGoesOnWithAllItHadOnADeviceThatHoldsNothing) {
  MainScreen game;
  const std::string uid = UserAccount::Instance()->Uid;
  PlaySession::CurrentUser()->Saved().FreeGem = 4321;
  OpenSettings(game);
  LinkTheAccount(game);
  EXPECT_EQ(FreeGemsInTheCloud(game), 4321);
  for (const char* button : {"restart", "yes"}) game.Tap(button);
  WaitForTitle(game);
  // Both sign-ins and the local saves are removed, so that id and gems can come back from the
  // cloud alone.
  App::Firebase()->Auth()->SignOut();
  App::Platform().DeviceAccount->SignOut();
  SaveDataManager::DeleteAll();

  game.Restart({}, Starts::Title);
  game.Wait(1);
  game.TapAndGo("google");
  Starts::GiveAccount(game, "ann@example.org", "her password");
  Starts::WaitForBattle(game);
  EXPECT_EQ(UserAccount::Instance()->Uid, uid);
  EXPECT_EQ(PlaySession::CurrentUser()->FreeGem(), 4321);
}

TEST(SettingPopup, WhoLinksAtTheTitleHasAllInTheCloudThatThisDeviceHas) {
  MainScreen game;
  PlaySession::CurrentUser()->Saved().FreeGem = 4321;
  // Puts the gems in the local save without sending them to the cloud, so that it is the link at
  // the title that has to upload them.
  game.Battle().SaveRepositoryWithoutServer();
  game.Restart({}, Starts::Title);
  game.Wait(1);
  game.Tap("setting");
  LinkTheAccount(game);
  EXPECT_EQ(FreeGemsInTheCloud(game), 4321);
}

/// At the title, until the question for a name.
void GiveNewAddress(Driver& game) {
  // Used as a start routine. It leaves the address registered but without a player, which is the
  // state that the next two tests abandon.
  Starts::Title(game);
  game.Wait(1);
  game.TapAndGo("google");
  Starts::GiveAccount(game, "ann@example.org", "her password");
  game.WaitUntil([&] { return game.Shows("nickname"); }, 60, "the question for a name");
}

TEST(SettingPopup, AGuestLinksAnAddressThatTheyHaveGivenAtTheTitleWithoutGoingOn) {
  constexpr double tooLongForTheService = 400;
  // Three ways to leave the nameless account: at once, after a wait of 400 seconds, and after a
  // restart in which the question for a name comes up again.
  for (const auto& [waits, isKilled] : {std::pair{0.0, false}, {tooLongForTheService, false}, {0.0, true}}) {
    SCOPED_TRACE(isKilled ? "killed" : waits > 0 ? "slow" : "quick");
    TestGame game({.Start = GiveNewAddress});
    if (isKilled) {
      game.Restart({}, [](Driver& driver) {
        // "start" replaces "google" here, since the sign-in has outlasted the kill and leads
        // straight back to the question.
        Starts::Title(driver);
        driver.Wait(1);
        driver.TapAndGo("start");
        driver.WaitUntil([&] { return driver.Shows("nickname"); }, 60, "the question again");
      });
    }
    game.Wait(waits);
    // Giving up must free the address. Otherwise the guest's link further down would find it taken
    // by an account without a player.
    game.TapAndGo("close");
    WaitForTitle(game);
    game.Wait(1);
    Starts::SignUp(game, "Guest");
    Starts::WaitForBattle(game);
    PlaySession::CurrentUser()->Saved().FreeGem = 4321;
    OpenSettings(game);
    LinkTheAccount(game);
    EXPECT_EQ(FreeGemsInTheCloud(game), 4321);
  }
}

TEST(SettingPopup, AnAccountThatAnotherDeviceHasNamedMeanwhileIsKept) {
  TestGame game({.Start = GiveNewAddress});
  Client tablet(game.Server());
  // The same address and password that the start routine has given, so the tablet enters the very
  // account that waits for a name on this device.
  const char* proof = R"({"email":"ann@example.org","password":"her password","returnSecureToken":true})";
  const auto ann = ServicesFixture::PlayerOf(tablet.Ask("POST", "/auth/accounts:signInWithPassword", proof));
  const JsonValue player =
      JsonValue::Members{{"Nick", "Annie"}, {"Device", "tablet"}, {"Common", JsonValue::Members{{"Server", 1}}}};
  EXPECT_EQ(tablet.Ask("POST", "/game/live_qv/create", player.Write(), ann.Header()).Status, 200);
  game.TapAndGo("close");
  game.Wait(3);
  // Closing the question normally discards the nameless account. Here it has got a player from
  // elsewhere, and the same id at a new sign-in shows that it wasn't removed.
  EXPECT_EQ(ServicesFixture::PlayerOf(tablet.Ask("POST", "/auth/accounts:signInWithPassword", proof)).Uid, ann.Uid);
}

TEST(SettingPopup, AGuestCanGoOnWithTheAccountThatAnotherDeviceHasLinked) {
  MainScreen game;
  const std::string uid = UserAccount::Instance()->Uid;
  PlaySession::CurrentUser()->Saved().FreeGem = 4321;
  OpenSettings(game);
  LinkTheAccount(game);
  game.PutAway();
  game.TakeDevice("tablet");
  // The second device begins as a guest with progress of its own, so there is something to lose
  // and the link has to ask first.
  game.Restart({}, [](Driver& driver) {
    Starts::Title(driver);
    Starts::SignUp(driver, "Guest");
    Starts::Become(E_SamplePlayer::FirstWorld);
    Starts::WaitForBattle(driver);
  });
  OpenSettings(game);
  const std::string guest = UserAccount::Instance()->Uid;
  auto link = [&](const char* password, const char* answer) {
    game.Tap("link");
    game.Tap(Localize::Get(E_Localize::GooglePlay));
    Starts::GiveAccount(game, "ann@example.org", password);
    game.WaitUntil([&] { return game.Shows(Localize::Get("AskLinkedProgress")); }, 10, "the question");
    game.Tap(answer);
  };
  link("her password", "no");
  // The question comes before the password is found to be wrong. The guest must therefore stay
  // signed in until the other account has really been entered.
  link("no password of hers", "yes");
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::ErrorPlatformLogin)); }, 10, "the refusal");
  game.Tap("ok");
  EXPECT_EQ(App::Firebase()->Auth()->CurrentUser()->Id, guest);

  link("her password", "yes");
  WaitForTitle(game);
  EXPECT_FALSE(game.Shows("guest")) << "it would begin with yet another player";
  game.TapAndGo("start");
  Starts::WaitForBattle(game);
  // The guest's id and progress have been replaced by those of the linked account.
  EXPECT_EQ(UserAccount::Instance()->Uid, uid);
  EXPECT_EQ(PlaySession::CurrentUser()->FreeGem(), 4321);
}

TEST(LogPopup, FiltersLeadBackToTheEntryAndAnothersCloudLogStaysShut) {
  TestGame game;
  auto log = New<UserLogUseCase>();
  for (auto event : {E_LogEvent::Coupon, E_LogEvent::Gift, E_LogEvent::Coupon})
    log->GetItem(event, New<DataRewardItem>(E_ItemType::Gem, 5));
  auto store = New<RepositoryLogStore>();
  store->Set(App::LogRepository());
  auto viewer = game.Open<LogPopup>("somebodyElse", store->GetAll(), -1);
  auto list = viewer->GetNode().GetBelow<ScAdminLogListView>();
  // Taken before filtering, to tell later whether the full list is back.
  const int32_t all = list->Count();

  game.Await(viewer->Filter(E_LogEvent::Gift, store->GetAll()));
  ASSERT_EQ(list->Count(), 1);
  // Kept before the list is refilled, so that the entry can be recognised by its data and not by
  // its row number.
  auto gift = list->DataList()[0].Data;
  game.Tap("cloud");
  // The log belongs to somebody else, so the tap on "cloud" must not load anything into the list;
  // the one filtered row stays.
  EXPECT_EQ(list->Count(), 1);
  game.Tap("log/row");
  game.Tap("yes");
  EXPECT_EQ(list->Count(), all);
  // Checks both sides: the chosen entry is selected, and the other rows aren't.
  for (auto& row : list->DataList()) EXPECT_EQ(row.Selected, row.Data == gift);
  game.Back();
  EXPECT_TRUE(game.Shows("cloud"));
}
