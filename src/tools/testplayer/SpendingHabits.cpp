#include "engine/core/Format.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
void BuyWithMoney(TestPlayer& player) {
  if (!player.Tap("shopTab")) return;
  player.Wait(1);
  if (player.Tap(Format("gems/gemCard[{0}]", player.Whim().Range(0, 4)))) {
    player.Wait(0.5);
    player.Tap("buy");  // the store's question
    player.Wait(1);
    player.Acknowledge();
  }
  player.Back();
}

void OpenARaid(TestPlayer& player) {
  if (!player.Tap("raid/button")) return;
  player.Wait(1);
  if (!player.Sees("rooms") || !player.Tap("create")) return;
  while (player.Tap("lower")) continue;
  player.Tap("create");
  player.Wait(1);
}

/// It fights through the stages and then the boss; when it has to wait, it leaves.
bool PlayTheRaid(TestPlayer& player) {
  if (!player.Reaches("raidPanel/close")) return false;
  player.Tap("raidPanel/start");
  const bool hasBoss = !player.Sees("raidPanel/boss/lock");
  for (int32_t i = 0; !hasBoss && player.Sees(Format("stage[{0}]", i)); ++i) {
    const std::string stage = Format("raidPanel/stage[{0}]", i);
    if (!player.Sees(stage + "/done") && player.Tap(stage) && player.Tap("yes")) return true;
  }
  if (hasBoss && player.Tap("raidPanel/boss") && player.Tap("yes")) return true;
  player.Tap("ok");
  return player.Tap("raidPanel/close");
}

/// The main road would lead it from fight to fight.
bool LeaveALongFight(TestPlayer& player) {
  if (!player.Reaches("pause") || player.Whim().Range(0, 20) != 0) return false;
  return player.Tap("pause") && player.Tap("giveUp") && player.Tap("yes");
}
}  // namespace

void LearnToSpend(TestPlayer& player) {
  player.Add(LeaveALongFight);
  player.Add(PlayTheRaid);
  player.Add({"money", 120, BuyWithMoney});
  player.Add({"raid", 120, OpenARaid});
  player.Add({"restlessness", 120, [](TestPlayer& player) { player.TriesAtTheBoss = 4; }});
}
