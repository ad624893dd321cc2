/*
 * Adds buying gems and losing patience: two habits for the free main screen, and an answer that
 * can end a fight.
 */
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

/// The main road would lead it from fight to fight.
bool LeaveALongFight(TestPlayer& player) {
  // Asked about once a second during a fight, so a longer one is likelier to draw the 0.
  if (!player.Reaches("pause") || player.Whim().Range(0, 20) != 0) return false;
  return player.Tap("pause") && player.Tap("giveUp") && player.Tap("yes");
}
}  // namespace

void LearnToSpend(TestPlayer& player) {
  player.Add(LeaveALongFight);
  player.Add({"money", 120, BuyWithMoney});
  // Puts the boss tries at 2, which makes IsStuck true.
  player.Add({"restlessness", 120, [](TestPlayer& player) { player.GiveUpTheRun(); }});
}
