/*
 * Checks how saves and log records travel from the device's stores to the server and on to the
 * next device. The stores carry marks for what has changed: a whole save writes everything, a
 * partial one takes the marked stores, and a mark may fall only for what the server has taken.
 * Most tests change the stores through the game's use cases, run a save and compare the server's
 * nodes with the device. Others stop the server, log in elsewhere or go back to an older state
 * between two steps, to see that nothing is lost, doubled or overwritten. The log tests follow the
 * records into an upload and, where it fails, back into the store.
 */
#include <gmock/gmock.h>

#include "base/device/UserAccount.h"
#include "domain/OnlinePlayer.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/report/DB_LogUseCase.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataRepository.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/RepositoryLogStore.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/mission/UserMissionEntity.h"
#include "domain/userdata/mission/UserMissionModel.h"
#include "domain/userdata/mission/UserMissionUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryMain.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "engine/core/Calendar.h"
#include "framework/network/ConnectingCounter.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/mission/MissionMaster.h"
#include "master/text/Localize.h"
#include "platform/PlatformError.h"
#include "tools/players/Career.h"

namespace {
struct CloudSave : testing::Test {
  OnlinePlayer player;
  Ref<DB_UserDataUseCase> saves = New<DB_UserDataUseCase>();
  // Members are built in the order of their declaration, so this must stay below player, whose Uid
  // it uses.
  std::string node = "1/userinfo/" + player.Uid();

  static void AddItems(int64_t count) { New<UserItemUseCase>()->Add(101, count); }
  static bool AreItemsMarked() { return App::Repository()->Item()->NeedUpdateDB(); }
  // Reads the first entry of the item store, which is item 101 as long as a test adds no other
  // item.
  int64_t ItemsInCloud() { return player.Get(node + "/Item/0/Count").ToInteger(); }
  // The write begins with this call and goes on while the player lets time pass. A test can
  // therefore keep the task, change something and only then run it to its end.
  Task<bool> Save(bool isWhole) { return isWhole ? saves->SaveAsync(true) : saves->SaveNeedUpdates(true); }
};
}  // namespace

TEST_F(CloudSave, WholeAndPartialWritesReadBackAsTheDeviceHasThem) {
  AddItems(5);
  ASSERT_TRUE(player.Run(saves->SaveAsync(false)));
  EXPECT_EQ(Json::Write(*player.Run(saves->GetAsync())), Json::Write(*RepositoryStoreLocal::Load()));

  AddItems(2);
  // Plants a value that the device does not have. If it survives the partial write, the equipment
  // store was not sent along.
  player.Put(node + "/Equip/0/Level", 77);
  ASSERT_TRUE(player.Run(saves->SaveNeedUpdates(false)));
  EXPECT_EQ(ItemsInCloud(), 7);
  EXPECT_EQ(player.Get(node + "/Equip/0/Level"), JsonValue(77)) << "an unchanged store was sent";
  EXPECT_TRUE(App::Repository()->GetNeedUpdateDB().empty());
}

TEST_F(CloudSave, WhateverThePlayerHasDoneAPartialWriteLeavesTheCloudAsTheDeviceIs) {
  Career career;
  // The steps share one career and build on each other: gear has to be collected before it can be
  // worn, and worn before it can be refined. Their order matters.
  const std::pair<const char*, std::function<void()>> steps[] = {
      {"a world", [&] { career.ClearStagesThrough(1); }},
      {"gifts", [&] { career.GrantEveryItem(50); }},
      {"gear", [&] { career.CollectEquipment(12, 4); }},
      {"worn gear", [&] { career.WearBestEquipment(10); }},
      {"refined gear", [&] { career.RefineWornEquipment(2); }},
      {"runes", [&] { career.CollectRunes(); }},
      {"heroes", [&] { career.CollectHeroes(20); }},
      {"pets", [&] { career.CollectPets(); }},
      {"skills", [&] { career.CollectSkills(4, 50, 5); }},
      {"research", [&] { career.Research(2); }},
      {"upgrades", [&] { career.BuyUpgrades(2); }},
      {"rolled abilities", [&] { career.RollHeroAbilities(); }},
      {"picks", [&] { career.Fight(10, 3); }},
      {"missions", [&] { career.Settle(); }},
      {"a day", [&] { career.PlayADay(); }},
      {"an ascension", [&] { career.Ascend(); }},
  };
  // Starts cloud and device from the same state, so that a difference found below belongs to the
  // step just taken.
  ASSERT_TRUE(player.Run(saves->SaveAsync(false)));
  for (auto& [name, take] : steps) {
    take();
    ASSERT_TRUE(player.Run(saves->SaveNeedUpdates(false)));
    // Both sides are written and read once more, so that they are compared in the same form. The
    // loop goes through the device's keys, and the message names the store and the step that
    // differ.
    const JsonValue cloud = JsonValue::Read(Json::Write(*player.Run(saves->GetAsync())));
    const JsonValue device = JsonValue::Read(Json::Write(*RepositoryStoreLocal::Load()));
    for (auto& [key, value] : *device.As<JsonValue::Members>()) {
      EXPECT_EQ(cloud[key].Write(), value.Write()) << key << " after " << name;
    }
  }
}

TEST_F(CloudSave, APartialWriteTakesTheProgressOfMissionsAlong) {
  auto missions = New<UserMissionUseCase>();
  const int32_t id = MissionMaster::GetList().First()->MissionId;
  missions->Add(id);
  ASSERT_TRUE(player.Run(saves->SaveAsync(false)));
  for (int32_t kills : {7, 9}) {
    auto mission = missions->GetModel(id);
    // Add takes a difference, not a total: 7 - 0 = 7 in the first round and 9 - 7 = 2 in the
    // second.
    mission->Add(kills - mission->Current());
    missions->Update(mission);
    // Gives the write a gain to carry in each round; the progress of the mission has to go with
    // it.
    AddItems(1);
    ASSERT_TRUE(player.Run(saves->SaveGains()));
    EXPECT_EQ(player.Run(saves->GetAsync())->Mission.Find([&](auto& one) { return one->MissionId == id; })->Current,
              kills);
  }
}

TEST_F(CloudSave, AfterARestartAPartialWriteTakesAllThatTheDeviceHasAhead) {
  ASSERT_TRUE(player.Run(Save(true)));
  auto upgrades = New<UserVarkelUpgradeUseCase>();
  auto line = upgrades->GetAll().First();
  line->Upgrade(3);
  upgrades->Update(line);
  AddItems(4);
  // Writes the changes to the device only. The cloud still has the state of the whole save above.
  New<RepositoryStoreLocal>()->UpdateWithSave();

  // A new repository stands for the restart: the marks set in memory are gone, and what the device
  // has ahead of the cloud must be found from the local save.
  App::Services().Repository = New<RepositoryMain>();
  App::Repository()->Set(RepositoryStoreLocal::Load());
  ASSERT_TRUE(player.Run(Save(false)));
  EXPECT_EQ(player.Get(node + "/VarkelUpgrade/0/Level"), JsonValue(3));
  EXPECT_EQ(ItemsInCloud(), 4);
  // Equal times on both sides show that the cloud now holds this very save.
  EXPECT_EQ(player.Get(node + "/SaveTs").ToInteger(), RepositoryStoreLocal::Load()->SaveTs);
}

TEST_F(CloudSave, TheHeroWhoHasTakenOverIsThereWithAllLevels) {
  const auto user = PlaySession::CurrentUser();
  const auto hero = PlaySession::CurrentHero();
  New<RewardUseCase>(user, hero)->Apply(E_ItemType::Character, 21, 1);
  hero->SetExp(5000);
  New<UserCharacterUseCase>()->Update(hero);
  ASSERT_TRUE(player.Run(Save(true)));

  const auto next = App::Repository()->Character()->GetById(21);
  // The levels belong to the player and pass to the hero who takes over, which is why hero 21 is
  // expected with the 5000 set before the change.
  hero->ChangeHero(next, nullptr);
  user->ChangeCharacter(next->Uid);
  New<UserDataUseCase>()->Update(user);
  New<UserCharacterUseCase>()->Update(hero);
  // The user data names the current hero by Uid and the hero store holds the levels. Both have to
  // be in this one write, or the cloud would point to a hero without them.
  ASSERT_TRUE(player.Run(Save(false)));

  const auto cloud = player.Run(saves->GetAsync());
  const auto inPlay =
      cloud->Character.Find([&](auto& one) { return one->Uid == cloud->UserData->CurrentCharacterUid; });
  EXPECT_EQ(inPlay->HeroId, 21);
  EXPECT_EQ(inPlay->Exp, 5000);
}

TEST_F(CloudSave, AChangeDuringTheWriteStaysMarked) {
  for (bool isWhole : {true, false}) {
    AddItems(1);
    auto write = Save(isWhole);
    // Falls between the start of the write and its end. Clearing the mark when the write is done
    // would lose this item, as no later partial save would send it.
    AddItems(1);
    ASSERT_TRUE(player.Run(write));
    EXPECT_TRUE(AreItemsMarked()) << isWhole;
  }
  ASSERT_TRUE(player.Run(Save(false)));
  // Two rounds with two items each make 4, so the ones added during the writes have arrived as
  // well.
  EXPECT_EQ(ItemsInCloud(), 4);
}

TEST_F(CloudSave, FailedWritesEndByThemselvesAndKeepTheirMarks) {
  AddItems(3);
  player.StopServer();
  // Nobody helps these writes along: they have to end with false instead of waiting for the server
  // forever.
  EXPECT_FALSE(player.Run(Save(false)));
  EXPECT_TRUE(AreItemsMarked());

  EXPECT_FALSE(player.Run(Save(true)));
  EXPECT_EQ(player.Scenes().TitleMoves, 0) << "it couldn't be left without a server";
  EXPECT_EQ(ConnectingCounter::ConnectCount().Get(), 0);

  player.StartServer();
  // Nothing has changed since the failure, so this partial write has only the kept marks to go by.
  EXPECT_TRUE(player.Run(Save(false)));
  EXPECT_EQ(ItemsInCloud(), 3);
}

TEST_F(CloudSave, SavesWaitForTheNetworkInTheirOrder) {
  auto platform = std::exchange(App::Services().Platform, nullptr);  // the device knows no way to the server
  AddItems(1);
  auto older = Save(true);
  // The message comes up again while the save waits, so two dialogs mean that it has already tried
  // more than once.
  player.PlayUntil([&] { return player.Dialogs.size() == 2; });
  EXPECT_THAT(player.Dialogs.back(), testing::HasSubstr(Localize::GetWithArgs(E_Localize::NEED_NETWORK_FUNC, 102)));
  player.Play(2);
  EXPECT_FALSE(older.IsDone());

  App::Services().Platform = platform;  // while the message is up for the third time
  AddItems(1);
  // Begun while the older save is still open. Should the older one reach the server last with its
  // single item, the count below would be 1 instead of 2.
  auto newer = Save(true);
  player.Play(2);
  EXPECT_TRUE(player.Run(older) && player.Run(newer));
  EXPECT_EQ(ItemsInCloud(), 2);
}

TEST_F(CloudSave, OnlyAMissingNodeMeansNoSave) {
  player.StopServer();
  // No save, no server and an unreadable save must stay apart. Were a failure to come back as an
  // empty result, a player with a save would look like a new one.
  EXPECT_THROW(player.Run(saves->GetAsync()), PlatformError);
  EXPECT_THROW(player.Run(saves->GetServerAccounts()), PlatformError);
  player.StartServer();

  player.Put(node, "rubbish");
  EXPECT_THROW(player.Run(saves->GetAsync()), DataError);
  // Putting an empty value removes the node, and this is the one case with an empty result instead
  // of an exception.
  player.Put(node, {});
  EXPECT_FALSE(player.Run(saves->GetAsync()));
  EXPECT_EQ(ConnectingCounter::ConnectCount().Get(), 0);
}

TEST_F(CloudSave, NoForeignSaveReplacesIt) {
  // The stores still hold the account of server 1 when the player has chosen server 2.
  player.ChangeSettings([](JsonValue& settings) {
    settings.Ensure("ServerLive") = JsonValue::Read(R"({"Servers":[{"ServerIndex":1},{"ServerIndex":2}]})");
  });
  player.Db()->SetServer(2);
  saves = New<DB_UserDataUseCase>();
  for (bool isWhole : {true, false}) EXPECT_FALSE(player.Run(Save(isWhole)));
  // Even a part of the save under server 2 would be wrong, so the whole node has to be missing
  // there.
  EXPECT_TRUE(player.Get("2/userinfo").IsNull());
}

TEST_F(CloudSave, ADeviceThatHasNotHeardOfALaterLoginCannotSave) {
  AddItems(1);
  ASSERT_TRUE(player.Run(Save(true)));
  player.LogInElsewhere();
  AddItems(1);

  // The partial save is refused without a word, while the whole one below shows a dialog and leads
  // to the title. The single title move counted afterwards belongs to the whole save.
  EXPECT_FALSE(player.Run(Save(false)));
  auto whole = Save(true);
  EXPECT_THAT(player.NextDialog(), testing::HasSubstr(Localize::Get(E_Localize::MoveTitleBySaveError)));
  EXPECT_FALSE(player.Run(whole));
  EXPECT_EQ(player.Scenes().TitleMoves, 1);
  // The device has 2 items by now; the cloud keeps the 1 from before the other login.
  EXPECT_EQ(ItemsInCloud(), 1);

  // With this setting the session no longer decides, so the same device may save again although
  // its token is outdated.
  player.ChangeSettings([](JsonValue& settings) { settings.Ensure("global_int").Ensure("DisableSessionToken") = 1; });
  EXPECT_TRUE(player.Run(Save(false)));
}

TEST_F(CloudSave, TheNextDeviceGetsWhatTheLastOneHandsOverAndNothingOlder) {
  AddItems(1);
  ASSERT_TRUE(player.Run(Save(true)));
  AddItems(4);
  const std::string own = App::Device()->SessionToken(), login = "1/device/" + player.Uid() + "/Login/";
  // The test plays both devices in one process: it logs in elsewhere and then takes over the new
  // session, and so becomes the device that receives.
  auto moveOn = [&] {
    player.LogInElsewhere();
    App::Device()->SetSessionToken(player.Get(login + "Session").ToString());
  };
  player.LogInElsewhere();
  player.Run(saves->HandOverAsync());
  moveOn();  // the answer to its first login was lost
  auto received = player.Run(saves->ReceiveAsync());
  ASSERT_TRUE(received);
  // The cloud had 1 item, and the 4 added later were only on the old device. Receiving must return
  // all 5 and also bring them to the cloud.
  EXPECT_EQ(received->Item.First()->Count, 5);
  EXPECT_EQ(ItemsInCloud(), 5);

  // Back in the role of the first device, with the session it had at the start. Another device has
  // logged in since, so what it hands over now is out of date and must not be received.
  App::Device()->SetSessionToken(own);
  player.Run(saves->HandOverAsync());  // by a device that has slept through the second login
  player.Put(login + "Device", "a third device");
  moveOn();
  EXPECT_FALSE(player.Run(saves->ReceiveAsync()));
}

TEST_F(CloudSave, WhatIsHandedOverWaitsUntilTheCloudHasTakenIt) {
  AddItems(1);
  ASSERT_TRUE(player.Run(Save(true)));
  AddItems(4);
  player.LogInElsewhere();
  player.Run(saves->HandOverAsync());
  const std::string order = "account/" + player.Uid() + "/login_code/1";
  // With 1000 the server refuses the save: the handed over data is received, but the cloud stays
  // at 1 item. It must still be there for the second round, where 0 lets it through and the cloud
  // gets 1 + 4 = 5.
  for (const int32_t refusal : {1000, 0}) {  // the game is closed after the first time, before it has saved anything
    player.Put(order, refusal);
    App::Device()->SetSessionToken(player.Get("1/device/" + player.Uid() + "/Login/Session").ToString());
    EXPECT_TRUE(player.Run(saves->ReceiveAsync()));
    EXPECT_EQ(ItemsInCloud(), refusal ? 1 : 5);
  }
}

TEST_F(CloudSave, ADeviceGoesOnFromWhatItSavedWeeksAgo) {
  App::Device()->GoOnFrom({});
  New<RepositoryStoreLocal>()->UpdateWithSave();
  // Taken before the fifty logins, like a save that has been lying in the cloud for weeks.
  const auto inAnOldCopy = RepositoryStoreLocal::Load();
  for (int login = 0; login < 50; ++login) {
    App::Device()->SetSessionToken(std::to_string(login));
    App::Device()->GoOnFrom(App::Device()->Logins());
  }
  New<RepositoryStoreLocal>()->UpdateWithSave();
  // The current save must still be known as a successor of the old copy. A list of logins cut down
  // to the latest few would make the device's own save look foreign.
  EXPECT_TRUE(RepositoryStoreLocal::Load()->GoesOnFrom(*inAnOldCopy));
}

TEST_F(CloudSave, LoginsAreTextForAnyDatabase) {
  // A lone 0x8f byte is not valid UTF-8. Exactly one entry of hex digits, a space and a number may
  // come out, so the old bytes are not carried along.
  App::Device()->GoOnFrom({"\x8f\f"});  // of an earlier game
  EXPECT_THAT(App::Device()->Logins().Items(), testing::ElementsAre(testing::MatchesRegex("[0-9a-f]+ [0-9]+")));
}

TEST_F(CloudSave, WithoutALineNobodyTakesItThatNothingWasHandedOver) {
  // With 0 the line breaks before any time has passed, with 2 while the device may already be
  // waiting for the other one. Both must throw, since an empty result would mean that nothing was
  // handed over.
  for (double secondsOfLine : {0, 2}) {
    player.LogInElsewhere();
    auto receiving = saves->ReceiveAsync();
    player.Play(secondsOfLine);
    player.StopServer();
    EXPECT_THROW(player.Run(receiving), PlatformError);
    player.StartServer();
  }
}

TEST_F(CloudSave, TheServerAllowsBackupsMarkersAndTheListOfServers) {
  ASSERT_TRUE(player.Run(Save(true)));
  EXPECT_TRUE(player.Run(saves->SaveBackupAsync(false)));
  player.Run(saves->DataResetAsync());
  player.Run(saves->DifferentLinkUserAsync("before"));
  std::string backup = "1/userinfo_manual/" + player.Uid() + "/" + UserAccount::Instance()->Device;
  EXPECT_EQ(player.Get(backup + "/UserData/Nickname"), JsonValue("Ann"));
  EXPECT_GT(player.Get("reset_user/" + player.Uid()).ToInteger(), 0);
  EXPECT_EQ(player.Get("different_link_user/" + player.Uid() + "/OldUserId"), JsonValue("before"));

  // This entry lies in the same account node as the data of the servers. The list must pass over
  // it and still have just one account.
  player.Put("account/" + player.Uid() + "/chat_block", 5);
  auto accounts = player.Run(saves->GetServerAccounts());
  ASSERT_EQ(accounts.Count(), 1);
  EXPECT_EQ(std::pair(accounts[0].Server, accounts[0].Nick), std::pair(1, std::string("Ann")));
}

TEST_F(CloudSave, LogsGoUpNowAndThenAndSoonerForWatchedPlayers) {
  auto logs = New<DB_LogUseCase>();
  // Moves the clock, logs one record and then tries to upload, so a refused attempt leaves its
  // record for the next one.
  auto upload = [&](int32_t minutesLater, bool isForced) {
    Calendar::Skip(TimeSpan::FromSeconds(minutesLater * 60));
    New<UserLogUseCase>()->Log(E_LogEvent::SaveByManual);
    return player.Run(logs->SaveAsync(false, isForced));
  };
  EXPECT_FALSE(player.Run(logs->SaveAsync(false, true))) << "nothing to upload";
  EXPECT_TRUE(upload(0, false));
  // Eleven minutes are too short for an ordinary player, though force gets past the wait. For a
  // player on the list, 9 minutes are still too short, but 9 + 2 = 11 are enough.
  EXPECT_FALSE(upload(11, false));
  EXPECT_TRUE(upload(0, true));

  player.ChangeSettings(
      [&](JsonValue& all) { all.Ensure("check_log").Ensure("List") = JsonValue::List{player.Uid()}; });
  EXPECT_TRUE(upload(0, false));
  EXPECT_FALSE(upload(9, false));
  EXPECT_TRUE(upload(2, false));

  int32_t entries = 0;
  for (auto& [key, batch] : player.Run(logs->GetAsync(player.Uid()))) {
    entries += batch->Simple.Count();
    EXPECT_EQ(batch->Device, UserAccount::Instance()->Device);
  }
  // Six calls of upload logged one record each. The two that were refused went up with a later
  // batch, so none is missing or doubled.
  EXPECT_EQ(entries, 6);
}

TEST_F(CloudSave, AnUploadTakesTheUsesAlongThatAreStillBeingCounted) {
  auto logs = New<DB_LogUseCase>();
  New<UserLogUseCase>()->Log(E_LogEvent::SaveByManual);
  // Uses of the same kind are gathered into one record while they go on. The last use is still
  // held back when the upload begins, and the upload has to take it along.
  for (int32_t level : {1, 2, 3})
    New<UserLogUseCase>()->UseItemStack(E_LogEvent::UseVarkelPoint, 1, nullptr, 0, {level});
  ASSERT_TRUE(player.Run(logs->SaveAsync(false, true)));
  int32_t uses = 0;
  for (auto& [key, batch] : player.Run(logs->GetAsync(player.Uid()))) uses += batch->Item.Count();
  EXPECT_EQ(uses, 2);  // the first and the last
}

TEST_F(CloudSave, LogsThatFailToGoUpComeBackInTheirOrder) {
  New<UserLogUseCase>()->Log(E_LogEvent::Login);
  player.StopServer();
  auto upload = New<DB_LogUseCase>()->SaveAsync(false, true);
  New<UserLogUseCase>()->Log(E_LogEvent::SaveByManual);
  // Writes the log to the device, loads it again and lists the events. The part under upload comes
  // first, because its records are older than those still waiting.
  const auto onDevice = [] {
    App::LogRepository()->SavePending();
    std::vector<E_LogEvent> events;
    const auto store = RepositoryLogStore::Load();
    for (auto& part : {store->Upload, store}) {
      for (auto& entry : part->Simple) events.push_back(E_LogEvent(entry->Ev));
    }
    return events;
  };
  EXPECT_THAT(onDevice(), testing::ElementsAre(E_LogEvent::Login, E_LogEvent::SaveByManual)) << "a kill may come now";

  EXPECT_FALSE(player.Run(upload));
  // The failed batch goes back in front of the record logged meanwhile, and the failure adds a
  // record of its own at the end.
  EXPECT_THAT(onDevice(),
              testing::ElementsAre(E_LogEvent::Login, E_LogEvent::SaveByManual, E_LogEvent::LogSaveFailRestore));
}

TEST_F(CloudSave, LogsGoUpOnceAlsoWhereAKillComesBeforeTheAnswer) {
  auto entries = [&] {
    std::vector<E_LogEvent> events;
    for (auto& [key, batch] : player.Run(New<DB_LogUseCase>()->GetAsync(player.Uid()))) {
      for (auto& entry : batch->Simple) events.push_back(E_LogEvent(entry->Ev));
    }
    return events;
  };
  New<UserLogUseCase>()->Log(E_LogEvent::Login);
  auto upload = New<DB_LogUseCase>()->SaveAsync(false, true);
  New<UserLogUseCase>()->Log(E_LogEvent::Ascend);
  App::LogRepository()->SavePending();
  // Holds the state in which Login is on its way and Ascend still waits, before the device has
  // seen an answer.
  const auto atTheKill = RepositoryLogStore::Load();
  ASSERT_TRUE(player.Run(upload));
  EXPECT_THAT(entries(), testing::ElementsAre(E_LogEvent::Login));

  // Goes back to that state as a restart would: the server has the batch with Login, but the
  // device does not know it. The batch may be sent again, yet Login must appear only once.
  App::LogRepository()->Set(atTheKill);
  New<UserLogUseCase>()->Log(E_LogEvent::Review);
  ASSERT_TRUE(player.Run(New<DB_LogUseCase>()->SaveAsync(false, true)));
  EXPECT_THAT(entries(), testing::ElementsAre(E_LogEvent::Login, E_LogEvent::Ascend, E_LogEvent::Review));
  EXPECT_FALSE(App::LogRepository()->Any());
}

/// A server takes no batch beyond a certain size, and all that waits is written to the device with each new record.
TEST_F(CloudSave, LogsOfAWeekWithoutALineStillGoUpWithoutTheOldest) {
  for (int32_t hour = 0; hour < 7 * 24; ++hour) {
    for (int32_t fight = 0; fight < 150; ++fight) {
      auto gain = New<UserLogItemEntity>();
      gain->Ts = App::Ntp()->UnixTimeMs();
      // The hour is stored as the first extra value, so GetEx(0) tells below how recent a record
      // is.
      gain->Ex = {hour, fight};
      for (int32_t item : {1, 2, 3}) gain->It.Add(New<Item>(item, 100 + item, 100'000, 100'000'000));
      App::LogRepository()->Add(gain);
    }
  }
  // By now 7 * 24 * 150 = 25,200 records with three items each are waiting. The upload has to
  // succeed by leaving out old ones instead of failing with all of them.
  ASSERT_TRUE(player.Run(New<DB_LogUseCase>()->SaveAsync(false, true)));
  const auto batches = player.Run(New<DB_LogUseCase>()->GetAsync(player.Uid()));
  const auto& gains = (*batches.begin()).second->Item;
  // The hours count from 0, so the newest record carries 167. The check on the count makes sure
  // that not just a handful of records is kept.
  EXPECT_EQ(gains.Last()->GetEx(0), 7 * 24 - 1);
  EXPECT_GT(gains.Count(), 1000);
}
