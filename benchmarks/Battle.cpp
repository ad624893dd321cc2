/*
 * Measures the first world's battle in a driven game: how long it takes to start, what a frame and
 * a picture cost, how long the longest frame is and how much the screen saver spares. The Driver
 * is built before any clock starts, so its own preparation isn't counted. Pictures are asked for
 * just where drawing is part of the measure.
 */
#include <sys/resource.h>

#include <algorithm>
#include <cstdio>
#include <ctime>

#include "Timing.h"
#include "engine/runtime/Engine.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Starts.h"
#include "ui/Ui.h"
#include "ui/main/BattleUI.h"

namespace {

Driver::Options OnTheIdleStage(bool isDrawn) {
  return {.Start = Starts::FirstWorldBattle, .Prepare = Starts::SkipStory, .Screen = {720, 1280}, .Pictures = isDrawn};
}

/// Of all threads, for ten seconds of the game.
double ProcessorSeconds(Driver& game) {
  const std::clock_t start = std::clock();
  game.Watch(10);
  return double(std::clock() - start) / CLOCKS_PER_SEC;
}

}  // namespace

void BenchBattleStart() {
  Driver game(OnTheIdleStage(false));
  game.Restart({}, [](Driver&) {});
  const double time = MillisecondsOf([&] { Starts::FirstWorldBattle(game); });
  rusage usage;
  getrusage(RUSAGE_SELF, &usage);
  // Linux gives the peak of the whole process in kilobytes, with whatever ran earlier in it, hence
  // "at most".
  std::printf("ms: %.0f, at most %ld MB\n", time, usage.ru_maxrss / 1024);
}

void BenchBattleFrame() {
  constexpr double seconds = 600;
  Driver game(OnTheIdleStage(false));
  // So many seconds make seconds / StepSeconds frames, and the total is divided by that.
  std::printf("ms a frame: %.3f\n", MillisecondsOf([&] { game.Wait(seconds); }) * Engine::StepSeconds / seconds);
}

void BenchBattlePictures() {
  constexpr int pictures = 120;
  Driver game(OnTheIdleStage(true));
  game.Wait(12);
  const double time = MillisecondsOf([&] {
    for (int i = 0; i < pictures; ++i) (void)game.Picture();
  });
  std::printf("pictures a second, each read back: %.0f\n", 1000 * pictures / time);
}

void BenchLongestFrame() {
  Driver game(OnTheIdleStage(false));
  double longest = 0;
  // An hour of play, each step timed alone, so that one slow frame isn't lost in an average.
  for (int frame = 0; frame < 3600 / Engine::StepSeconds; ++frame) {
    longest = std::max(longest, MillisecondsOf([&] { game.Wait(Engine::StepSeconds); }));
  }
  std::printf("ms: %.1f\n", longest);
}

void BenchScreenSaver() {
  Driver game(OnTheIdleStage(true));
  game.Wait(12);
  const double ordinary = ProcessorSeconds(game);
  BattleUI::Instance()->ShowScreenSaver(0);
  game.Wait(2);
  std::printf("of ordinary play: %.2f\n", ProcessorSeconds(game) / ordinary);
}
