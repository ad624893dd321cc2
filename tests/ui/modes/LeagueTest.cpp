#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/league/MyScore.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/league/UserPvpModel.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "ui/main/PanelManager.h"
#include "ui/modes/ModeGame.h"
#include "ui/modes/league/LeagueResultPanel.h"
namespace {
using LeagueTeam = Ref<DataPlayerPVPDTO>;

/// Copies of the player's own team, each changed in its way, are this week's first draw.
void DrawTeams(const std::vector<std::function<void(DataPlayerPVPDTO&)>>& changes) {
  auto draw = New<DataPvpBattleDTO>();
  const std::string own = Json::Write(*New<UserPvpUseCase>(App::Repository()->PVP())->GetMyPvpUserData());
  for (auto& change : changes) {
    auto entry = New<DataPvpBattleEntityDTO>();
    entry->Data = Json::Read<LeagueTeam>(own);
    entry->Data->uid = Format("rival{0}", draw->Users.Count());
    change(*entry->Data);
    draw->Users.Add(entry);
  }
  auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
  auto kept = PvpSaveData::Load();
  kept->SetBattle(year, week, 1, draw);
  kept->Save();
}

Ref<MyScore> OwnLeagueScore() { return New<UserPvpUseCase>(App::Repository()->PVP())->GetModel()->GetMyScore(); }
}  // namespace

TEST(League, AloneTheListSaysSoAndTheWeekTurnsWhileItShows) {
  ModeGame game;
  game.Tap("leagueTab");
  game.Calm();
  EXPECT_TRUE(game.Shows("nobody"));
  const std::string season = game.TextOf("season");

  const DateTime monday = ProjectUtil::GetNextWeek(App::Ntp()->UtcNow(), DayOfWeek::Monday);
  game.Skip(monday - App::Ntp()->UtcNow());
  game.Calm();
  EXPECT_TRUE(game.Shows("break"));
  EXPECT_NE(game.TextOf("season"), season);
  game.Skip(TimeSpan::FromMinutes(30));
  game.Calm();
  EXPECT_FALSE(game.Shows("break"));
}

TEST(League, AnOpponentIsFoughtOnceForPoints) {
  ModeGame game;
  DrawTeams({[](auto& team) { team.nick = "Rival"; }});
  game.Tap("leagueTab");
  game.Calm();
  game.Tap("opponents/opponent[0]");
  game.Tap("difficulty[0]");
  game.WaitUntil([] { return ModeGame::IsIn(E_WorldType::League); }, 20, "the arena");
  EXPECT_EQ(game.TextOf("foe/name"), "Rival");
  game.FightOut(E_WorldType::League, "leaguePanel/opponent");
  game.Calm();
  EXPECT_GT(OwnLeagueScore()->score(), 0);
  EXPECT_EQ(ModeGame::Counted(E_Mission::PlayLeague), 1);
  EXPECT_EQ(game.TextOf("me/score"), std::to_string(OwnLeagueScore()->score()));

  game.Tap("opponents/opponent[0]");
  EXPECT_TRUE(game.Shows("fought"));
}

TEST(League, BrokenTeamsArePassedOverOrShownHarmlessly) {
  ModeGame game;
  DrawTeams({[](auto& team) { team.Characters = nullptr; },
             [](auto& team) {
               for (auto& hero : team.Characters) hero->Character->HeroId = 987654;
             },
             [](auto& team) {
               team.nick = "<size=900>\n" + std::string(10'000, 'W');
               team.HaveSkills = nullptr;
               team.AscendUpgrades = nullptr;
               team.Characters.First()->Character->GrowLevel = INT32_MAX;
               team.Characters.First()->Character->Exp = UINT32_MAX;
             }});
  game.Tap("leagueTab");
  game.Calm();
  EXPECT_FALSE(game.Shows("opponents/opponent[1]"));
  EXPECT_EQ(game.TextOf("opponent[0]/nick"), "<size=900> WWWWWWWWW");
  game.Tap("opponents/opponent[0]");
  game.Tap("difficulty[3]");
  game.FightOut(E_WorldType::League, "leaguePanel/opponent");
}

TEST(League, TheResultPaysForOneLeagueBeforeItShowsAnything) {
  TestGame game;
  auto wealth = [] { return PlaySession::CurrentUser()->Gem(); };
  const int32_t before = wealth(), next = PvpLeagueMaster::GetList().First()->NextLeague;
  auto show = [](int32_t from, int32_t to) {
    PanelManager::Instance()
        ->MakeResult<LeagueResultPanel>()
        ->InitializeAsync(true, from, to, to - from, 10, 5, 0, 1, 1)
        .Forget();
  };
  show(0, next - 1);
  EXPECT_EQ(wealth(), before);
  show(next - 1, next);
  const int32_t prize = wealth() - before;
  EXPECT_GT(prize, 0);
  show(0, 100 * next);
  EXPECT_EQ(wealth(), before + 2 * prize);
}
