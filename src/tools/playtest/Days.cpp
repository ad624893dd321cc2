#include <cstdio>

#include "engine/core/TimeSpan.h"
#include "tools/driver/Driver.h"
#include "tools/playtest/Plan.h"
#include "tools/testplayer/Diary.h"
#include "tools/testplayer/TestPlayer.h"

int PlayDays(const Plan& plan) {
  std::optional<Driver> game;
  auto diary = New<Diary>();
  int32_t day = 1;
  bool isStuck = false;
  try {
    game.emplace(Driver::Options{.Start = Starts::NewBattle, .Seed = plan.Seed, .Pictures = !plan.Screenshot.empty()});
    for (TestPlayer player(*game);; ++day) {
      player.Wake();
      player.Play(plan.Minutes * 60.0, [&] { diary->Look(); });
      if (day >= plan.Days) break;
      game->Restart(TimeSpan::FromDays(1) - TimeSpan::FromMinutes(plan.Minutes));
    }
  } catch (const std::exception& error) {
    std::printf("The game is stuck: %s\n", error.what());
    isStuck = true;
  }

  if (game && !plan.Screenshot.empty()) game->Picture(plan.Screenshot);
  const auto errors = game ? game->TakeErrors() : std::vector<std::string>();
  for (auto& error : errors) std::printf("%s\n", error.c_str());
  std::printf("day %d, %s, %zu errors\n", day, diary->Summary().c_str(), errors.size());
  return isStuck || !errors.empty();
}
