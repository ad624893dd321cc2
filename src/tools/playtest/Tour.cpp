/*
 * Leads the game through all stations and explores what can be reached from each, while `Sights`
 * looks on at every frame. `PlayTour` owns the sights and `Travel` the game and its explorer;
 * `Visit` handles one station at a time. Failures travel up as exceptions and end as lines in a
 * set, so equal ones count once. The exit code is 0 only if the sights are complete and no fault
 * was found.
 */
#include <cstdio>

#include "master/define/E_Language.h"
#include "tools/driver/Driver.h"
#include "tools/playtest/Plan.h"
#include "tools/playtest/tour/Explorer.h"
#include "tools/playtest/tour/Sights.h"
#include "tools/playtest/tour/Stations.h"
#include "tools/playtest/tour/View.h"

namespace {
using Faults = std::set<std::string>;

// Needs at least one name, as `back` is called on the list; `Visit` skips stations without taps.
void Tap(Driver& game, const std::vector<std::string>& names) {
  for (auto& name : names) game.Tap(name);
  game.WaitUntil([] { return View::Now().Name != "idle stage"; }, 20, names.back());
}

void GoTo(const Station& station, Explorer& explorer, Driver& game) {
  for (int32_t tries = 3; tries > 0; --tries) {
    explorer.GoHome();
    try {
      return Tap(game, station.Taps);
    } catch (const std::exception&) {  // the battle may have gone on to another stage in between
      // Each try starts over from home. The third failure is passed on and ends the tour in
      // `Travel`, with the remaining stations unvisited.
      if (tries == 1) throw;
    }
  }
}

void Visit(const Station& station, Explorer& explorer, Driver& game) {
  std::printf("== %s\n", station.Name);
  if (station.Prepare) station.Prepare(game);
  if (station.IsRicher) explorer.Forget();
  if (!station.Taps.empty()) GoTo(station, explorer, game);
  explorer.Explore();
  explorer.GoHome();
}

Faults Travel(Sights& sights, const Plan& plan) {
  Faults faults;
  // Both live outside the `try`, so that after a failure the explorer's faults, the last picture
  // and the game's errors can still be collected.
  std::optional<Driver> game;
  std::optional<Explorer> explorer;
  try {
    game.emplace(Driver::Options{.Start = Starts::Title,
                                 .Seed = plan.Seed,
                                 .Language = E_Language::Kor,
                                 .Screen = plan.Screen,
                                 .Pictures = !plan.Screenshot.empty(),
                                 .FrameRate = 30,
                                 .EachFrame = [&] { sights.Look(); }});
    explorer.emplace(*game);
    for (auto& station : AllStations()) Visit(station, *explorer, *game);
  } catch (const std::exception& error) {
    faults.insert(std::string("the game is stuck: ") + error.what());
  }
  if (explorer) faults.merge(explorer->Faults());
  if (!game) return faults;
  if (!plan.Screenshot.empty()) game->Picture(plan.Screenshot);
  // Closing comes before the errors are taken, so those reported while closing count too.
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
