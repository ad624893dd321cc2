/*
 * Measures the hero panel in a late player's battle: opening it, changing to another hero and
 * drawing it. The preparation leaves the panel open, so each function starts from the same place.
 * The two that time a touch also count the frame after it, in which its effects show, and wait
 * between rounds outside the time.
 */
#include <cstdio>

#include "Timing.h"
#include "engine/runtime/Engine.h"
#include "master/define/AppEnums.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Starts.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/CommonMenuButtonView.h"

namespace {

Driver::Options WithTheHeroPanelOpen(bool isDrawn) {
  auto open = [](Driver& game) {
    Starts::SkipStory(game);
    game.Tap("heroTab");
    game.Wait(1);
  };
  return {.Start = Starts::LateBattle, .Prepare = open, .Screen = {720, 1280}, .Pictures = isDrawn};
}

void PrintMiddleAndWorst(const Timings& times) {
  std::printf("ms, from the touch to the end of the next frame: %.2f, at the most %.2f\n", times.Median(),
              times.Worst());
}

}  // namespace

void BenchHeroPanel() {
  Driver game(WithTheHeroPanelOpen(false));
  Timings times;
  for (int round = 0; round < 11; ++round) {
    Starts::SkipStory(game);  // one may begin at any time
    // Leaves the panel first, so that the timed button has to open it again.
    game.Tap("battleTab");
    game.Wait(1);
    times.Time([&] {
      BattleUI::Instance()->CommonMenu()->InvokeButton(E_CommonMenu::Character);
      game.Wait(Engine::StepSeconds);
    });
    game.Wait(1);
  }
  PrintMiddleAndWorst(times);
}

void BenchAnotherHero() {
  Driver game(WithTheHeroPanelOpen(false));
  game.Tap("heroes");
  auto cells = game.Find("list")->GetAllBelow<CharacterIconView>(false);
  Timings times;
  for (size_t round = 1; round <= 21; ++round) {
    times.Time([&] {
      // Goes through the icons in a circle: with 8 of them, round 8 clicks the first, round 9 the
      // second.
      cells[round % cells.size()]->Button()->Click();
      game.Wait(Engine::StepSeconds);
    });
    game.Wait(0.2);
  }
  PrintMiddleAndWorst(times);
}

void BenchHeroPictures() {
  constexpr int pictures = 120;
  Driver game(WithTheHeroPanelOpen(true));
  const double time = MillisecondsOf([&] {
    for (int i = 0; i < pictures; ++i) (void)game.Picture();
  });
  std::printf("pictures a second, each read back: %.0f\n", 1000 * pictures / time);
}
