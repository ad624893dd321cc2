/*
 * Runs real services in a temporary folder, sets their data back to an earlier copy and checks
 * that players lose neither account, name, purchases nor raid points. A test brings the game to
 * some state, calls BackUp, goes on playing and calls Restore, after which the server has
 * forgotten all that happened in between. What it forgot has to come back from the device.
 * TakeDevice switches between devices, so that two saves of one account can compete. The game is
 * put away before the device changes.
 */
#include <filesystem>

#include "Folder.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/data/raid/DataRaidRoom.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/data/social/DataChat.h"
#include "domain/rules/pay/NickChangeUseCase.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/net/Network.h"
#include "master/define/ItemEnums.h"
#include "services/Services.h"
#include "ui/modes/ModeGame.h"

namespace {
/// The real game, whose operator sets the server back to a copy of its data.
struct RestoredServer : testing::Test {
  // The order of the members matters: the options need the folder, the server the options and the
  // address the server. They go in reverse, so the server ends before its folder.
  Folder folder;
  Services::Options options{.DataFolder = folder / "server"};
  std::optional<Services> server{options};
  const std::string address = server->Address();

  void Start() {
    // The first server may choose its port; later ones must take the same, or the game would not
    // find them again. The last colon counts, as there may be one earlier in the address: one that
    // ends in ":4711" gives 4711.
    options.Port = uint16_t(std::stoi(address.substr(address.rfind(':') + 1)));
    server.emplace(options);
  }
  void Copy(const char* from, const char* to) {
    // The server has to be down while its files are copied, so that they don't change midway. The
    // target is removed first, or files made since would survive a Restore. Each call therefore
    // also means a short outage for an open game.
    server.reset();
    std::filesystem::remove_all(folder / to);
    std::filesystem::copy(folder / from, folder / to, std::filesystem::copy_options::recursive);
    Start();
  }
  void BackUp() { Copy("server", "copy"); }
  void Restore() { Copy("copy", "server"); }

  /// Or confirms that it is another device's.
  static void ChooseSave(Driver& title, const char* answer) {
    // "yes" takes the save of this device and "no" the other one, while "ok" answers a window that
    // leaves no choice. The question comes after the start, so the button is waited for.
    Starts::Title(title);
    title.TapAndGo("start");
    title.WaitUntil([&] { return title.Shows(answer); }, 20, "the question for the save");
    title.TapAndGo(answer);
    Starts::WaitForBattle(title);
  }
  static void ChooseSaveOfThisDevice(Driver& title) { ChooseSave(title, "yes"); }
};
}  // namespace

TEST_F(RestoredServer, AGuestWithoutANameEndsNoAccountThatWasGivenWhileTheServerWasAway) {
  BattleGame game(Starts::NewBattle, address);
  game.PassTutorial();
  game.LinkAccount();
  game.PutAway();
  // Read before the tablet is taken, whose own storage doesn't know this account yet.
  const std::string uid = UserAccount::Load()->Uid;
  game.TakeDevice("tablet");
  game.Restart({}, Starts::Title);
  const auto signIn = [&] {
    game.Wait(1);
    game.TapAndGo("google");
    Starts::GiveAccount(game, "ann@example.org", "her password");
  };
  // The sign-in fails because the server is away, not because the account is unknown. The player
  // then begins as a guest but closes the question for a name, so the guest account stays
  // unfinished.
  server.reset();
  signIn();
  game.WaitUntil([&] { return game.Shows("ok"); }, 60, "the refusal");
  Start();
  game.Tap("ok");
  for (const char* button : {"guest", "yes"}) game.TapAndGo(button);
  game.WaitUntil([&] { return game.Shows("nickname"); }, 60, "the question for a name");
  game.TapAndGo("close");
  game.Wait(5);
  // The second sign-in comes from that nameless guest. It must lead to the linked account of the
  // first device.
  signIn();
  Starts::WaitForBattle(game);
  EXPECT_EQ(UserAccount::Load()->Uid, uid);
}

TEST_F(RestoredServer, AGuestWhoHasLinkedSinceGoesOnByThatAccountUnderTheOldName) {
  BattleGame game(Starts::NewBattle, address);
  game.PassTutorial();
  // Copied before the link, so the restored server knows the guest but nothing of the linked
  // account.
  BackUp();
  // BackUp has restarted the server under the open game, which gets a moment before it needs it
  // again.
  game.Wait(3);
  game.LinkAccount();
  game.PutAway();
  const std::string uid = UserAccount::Load()->Uid;
  Restore();
  game.Restart({}, Starts::Title);
  game.TapAndGo("google");
  Starts::WaitForBattle(game);
  EXPECT_EQ(UserAccount::Load()->Uid, uid);
  EXPECT_EQ(game.User().NickName(), "Tester");
  EXPECT_TRUE(App::Firebase()->Auth()->IsPlatformLink());
  game.PutAway();
  game.TakeDevice("tablet");
  // The tablet has nothing of its own to offer, so the same Uid proves that the server has learned
  // of the link again.
  game.Restart({}, BattleGame::SignIn);
  EXPECT_EQ(UserAccount::Load()->Uid, uid) << "on the player's other device";
}

TEST_F(RestoredServer, ANameThatWasPaidForStaysWithTheSaveThatThePlayerChoosesAmongTwoDevices) {
  BattleGame game(Starts::NewBattle, address);
  game.PassTutorial();
  game.User().AddGem(1500, false);
  game.LinkAccount();
  // Puts the gems into the cloud before the copy is made. The copy thus holds the full sum and the
  // old name, and the change for 1000 gems happens after it.
  game.Await(game.Battle().SaveToCloud());
  const int32_t gems = game.User().Gem();
  BackUp();
  game.Wait(3);
  auto change = New<NickChangeUseCase>();
  ASSERT_TRUE(game.Await(change->AskAsync(game.User().NickName(), "Wilma", 1000)));
  ASSERT_TRUE(game.Await(change->TakeAsync("Wilma", 1000)));
  game.Wait(90);
  game.PutAway();
  Restore();
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  // The tablet gets what the restored server has, hence the old name. By playing on there it makes
  // a second save that competes with the first.
  EXPECT_EQ(game.User().NickName(), "Tester");
  game.Wait(10);
  game.PutAway();

  game.TakeDevice("");
  game.Restart({}, ChooseSaveOfThisDevice);
  // Exactly one payment of 1000 is missing: the name comes back with the chosen save and is
  // neither refunded nor charged again.
  EXPECT_EQ(game.User().Gem(), gems - 1000);
  EXPECT_EQ(game.User().NickName(), "Wilma");
}

TEST_F(RestoredServer, AChoiceOfTheSaveWithLessPlayThatItHasForgottenIsOfferedAgain) {
  BattleGame game(Starts::NewBattle, address);
  game.PassTutorial();
  game.LinkAccount();
  game.Await(game.Battle().SaveToCloud());
  // Keeps the next 20 seconds of play on this device. The tablet then plays 120 seconds from the
  // cloud's save, so this device has the save with less play.
  Network::SetSignal(Network::Signal::None);
  game.Wait(20);
  game.PutAway();
  Network::SetSignal(Network::Signal::Good);
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  game.Wait(120);
  game.PutAway();
  // Made before the player chooses, so Restore wipes out the choice while both devices keep their
  // saves.
  BackUp();

  game.TakeDevice("");
  game.Restart({}, ChooseSaveOfThisDevice);
  game.User().AddGem(100, false);
  const int32_t gems = game.User().Gem();
  game.PutAway();
  Restore();
  game.TakeDevice("tablet");
  game.Restart({}, Starts::NewBattle);
  game.PutAway();
  game.TakeDevice("");
  game.Restart({}, ChooseSaveOfThisDevice);
  // The 100 gems were added after the first choice, so they prove that the save offered again is
  // the newest of this device and not the one in the copy.
  EXPECT_EQ(game.User().Gem(), gems);
}

TEST_F(RestoredServer, WhatWasPaidForOnTheSaveThatThePlayerHasNotChosenIsGivenOnceMore) {
  BattleGame game(Starts::NewBattle, address);
  game.PassTutorial();
  game.LinkAccount();
  game.Await(game.Battle().SaveToCloud());
  Network::SetSignal(Network::Signal::None);
  game.Wait(30);
  // Delivered without network, so the purchase is at first part of this device's save alone.
  PurchaseDelivery::Give(New<DataShop>(3001)->PurchaseKey(), "paid", false);
  const int64_t paid = game.User().PayGem();
  game.PutAway();
  Network::SetSignal(Network::Signal::Good);
  game.TakeDevice("tablet");
  game.Restart({}, BattleGame::SignIn);
  game.Wait(30);
  game.PutAway();
  BackUp();
  game.TakeDevice("");
  // Takes the tablet's save, which never held the purchase. The paid gems have to be carried over
  // to it.
  game.Restart({}, [](Driver& title) { ChooseSave(title, "no"); });
  EXPECT_EQ(game.User().PayGem(), paid);
  game.PutAway();
  Restore();
  game.TakeDevice("tablet");
  game.Restart({}, Starts::NewBattle);
  game.Wait(20);
  game.PutAway();
  game.TakeDevice("");
  // The restored server has forgotten the first transfer. The sum must be the same as before: less
  // would mean a lost purchase, more a second delivery.
  game.Restart({}, [](Driver& title) { ChooseSave(title, "ok"); });
  EXPECT_EQ(game.User().PayGem(), paid);
}

TEST_F(RestoredServer, AGameThatStaysOpenBringsTheWholeSaveBackAndNotOnlyItsNextGain) {
  BattleGame game(Starts::NewBattle, address);
  game.PassTutorial();
  game.LinkAccount();
  game.PutAway();
  BackUp();
  game.Restart({}, Starts::NewBattle);
  // The new piece comes after the copy and is saved to the cloud, so Restore takes it away from
  // the server while the open game still has it.
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())
      ->ApplyAndSave(New<DataRewardItem>(E_ItemType::Equip, 11101, 1));
  const int32_t gear = App::Repository()->Equip()->GetAll().Count();
  game.Await(game.Battle().SaveToCloud());
  Restore();
  game.Wait(90);  // a token that has just been made can't be replaced for a minute
  game.User().AddGem(100, false);
  New<UserDataUseCase>()->Update(PlaySession::CurrentUser());
  const int32_t gems = game.User().Gem();
  // Sends what was gained, here 100 gems. Sent alone, that would leave the server without the
  // piece of gear, so the whole save has to go along.
  EXPECT_TRUE(game.Await(New<DB_UserDataUseCase>()->SaveGains()));
  game.TakeDevice("tablet");
  // A fresh device can show just what the server holds, so equal gems and gear prove that
  // everything arrived there.
  game.Restart({}, BattleGame::SignIn);
  EXPECT_EQ(game.User().Gem(), gems);
  EXPECT_EQ(App::Repository()->Equip()->GetAll().Count(), gear);
}

TEST_F(RestoredServer, ANameThatWasPaidForIsGoodAgainAlsoInAGameThatStaysOpen) {
  BattleGame game(Starts::NewBattle, address);
  game.PassTutorial();
  game.User().AddGem(1500, false);
  BackUp();
  game.Wait(3);
  auto change = New<NickChangeUseCase>();
  ASSERT_TRUE(game.Await(change->AskAsync(game.User().NickName(), "Wilma", 1000)));
  ASSERT_TRUE(game.Await(change->TakeAsync("Wilma", 1000)));
  // Counted after the payment, so the last check finds a second charge as well as a refund.
  const int32_t gems = game.User().Gem();
  game.Wait(3);
  Restore();
  game.Wait(60);
  // The chat shows whether the server accepts this player under the paid name again: the line has
  // to be sent and also to come back among the messages.
  ASSERT_TRUE(App::Chat()->SendChat("Still here"));
  game.Wait(3);
  EXPECT_TRUE(App::Chat()->Messages().Find([](auto& line) { return line->Msg() == "Still here"; }));
  EXPECT_FALSE(App::Popup()->IsPopup());
  EXPECT_EQ(game.User().NickName(), "Wilma");
  EXPECT_EQ(game.User().Gem(), gems);
}

TEST_F(RestoredServer, ARaidThatItHasForgottenIsPaidBackAndKeepsNobodyFromTheNext) {
  for (const bool isOpen : {false, true}) {
    SCOPED_TRACE(isOpen);
    // Both rounds use the same server and its data, so each gets a player of its own. Bob's game
    // is killed after the restore, Ann's stays open.
    ModeGame game(address, isOpen ? "Ann" : "Bob");
    BackUp();
    game.Wait(3);
    const int32_t points = ModeGame::Points(E_RecoveryType::RaidCreate);
    game.CreateRaid();
    game.Back();
    game.Wait(1);
    EXPECT_EQ(ModeGame::Points(E_RecoveryType::RaidCreate), points - 1);
    Restore();
    game.Wait(30);
    if (!isOpen) game.Kill();
    game.Tap("raid/button");
    EXPECT_TRUE(game.Shows("create"));
    // The server doesn't know the raid any more, so its price returns: with 3 points at first, 2
    // are left after the creation and 3 have to be there now. "create" shows that the lost room
    // doesn't hold the player.
    EXPECT_EQ(ModeGame::Points(E_RecoveryType::RaidCreate), points);
  }
}

TEST_F(RestoredServer, ARaidThatWasLostGivesItsPointBackOnlyOnce) {
  ModeGame game(address);
  BackUp();
  game.Wait(3);
  game.CreateRaid();
  // Jumps to 20 seconds before the room closes, so that the end is played through and not skipped.
  // With 30 minutes left, that is a jump of 29 minutes and 40 seconds.
  game.Skip(App::Raid()->CurrentRoomInfo()->CloseTime() - App::Ntp()->UtcNow() - TimeSpan::FromSeconds(20));
  game.Calm();
  game.DismissUntil([&] { return game.Shows("myRank"); });
  // Counted after the lost raid has been settled, so a point given back for it is already
  // included. The restored server, which knows nothing of the raid, must not cause another.
  const int32_t points = ModeGame::Points(E_RecoveryType::RaidCreate);
  Restore();
  game.Kill();
  game.Tap("raid/button");
  EXPECT_TRUE(game.Shows("create"));
  EXPECT_EQ(ModeGame::Points(E_RecoveryType::RaidCreate), points);
}
