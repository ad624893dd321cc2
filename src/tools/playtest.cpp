#include <cstdio>

#include "engine/core/Numbers.h"
#include "engine/scene/Scenes.h"
#include "tools/driver/Driver.h"

/// Plays the real game without a screen, with what a player has: playtest [--minutes N] [--seed S] [--screenshot FILE]
int main(int count, char** arguments) {
  Driver::Options options{.Start = Starts::NewBattle};
  int32_t minutes = 10;
  std::string screenshot;
  for (int i = 1; i < count; i += 2) {
    const std::string name = arguments[i], value = i + 1 < count ? arguments[i + 1] : "";
    const auto number = ParseInt32(value);
    if (name == "--minutes" && number) {
      minutes = *number;
    } else if (name == "--seed" && number) {
      options.Seed = *number;
    } else if (name == "--screenshot" && !value.empty()) {
      screenshot = value;
      options.Pictures = true;
    } else {
      std::fputs("playtest [--minutes N] [--seed S] [--screenshot FILE]\n", stderr);
      return 2;
    }
  }

  try {
    Driver game(options);
    Starts::SkipStory(game);
    game.Wait(minutes * 60.0);
    if (!screenshot.empty()) game.Picture(screenshot);
    const auto errors = game.TakeErrors();
    for (auto& error : errors) std::printf("%s\n", error.c_str());
    std::printf("%d minutes, %zu errors\n", minutes, errors.size());
    return errors.empty() ? 0 : 1;
  } catch (const std::exception& error) {
    std::printf("The game is stuck: %s\n", error.what());
    return 1;
  }
}
