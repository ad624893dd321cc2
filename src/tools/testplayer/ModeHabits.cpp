#include "engine/core/Format.h"
#include "master/text/Localize.h"
#include "tools/testplayer/TestPlayer.h"
namespace {
/// Whether the tap leads into a battle. A refusal is sent away here: `Acknowledge` would ask the panel's answer again.
bool EntersBy(TestPlayer& player, const std::string& button, const std::string& panel) {
  if (!player.Tap(button)) return false;
  player.Wait(1);
  if (player.Tap("story")) {  // a talk had begun over the button
    while (player.Tap("story")) continue;
    player.Tap(button);
    player.Wait(1);
  }
  if (!player.Sees(panel)) return true;
  if (!player.Reaches(panel)) player.Back();
  return false;
}

/// A ticket passes a level that it has passed before. Now and then it goes on climbing instead.
bool Sweeps(TestPlayer& player, const std::string& panel) {
  if (player.ReadNumber(panel + "/sweep/count").value_or(0) == 0 || player.Whim().Range(0, 2) == 0) return false;
  player.Tap(panel + "/lower");
  return player.Tap(panel + "/sweep");
}

/// A mode's panel opens again after each battle.
bool SpendEntries(TestPlayer& player) {
  for (const std::string panel : {"farmingPanel", "dungeonPanel", "defencePanel", "undyingPanel"}) {
    if (!player.Reaches(panel + "/close")) continue;
    const auto entries = player.ReadNumber(panel + (panel == "farmingPanel" ? "/points/points" : "/enter/count"));
    const bool fights = std::exchange(player.IsOutForAFight, false) && entries.value_or(0) > 0;
    if (fights && Sweeps(player, panel)) return true;
    if (fights) player.Tap(panel + "/higher");
    if (fights && EntersBy(player, panel + "/enter", panel + "/close")) return true;
    return player.Tap(panel + "/close");
  }
  return false;
}

/// The next floor, which costs nothing to try: the last one that isn't locked.
bool ClimbTheTower(TestPlayer& player) {
  if (!player.Reaches("towerPanel/close")) return false;
  player.Wait(1);
  while (player.Tap("story")) continue;
  int32_t floors = 0;
  while (player.Sees(Format("floors/enter[{0}]", floors))) ++floors;
  const bool fights = std::exchange(player.IsOutForAFight, false) && floors > 0;
  if (fights && EntersBy(player, Format("floors/enter[{0}]", floors - 1), "towerPanel/close")) return true;
  return player.Tap("towerPanel/close");
}

/// The first opponent whom it hasn't fought; without one it leaves.
bool PlayTheLeague(TestPlayer& player) {
  if (!player.Reaches("leaguePanel/info")) return false;
  if (!std::exchange(player.IsOutForAFight, false)) return player.Tap("ok") || player.Tap("battleTab");
  if (player.Tap("leaguePanel/refresh")) player.Tap("ok");
  auto rowAt = [](int32_t index) { return Format("opponents/opponent[{0}]", index); };
  for (int32_t i = 0; player.Sees(rowAt(i)); ++i) {
    if (player.Sees(rowAt(i) + "/won") || player.Sees(rowAt(i) + "/lost")) continue;
    if (!player.Reaches(rowAt(i))) player.Scroll("leaguePanel/opponents", 400);
    if (!player.Tap(rowAt(i))) continue;
    if (EntersBy(player, "difficulty[1]", "leaguePanel/info")) return true;
    break;
  }
  player.Tap("ok");
  return player.Tap("battleTab");
}

/// After an ascension. Normal has been passed by then, and a defeat leads back there.
bool ChooseHard(TestPlayer& player) { return player.Sees("normal") && player.Tap("hard") && player.Tap("yes"); }

/// Those that are marked take turns, and the tower, which never is.
TestPlayer::Habit VisitingTheModes(double share) {
  auto visit = [next = 0](TestPlayer& player) mutable {
    if (!player.Tap("dungeon/button")) return;
    player.IsOutForAFight = true;
    int32_t count = 0;
    while (player.Sees(Format("choice[{0}]", count))) ++count;
    for (int32_t index = 0; index < count; ++index) {
      if (player.Task.contains(player.Read(Format("choice[{0}]", index)))) next = index;
    }
    for (int32_t tries = 0; tries < count; ++tries) {
      const std::string choice = Format("choice[{0}]", next++ % count);
      const bool isTower = player.Read(choice) == Localize::Get("ChallengeBattleTitle_1");
      if ((isTower || player.Sees(choice + "/new")) && player.Tap(choice)) return;
    }
    player.Back();
  };
  return {.Name = "dungeons", .Seconds = 120, .Follow = visit, .Share = share, .Place = "choice[0]"};
}
}  // namespace

void LearnTheModes(TestPlayer& player) {
  player.Add([](TestPlayer& player) { return player.Tap("modeResult/next"); });
  for (auto answer : {SpendEntries, ClimbTheTower, PlayTheLeague, ChooseHard}) player.Add(answer);
  constexpr double share = 0.15;  // the road comes first
  player.Add(VisitingTheModes(share));
  player.Add({"league", 300,
              [](TestPlayer& player) {
                player.IsOutForAFight = true;
                player.Tap("leagueTab");
              },
              "", share / 2});
}
