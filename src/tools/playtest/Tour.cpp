#include <cstdio>

#include "tools/driver/Driver.h"
#include "tools/playtest/Plan.h"
#include "tools/playtest/tour/Explorer.h"
#include "tools/playtest/tour/Sights.h"
#include "tools/playtest/tour/Stations.h"
#include "tools/playtest/tour/View.h"

namespace {
using Faults = std::set<std::string>;

void Visit(Explorer& explorer, Driver& game, const Station& station) {
  std::printf("== %s\n", station.Name);
  if (station.Prepare) station.Prepare(game);
  if (station.IsRicher) explorer.Forget();
  if (!station.Taps.empty()) explorer.GoHome();
  for (auto& name : station.Taps) game.Tap(name);
  if (!station.Taps.empty()) game.WaitUntil([] { return View::Now().Name != "idle stage"; }, 20, station.Name);
  explorer.Explore();
}

Faults Travel(Sights& sights, const Plan& plan) {
  Faults faults;
  std::optional<Driver> game;
  std::optional<Explorer> explorer;
  try {
    game.emplace(Driver::Options{.Start = Starts::Title,
                                 .Seed = plan.Seed,
                                 .Language = E_Language::Kor,
                                 .Pictures = !plan.Screenshot.empty(),
                                 .FrameRate = 30,
                                 .EachFrame = [&] { sights.Look(); }});
    explorer.emplace(*game);
    for (auto& station : AllStations()) {
      Visit(*explorer, *game, station);
      explorer->GoHome();
    }
  } catch (const std::exception& error) {
    faults.insert(std::string("the game is stuck: ") + error.what());
  }
  if (explorer) faults.merge(explorer->Faults());
  if (!game) return faults;
  if (!plan.Screenshot.empty()) game->Picture(plan.Screenshot);
  game->Close();
  for (auto& error : game->TakeErrors()) faults.insert("reported: " + error);
  return faults;
}
}  // namespace

int PlayTour(const Plan& plan) {
  Sights sights;
  Faults faults = Travel(sights, plan);

  const bool isComplete = sights.Report();
  for (auto& fault : faults) std::printf("%s\n", fault.c_str());
  std::printf("%s, %zu errors\n", sights.Summary().c_str(), faults.size());
  return !isComplete || !faults.empty();
}
