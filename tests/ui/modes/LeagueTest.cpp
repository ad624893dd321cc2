/*
 * Plays the league through its weeks and checks that battles count once, in the week they belong
 * to, and that each league reached is paid once, also after kills, lost answers and victories from
 * another device. DrawTeams puts opponents into the local save, Challenge takes one of them into
 * battle, and WinElsewhere changes the score in the cloud behind the game's back. A battle is
 * booked before it is fought and its result replaces that booking, which is why a battle broken
 * off counts as lost. Weeks follow the game's clock, so a test that skips time has to draw its
 * teams afterwards if they are meant for the new week.
 */
#include "base/device/FlashMemory.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/stage/teams/NeutralManager.h"
#include "domain/TestRows.h"
#include "domain/cloud/ranking/DB_PvpScoreUseCase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/league/DataPlayerPVP.h"
#include "domain/data/league/MyScore.h"
#include "domain/rules/score/Formula.h"
#include "domain/userdata/ascend/UserAscendCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/league/UserPvpModel.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/data/Files.h"
#include "engine/net/Network.h"
#include "master/define/E_Localize.h"
#include "master/define/E_Mission.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/StageEnums.h"
#include "master/mode/PvpDifficultyMaster.h"
#include "master/mode/PvpLeagueMaster.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "services/Client.h"
#include "tools/testplayer/TestPlayer.h"
#include "ui/main/PanelManager.h"
#include "ui/modes/SpoiltGame.h"
#include "ui/modes/league/LeagueWeek.h"
namespace {
using LeagueTeam = Ref<DataPlayerPVPDTO>;

/// Copies of the player's own team, each changed in its way, are this week's first draw.
void DrawTeams(const std::vector<std::function<void(DataPlayerPVPDTO&)>>& changes) {
  auto draw = New<DataPvpBattleDTO>();
  // Kept as text and read anew for each rival, so a change to one touches neither the others nor
  // the player's own team.
  const std::string own = Json::Write(*New<UserPvpUseCase>()->GetMyPvpUserData());
  for (auto& change : changes) {
    auto entry = New<DataPvpBattleEntityDTO>();
    entry->Data = Json::Read<LeagueTeam>(own);
    // The count is taken before the team is added, which gives rival0, rival1 and so on. A change
    // may still set another uid.
    entry->Data->uid = Format("rival{0}", draw->Users.Count());
    change(*entry->Data);
    draw->Users.Add(entry);
  }
  auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  auto kept = PvpSaveData::Load();
  // The draw is stored under the present week, so it has to be saved before the league opens and
  // after any skip into that week.
  kept->SetBattle(year, week, 1, draw);
  kept->Save();
}

/// Whom the player beats for sure.
void Disarm(DataPlayerPVPDTO& team) {
  for (auto& hero : team.Characters) hero->Equips.Clear();
}

// Asks for the model afresh at each call, so a test sees what a battle has just changed. Without a
// year and week it means the present week, and so falls to 0 when the week turns.
Ref<MyScore> OwnLeagueScore() { return New<UserPvpUseCase>()->GetModel()->GetMyScore(); }

// Needs the game outside of battle and a draw that lists this opponent; the index counts from 0.
// It returns once the battle has been entered.
void Challenge(ModeGame& game, int32_t opponent) {
  game.Tap("leagueTab");
  game.Calm();
  game.Tap(Format("opponents/opponent[{0}]", opponent));
  game.Enter(E_WorldType::League, "difficulty[0]");
}

void EnterTheArena(ModeGame& game) {
  // This uid contains a space. The note of a missed result separates its fields by spaces and has
  // the uid at its end, after the numbers.
  DrawTeams({[](auto& rival) { rival.uid = "a rival"; }});
  Challenge(game, 0);
  game.Wait(2);
}

/// On another device, against opponents of this week's first draw.
void WinElsewhere(ModeGame& game, const std::vector<std::pair<std::string, int32_t>>& victories) {
  const auto cloud = New<DB_PvpScoreUseCase>();
  const auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  // The score is written back as a whole, so it is read first and the victories are added to what
  // the cloud already has.
  const auto score = game.Await(cloud->GetPvpScoreAsync(Ranker::Uid(), year, week));
  for (auto& [rival, points] : victories) {
    // A battle is booked first and then given its result, the same two steps as in the game.
    score->AddResult(rival, 1, 1);
    score->SetResult(rival, PvpResult::Win, points, 1);
  }
  // On failure this leaves only the helper; the test itself goes on.
  ASSERT_TRUE(game.Await(cloud->SetPvpScoreAsync(Ranker::Uid(), year, week, score->dto())));
}

using SpoiltLeague = SpoiltGame;

// Counts from the present moment, so tests that skip to this Monday keep the value first. Asked
// again after the skip, it would be a week further on.
DateTime NextLeagueMonday() { return ProjectUtil::GetNextWeek(App::Ntp()->UtcNow(), DayOfWeek::Monday); }
}  // namespace

TEST(LeaguePanel, AloneTheListSaysSoAndTheWeekTurnsWhileItShows) {
  ModeGame game;
  game.Tap("leagueTab");
  game.Calm();
  EXPECT_EQ(game.TextOf("nobody"), Localize::Get("LeagueNoOpponents"));
  auto refresh = [&](const char* answer) {
    game.Tap("refresh");
    game.WaitUntil([&] { return game.Shows(Localize::Get(answer)); }, 10, "an answer");
    game.Back();
  };
  refresh("LeagueNobodyNew");
  // From here on the game takes the server for the player's own, and the same refresh gets a
  // different answer.
  App::Platform().DeviceAccount = New<DeviceAccount>(New<Keychain>(Files::HomeFolder() + "/own"));
  refresh("LeagueForOne");  // nobody else can ever come to a server of the player's own
  const std::string season = game.TextOf("season");

  const DateTime monday = NextLeagueMonday();
  // Lands exactly on the turn of the week, where the break begins. Half an hour later it is over,
  // while the panel has stayed open throughout.
  game.Skip(monday - App::Ntp()->UtcNow());
  game.Calm();
  EXPECT_TRUE(game.Shows("break"));
  EXPECT_NE(game.TextOf("season"), season);
  game.Skip(TimeSpan::FromMinutes(30));
  game.Calm();
  EXPECT_FALSE(game.Shows("break"));
  EXPECT_EQ(game.TextOf("nobody"), Localize::Get("LeagueForOne"));
}

TEST(LeaguePanel, ARefreshIsSpentOnlyOnceItBringsSomebodyToFight) {
  ModeGame game;
  DrawTeams({[](auto&) {}});
  game.Tap("leagueTab");
  game.Calm();
  game.Skip(TimeSpan::FromDays(1));
  // Puts a draw of so many teams where the game looks for its next one, then taps refresh. The
  // uids start at rival0 again each time, so rival0 is already known from the first draw.
  auto refreshAmong = [&](int32_t teams) {
    auto draw = New<DataPvpBattleDTO>();
    for (int32_t i = 0; i < teams; ++i) {
      auto team = New<DataPvpBattleEntityDTO>();
      team->Data = New<UserPvpUseCase>()->GetMyPvpUserData();
      team->Data->uid = Format("rival{0}", i);
      team->Data->battle_rate = team->Rank = i + 1;
      draw->Users.Add(team);
    }
    auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
    // The number of the draw is one more than the week has had so far. D3 pads the week to three
    // digits, so week 7 is stored under week_007.
    const std::string place = Format("/db/1/pvp_battle/year_{0}/week_{1:D3}/{2}.json?auth=operator", year, week,
                                     New<UserPvpUseCase>()->GetModel()->GetWeekCount() + 1);
    ASSERT_EQ(Client(game.Server()).Ask("PUT", place, Json::Write(*draw)).Status, 200);
    game.Tap("refresh");
    game.Wait(1);
  };
  // The button shows even when it cannot be used, so its own state is asked.
  auto canRefresh = [&] { return game.Find("refresh")->GetBelow<Button>()->IsInteractable(); };

  // A list with nobody but rival0 brings no one new. The second round works only if the first has
  // not used up the refresh.
  for (int32_t tap = 0; tap < 2; ++tap) {
    refreshAmong(1);
    EXPECT_TRUE(game.Shows(Localize::Get("LeagueNobodyNew")));
    game.Back();
    EXPECT_TRUE(canRefresh());
  }
  // Now rival1 is new, so the list grows to two and the refresh is spent.
  refreshAmong(2);
  EXPECT_TRUE(game.Shows("opponents/opponent[1]"));
  EXPECT_FALSE(canRefresh());

  // Who has been fought can be fought again after it.
  game.Skip(TimeSpan::FromDays(1));
  auto books = New<UserPvpUseCase>();
  auto fought = New<DataPvpBattle>(PvpSaveData::Load()->PvpBattle)->Users.First();
  // Booking rival0 as fought is what makes the same two teams worth a refresh again.
  ASSERT_TRUE(game.Await(books->SetReadyBattle(books->GetModel(), fought, 1)));
  refreshAmong(2);
  EXPECT_FALSE(game.Shows(Localize::Get("LeagueNobodyNew")));
  EXPECT_FALSE(canRefresh());
}

TEST(LeaguePanel, TheBreakShowsHowTheWeekHasEnded) {
  ModeGame game;
  // Three minutes before the turn, so that the battle is booked and settled in the week that is
  // about to end.
  game.Skip(NextLeagueMonday() - App::Ntp()->UtcNow() - TimeSpan::FromMinutes(3));
  game.Calm();
  const DateTime monday = NextLeagueMonday();
  const auto books = New<UserPvpUseCase>();
  const auto team = New<DataPvpBattleEntityDTO>();
  team->Data = books->GetMyPvpUserData();
  team->Data->uid = "rival";
  const auto rival = New<DataPvpBattleEntity>(team);
  // SetPvpScoreAsync settles a battle that is already booked, hence this step first. The first
  // part of its answer tells whether the result was accepted.
  ASSERT_TRUE(game.Await(books->SetReadyBattle(books->GetModel(), rival, 1)));
  ASSERT_TRUE(game.Await(books->SetPvpScoreAsync(rival, PvpResult::Win, 500)).first);

  game.Skip(monday - App::Ntp()->UtcNow());
  game.Tap("leagueTab");
  game.Calm();
  ASSERT_TRUE(game.Shows("break"));
  game.Tap("ranking");
  game.WaitUntil([&] { return game.Shows("ranks/mine"); }, 5, "last week's ranking");
  // Nobody else has a score on this server, so the player leads last week's ranking.
  EXPECT_EQ(game.TextOf("myRank"), "My rank: 1");
}

TEST(LeaguePanel, AnOpponentIsFoughtOnceForPoints) {
  ModeGame game;
  DrawTeams({[](auto& team) { team.nick = "Rival"; }});
  Challenge(game, 0);
  EXPECT_EQ(game.TextOf("foe/name"), "Rival");
  EXPECT_FALSE(game.Shows("top/player"));  // it would show through the league's bar
  game.FightOut(E_WorldType::League, "leaguePanel/opponent");
  game.Calm();
  EXPECT_GT(OwnLeagueScore()->score(), 0);
  EXPECT_EQ(ModeGame::Counted(E_Mission::PlayLeague), 1);
  EXPECT_EQ(game.TextOf("me/score"), std::to_string(OwnLeagueScore()->score()));
  EXPECT_FALSE(game.Shows(Localize::Get("LeagueUnranked"))) << "the next ranking will have the player";

  // An opponent who has been fought gives word of it instead of a choice of difficulties.
  game.Tap("opponents/opponent[0]");
  EXPECT_TRUE(game.Shows("fought"));
}

TEST(LeaguePanel, WhoFallsAsleepOverABattleFindsTheAutomaticBattleFurtherOn) {
  ModeGame game;
  // The battle is left untouched for longer than this, so the screen saver comes on during it.
  // Afterwards the main road has to go on by itself as far as the next boss.
  SetConfig("ScreenSaverTime", 60);
  EnterTheArena(game);
  App::FlashMemory()->SetAutoBattle(true);
  game.WaitUntil([&] { return game.IsOn(&DataWorld::IsBossStage) && ModeGame::IsIn(E_WorldType::Normal); }, 500,
                 "the next boss, called without a touch");
}

TEST(LeaguePanel, ABattleThatIsOverPaysOnceHoweverSoonTheGameIsClosed) {
  ModeGame game;
  EnterTheArena(game);
  // Lowers the first threshold to 1, so any points at all lead to the next league and its 30 gems.
  PvpLeagueMaster::GetList().First()->NextLeague = 1;
  const int32_t gems = game.User().Gem();
  // The game is closed as soon as the battle ends, before anything has been dismissed. The reward
  // has to be there after this restart and must not come again after the next.
  game.WaitUntil([&] { return game.Battle().Phase() == BattlePhase::Ending; }, 400, "the end");
  game.CloseAndRestart();
  EXPECT_GT(OwnLeagueScore()->score(), 0);
  EXPECT_EQ(game.User().Gem(), gems + 30);
  game.Kill();
  EXPECT_EQ(game.User().Gem(), gems + 30);
}

TEST(LeaguePanel, AKillAtTheEndOfABattleTakesNoneOfItsPoints) {
  ModeGame game;
  EnterTheArena(game);
  game.WaitUntil([&] { return game.Battle().Phase() == BattlePhase::Ending; }, 400, "the end");
  game.Kill();
  game.Tap("leagueTab");
  game.Calm();
  EXPECT_GT(OwnLeagueScore()->score(), 0);
}

TEST(LeaguePanel, OnlyThePlayersOwnDashIsSpokenOf) {
  ModeGame game;
  EnterTheArena(game);
  // The rival comes first: once the player's own dash has brought up the message, it could still
  // be on the screen and spoil the check for the rival.
  for (auto& [hero, isOwn] : {std::pair{game.Battle().NeutralManager()->GetMainHero(), false}, {game.Hero(), true}}) {
    while (hero->StatusHero()->IsDashReady()) hero->StatusHero()->UseDash();
    // The loop before has used up the dashes, so this one is refused. Its outcome is not awaited,
    // as only the message counts.
    hero->Dash(hero->Position() + Forward, 1).Forget();
    game.Wait(0.1);
    EXPECT_EQ(game.Shows(Localize::Get(E_Localize::NotReadyDashSkill)), isOwn);
  }
}

TEST(LeaguePanel, WithoutANetworkItSaysSoAndStays) {
  ModeGame game;
  DrawTeams({[](auto&) {}});
  // The teams are in the local save, so the opponents are listed even without a network. Opening
  // the league, its ranking and a battle each have to give the reason and leave the player in the
  // panel.
  Network::SetSignal(Network::Signal::None);
  const std::string message = Localize::Get(E_Localize::NEED_NETWORK_FUNC);
  game.TapAndGo("leagueTab");
  game.WaitUntil([&] { return game.Shows(message) && !game.Shows("wheel"); }, 3, "the message");
  game.Tap("ok");
  game.Calm();
  game.TapAndGo("ranking");
  game.WaitUntil([&] { return game.Shows(message); }, 3, "why there is no ranking");
  game.Tap("ok");
  game.Tap("opponents/opponent[0]");
  game.TapAndGo("difficulty[0]");
  game.WaitUntil([&] { return game.Shows(message); });
  game.Tap("ok");
  EXPECT_TRUE(game.Shows("opponents/opponent[0]"));
  // The signal is set for the whole program and not for this game, so it is put back.
  Network::SetSignal(Network::Signal::Good);
}

TEST(LeaguePanel, ItsStoryFollowsNobodyWhoHasLeftItBehindAMessage) {
  ModeGame game;
  Network::SetSignal(Network::Signal::None);
  game.TapAndGo("leagueTab");
  game.WaitUntil([&] { return game.Shows("ok") && !game.Shows("wheel"); }, 3, "the message");
  game.Wait(5);
  game.Leave(TimeSpan::FromSeconds(20));  // which leads back to the battle's tab
  game.WaitUntil([&] { return !game.Shows("leaguePanel"); });
  // The message is closed only after the league has been left. The story that waited behind it
  // must not start over another tab.
  game.Tap("ok");
  game.Wait(1);
  EXPECT_FALSE(game.Ui().Panel()->IsStoryShow());
  Network::SetSignal(Network::Signal::Good);
}

TEST(LeaguePanel, TheLastRankingStaysWhereTheCloudGivesNoAnswer) {
  ModeGame game;
  auto week = New<LeagueWeek>(PlaySession::CurrentHero()->DataCharacter());
  auto kept = PvpSaveData::Load();
  const auto first = New<DataRank::DTO>();
  // One empty entry serves both as the list and as the player's own rank. It is enough to tell a
  // kept ranking from one that a failed update has emptied.
  kept->CurrentWeekRankList = New<PvpRankScoreList>(week->Year(), week->Week(), List<Ref<DataRank::DTO>>{first}, first);
  kept->Save();
  Network::SetSignal(Network::Signal::LosesAnswers);
  game.Await(week->UpdateRankingAsync());
  Network::SetSignal(Network::Signal::Good);
  EXPECT_EQ(week->Ranking()->list.size(), 1u);
}

TEST(LeaguePanel, BrokenTeamsArePassedOverOrShownHarmlessly) {
  ModeGame game;
  // The first three teams are passed over: one has no heroes, one has heroes of an unknown id and
  // one has equipment with a null skill. The fourth has absurd values but can still be shown, so
  // it becomes opponent[0] and there is no opponent[1].
  DrawTeams({[](auto& team) { team.Characters = nullptr; },
             [](auto& team) {
               for (auto& hero : team.Characters) hero->Character->HeroId = 987654;
             },
             [](auto& team) {
               for (auto& hero : team.Characters) hero->Equips.First()->Skills = {nullptr};
             },
             [](auto& team) {
               team.nick = "<size=900>\n" + std::string(10'000, 'W');
               team.HaveSkills = nullptr;
               team.AscendUpgrades = nullptr;
               team.Characters.First()->Character->GrowLevel = INT32_MAX;
               team.Characters.First()->Character->Exp = UINT32_MAX;
               for (auto& piece : team.Characters.First()->Equips) piece->OverLevel = INT32_MAX;
             }});
  game.Tap("leagueTab");
  game.Calm();
  EXPECT_FALSE(game.Shows("opponents/opponent[1]"));
  // The tag stays plain text, the line break becomes a space and the name is cut to 20 characters:
  // 10 for the tag, one space and nine letters.
  EXPECT_EQ(game.TextOf("opponent[0]/nick"), "<size=900> WWWWWWWWW");
  game.Tap("opponents/opponent[0]");
  game.Tap("difficulty[3]");
  game.FightOut(E_WorldType::League, "leaguePanel/opponent");
}

TEST(LeaguePanel, ARisenScorePaysForOneLeague) {
  TestGame game;
  auto wealth = [] { return PlaySession::CurrentUser()->Gem(); };
  const int32_t before = wealth(), next = PvpLeagueMaster::GetList().First()->NextLeague;
  // With a threshold of 50, going from 0 to 49 pays nothing and from 49 to 50 pays the prize. From
  // 0 to 5000 pays that same prize once more, however many thresholds lie between.
  UserPvpModel::GrantLeagueUp(0, next - 1);
  EXPECT_EQ(wealth(), before);
  UserPvpModel::GrantLeagueUp(next - 1, next);
  const int32_t prize = wealth() - before;
  EXPECT_GT(prize, 0);
  UserPvpModel::GrantLeagueUp(0, 100 * next);
  EXPECT_EQ(wealth(), before + 2 * prize);
}

TEST(LeaguePanel, NoBattleIsWonSoHighThatItSkipsALeaguesReward) {
  TestGame game;
  int32_t best = 0;
  for (auto& difficulty : PvpDifficultyMaster::GetList()) {
    // Takes the best score that any difficulty can give, with the largest numbers the formula
    // accepts.
    best = std::max(best, App::Formula()->CaculatePvpScore(true, difficulty->Id, 1, 0, INT64_MAX, INT64_MAX).Total);
  }
  const auto leagues = PvpLeagueMaster::GetList();
  for (int32_t i = 1; i < leagues.Count(); ++i) {
    // A rise pays for one league, so one battle must not cross two thresholds. With thresholds of
    // 50 and 150, a player at 49 may win at most 100 points, which leads to 149.
    EXPECT_LT(leagues[i - 1]->NextLeague - 1 + best, leagues[i]->NextLeague) << "league " << i + 1;
  }
}

TEST(LeaguePanel, WhatWasWonOnAnotherDeviceShowsAndPaysAsTheLeagueOpens) {
  ModeGame game;
  DrawTeams({[](auto&) {}});
  // DrawTeams names its first team rival0, so this victory also marks opponent[0] as won. Its 60
  // points reach the next league, which pays 30 gems.
  WinElsewhere(game, {{"rival0", 60}});
  const int32_t gems = game.User().Gem();
  game.Tap("leagueTab");
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::RewardTitleLeagueUp)); }, 20, "word of the reward");
  game.Calm();
  EXPECT_EQ(game.TextOf("me/score"), "60");
  EXPECT_EQ(game.TextOf("record/value"), "1W 0L");
  EXPECT_TRUE(game.Shows("opponents/opponent[0]/won"));
  EXPECT_EQ(game.User().Gem(), gems + 30);
}

TEST(LeaguePanel, ItsRankingGoesOnWhileItShows) {
  ModeGame game;
  game.Tap("leagueTab");
  game.Calm();
  EXPECT_TRUE(game.Shows(Localize::Get("LeagueUnranked")));
  WinElsewhere(game, {{"a rival", 40}});
  game.Wait(12);  // until the server has ranked it
  // Lets the open panel's ranking grow old enough to be fetched again without a tap.
  game.Skip(TimeSpan::FromMinutes(3));
  game.Wait(2);
  EXPECT_TRUE(game.Shows("me/first"));
  game.Tap("ranking");
  game.WaitUntil([&] { return game.Shows("ranks/mine"); }, 5, "the present ranking");
}

TEST(LeaguePanel, BattlesOfWhichOnlyTheCloudHasHeardStillPayForEachLeague) {
  ModeGame game;
  DrawTeams({[](auto&) {}, [](auto&) {}});
  Challenge(game, 0);
  const int32_t gems = game.User().Gem();
  // Settles the running battle directly, with just the points for the first threshold, and the
  // game is killed before it could end in the usual way.
  game.Await(New<UserPvpUseCase>()->SetPvpScoreAsync(game.Battle().SceneParam()->PvpData, PvpResult::Win,
                                                     PvpLeagueMaster::GetList().First()->NextLeague));
  WinElsewhere(game, {{"elsewhere", PvpLeagueMaster::GetList()[1]->NextLeague}});
  game.Kill();
  // Nothing has been paid up to here. Entering the league for the next battle has to pay both
  // leagues, 30 and 60 gems.
  EXPECT_EQ(game.User().Gem(), gems);

  Challenge(game, 1);
  const int32_t paid = game.User().Gem();
  EXPECT_EQ(paid, gems + 30 + 60);
  game.FightOut(E_WorldType::League, "leaguePanel/opponent");
  // The last fight adds points, but the two leagues already paid must not be paid again.
  EXPECT_EQ(game.User().Gem(), paid);
}

TEST_F(SpoiltLeague, AKillWhileABattleIsBookedTakesNoRewardOfTheLeaguesThatAreStillToBePaid) {
  DrawTeams({[](auto&) {}, [](auto&) {}});
  const int32_t gems = game.User().Gem();
  game.Tap("leagueTab");
  game.Calm();
  const auto leagues = PvpLeagueMaster::GetList();
  // These victories come after the panel was opened, so the game first hears of them when it books
  // its next battle.
  WinElsewhere(game, {{"elsewhere0", leagues[0]->NextLeague}, {"elsewhere1", leagues[1]->NextLeague}});

  // The booking hangs on its way. The save and the kill that follow fall right between sending it
  // and its answer.
  line.Spoil("PUT /db/1/pvp_score", FaultyLine::Fault::Hang);
  game.Tap("opponents/opponent[0]");
  game.TapAndGo("difficulty[0]");
  game.WaitUntil([&] { return line.SpoiledCount() > 0; }, 20, "the booking");
  game.Battle().SaveRepositoryWithoutServer();  // as on leaving the app
  line.Spoil("");
  game.Kill();
  EXPECT_EQ(game.User().Gem(), gems);

  // Counts the saves in which some of the 90 gems have been added but not all. A kill after such a
  // save would leave the rewards half paid, so both have to reach the save together.
  int savesOfAPart = 0;
  const Subscription saves = RepositoryStoreLocal::OnSaving().Subscribe(
      [&] { savesOfAPart += game.User().Gem() > gems && game.User().Gem() < gems + 30 + 60; });
  Challenge(game, 1);
  EXPECT_EQ(game.User().Gem(), gems + 30 + 60);
  EXPECT_EQ(savesOfAPart, 0);
}

TEST(LeaguePanel, ABattleThatIsKilledOrGivenUpIsLostAndNotFoughtAgain) {
  for (const bool isKilled : {true, false}) {
    SCOPED_TRACE(isKilled);
    ModeGame game;
    EnterTheArena(game);
    if (isKilled) {
      game.Kill();
    } else {
      game.Tap("leaguePause");
      game.Tap("giveUp");
      EXPECT_TRUE(game.Shows(Localize::Get("BattleQuitConfirm") + "\n" + Localize::Get("LeagueBattleLost")));
      // Declining has to lead back into the battle; it is given up for good only afterwards.
      game.Tap("no");
      game.Tap("pauseView/resume");
      game.Wait(0.5);
      game.GiveUp();
    }
    // After a kill the league has to be opened again, while giving up may already have led back to
    // it.
    if (!game.Shows("leaguePanel")) game.Tap("leagueTab");
    game.Calm();
    EXPECT_TRUE(game.Shows("opponents/opponent[0]/lost"));
    // The battle was booked on entering, so without a result it stands as one battle lost.
    EXPECT_EQ(OwnLeagueScore()->cache()->battle_count(), 1);
    game.Tap("opponents/opponent[0]");
    EXPECT_TRUE(game.Shows("fought"));
  }
}

TEST(LeaguePanel, ABattleInWhichTheWeekEndsCountsForItsOwnWeekWhichIsPaidOnce) {
  ModeGame game;
  game.Skip(NextLeagueMonday() - App::Ntp()->UtcNow() - TimeSpan::FromMinutes(3));
  game.Calm();
  const DateTime monday = NextLeagueMonday();
  // Taken before the clock moves on, as the battle belongs to the week in which it was entered.
  const auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  EnterTheArena(game);
  game.Skip(monday - App::Ntp()->UtcNow());
  game.FightOut(E_WorldType::League, "leaguePanel/break");
  game.Calm();
  const int32_t score = New<UserPvpUseCase>()->GetModel()->GetMyScore(year, week)->score();
  EXPECT_GT(score, 0);
  // During the break the panel still shows the week that has ended, while the score of the new
  // week is already 0.
  EXPECT_EQ(game.TextOf("me/score"), std::to_string(score));
  EXPECT_EQ(OwnLeagueScore()->score(), 0);

  const int32_t gems = game.User().Gem();
  // The break ends here, and with it comes the payment for the old week. The restart below must
  // not bring it again.
  game.Skip(TimeSpan::FromMinutes(30));
  game.Calm();
  const int32_t paid = game.User().Gem();
  EXPECT_GT(paid, gems);
  game.Kill();
  game.Tap("leagueTab");
  game.Calm();
  EXPECT_EQ(game.User().Gem(), paid);
  EXPECT_EQ(game.TextOf("me/score"), "0");
}

TEST_F(SpoiltLeague, AResultThatDoesNotReachTheCloudIsNotAcceptedAndCountsOnceThatIsBack) {
  EnterTheArena(game);
  const int32_t gems = game.User().Gem();
  line.Spoil("PUT ");
  // Settles the battle directly while writes fail. The result is refused and the score stays at 0,
  // but it has to be remembered for the next opening.
  auto settling = New<UserPvpUseCase>()->SetPvpScoreAsync(game.Battle().SceneParam()->PvpData, PvpResult::Win, 500);
  EXPECT_FALSE(game.Await(settling, 120).first);
  line.Spoil("");
  EXPECT_EQ(OwnLeagueScore()->score(), 0);
  game.TakeErrors();

  // The first opening catches up on the result. The second has to show the same 500 points and 30
  // gems, so nothing is added twice.
  for (int openings = 0; openings < 2; ++openings) {
    game.Kill();
    game.Tap("leagueTab");
    game.Calm();
    EXPECT_TRUE(game.Shows("opponents/opponent[0]/won"));
    EXPECT_EQ(OwnLeagueScore()->score(), 500);
    EXPECT_EQ(game.User().Gem(), gems + 30);  // for the next league
  }
}

TEST_F(SpoiltLeague, AVictoryOnADeadLineIsShownAsOne) {
  DrawTeams({Disarm});
  Challenge(game, 0);
  // This text is part of each HTTP request, so nothing gets through in either direction.
  line.Spoil("HTTP");
  game.WaitUntil([&] { return game.Shows(Localize::Get("LeagueResultKept")); }, 300, "word of the result");
  game.DismissUntil([&] { return ModeGame::IsIn(E_WorldType::Normal) && game.Shows("leaguePanel/opponent"); }, 120);
  // The mark comes from the result kept on the device. The points wait until the cloud has
  // accepted it, so the score is still 0.
  EXPECT_TRUE(game.Shows("opponents/opponent[0]/won"));
  EXPECT_EQ(OwnLeagueScore()->score(), 0);
  game.TakeErrors();
}

TEST_F(SpoiltLeague, AVictoryThatWaitsForTheLineCountsInTheOpenLeagueOnceThatIsBack) {
  DrawTeams({Disarm, Disarm});
  Challenge(game, 0);
  // With a threshold of 1 the waiting victory is sure to lead to a league's reward, and its title
  // shows that the result has arrived.
  PvpLeagueMaster::GetList().First()->NextLeague = 1;
  line.Spoil("HTTP");
  game.WaitUntil([&] { return game.Shows(Localize::Get("LeagueResultKept")); }, 300, "word of the result");
  game.DismissUntil([&] { return ModeGame::IsIn(E_WorldType::Normal) && game.Shows("leaguePanel/opponent"); }, 120);
  game.DismissUntil([&] { return !game.Shows("wheel"); }, 120);
  game.Calm();
  line.Spoil("");
  // The league stays open without a tap or a restart, so the panel has to deliver the result by
  // itself.
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::RewardTitleLeagueUp)); }, 60, "its league's reward");
  game.Calm();
  EXPECT_EQ(game.TextOf("me/score"), std::to_string(OwnLeagueScore()->score()));
  game.TakeErrors();

  game.Tap("opponents/opponent[1]");
  game.Enter(E_WorldType::League, "difficulty[0]");
  game.FightOut(E_WorldType::League, "leaguePanel/opponent");
  EXPECT_TRUE(game.Shows("opponents/opponent[0]/won"));
  // The second victory has to be added to the one that came late, not to replace it.
  EXPECT_EQ(OwnLeagueScore()->cache()->win(), 2);
}

TEST_F(SpoiltLeague, AServerThatStoresNothingLeavesTheLeagueUsable) {
  DrawTeams({Disarm});
  Challenge(game, 0);
  // Writes of the score fail while reading still works, so the league can be opened but the result
  // stays untold.
  line.Spoil("PUT /db/1/pvp_score", FaultyLine::Fault::Cut);
  game.WaitUntil([&] { return game.Shows(Localize::Get("LeagueResultKept")); }, 300, "word of the result");
  game.DismissUntil([&] { return ModeGame::IsIn(E_WorldType::Normal) && game.Shows("leaguePanel/opponent"); }, 120);
  game.Wait(60);  // the tries that it makes of itself
  // Looks once a second, as a wheel that came back for a moment with each new try would block the
  // player and could be missed by a single look.
  for (int second = 0; second < 20; ++second) {
    game.Wait(1);
    ASSERT_FALSE(game.Shows("wheel")) << "in second " << second;
  }

  line.Spoil("");
  // Leaving the league and opening it again is enough to deliver the result.
  game.Tap("battleTab");
  game.Calm();
  game.Tap("leagueTab");
  game.Calm();
  EXPECT_GT(OwnLeagueScore()->score(), 0);
  game.TakeErrors();
}

TEST_F(SpoiltLeague, BookingsWithoutAnAnswerAreNoBattlesLost) {
  DrawTeams({[](auto&) {}, [](auto&) {}});
  game.Tap("leagueTab");
  game.Calm();
  // Opponent 0 meets a lost answer and opponent 1 a cut line. In both cases the battle must not
  // begin, and the player is told why.
  for (auto [opponent, fault] : {std::pair{0, FaultyLine::Fault::LoseAnswer}, {1, FaultyLine::Fault::Cut}}) {
    line.Spoil("PUT /db/1/pvp_score", fault);
    game.Tap(Format("opponents/opponent[{0}]", opponent));
    game.TapAndGo("difficulty[0]");
    game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::NEED_NETWORK_FUNC)); }, 120, "the reason");
    game.Tap("ok");
    line.Spoil("");
  }
  game.TakeErrors();

  // The server may already hold the booking whose answer was lost. The same opponent must still be
  // open to a battle instead of counting as fought.
  game.Tap("opponents/opponent[0]");
  game.Enter(E_WorldType::League, "difficulty[0]");
}

TEST(LeaguePanel, ItsTabIsMarkedWhileLastWeeksRewardWaits) {
  ModeGame game;
  const auto books = New<UserPvpUseCase>();
  const auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  const auto score = New<DataPVPScoreDTO>();
  score->score = 60;
  const auto model = books->GetModel();
  // Puts 60 points straight into this week's score, enough for a reward once the week is over.
  model->SetMyScore(year, week, score);
  books->Update(model);
  EXPECT_FALSE(game.Shows("leagueTab/new"));
  // An hour into Monday the break is over and last week's reward is due, so the tab gets its mark.
  // Opening the league collects it, and the kill shows that this has been saved.
  game.Skip(NextLeagueMonday() - App::Ntp()->UtcNow() + TimeSpan::FromHours(1));
  game.Wait(10);
  game.Calm();
  EXPECT_TRUE(game.Shows("leagueTab/new"));
  game.Tap("leagueTab");
  game.Calm();
  game.Kill();
  EXPECT_FALSE(game.Shows("leagueTab/new"));
}

TEST(LeaguePanel, AMissedResultOfLastWeekPaysForItsLeague) {
  ModeGame game;
  game.Skip(NextLeagueMonday() - App::Ntp()->UtcNow() - TimeSpan::FromMinutes(3));
  game.Calm();
  const DateTime monday = NextLeagueMonday();
  EnterTheArena(game);
  const auto battle = game.Battle().SceneParam()->PvpData;
  // Leaves the note of a victory with 60 points that was never told, as if the game had ended too
  // early. The restart has to find it and match it to the battle that EnterTheArena booked.
  ASSERT_TRUE(OpenClaim::NoteNow(
      OpenClaim::LeagueResult,
      Format("{0} {1} {2} 60 {3}", battle->Ts(), battle->WeekCount(), int32_t(PvpResult::Win), battle->Data()->uid)));
  game.Kill();
  const int32_t gems = game.User().Gem();
  game.Skip(monday - App::Ntp()->UtcNow());  // during the break nothing else is paid
  game.Tap("leagueTab");
  game.Calm();
  EXPECT_EQ(game.TextOf("me/score"), "60");
  EXPECT_EQ(game.User().Gem(), gems + 30);
}

TEST(LeaguePanel, AWeekThatHasBeenPaidStaysSoWhenAMissedResultComesIn) {
  ModeGame game;
  EnterTheArena(game);
  const auto books = New<UserPvpUseCase>();
  const auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  auto model = books->GetModel();
  // Marks the week as paid before the late result comes in. The result is still accepted, but the
  // new score must keep the mark, or the week would be paid twice.
  model->SetRearwarded(year, week);
  books->Update(model);
  EXPECT_TRUE(game.Await(books->SetPvpScoreAsync(game.Battle().SceneParam()->PvpData, PvpResult::Win, 500)).first);
  EXPECT_EQ(books->GetModel()->GetMyScore(year, week)->cache()->rewarded(), 1);
}

TEST(LeaguePanel, EachDayAllowsOneMoreListOfOpponents) {
  ModeGame game;
  // An hour into Monday, so the break is over and the week is on its first day with no battles
  // yet.
  game.Skip(NextLeagueMonday() - App::Ntp()->UtcNow() + TimeSpan::FromHours(1));
  auto books = New<UserPvpUseCase>();
  // Makes a new LeagueWeek each time, so the answer follows from the battles booked so far.
  auto isRefreshUseless = [&] { return game.Await(New<LeagueWeek>(game.Hero()->DataHero())->IsRefreshUselessAsync()); };
  // A further list is still of use before each of the first six battles and no longer after the
  // sixth. The next day makes it useful again.
  for (int32_t battle = 0; battle < 6; ++battle) {
    EXPECT_FALSE(isRefreshUseless());
    auto team = New<DataPvpBattleEntityDTO>();
    team->Data = books->GetMyPvpUserData();
    team->Data->uid = Format("rival{0}", battle);
    ASSERT_TRUE(game.Await(books->SetReadyBattle(books->GetModel(), New<DataPvpBattleEntity>(team), 1)));
  }
  EXPECT_TRUE(isRefreshUseless());
  game.Skip(TimeSpan::FromDays(1));
  EXPECT_FALSE(isRefreshUseless());
}

TEST(LeaguePanel, WhoHasFoughtAllOfTodaysBattlesCanRefreshTomorrowInTheOpenLeague) {
  ModeGame game;
  game.Skip(NextLeagueMonday() - App::Ntp()->UtcNow() + TimeSpan::FromHours(1));
  DrawTeams({[](auto&) {}});
  game.Wait(1);
  game.Calm();
  game.Tap("leagueTab");
  game.Calm();
  game.Skip(TimeSpan::FromDays(1));
  std::vector<std::pair<std::string, int32_t>> victories;
  // Twelve battles are all that the second day of the week allows. They are won elsewhere, so the
  // open league learns of them only on refreshing, gives the reason and turns its button off until
  // the next day.
  for (int32_t battle = 0; battle < 12; ++battle) victories.emplace_back(Format("elsewhere{0}", battle), 1);
  WinElsewhere(game, victories);
  auto canRefresh = [&] { return game.Find("refresh")->GetBelow<Button>()->IsInteractable(); };
  game.Tap("refresh");
  game.WaitUntil([&] { return game.Shows(Localize::Get(E_Localize::InvalidPvpBattleCount)); }, 5, "the reason");
  game.Back();
  game.Wait(2);
  EXPECT_FALSE(canRefresh());
  game.Skip(TimeSpan::FromDays(1));
  game.Wait(2);
  EXPECT_TRUE(canRefresh());
}

TEST(LeaguePanel, EachListThatTheWeekPromisesCanBeFought) {
  ModeGame game;
  game.Skip(NextLeagueMonday() - App::Ntp()->UtcNow() + TimeSpan::FromHours(1));
  auto books = New<UserPvpUseCase>();
  auto stamps = New<UserTimeStampUseCase>();
  auto team = New<DataPvpBattleEntityDTO>();
  team->Data = books->GetMyPvpUserData();
  const auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  int32_t lists = 0;
  // Walks through the week in steps of twelve hours until the league's week changes. The step
  // stands in the head of the loop, so it is also taken when continue passes over a time without a
  // refresh.
  for (; ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow()) == std::pair(year, week);
       game.Skip(TimeSpan::FromHours(12))) {
    if (!stamps->GetModel(E_TIMESTAMP::PVP_REFRESH)->IsTimeAvailable()) continue;
    auto present = New<LeagueWeek>(game.Hero()->DataHero());
    EXPECT_FALSE(game.Await(present->IsRefreshUselessAsync())) << "list " << lists + 1;
    // Uses up the refresh as the button would, so the next list has to wait until the stamp allows
    // it.
    stamps->Stamp(E_TIMESTAMP::PVP_REFRESH);
    for (int32_t battle = 0; battle < 6; ++battle) {
      EXPECT_TRUE(present->HasBattleLeft()) << "list " << lists + 1;
      // The uid holds the list and the battle, such as rival2-5, so no opponent comes twice in the
      // week.
      team->Data->uid = Format("rival{0}-{1}", lists, battle);
      ASSERT_TRUE(game.Await(books->SetReadyBattle(books->GetModel(), New<DataPvpBattleEntity>(team), 1)));
    }
    ++lists;
  }
  // Nine lists of six opponents make 54 battles, each of which could be booked.
  EXPECT_EQ(lists, 9);
}

TEST(ModeHabits, TheTestPlayerSpendsItsTicketsAndFightsItsOpponents) {
  constexpr int32_t cryptTicket = 103, vaultTicket = 104, gateTicket = 101, undyingTicket = 102;
  ModeGame game;
  ModeGame::SetTickets(vaultTicket, 0);
  // One ticket each, and none for the vault, gives the player a fixed amount to use up.
  for (const int32_t ticket : {cryptTicket, gateTicket, undyingTicket}) ModeGame::SetTickets(ticket, 1);
  auto counters = New<UserRecoveryUseCase>();
  auto points = counters->GetModel(E_RecoveryType::FarmingDungeon);
  // Spends all points but one: of 5 points it uses 4, which leaves a single visit to the dungeon.
  points->UsePoint(points->GetPointByTimeElapsed() - 1);
  counters->Update(points);
  DrawTeams({[](auto&) {}, [](auto&) {}});

  TestPlayer player(game, {LearnTheMainRoad, LearnTheModes});
  // Done means that the three tickets are gone and both drawn opponents have been fought.
  auto isDone = [] {
    return ModeGame::Held(cryptTicket) + ModeGame::Held(gateTicket) + ModeGame::Held(undyingTicket) == 0 &&
           OwnLeagueScore()->cache()->battle_count() == 2;
  };
  // Stops as soon as everything is spent and the player is home again, and otherwise gives up
  // after 400 rounds of 5, 2000 in all.
  for (int32_t round = 0; round < 400 && !(isDone() && player.IsHome()); ++round) {
    if (round % 6 == 0) player.LookEverywhere();  // or it would look at the dungeons only every five minutes
    player.Play(5, [] {});
  }
  EXPECT_TRUE(isDone());
  EXPECT_TRUE(player.IsHome());
  EXPECT_GT(game.User().LastFarmnigDungeon(), 0);
  EXPECT_GT(OwnLeagueScore()->score(), 0);
}
