#include "engine/core/Format.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
/// Its own room, at the highest level that is open: what friends do faster, one player can do within the day.
void VisitTheRaid(TestPlayer& player) {
  player.IsOutForAFight = true;
  if (!player.Tap("raid/button")) return;
  player.Wait(1);
  if (!player.Sees("rooms") || !player.Tap("create")) return;
  player.Tap("window/create");
  player.Wait(1);
}

/// The stages first, then the boss, whose wounds stay.
bool FightInTheRaid(TestPlayer& player) {
  if (!player.Sees("raidPanel/boss/lock")) return player.Tap("raidPanel/boss") && player.Tap("yes");
  for (int32_t i = 0; player.Sees(Format("raidPanel/stage[{0}]", i)); ++i) {
    const std::string stage = Format("raidPanel/stage[{0}]", i);
    if (!player.Sees(stage + "/done") && player.Tap(stage) && player.Tap("yes")) return true;
  }
  return false;
}

/// How far it has come: stages, and tenths of the boss.
std::string ReadTheRaid(const TestPlayer& player) {
  int32_t done = 0;
  for (int32_t i = 0; player.Sees(Format("raidPanel/stage[{0}]", i)); ++i)
    done += player.Sees(Format("raidPanel/stage[{0}]/done", i));
  return Format("{0} {1}", done, player.ReadNumber("raidPanel/boss/share").value_or(0) / 10);
}

/// One fight a visit, and another as long as each brings it further, so that a strong player sees the raid through.
bool PlayTheRaid(TestPlayer& player, std::string& lastStand) {
  if (!player.Reaches("raidPanel/close")) return false;
  player.Tap("raidPanel/start");
  const std::string stand = ReadTheRaid(player);
  const bool isNewVisit = std::exchange(player.IsOutForAFight, false);
  const bool fights = isNewVisit || (!lastStand.empty() && stand != lastStand);
  lastStand = fights ? stand : "";
  if (fights && FightInTheRaid(player)) return true;
  player.Tap("ok");
  return player.Tap("raidPanel/close");
}
}  // namespace

void LearnRaids(TestPlayer& player) {
  player.Add([lastStand = std::string()](TestPlayer& player) mutable { return PlayTheRaid(player, lastStand); });
  player.Add({.Name = "raid", .Seconds = 90, .Follow = VisitTheRaid, .Share = 0.1, .Place = "rooms"});
}
