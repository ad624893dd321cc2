/*
 * Plays the special modes, from the farming cave and the ticketed dungeons to the gate, the
 * undying boss and the tower, through their panels and battles, and checks what is spent, paid and
 * recorded. A typical test sets tickets and records, opens a mode by its title, enters, forces an
 * end to the fight, and compares the held items with those from before. Many then kill and restart
 * the game at an awkward moment, because an entry, a prize or a score must neither be lost nor
 * counted twice. Others cut the line, skip past midnight or press back while a panel is still
 * coming in.
 */
#include "domain/TestRows.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/define/StageEnums.h"
#include "ui/modes/ModeTypes.h"
#include "ui/modes/SpoiltGame.h"
#include "ui/modes/dungeon/DungeonMenu.h"

#include "app/flow/BattleFlow.h"
#include "app/flow/ending/StageClear.h"
#include "base/device/FlashMemory.h"
#include "base/time/NTP.h"
#include "battle/stage/drops/FieldDropManager.h"
#include "battle/stage/drops/GoDropItem.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/DB_UserDefenceScoreUseCase.h"
#include "domain/cloud/ranking/DB_UserNoDieBossScoreUseCase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/world/DataDefenceBattle.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/rules/score/ScoreBoards.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/net/Network.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Mission.h"
#include "master/mode/DefenceBattleMaster.h"
#include "master/mode/DungeonBattleMaster.h"
#include "master/shop/RecoveryMaster.h"
#include "master/text/Localize.h"
#include "ui/ability/LabAbilityPanel.h"
#include "ui/main/IScreenMoves.h"
#include "ui/main/PanelManager.h"
#include "ui/main/side/SideMenu.h"
#include "ui/modes/dungeon/StartConfirmPopups.h"
#include "ui/reward/result/GameResultPanel.h"
namespace {
constexpr int32_t sweepItem = 13, cryptTicket = 103, forgeTicket = 104, gateTicket = 101, undyingTicket = 102;

// Notes level 2 as the last one won in each of these modes. Their panels then open on level 3,
// which is not yet won, and one step lower lies a level that can be swept.
void OpenThreeLevels() {
  UserDataModel& user = ModeGame::User();
  user.Saved().LastFarming = 2;
  user.Saved().LastDefence = 2;
  user.Saved().LastNoDieBoss = 2;
  for (int32_t dungeon : {1, 2}) {
    user.GetLastDungeon(dungeon)->Stage = 2;
    user.GetLastDungeon(dungeon)->Clear = 1;
  }
  user.UpdateLastDefenceDungeon(2, 50, true);
}

using SpoiltDungeons = SpoiltGame;

/// In the crypt.
struct CryptBattle : ModeGame {
  // The order matters: the ticket has to be there before the mode is opened, and the level is
  // known once its battle runs. The prize is counted after entering, so Won tells what this fight
  // alone has brought.
  CryptBattle() {
    SetTickets(cryptTicket, 1);
    OpenMode("DungeonTitle_1");
    Enter(E_WorldType::Dungeon);
    Level = Battle().DataWorld()->DungeonBattle()->Master();
    _before = Held(Level->RewardItemId);
  }
  int64_t Won() const { return Held(Level->RewardItemId) - _before; }

  Ref<DungeonBattleMaster> Level;

private:
  int64_t _before;
};

// Gives the seconds to the next multiple of a day in unix time. At 86,000 seconds into the day
// that is 400, and exactly at midnight it is a whole day, never zero.
TimeSpan UntilMidnight() {
  constexpr int64_t day = 86'400;
  return TimeSpan::FromSeconds(double(day - App::Ntp()->UnixTime() % day));
}
}  // namespace

TEST(Dungeons, ADeadLineKeepsNobodyWaitingForAPanel) {
  ModeGame game;
  // Here there is no line at all, further down there is one that never answers. The panel has to
  // come within a second in both cases and without a loading wheel left over it.
  Network::SetSignal(Network::Signal::None);
  DungeonMenu::ShowDefenceDungeon().Forget();
  game.Wait(1);
  EXPECT_TRUE(game.Shows("defencePanel/enter") && !game.Shows("wheel"));
  game.Back();
  game.Wait(1);

  Network::SetSignal(Network::Signal::Silent);
  game.Tap("leagueTab");
  game.Wait(1);
  EXPECT_TRUE(game.Shows("leaguePanel/season"));
  Network::SetSignal(Network::Signal::Good);
  game.TakeErrors();
}

TEST(Dungeons, WhoAsksForTheRankingOnASilentLineCanLeaveThePanel) {
  ModeGame game;
  for (auto [show, panel] : {std::pair(&DungeonMenu::ShowDefenceDungeon, "defencePanel"),
                             std::pair(&DungeonMenu::ShowNoDieDungeonDungeon, "undyingPanel")}) {
    SCOPED_TRACE(panel);
    const std::string in = std::string(panel) + "/";
    Network::SetSignal(Network::Signal::Silent);
    show().Forget();
    game.Wait(1);
    Starts::SkipStory(game);
    game.Tap(in + "ranking");
    game.Wait(1);
    game.Tap(in + "close");
    game.Wait(1);
    EXPECT_FALSE(game.Shows(in + "enter"));
    Network::SetSignal(Network::Signal::Good);
    // The line is good again, so an answer to the old request could still arrive. It must not open
    // the ranking over whatever the player does now.
    game.Wait(5);
    EXPECT_FALSE(game.Shows("ranks/mine")) << "nobody waits for it any more";
  }
  game.TakeErrors();
}

/// Then the panel is gone before its answer comes, which a run with --sanitize looks at.
TEST(Dungeons, WhoAsksForTheRankingOnASilentLineCanGoOnIntoTheFight) {
  ModeGame game;
  ModeGame::SetTickets(gateTicket, 1);
  DungeonMenu::ShowDefenceDungeon().Forget();
  game.Wait(1);
  Starts::SkipStory(game);
  // Silenced before the tap on the ranking, so the request is still open when the battle replaces
  // the panel.
  Network::SetSignal(Network::Signal::Silent);
  game.Tap("defencePanel/ranking");
  game.Enter(E_WorldType::Defence, "defencePanel/enter");
  game.Wait(20);
  EXPECT_TRUE(ModeGame::IsIn(E_WorldType::Defence));
  EXPECT_FALSE(game.Shows("ranks/mine"));
  Network::SetSignal(Network::Signal::Good);
  game.TakeErrors();
}

TEST(Dungeons, APanelWaitsForTheWindowThatThePlayerHasOpenedOnTheWayBack) {
  ModeGame game;
  game.Tap("missions/button");
  // The missions window is already open when the panel is asked for. The panel has to hold back
  // until that window is closed, and then come without being asked again.
  ShowStartPanel(E_StartPanel::Defence).Forget();
  game.Wait(1);
  EXPECT_FALSE(game.Shows("defencePanel/enter"));
  game.Back();
  game.Wait(1);
  EXPECT_TRUE(game.Shows("defencePanel/enter"));
}

TEST(Dungeons, WhoComesBackToAFightGetsTheChestsOfTheNightToo) {
  CryptBattle game;
  game.Leave(TimeSpan::FromHours(8));
  game.WaitUntil([&] { return game.Shows("claim"); }, 10, "the reward");
  EXPECT_TRUE(game.Shows("chests"));
}

TEST(Dungeons, TheChosenLevelIsPaidOnceAndFoughtAndLeadsBackToItsPanel) {
  struct Mode {
    const char *Title, *Panel;
    E_WorldType Type;
    // Zero stands for a mode that takes recovery points instead of a ticket.
    int32_t Ticket;
  };
  ModeGame game;
  OpenThreeLevels();
  for (auto [title, panel, type, ticket] : {Mode{"MenuFarmingDungeon", "farmingPanel", E_WorldType::FarmingDungeon, 0},
                                            {"DungeonTitle_1", "dungeonPanel", E_WorldType::Dungeon, cryptTicket},
                                            {"DungeonTitle_2", "dungeonPanel", E_WorldType::Dungeon, forgeTicket},
                                            {"MenuDefence", "defencePanel", E_WorldType::Defence, gateTicket},
                                            {"MenuNoDieBoss", "undyingPanel", E_WorldType::NoDieBoss, undyingTicket}}) {
    SCOPED_TRACE(title);
    if (ticket != 0) ModeGame::SetTickets(ticket, 2);
    // Reads the entries afresh at each call, from tickets or from the cave's points, so one check
    // serves all five modes.
    auto entries = [=] {
      return ticket != 0 ? ModeGame::Held(ticket) : ModeGame::Points(E_RecoveryType::FarmingDungeon);
    };
    const int64_t before = entries();

    game.OpenMode(title);
    EXPECT_EQ(game.TextOf("levels/level"), "Lv.3");
    // From level 3 down to level 2, which is the index that the battle must have. The double tap
    // that follows may take one entry, not two.
    game.Tap("lower");
    game.DoubleTap("enter");
    game.WaitUntil([=] { return ModeGame::IsIn(type); }, 20, "the battle");
    const DataWorld& world = *game.Battle().DataWorld();
    // Ticketed dungeons carry their level in their own master. For the other modes DungeonBattle
    // is null and the index of the world counts.
    EXPECT_EQ(world.DungeonBattle() ? world.DungeonBattle()->Index() : world.Master()->Index, 2);
    game.FightOut(type, panel);
    EXPECT_EQ(entries(), before - 1);

    game.Calm();
    game.Back();
    game.Wait(0.5);
    EXPECT_FALSE(game.Shows(panel));
    EXPECT_TRUE(game.Battle().IsBattleScreenMode());
  }
  EXPECT_GT(game.User().BestDefenceScore(), 0);
  EXPECT_GT(game.User().BestNoDieBossScore(), 0);
  // The crypt and the forge both count for the group, which makes 2. The five fights add one to
  // each of the other kinds.
  for (auto [kind, count] : {std::pair{E_Mission::PlayDungeon, 1},
                             {E_Mission::PlayDungeonGroup, 2},
                             {E_Mission::PlayDefence, 1},
                             {E_Mission::PlayWorldType, 1}})
    EXPECT_EQ(ModeGame::Counted(kind), count) << ToText(kind);
}

TEST(Dungeons, ADefenceThatIsOverIsPaidHoweverSoonTheGameIsClosed) {
  ModeGame game;
  game.Calm();
  game.SetTickets(gateTicket, 1);
  game.OpenMode("MenuDefence");
  game.Enter(E_WorldType::Defence);
  const int32_t rune = GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelUpgradeRuneId);
  const int64_t runes = game.Held(rune);
  // Ten times the full health is enough to fell the hero in one blow, which ends the defence.
  game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10);
  game.WaitUntil([&] { return game.Battle().Phase() == BattlePhase::Ending; }, 10, "the end");
  // Closes as soon as the battle is in its ending, before a result has been waited for. The runes
  // must be in the save all the same.
  game.CloseAndRestart();
  EXPECT_GT(game.Held(rune), runes);
}

TEST(Dungeons, OnlyWhoOpensAModeHasLookedAtIt) {
  ModeGame game;
  std::vector<E_Contents> seen;
  const auto watch = App::Session()->OnLookAt().Subscribe([&](E_Contents contents) { seen.push_back(contents); });
  // Opening the menu that lists the modes is not yet a look at any of them. The event comes with
  // the choice of a mode.
  game.Tap("dungeon/button");
  EXPECT_EQ(seen, std::vector<E_Contents>{});
  game.Tap(Localize::Get("MenuFarmingDungeon"));
  EXPECT_EQ(seen, std::vector{E_Contents::Dungeon});
}

TEST(Dungeons, AFightThatIsDecidedIsPaidOnceThoughTheGameIsKilledInItsFanfare) {
  struct Mode {
    const char* Title;
    E_WorldType Type;
    int32_t Ticket, Prize;
  };
  for (auto [title, type, ticket, prize] : {Mode{"MenuFarmingDungeon", E_WorldType::FarmingDungeon, 0, 0},
                                            {"ChallengeBattleTitle_1", E_WorldType::Challenge, 0, 0},
                                            {"DungeonTitle_1", E_WorldType::Dungeon, cryptTicket, 30},
                                            {"MenuDefence", E_WorldType::Defence, gateTicket, 7},
                                            {"MenuNoDieBoss", E_WorldType::NoDieBoss, undyingTicket, 15}}) {
    SCOPED_TRACE(title);
    ModeGame game;
    if (ticket != 0) ModeGame::SetTickets(ticket, 1);
    game.OpenMode(title);
    game.Enter(type);
    const int64_t before = game.Held(prize);
    // A large sum shortly before the end, so that a restart from an older save would show as a
    // loss of coins.
    game.User().AddCoin(1'000'000);
    const int64_t coins = game.User().Coin();
    // The gate and the undying boss are brought to their end by the play time. The other modes are
    // sent straight through the process of a clear.
    if (type == E_WorldType::Defence || type == E_WorldType::NoDieBoss) {
      game.Battle().SetPlayTime(10'000);
    } else {
      BattleFlow::Current()->Clear().BattleClearProcess().Forget();
    }
    game.WaitUntil([&] { return game.Battle().Phase() == BattlePhase::Ending; }, 10, "the end");
    // At this moment the prize is decided but not yet held. That it is there after the kill shows
    // that it was noted for the next start.
    EXPECT_EQ(game.Held(prize), before) << "the result tells of it first";
    game.Kill();
    const int64_t paid = game.Held(prize);
    EXPECT_GE(game.User().Coin(), coins) << "the fight itself has brought them";
    if (prize != 0) EXPECT_GT(paid, before);
    if (ticket != 0) EXPECT_EQ(game.Held(ticket), 0) << "the entry is spent";
    // The comparison turns true into 1 and false into 0: the mode that was won has level 1 on
    // record, and the others still have 0.
    EXPECT_EQ(game.User().LastFarmnigDungeon(), type == E_WorldType::FarmingDungeon);
    EXPECT_EQ(game.User().GetLastChallenge(1), type == E_WorldType::Challenge);
    EXPECT_EQ(game.User().GetLastDungeonStage(1), type == E_WorldType::Dungeon);
    // A second restart finds the prize already paid and must not hand it out again.
    game.Kill();
    EXPECT_EQ(game.Held(prize), paid);
  }
}

TEST(Dungeons, ABossThatTakesTheHeroAlongHasBeenBeatenAllTheSame) {
  CryptBattle game;
  EnemyManager& enemies = *game.Battle().EnemyManager();
  enemies.SetEnemyKill(20);
  game.WaitUntil([&] { return enemies.IsExistBoss(); }, 30, "the boss");
  // Goes through a copy, since felling an enemy can change the list that is being walked.
  for (auto& enemy : enemies.Characters().Copy()) {
    if (As<DataCharacterEnemy>(enemy->Data())->Grade() == E_EnemyGrade::Boss) game.Fell(*enemy);
  }
  // Falls right after the boss, with no wait between. The game ends in a defeat, yet the prize
  // must be the full RewardMax of a win.
  game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10);
  game.WaitUntil(game.IsUp<GameOverPanel>, 20, "the defeat");
  EXPECT_EQ(game.Won(), game.Level->RewardMax);
}

TEST(Dungeons, ALostFightIsPaidForTheWoundsOfItsBossAlsoWhereTheReaperCameFirst) {
  CryptBattle game;
  EnemyManager& enemies = *game.Battle().EnemyManager();
  // The play time calls the reaper, and the kills set below call the level's own boss. Both are
  // then in the field, and the payment has to look at the right one.
  game.Battle().SetPlayTime(100);
  game.WaitUntil([&] { return enemies.IsExistBoss(); }, 30, "the reaper");
  enemies.Characters().Last()->SetInvincibilityMode(true);  // a late hero fells it with one blow
  enemies.SetEnemyKill(20);
  game.WaitUntil([&] { return enemies.BossDatas().Count() == 2; }, 30, "the boss");
  // The newest enemy stands at the end of the list, so Last was the reaper before and is the boss
  // now.
  auto boss = enemies.Characters().Last();
  // Takes nine tenths of its health: of 1000 points 900 go and 100 stay. The pay must then lie
  // above the middle between RewardMin and RewardMax, which the untouched reaper would not earn.
  boss->ForceDamage(boss->CurrentHp() * 9 / 10, {}, false, false);
  game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10);
  game.WaitUntil(game.IsUp<GameOverPanel>, 20, "the defeat");
  EXPECT_GT(game.Won(), (game.Level->RewardMin + game.Level->RewardMax) / 2);
}

TEST(Dungeons, TheBackKeyNeverAsksForTheTitleWhileTheirPanelComesIn) {
  ModeGame game;
  for (const char* title :
       {"MenuFarmingDungeon", "MenuDefence", "MenuNoDieBoss", "DungeonTitle_1", "ChallengeBattleTitle_1"}) {
    SCOPED_TRACE(title);
    game.Tap("dungeon/button");
    game.TapAndGo(Localize::Get(title));
    // The menu is gone and the panel not yet there, so the back key finds no window to close. It
    // has to call off the panel that is coming, not ask about leaving for the title.
    game.WaitUntil([] { return !App::Popup()->IsPopup(); }, 5, "the way out of the menu");
    game.Back();
    EXPECT_FALSE(App::Popup()->IsPopup());
    game.Calm();
    EXPECT_FALSE(game.Ui().IsPanelShow());
  }
}

TEST(Dungeons, AFightForANumberOfKillsShowsHowFarTheyAre) {
  ModeGame game;
  ModeGame::SetTickets(forgeTicket, 1);
  EXPECT_TRUE(game.Shows("progress/way"));  // to the boss
  game.OpenMode("DungeonTitle_2");
  game.Enter(E_WorldType::Dungeon);
  EXPECT_TRUE(game.Shows("progress/way"));
}

TEST(Dungeons, ASweepTakesOneEntryAndOneItemAndOnlyOfALevelThatWasPlayed) {
  struct Mode {
    const char* Title;
    int32_t Ticket, Prize;
  };
  ModeGame game;
  OpenThreeLevels();
  for (auto [title, ticket, prize] :
       {Mode{"MenuFarmingDungeon", 0, 0}, {"DungeonTitle_1", cryptTicket, 30}, {"MenuDefence", gateTicket, 0}}) {
    SCOPED_TRACE(title);
    ModeGame::SetHeld(sweepItem, 5);
    if (ticket != 0) ModeGame::SetTickets(ticket, 2);
    auto entries = [=] {
      return ticket != 0 ? ModeGame::Held(ticket) : ModeGame::Points(E_RecoveryType::FarmingDungeon);
    };
    const int64_t before = entries(), prizes = ModeGame::Held(prize);
    int savesOfAPart = 0;
    // Counts each save in which the entry is already gone but all 5 sweep items are still held. A
    // kill after such a save would leave the player with half of the exchange.
    const Subscription saves = RepositoryStoreLocal::OnSaving().Subscribe(
        [&] { savesOfAPart += entries() < before && ModeGame::Held(sweepItem) == 5; });

    game.OpenMode(title);
    if (prize != 0) EXPECT_EQ(game.TextOf("rewards/name"), "Hero Crest");
    // Level 3 is open but not won, so it can't be swept. The neighbouring button tells why, with
    // another text for the mode that takes no ticket.
    EXPECT_FALSE(game.Find("sweep")->Get<Button>()->IsInteractable());
    game.Tap("needs");
    EXPECT_TRUE(game.Shows(Localize::Get(ticket == 0 ? "SweepNeedsWin" : "SweepNeeds")));
    game.Back();
    game.Tap("lower");
    // Five items are held and one is needed. The double tap below must take just that one and
    // leave 4.
    EXPECT_EQ(game.TextOf("sweep/count"), "5/1");
    EXPECT_THAT(game.TextOf("sweep/entries"), testing::StartsWith(Format("{0}/", before)));
    game.DoubleTap("sweep");
    game.WaitUntil([&] { return game.Ui().Panel()->IsShowRewardPanel(); }, 10, "the rewards");
    game.Calm();
    EXPECT_EQ(entries(), before - 1);
    EXPECT_THAT(game.TextOf("sweep/entries"), testing::StartsWith(Format("{0}/", before - 1)));
    EXPECT_EQ(ModeGame::Held(sweepItem), 4);
    EXPECT_EQ(savesOfAPart, 0) << "a kill would cost the entry";
    if (prize != 0) EXPECT_GT(ModeGame::Held(prize), prizes);
    game.Back();
    game.Wait(0.5);
  }
  // A sweep counts for the missions like a fight: one for each kind from the three modes.
  for (auto kind : {E_Mission::PlayDungeon, E_Mission::PlayDungeonGroup, E_Mission::PlayDefence})
    EXPECT_EQ(ModeGame::Counted(kind), 1) << ToText(kind);
}

TEST(Dungeons, ALostTryAtTheNextLevelTakesNothingFromTheSweepsOfThoseThatAreWon) {
  struct Mode {
    const char* Title;
    int32_t Ticket, Prize;
  };
  ModeGame game;
  OpenThreeLevels();
  // Gives the won levels known scores, on which the prizes of their sweeps are to rest.
  for (int32_t dungeon : {1, 2}) game.User().GetLastDungeon(dungeon)->Score = 20;
  game.User().UpdateLastDefenceDungeon(2, 180, true);
  // Sweeps level 2 of three modes and returns what each has brought, in a fixed order with the
  // gate last. Tickets and items are set anew each time, so two runs can be compared as they are.
  auto sweepAll = [&] {
    std::vector<int64_t> prizes;
    for (auto [title, ticket, prize] : {Mode{"DungeonTitle_1", cryptTicket, 30},
                                        {"DungeonTitle_2", forgeTicket, 20},
                                        {"MenuDefence", gateTicket, 7}}) {
      ModeGame::SetTickets(ticket, 1);
      ModeGame::SetHeld(sweepItem, 1);
      const int64_t before = ModeGame::Held(prize);
      game.OpenMode(title);
      if (game.TextOf("levels/level") == "Lv.3") game.Tap("lower");
      game.Tap("sweep");
      game.WaitUntil([&] { return game.Ui().Panel()->IsShowRewardPanel(); }, 10, "the rewards");
      game.Calm();
      game.Back();
      game.Wait(0.5);
      prizes.push_back(ModeGame::Held(prize) - before);
    }
    return prizes;
  };
  const auto won = sweepAll();
  // Puts a poor, lost try at level 3 on record. If a sweep took its score from the latest try, the
  // second run would pay less than the first.
  for (int32_t dungeon : {1, 2}) {
    auto record = game.User().GetLastDungeon(dungeon);
    record->Stage = 3;
    record->Score = 1;
    record->BossHp = 1000;
    record->Clear = 0;
  }
  game.User().UpdateLastDefenceDungeon(3, 1, false);
  EXPECT_EQ(sweepAll(), won);

  game.User().GetDefenceBelowLast()->Stage = 0;  // as in a save from before it was noted
  const auto level = DefenceBattleMaster::Get(2);
  // Without a note of the level below, the gate pays level 2 as for the kills that clear it, the
  // least a winner must have reached.
  EXPECT_EQ(sweepAll().back(), New<DataDefenceBattle>(level)->GetReward(level->ClearKill));
}

TEST(Dungeons, WithoutATicketOneAdvertADayGivesOneAndThenThePlayerIsTold) {
  ModeGame game;
  ModeGame::SetTickets(cryptTicket, 0);
  game.OpenMode("DungeonTitle_1");
  // While an advert can still give a ticket, its button stands in the place of the entry.
  EXPECT_FALSE(game.Shows("enter"));
  game.Tap("advert");
  game.WaitUntil([&] { return game.Ui().Panel()->IsShowRewardPanel(); }, 60, "the ticket");
  game.Calm();
  EXPECT_EQ(game.TextOf("enter/count"), "1/2");

  ModeGame::SetTickets(cryptTicket, 0);
  game.Wait(1.1);
  // The day's advert is used up, so the entry is back but grey. A tap on it tells of the missing
  // ticket, and the player ends up on the idle stage.
  EXPECT_TRUE(game.Find("enter")->Get<Button>()->IsGrey());
  game.Tap("enter");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::NotEnoughDungeonTicket)));
  game.WaitUntil([] { return ModeGame::IsIn(E_WorldType::Normal); }, 5, "the idle stage");
}

TEST(Dungeons, AStoryThatTheOpeningPanelCoversComesBackBeforeThePanelsOwn) {
  ModeGame game;
  // This story is still running when the panel below is asked for, and the panel has a story of
  // its own. Both have to be over before its close button can be reached.
  game.Ui().Panel()->ShowStoryAnimation("FirstPatrol", 0).Forget();
  game.Wait(1);
  DungeonMenu::ShowNoDieDungeonDungeon().Forget();
  game.Wait(1);
  Starts::SkipStory(game);
  game.Tap("undyingPanel/close");
  game.Wait(1);
  EXPECT_FALSE(game.Shows("undyingPanel"));
}

TEST(Dungeons, NoStoryFollowsAPlayerWhoHasLeftItsPanelBeforeItWasThere) {
  ModeGame game;
  // The three panels are opened in different ways, so each is wrapped as a function that returns a
  // task.
  for (auto& [panel, open] :
       {std::pair<const char*, std::function<Task<>()>>{"undyingPanel", DungeonMenu::ShowNoDieDungeonDungeon},
        {"towerPanel", [] { return DungeonMenu::ShowChallengeTowerOf(1); }},
        {"lab/chain", [&] { return game.Ui().Panel()->Show<LabAbilityPanel>(); }}}) {
    SCOPED_TRACE(panel);
    game.TapAndGo("battleTab");  // what nobody has asked for can't be left at once
    open().Forget();
    game.WaitUntil([&] { return game.Shows(panel); });
    // Goes back in the moment the panel shows. The second after it gives a story that was already
    // on its way time to appear.
    game.Back();
    game.Wait(1);
    EXPECT_FALSE(game.Ui().Panel()->IsStoryShow());
    game.Calm();
  }
}

TEST(Dungeons, AFloorOfTheTowerOpensTheNextAndAsksBeforeItIsFoughtAgain) {
  ModeGame game;
  const int32_t cleared = game.User().GetLastChallenge(1);
  ASSERT_EQ(cleared, 0);
  game.OpenMode("ChallengeBattleTitle_1");
  // Buttons count from 0, so this is the second floor, which can't be entered until the first is
  // won.
  EXPECT_FALSE(game.Shows("floors/enter[1]"));
  game.Tap("floors/enter[0]");
  game.FightOut(E_WorldType::Challenge, "towerPanel");
  game.Calm();
  EXPECT_TRUE(game.Shows("floors/enter[1]"));
  EXPECT_EQ(ModeGame::Counted(E_Mission::ChallengeTowerClear), 1);

  // A floor that is already won brings a question first. Answering no leaves the player on the
  // panel.
  game.Tap("floors/enter[0]");
  game.Tap("no");
  game.Wait(1);
  EXPECT_TRUE(game.Shows("towerPanel"));
}

TEST(Dungeons, AfterTheEndOfALimitedTowerItsOpenPanelLeadsNowhere) {
  ModeGame game;
  DungeonMenu::ShowChallengeTowerOf(2).Forget();
  game.Wait(1);
  EXPECT_TRUE(game.Shows("floors/enter[0]"));
  // Takes the clock past the tower's period while its panel stays open, so the floor is still on
  // show but must be refused when it is tapped.
  game.Skip(TimeSpan::FromDays(15));
  game.Tap("floors/enter[0]");
  EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::RankingEventPeriodEnd)));
  game.Back();
  game.Wait(1);
  EXPECT_FALSE(game.Shows("towerPanel"));
  EXPECT_TRUE(ModeGame::IsIn(E_WorldType::Normal));
}

TEST(Dungeons, ABattleThatIsGivenUpHasCostItsEntryAndTheFirstOfTheDayThatIsKilledHasNot) {
  struct Mode {
    const char* Title;
    E_WorldType Type;
    int32_t Ticket;
  };
  ModeGame game;
  for (auto [title, type, ticket] : {Mode{"MenuFarmingDungeon", E_WorldType::FarmingDungeon, 0},
                                     {"DungeonTitle_1", E_WorldType::Dungeon, cryptTicket},
                                     {"MenuDefence", E_WorldType::Defence, gateTicket},
                                     {"MenuNoDieBoss", E_WorldType::NoDieBoss, undyingTicket}}) {
    SCOPED_TRACE(title);
    if (ticket != 0) ModeGame::SetTickets(ticket, 3);
    auto entries = [=] {
      return ticket != 0 ? ModeGame::Held(ticket) : ModeGame::Points(E_RecoveryType::FarmingDungeon);
    };
    const int64_t before = entries();
    // Enters at level 1 and watches the saves on the way in. The battle has not been won before in
    // any of these rounds, so the level stays the same.
    auto enter = [&] {
      game.OpenMode(title);
      EXPECT_EQ(game.TextOf("levels/level"), "Lv.1");
      const int64_t held = entries();
      const Subscription saves = RepositoryStoreLocal::OnSaving().Subscribe([&] {
        // Entry and claim have to change in the same save. With 3 tickets held, a save that shows
        // 2 must have a claim, and a save that still shows 3 must have none.
        EXPECT_EQ(OpenClaim::Find(OpenClaim::BattleEntry).empty(), entries() == held) << "a kill would lose it";
      });
      game.Enter(type);
    };

    enter();
    game.Tap("pause");
    game.Tap("giveUp");
    EXPECT_TRUE(game.Shows(Localize::Get("BattleQuitConfirm") + "\n" + Localize::Get("BattleQuitEntry")));
    // Saying no to the question about giving up, and later to the one about the title, must leave
    // the battle running and cost nothing more.
    game.Tap("no");
    game.Tap("pauseView/resume");
    game.Wait(0.5);
    game.Back();
    EXPECT_TRUE(game.Shows(Localize::Get(E_Localize::AskTitle) + "\n" + Localize::Get("AskTitleInBattle")));
    game.Tap("no");
    game.GiveUp();
    EXPECT_EQ(entries(), before - 1);
    if (game.Shows("levels")) game.Back();
    game.Wait(0.5);

    enter();
    // With 3 tickets, giving up leaves 2. This entry makes it 1, and the restart gives it back for
    // 2. The next kill gives nothing, and a further entry that is killed stays spent, which leaves
    // 1.
    game.Kill();
    EXPECT_TRUE(ModeGame::IsIn(E_WorldType::Normal));
    EXPECT_EQ(entries(), before - 1);
    game.Kill();
    EXPECT_EQ(entries(), before - 1) << "a second time";
    enter();
    game.Kill();
    EXPECT_EQ(entries(), before - 2) << "the second of the day";
  }

  // A new day allows one return again. This time the fight already has a score, which must go
  // together with the entry that comes back.
  game.Skip(UntilMidnight());
  game.Calm();
  ModeGame::SetTickets(gateTicket, 3);
  game.OpenMode("MenuDefence");
  game.Enter(E_WorldType::Defence);
  game.WaitUntil([&] { return game.Battle().Score() > 0; }, 30, "a score");
  game.Kill();
  EXPECT_EQ(ModeGame::Held(gateTicket), 3);
  EXPECT_EQ(game.User().BestDefenceScore(), 0) << "of a try that was for nothing";
}

TEST_F(SpoiltDungeons, ABestScoreThatItsBoardHasMissedIsOnItAfterTheNextStart) {
  // Asks the database for the player's own row on the board, so the check does not depend on what
  // the game remembers.
  auto isOnBoard = [&](const char* board) {
    auto database = App::Firebase()->Database();
    return game.Await(database->ReadAsync(database->GetCollection(board).Child(Ranker::Uid()))).Exists();
  };
  for (auto [title, type, ticket, board] :
       {std::tuple{"MenuDefence", E_WorldType::Defence, gateTicket, DB_UserDefenceScoreUseCase::Collection},
        {"MenuNoDieBoss", E_WorldType::NoDieBoss, undyingTicket, DB_UserNoDieBossScoreUseCase::Collection}}) {
    SCOPED_TRACE(title);
    ModeGame::SetTickets(ticket, 1);
    game.OpenMode(title);
    game.Enter(type);
    // Spoilt before the fight ends, so that the new best score fails to reach its board. The
    // restart below has to send it from the claim that was kept.
    line.Spoil(board);
    game.DismissUntil([&] { return ModeGame::IsIn(E_WorldType::Normal); }, 400);
    line.Spoil("");
    game.Kill();
    EXPECT_TRUE(isOnBoard(board));
  }
}

TEST(Dungeons, ABestScoreOfASeasonThatIsOverComesOnNoBoard) {
  ModeGame game;
  // A season of -1 is not the running one. Scores and open claims are both in place, so nothing
  // but the season can keep them off the boards.
  game.User().Saved().DefenceSeason = -1;
  game.User().Saved().BestDefenceScore = 5 * DB_UserDefenceScoreUseCase::LevelScoreBase;
  OpenClaim::Note(OpenClaim::DefenceScore, "new");
  game.User().Saved().NoDieBossSeason = -1;
  game.User().Saved().BestNoDieBossScore = 5000;
  OpenClaim::Note(OpenClaim::NoDieBossScore, "1 20");
  game.Await(ScoreBoards::UpdateAsync());
  auto database = App::Firebase()->Database();
  for (auto [board, claim] : {std::pair{DB_UserDefenceScoreUseCase::Collection, OpenClaim::DefenceScore},
                              {DB_UserNoDieBossScoreUseCase::Collection, OpenClaim::NoDieBossScore}}) {
    SCOPED_TRACE(board);
    EXPECT_FALSE(game.Await(database->ReadAsync(database->GetCollection(board).Child(Ranker::Uid()))).Exists());
    // The claims have to go as well, or each later update would try the old scores again.
    EXPECT_EQ(OpenClaim::Find(claim), "");
  }
}

TEST(Dungeons, TheResultOfALostGateTellsTheScoreThatTheFieldShows) {
  ModeGame game;
  ModeGame::SetTickets(gateTicket, 1);
  game.OpenMode("MenuDefence");
  game.Enter(E_WorldType::Defence);
  const int32_t goal = DefenceBattleMaster::Get(game.Battle().DataWorld()->Master()->Index)->ClearKill;
  // Waits for more kills than the goal, because the field must go on counting beyond it and not
  // stop at the number that wins.
  game.WaitUntil([&] { return game.Battle().MonsterKill() > goal; }, 150, "the goal");
  EXPECT_EQ(game.TextOf("goalValue"), std::to_string(game.Battle().MonsterKill())) << "each kill still pays";
  auto battle = game.Battle().Mono();
  game.Battle().OnGameOver().Subscribe(battle.get(), [&] {  // what fell beside the hero still flies to it
    // Nine coins are sent towards the fallen hero, so the result is drawn up while things are
    // still arriving. Its score must be the one the field ends with.
    for (int32_t i = 0; i < 9; ++i)
      game.Battle().FieldDrop()->DropCoin(game.Hero()->GetNode().Position())->MoveToPlayerAsync().Forget();
  });
  game.DismissUntil(
      [&] {
        // Struck again at each look for as long as the hero stands, since one blow may not be the
        // last.
        if (!game.Hero()->IsDie()) game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10);
        return game.Shows("modeResult");
      },
      60);
  game.Wait(3);
  // The best score holds the level in multiples of LevelScoreBase and the points in the remainder.
  // With a base of 1000, for instance, 1037 would stand for 37 points.
  EXPECT_EQ(game.User().BestDefenceScore() % DB_UserDefenceScoreUseCase::LevelScoreBase, game.Battle().Score());
}

TEST(Dungeons, OnlyTheFirstVictoryAtAGateTellsThatTheNextLevelIsOpen) {
  for (const int32_t won : {0, 1}) {
    SCOPED_TRACE(won);
    ModeGame game;
    // One kill is enough to win, so the loop can wait for the first kill and then let the hero
    // fall.
    DefenceBattleMaster::Get(1)->ClearKill = 1;
    game.User().Saved().LastDefence = won;
    ModeGame::SetTickets(gateTicket, 1);
    game.OpenMode("MenuDefence");
    // With level 1 already won the panel opens on level 2. One step down makes both rounds fight
    // the same level, and the record is 1 after either.
    if (won > 0) game.Tap("lower");
    game.Enter(E_WorldType::Defence);
    game.WaitUntil([&] { return game.Battle().MonsterKill() > 0; }, 60, "the goal");
    game.DismissUntil([&] {
      if (!game.Hero()->IsDie()) game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10);
      return game.Shows("modeResult");
    });
    game.Wait(3);
    EXPECT_EQ(game.Shows(Localize::Get(E_Localize::DefenceOpenNextLevel)), won == 0);
    EXPECT_EQ(game.User().LastDefenceDungeon(), 1);
  }
}

TEST(Dungeons, WhoFallsAsleepOverAFightFindsTheAutomaticBattleFurtherOn) {
  for (auto [title, mode, ticket] : {std::tuple{"DungeonTitle_1", E_WorldType::Dungeon, cryptTicket},
                                     {"MenuDefence", E_WorldType::Defence, gateTicket},
                                     {"MenuNoDieBoss", E_WorldType::NoDieBoss, undyingTicket}}) {
    SCOPED_TRACE(title);
    ModeGame game;
    SetConfig("ScreenSaverTime", 60);
    ModeGame::SetTickets(ticket, 1);
    game.OpenMode(title);
    game.Enter(mode);
    // Set while the mode's fight still runs and then left alone. After the defeat the game must
    // find its own way to the idle stage and on to a boss, within 300 seconds and without a tap.
    App::FlashMemory()->SetAutoBattle(true);
    game.Hero()->Status()->Damaged(game.Hero()->Status()->MaxHp() * 10);
    game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage) && ModeGame::IsIn(E_WorldType::Normal); }, 300,
                   "the next boss, called without a touch");
  }
}

TEST(Dungeons, AResultThatShowsIsKeptThroughAKillAndMidnightRefillsTheTicketsOnce) {
  constexpr int32_t rune = 7;
  ModeGame game;
  ModeGame::SetTickets(gateTicket, 1);
  const int64_t runes = ModeGame::Held(rune);
  game.OpenMode("MenuDefence");
  game.Enter(E_WorldType::Defence);
  // Midnight passes in the middle of the fight, so the entry belongs to yesterday and the result
  // to today.
  game.Skip(UntilMidnight());
  game.DismissUntil([&] { return game.Shows("modeResult"); }, 400);
  EXPECT_EQ(OpenClaim::Find(OpenClaim::BattleEntry), "") << "it would come back besides the reward";
  const int64_t paid = ModeGame::Held(rune), best = game.User().BestDefenceScore();
  EXPECT_GT(paid, runes);

  // The result is on show but not closed. After the restart its reward and best score must be
  // there once, neither missing nor added again.
  game.Kill();
  EXPECT_EQ(ModeGame::Held(rune), paid);
  EXPECT_EQ(game.User().BestDefenceScore(), best);
  game.Wait(6);  // the day is looked at every few seconds
  game.Calm();
  const int64_t refilled = ModeGame::Held(gateTicket);
  EXPECT_GT(refilled, 0);
  game.OpenMode("MenuDefence");
  game.Enter(E_WorldType::Defence);
  // Exactly one less than after the refill: a second refill on the same day would hide the ticket
  // that this entry costs.
  EXPECT_EQ(ModeGame::Held(gateTicket), refilled - 1);
}

TEST(Dungeons, RefillsOfYesterdayDontCountTodayThoughTheirPanelWasOpenAtMidnight) {
  ModeGame game;
  // Fetches the model anew at each call, because the restart further down puts another session in
  // place of this one.
  auto cave = [] { return New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::FarmingDungeon); };
  const int32_t most = cave()->Master()->RecoveryGemLimit;
  ASSERT_GT(most, 0);
  // Uses up the day's refills for gems, so that a count carried over midnight would be seen at
  // once.
  for (int32_t refill = 0; refill < most; ++refill) cave()->Recovery(1, E_PayType::Gem);
  New<UserRecoveryUseCase>()->Update(cave());
  game.OpenMode("MenuFarmingDungeon");
  game.Skip(UntilMidnight());
  game.Wait(10);
  // Entering writes the cave's record from a panel that was opened yesterday. The restart then
  // reads the save, where the old count must not have come back.
  game.Enter(E_WorldType::FarmingDungeon);
  game.Kill();
  EXPECT_EQ(cave()->UseCountGem(), 0);
}

TEST(Dungeons, AnEntryOfTheCaveThatReturnsOnTheIdleStageIsMarked) {
  ModeGame game;
  game.Skip(UntilMidnight());  // which marks the new day's entries
  game.Wait(10);
  auto cave = New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::FarmingDungeon);
  // Spends all points at once, so the next one that returns is the first the player can use.
  cave->UsePoint(cave->GetPointByTimeElapsed());
  New<UserRecoveryUseCase>()->Update(cave);
  game.Wait(2);
  SideButton& button = game.Ui().Side("dungeon");
  button.SetNew(false);  // as a look at it does
  // Stops a minute short of the next entry. The mark must be missing here and present after the
  // last 60 seconds, which ties it to the return itself.
  game.Skip(TimeSpan::FromSeconds(cave->GetRecoveryTargetTime() - 60));
  game.Wait(2);
  EXPECT_FALSE(button.IsNew());
  game.Skip(TimeSpan::FromSeconds(60));
  game.Wait(2);
  EXPECT_TRUE(button.IsNew());
}

TEST(Dungeons, AWorldOfCoinsIsFoughtAndLeadsBackToTheIdleStage) {
  ModeGame game;
  // The tables have no such world.
  auto world = WorldMaster::GetList().Find([](auto& row) { return row->WorldType == "FarmingDungeon"; });
  // The type is exchanged as soon as this closure is made, and put back when the game closes.
  // Without that, later tests would find the cave's row as a world of coins.
  game.AtClose([world, type = std::exchange(world->WorldType, "Coin")] { world->WorldType = type; });
  IScreenMoves::Current().MoveToSceneForSpecialWorld(world->World).Forget();
  game.FightOut(E_WorldType::Coin, "idle");
  // The row is borrowed from the cave, but a win in it must not count as a level of the cave.
  EXPECT_EQ(game.User().LastFarmnigDungeon(), 0);
}

TEST(Dungeons, TheQuestionBeforeAFightTellsTheWayAndTakesNothing) {
  ModeGame game;
  ModeGame::SetHeld(sweepItem, 1);
  auto item = New<UserItemUseCase>()->GetModel(sweepItem);
  // The answer is 0 for the fight, 1 for the fast way and -1 for closing. The window reports the
  // choice and leaves it to its caller to take the item.
  for (auto [button, way] : {std::pair{"window/start", 0}, {"window/fast", 1}, {"window/close", -1}}) {
    auto question = game.Open<FastClearConfirmPopup>("Crypt", item);
    game.Tap(button);
    EXPECT_EQ(game.Await(question.Answer), way);
  }
  auto question = game.Open<BattleStartConfirmPopup>(game.Battle().DataWorld(), item);
  // The back key has to count as a refusal, just like the close button.
  game.Back();
  EXPECT_EQ(game.Await(question.Answer), -1);
  EXPECT_EQ(ModeGame::Held(sweepItem), 1);
}

TEST(Dungeons, ALostLevelCountsAsPlayedAndOpensNoOther) {
  ModeGame game;
  ModeGame::SetTickets(cryptTicket, 2);
  game.OpenMode("DungeonTitle_1");
  game.Enter(E_WorldType::Dungeon);
  // Repeated until the defeat shows. The hero may be absent between two scenes, so it is checked
  // before it is struck.
  game.DismissUntil([&] {
    auto hero = game.Hero();
    if (hero && !hero->IsDie()) hero->Status()->Damaged(hero->Status()->MaxHp() * 10);  // some abilities save it once
    if (game.Shows("gemHp")) game.Back();                                               // no second try
    return game.Shows("defeat");
  });
  game.Kill();
  EXPECT_EQ(game.User().GetLastDungeon(1)->Stage, 1);
  game.OpenMode("DungeonTitle_1");
  // Of the 2 tickets one went to the lost fight, and the restart after the defeat has not given it
  // back.
  EXPECT_EQ(game.TextOf("enter/count"), "1/2");
  EXPECT_FALSE(game.Shows("higher"));
}
