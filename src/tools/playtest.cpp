#include <cstdio>

#include "engine/core/TimeSpan.h"
#include "tools/driver/Driver.h"
#include "tools/testplayer/Diary.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
constexpr const char* Usage = "playtest [--minutes N] [--days N] [--seed S] [--screenshot FILE]\n";

struct Plan {
  int32_t Minutes = 10, Days = 1, Seed = 1;
  std::string Screenshot;

  static std::optional<Plan> Read(int count, char** arguments) {
    Plan plan;
    const std::pair<std::string, int32_t*> numbers[] = {
        {"--minutes", &plan.Minutes}, {"--days", &plan.Days}, {"--seed", &plan.Seed}};
    for (int i = 1; i < count; i += 2) {
      const std::string name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
      auto number = std::ranges::find(numbers, name, [](auto& option) { return option.first; });
      if (number != std::end(numbers) && ParseInt32(value)) {
        *number->second = *ParseInt32(value);
      } else if (name == "--screenshot" && !value.empty()) {
        plan.Screenshot = value;
      } else {
        return std::nullopt;
      }
    }
    return plan;
  }
};
}  // namespace

/// Plays the real game without a screen, so many minutes a day, with what a player has.
int main(int count, char** arguments) {
  const auto plan = Plan::Read(count, arguments);
  if (!plan) return std::fputs(Usage, stderr), 2;

  std::optional<Driver> game;
  auto diary = New<Diary>();
  int32_t day = 1;
  bool isStuck = false;
  try {
    game.emplace(
        Driver::Options{.Start = Starts::NewBattle, .Seed = plan->Seed, .Pictures = !plan->Screenshot.empty()});
    for (TestPlayer player(*game);; ++day) {
      player.Wake();
      player.Play(plan->Minutes * 60.0, [&] { diary->Look(); });
      if (day >= plan->Days) break;
      game->Restart(TimeSpan::FromDays(1) - TimeSpan::FromMinutes(plan->Minutes));
    }
  } catch (const std::exception& error) {
    std::printf("The game is stuck: %s\n", error.what());
    isStuck = true;
  }

  if (game && !plan->Screenshot.empty()) game->Picture(plan->Screenshot);
  const auto errors = game ? game->TakeErrors() : std::vector<std::string>();
  for (auto& error : errors) std::printf("%s\n", error.c_str());
  std::printf("day %d, %s, %zu errors\n", day, diary->Summary().c_str(), errors.size());
  return isStuck || !errors.empty();
}
