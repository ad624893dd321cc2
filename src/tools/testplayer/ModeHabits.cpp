#include "tools/testplayer/TestPlayer.h"
namespace {
/// A mode's panel opens again after each battle: it fights on while it can pay, and then leaves.
bool SpendEntries(TestPlayer& player) {
  for (const std::string panel : {"farmingPanel", "dungeonPanel", "defencePanel", "undyingPanel"}) {
    if (!player.Reaches(panel + "/close")) continue;
    const auto entries = player.ReadNumber(panel + (panel == "farmingPanel" ? "/points/points" : "/enter/count"));
    if (entries.value_or(0) > 0 && player.Tap(panel + "/enter") && !player.Sees("ok")) return true;
    player.Acknowledge();
    return player.Tap(panel + "/close");
  }
  return false;
}

/// The first opponent whom it hasn't fought; without one it leaves.
bool PlayTheLeague(TestPlayer& player) {
  if (!player.Reaches("leaguePanel/info")) return false;
  player.Tap("leaguePanel/refresh");
  player.Acknowledge();
  for (int32_t i = 0; i < 3; ++i) {
    const std::string row = Format("opponents/opponent[{0}]", i);
    if (player.Sees(row + "/won") || player.Sees(row + "/lost") || !player.Tap(row)) continue;
    if (player.Tap("difficulty[1]") && !player.Sees("ok")) return true;
    break;
  }
  player.Acknowledge();
  return player.Tap("battleTab");
}

void VisitAMarkedMode(TestPlayer& player) {
  if (!player.Tap("dungeon/button")) return;
  for (int32_t i = 0; player.Sees(Format("choice[{0}]", i)); ++i) {
    if (player.Sees(Format("choice[{0}]/new", i)) && player.Tap(Format("choice[{0}]", i))) return;
  }
  player.Back();
}
}  // namespace

void LearnTheModes(TestPlayer& player) {
  player.Add([](TestPlayer& player) { return player.Tap("modeResult/next"); });
  for (auto answer : {SpendEntries, PlayTheLeague}) player.Add(answer);
  player.Add({"dungeons", 300, VisitAMarkedMode});
  player.Add({"league", 3600, [](TestPlayer& player) { player.Tap("leagueTab"); }});
}
