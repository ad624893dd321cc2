#include "base/App.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/ranking/DB_UserStageScoreUseCase.h"
#include "domain/cloud/ranking/Ranker.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/data/mission/DataRankEvent.h"
#include "domain/data/raid/DataRaidRoom.h"
#include "domain/data/social/DataRank.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IScenes.h"
#include "domain/rules/reward/TreasureGenerateSystem.h"
#include "domain/rules/score/RankingUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/league/UserPvpUseCase.h"
#include "master/config/ContentsControlMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/StageEnums.h"
#include "master/hero/HeroMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Starts.h"
#include "tools/gallery/Gallery.h"
#include "ui/main/IScreenMoves.h"
#include "ui/main/PanelManager.h"
#include "ui/modes/dungeon/DungeonMenu.h"
#include "ui/modes/dungeon/FastClear.h"
#include "ui/modes/dungeon/StartConfirmPopups.h"
#include "ui/modes/league/LeagueBattleConfirmPopup.h"
#include "ui/modes/league/LeaguePanel.h"
#include "ui/modes/league/LeagueRankingPopup.h"
#include "ui/modes/league/LeagueResultPanel.h"
#include "ui/modes/league/PvpInfoView.h"
#include "ui/modes/raid/RaidCards.h"
#include "ui/modes/raid/RaidCreatePopup.h"
#include "ui/modes/raid/RaidListPopup.h"
#include "ui/modes/raid/RaidMenu.h"
#include "ui/modes/ranking/RankEventInfoPopup.h"
#include "ui/modes/ranking/RankRewardPopup.h"
#include "ui/modes/ranking/RankingPopup.h"
#include "ui/reward/result/BattleResultView.h"
#include "ui/reward/result/ModeResultPanels.h"
namespace {
void KnowTheModesStories() {
  for (auto& row : ContentsControlMaster::GetList()) PlaySession::CurrentUser()->AddStoryStamp(row->StoryStamp);
  for (auto story : {E_StoryStamp::FirstDefence, E_StoryStamp::FirstNoDie, E_StoryStamp::FirstChallenge,
                     E_StoryStamp::FirstLeague}) {
    PlaySession::CurrentUser()->AddStoryStamp(int32_t(story));
  }
}

Driver::Step ShowingMode(std::function<Task<>()> open, double seconds = 1) {
  return [=](Driver& game) {
    KnowTheModesStories();
    open().Forget();
    game.Wait(seconds);
  };
}

Ref<PvpRankScoreList> SampleRanking() {
  auto ranking = New<PvpRankScoreList>();
  const auto heroes = HeroMaster::GetList();
  for (const char* nick :
       {"Marigold", "용감한감자", "つきのうさぎ", "Tester", "Old Thunder", "Pip", "Quill", "Bramble"}) {
    auto row = New<DataRank::DTO>();
    row->Rank = ranking->list.Count() + 1;
    row->Nick = nick;
    row->Uid = row->Rank == 4 ? Ranker::Uid() : nick;
    row->Score = 12840 / row->Rank;
    row->HeroId = heroes[row->Rank % heroes.Count()]->id;
    ranking->list.Add(row);
  }
  return ranking;
}

/// Of those who have come to the end of the road.
List<Ref<DataRank>> SampleStageRanking() {
  auto ranking = SampleRanking();
  for (auto& row : ranking->list) row->Score = DB_UserStageScoreUseCase::GetScore(10, 10, 18'888 - row->Rank, true);
  return RankingUseCase::SetStageRankDisplay(LeagueRankingPopup::RowsOf(*ranking));
}

Ref<DataPvpBattleDTO> SampleDraw() {
  auto draw = New<DataPvpBattleDTO>();
  for (auto& row : SampleRanking()->list.Where([](auto& row) { return row->Rank != 4; })) {
    auto entry = New<DataPvpBattleEntityDTO>();
    entry->Data = New<UserPvpUseCase>()->GetMyPvpUserData();
    entry->Data->nick = entry->Data->uid = row->Nick;
    entry->Rank = row->Rank;
    entry->MaxUser = 20;
    draw->Users.Add(entry);
  }
  return draw;
}

Ref<DataPvpBattleEntity> SampleOpponent() { return New<DataPvpBattleEntity>(SampleDraw()->Users.First()); }
List<Ref<DataRewardItem>> ModeSpoils() {
  return {New<DataRewardItem>(E_ItemType::Item, 15, 12), New<DataRewardItem>(E_ItemType::Coin, 8400),
          New<DataRewardItem>(TreasureGenerateSystem::GenerateByGroupId(2, 1).First(), true)};
}

Task<> ShowLeagueTab() {
  auto panel = PanelManager::Instance()->GetPanel<LeaguePanel>();
  panel->Initialize(PlaySession::CurrentUser(), PlaySession::CurrentHero());
  return panel->ShowAsync();
}

Ref<DataRaidRoom> OpenSampleRaid(Driver& game) {
  Starts::SkipStory(game);
  game.Await(App::Raid()->CreateRoom(PlaySession::CurrentUser(), PlaySession::CurrentHero(), 1, true, 0));
  game.Await(App::Raid()->BattleResult(2, true, 0, 60));
  game.Wait(1);
  auto friends = New<DataRaidBattleNodeLog>(E_RaidBattleStatus::Start, 3);
  friends->Uid = "friend";
  App::Raid()->BattleLogs().Add(friends);
  return App::Raid()->CurrentRoomInfo();
}

void AddDungeonShows(Gallery& gallery) {
  gallery.Add("DungeonBattlePanel", ShowingMode([] { return DungeonMenu::ShowDungeon(2); }));
  gallery.Add("FarmingDungeonPanel", ShowingMode(DungeonMenu::ShowFarmingDungeon));
  gallery.Add("DefenceDungeonPanel", ShowingMode(DungeonMenu::ShowDefenceDungeon));
  gallery.Add("NoDieBossPanel", ShowingMode(DungeonMenu::ShowNoDieDungeonDungeon));
  gallery.Add("ChallengeTowerPanel", ShowingMode([] {
                PlaySession::CurrentUser()->UpdateLastChallenge(New<DataWorld>(WorldMaster::Get(1002), 1, 1));
                return DungeonMenu::ShowChallengeTowerOf(1);
              }));
  gallery.Add("BattleStartConfirmPopup", [](Driver& game) {
    game.Open<BattleStartConfirmPopup>(App::Session()->SceneParam()->DataWorld, FastClear::Item());
  });
  gallery.Add("FastClearConfirmPopup", [](Driver& game) {
    game.Open<FastClearConfirmPopup>(Localize::Get(E_Localize::MenuDefence), FastClear::Item());
  });
  gallery.Add(
      "DefenceResultPanel",
      ShowingMode(
          [] {
            auto panel = PanelManager::Instance()->MakeResult<DefenceResultPanel>();
            panel->TellReason(Format(Localize::Get("GameOverAttackerFormat"), Localize::Get("Enemy_GoblinBomber")) +
                              "\n" + Localize::Get(E_Localize::DefenceNextLevelTip) + ": 278/340");
            return panel->InitializeAsync(2340, ModeSpoils(), false);
          },
          2));
  gallery.Add("NoDieBossResultPanel",
              ShowingMode(
                  [] {
                    return PanelManager::Instance()->MakeResult<NoDieBossResultPanel>()->InitializeAsync(
                        1234567, 25, 0.0012f, ModeSpoils(), false);
                  },
                  2));
  gallery.Add("BattleResultView", [](Driver& game) {
    auto picture = game.GetOptions().Pictures ? std::make_shared<Texture>(game.Picture()) : nullptr;
    game.Await(PanelManager::Instance()->MakeResult<BattleResultView>()->InitializeAsync(true, picture, 125, 7, 214));
  });
}

void AddLeagueShows(Gallery& gallery) {
  gallery.Add("LeaguePanel-Empty", ShowingMode(ShowLeagueTab));
  gallery.Add("LeaguePanel", ShowingMode([] {
                auto [year, week] = ProjectUtil::GetLeagueTime(App::Ntp()->UtcNow());
                auto kept = PvpSaveData::Load();
                kept->SetBattle(year, week, 1, SampleDraw());
                kept->Save();
                const auto fought = New<DataPVPScore>("", New<DataPVPScoreDTO>());
                for (auto [place, outcome] : {std::pair{0, PvpResult::Win}, {1, PvpResult::Lose}}) {
                  const std::string& rival = kept->PvpBattle->Users[place]->Data->uid;
                  fought->AddResult(rival, 1, 1);
                  fought->SetResult(rival, outcome, 20, 1);
                }
                const auto books = New<UserPvpUseCase>();
                books->Keep(books->GetModel(), year, week, *fought);
                return ShowLeagueTab();
              }));
  gallery.Add("LeagueBattleConfirmPopup", [](Driver& game) {
    game.Open<LeagueBattleConfirmPopup>(PlaySession::CurrentHero(), SampleOpponent(), nullptr);
  });
  gallery.Add("LeagueRankingPopup", [](Driver& game) {
    game.Open<LeagueRankingPopup>(SampleRanking());
    game.Wait(1);
  });
  gallery.Add("LeagueResultPanel",
              ShowingMode(
                  [] {
                    const PvpScore score{.Base = 30, .KillBonus = 4, .BattleRateBonus = 3, .Total = 37};
                    return PanelManager::Instance()->MakeResult<LeagueResultPanel>()->InitializeAsync(
                        {.IsWin = true, .Kills = 48, .EnemyKills = 31, .Score = score, .WeekScore = 97});
                  },
                  4));
  gallery.Add("PvpInfoView", [](Driver& game) {
    auto bar = PanelManager::Instance()->Make<PvpInfoView>();
    game.Await(bar->InitializeAsync("Tester", PlaySession::CurrentHero()->DataCharacter(), SampleOpponent()));
    bar->SetPlayerScore(48);
    bar->SetEnemyHp(0);
    bar->ReviveEnemy(3.2f);
    bar->SetTime(9.05f);
    game.Wait(1);
  });
  gallery.Add(
      "PvpInfoView-Fight",
      [](Driver& game) {
        KnowTheModesStories();
        auto opponent = SampleOpponent();
        opponent->BattleStart(1, 1, App::Ntp()->UnixTimeMs());
        IScreenMoves::Current().MoveToSceneForLeague(opponent).Forget();
        Starts::WatchNextBattle(game);
      },
      Starts::LateBattle);
}

void AddRaidShows(Gallery& gallery) {
  auto add = [&](const char* name, Driver::Step open) { gallery.Add(name, std::move(open), Starts::LateBattle); };
  add("RaidPanel", [](Driver& game) { game.Await(RaidMenu::ShowRaidPanel(OpenSampleRaid(game))); });
  add("RaidBattleReadyPopup", [](Driver& game) {
    auto room = OpenSampleRaid(game);
    game.Open<RaidBattleReadyPopup>(room, room->FindBattleRoom(3),
                                    Localize::Get(E_Localize::AskRaidBattleAnotherUserPlaying));
  });
  add("RaidPanel-Fight", [](Driver& game) {
    auto room = OpenSampleRaid(game);
    IScenes::Current().MoveToSceneForRaid(room->FindBattleRoom(4)).Forget();
    Starts::WatchNextBattle(game);
  });
  add("RaidListPopup", [](Driver& game) {
    OpenSampleRaid(game);
    game.Open<RaidListPopup>(PlaySession::CurrentUser(), PlaySession::CurrentHero());
    game.Wait(1);
  });
  gallery.Add("RaidCreatePopup", [](Driver& game) { game.Open<RaidCreatePopup>(PlaySession::CurrentUser()); });
}
}  // namespace

void AddModeShows(Gallery& gallery) {
  AddDungeonShows(gallery);
  AddLeagueShows(gallery);
  AddRaidShows(gallery);
  gallery.Add("RankingPopup", [](Driver& game) {
    auto rows = SampleStageRanking();
    game.Open<RankingPopup>(Localize::Get(E_Localize::StageRankingPopupTitle),
                            RankingPopup::RefreshTip(E_Localize::PVP_RANKING_DESC), rows, rows[3], true);
    game.Wait(1);
  });
  gallery.Add("RankRewardPopup",
              ShowingMode([] { return RankRewardPopup::Open(New<DataRankEvent>(301)->RewardMasters()); }));
  gallery.Add("RankEventInfoPopup", [](Driver& game) {
    auto rows = SampleStageRanking();
    game.Open<RankEventInfoPopup>(New<DataRankEvent>(301), rows, rows[3]);
  });
}
