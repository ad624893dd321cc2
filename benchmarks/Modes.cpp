/*
 * Measures two things that a player waits for on a server full of others: the ranking window and a
 * raid's result. PlayInACrowd starts the server, connects a game to it and hands the game to one
 * of the two functions, which time eleven rounds with an untimed clean-up after each.
 */
#include <cstdio>
#include <functional>
#include "Timing.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/rules/score/RankingUseCase.h"
#include "domain/session/PlaySession.h"
#include "master/define/MissionEnums.h"
#include "tools/driver/Driver.h"
#include "ui/kit/OpenWindow.h"
#include "ui/modes/ranking/RankingPopup.h"
/// Of Services.cpp: it has ranked 10,000 players.
void WithCrowdedServer(const std::function<void(const std::string& address)>& use);

namespace {
/// Prints the middle and the longest of several rounds.
template <class Round, class Tidy>
void TimeRounds(Round round, Tidy tidy) {
  Timings times;
  for (int i = 0; i < 11; ++i) {
    times.Time(round);
    tidy();
  }
  std::printf("%.1f ms, %.1f ms at worst\n", times.Median(), times.Worst());
}

void PlayInACrowd(void (*play)(Driver&)) {
  WithCrowdedServer([=](const std::string& address) {
    // Lives inside the call, so the game is gone before the server stops.
    Driver game({.Start = Starts::LateBattle, .Server = address});
    Starts::SkipStory(game);
    play(game);
  });
}

void TimeRankingPanel(Driver& game) {
  TimeRounds(
      [&] {
        // The request is part of the time, as is the window up to its first row.
        auto [top, mine] = game.Await(New<RankingUseCase>()->GetTopRank(E_Ranking::Defence, false, true));
        if (top.Count() < 100) throw std::runtime_error("the server hasn't ranked its players");
        OpenWindow<RankingPopup>(std::string(), std::string(), top, mine, false).Forget();
        game.WaitUntil([] { return bool(Scenes::FindFirst<RankingPopupListViewItem>()); });
      },
      [&] { game.Back(); });
}

/// Members hear of a result by the room's listener, and so does its sender: that way is timed.
void TimeRaidResult(Driver& game) {
  RaidManager& raid = *App::Raid();
  if (!game.Await(raid.CreateRoom(PlaySession::CurrentUser(), PlaySession::CurrentHero(), 1, true, 0)))
    throw std::runtime_error("no raid");
  game.Wait(1);
  TimeRounds(
      [&] {
        // Taken before sending, so that the wait ends with a log that came after it, not with one
        // from an earlier round.
        const size_t known = raid.BattleLogs().size();
        raid.BattleResult(1, false, 0, 10).Forget();
        game.WaitUntil([&] { return raid.BattleLogs().size() > known; }, 6000);
      },
      [&] { game.Wait(0.5); });
}
}  // namespace

void BenchRankingPanel() { PlayInACrowd(TimeRankingPanel); }
void BenchRaidResult() { PlayInACrowd(TimeRaidResult); }
