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

/// One fight a visit: the stages first, then the boss, whose wounds stay.
bool PlayTheRaid(TestPlayer& player) {
  if (!player.Reaches("raidPanel/close")) return false;
  player.Tap("raidPanel/start");
  const bool fights = std::exchange(player.IsOutForAFight, false), hasBoss = !player.Sees("raidPanel/boss/lock");
  for (int32_t i = 0; fights && !hasBoss && player.Sees(Format("stage[{0}]", i)); ++i) {
    const std::string stage = Format("raidPanel/stage[{0}]", i);
    if (!player.Sees(stage + "/done") && player.Tap(stage) && player.Tap("yes")) return true;
  }
  if (fights && hasBoss && player.Tap("raidPanel/boss") && player.Tap("yes")) return true;
  player.Tap("ok");
  return player.Tap("raidPanel/close");
}
}  // namespace

void LearnRaids(TestPlayer& player) {
  player.Add(PlayTheRaid);
  player.Add({"raid", 90, VisitTheRaid, "", 0.1});
}
