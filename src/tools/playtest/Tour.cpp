#include <cstdio>

#include "tools/driver/Driver.h"
#include "tools/playtest/Plan.h"
#include "tools/playtest/tour/Explorer.h"
#include "tools/playtest/tour/Sights.h"
#include "tools/playtest/tour/Stations.h"

namespace {
using Faults = std::set<std::string>;

void Visit(Explorer& explorer, Driver& game, const Station& station) {
  if (const char* only = std::getenv("STATION"); only && !std::string(station.Name).contains(only)) return;
  std::printf("== %s\n", station.Name);
  if (station.Prepare) station.Prepare(game);
  if (!station.Taps.empty()) explorer.GoHome();
  for (auto& name : station.Taps) game.Tap(name);
  explorer.Explore();
}

Faults Travel(const Leg& leg, const Ref<Sights>& sights, const Plan& plan) {
  Faults faults;
  std::optional<Driver> game;
  auto start = [&](Driver& driver) {
    sights->Watch();
    leg.Start(driver);
  };
  try {
    game.emplace(Driver::Options{.Start = start, .Seed = plan.Seed, .Pictures = !plan.Screenshot.empty()});
    Explorer explorer(*game);
    for (auto& station : leg.Stations) Visit(explorer, *game, station);
    explorer.GoHome();
    faults = explorer.Faults();
  } catch (const std::exception& error) {
    faults.insert(std::string("the game is stuck: ") + error.what());
  }
  if (!game) return faults;
  if (!plan.Screenshot.empty()) game->Picture(plan.Screenshot);
  game->Close();
  for (auto& error : game->TakeErrors()) faults.insert("reported: " + error);
  return faults;
}
}  // namespace

int PlayTour(const Plan& plan) {
  auto sights = New<Sights>();
  Faults faults;
  const char* only = std::getenv("LEG");
  for (int i = 0; auto& leg : AllLegs()) if (!only || i++ == std::atoi(only)) faults.merge(Travel(leg, sights, plan));

  const bool isComplete = sights->Report();
  for (auto& fault : faults) std::printf("%s\n", fault.c_str());
  std::printf("%s, %zu errors\n", sights->Summary().c_str(), faults.size());
  return !isComplete || !faults.empty();
}
