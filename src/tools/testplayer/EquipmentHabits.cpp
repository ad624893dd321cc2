#include "engine/core/Format.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
constexpr int piecesInSight = 8;

/// 0 where there is no such piece.
int64_t StatOfSpare(const TestPlayer& player, int place) {
  return player.ReadNumber(Format("list/stat[{0}]", place)).value_or(0);
}

int64_t StatOfWorn(const TestPlayer& player) { return player.ReadNumber("worn/stat").value_or(0); }

void WearTheBest(TestPlayer& player) {
  int best = 0;
  for (int place = 1; place < piecesInSight; ++place) {
    if (StatOfSpare(player, place) > StatOfSpare(player, best)) best = place;
  }
  if (StatOfSpare(player, best) > StatOfWorn(player) && player.Tap(Format("list/cell[{0}]", best))) player.Tap("equip");
}

/// Only where there are many, so that enough stay for the fusion.
void SellAWeakSpare(TestPlayer& player) {
  const int last = piecesInSight - 1;
  const int64_t stat = StatOfSpare(player, last);
  if (stat == 0 || stat * 2 > StatOfWorn(player) || !player.Tap(Format("list/cell[{0}]", last))) return;
  if (player.Tap("sell") && player.Tap("yes")) player.Wait(1);
  player.Acknowledge();
}

/// A few levels for each slot in turn, so that the first doesn't take all coins.
void BuyLevels(TestPlayer& player) {
  const int64_t price = player.ReadNumber("up/cost").value_or(0);
  const int64_t coins = player.ReadNumber("holdings/coin").value_or(0);
  if (price < 1 || coins < price) return;
  player.Hold("up", coins > 40 * price ? 0.45 : 0);
  player.Acknowledge();
}

void LookAfterTheGear(TestPlayer& player) {
  if (!player.Sees("closeBox") && !player.Tap("gear/button")) return;
  player.Wait(0.5);
  if (player.Tap("equipBox/weapon/cell") && player.Sees("inventory")) {
    player.Wait(0.5);
    for (std::string slot : {"weapon", "armor", "helmet", "boots", "ring", "necklace"}) {
      player.Tap("inventory/" + slot);  // the open tab takes none
      WearTheBest(player);
      BuyLevels(player);
      SellAWeakSpare(player);
    }
    player.Back();
  }
}

void FuseTheSpares(TestPlayer& player) {
  if (!player.Tap("fusionTab")) return;
  player.Wait(1);
  if (!player.Sees("modes")) return player.Acknowledge();
  player.Tap("modes/multi");
  for (int grade = 1; grade <= 3; ++grade) {
    if (!player.Sees(Format("grades/new{0}", grade))) continue;
    player.Tap(Format("grades/grade{0}", grade));
    if (player.Tap("autoFill") && player.Tap("fuse")) player.Tap("yes");
    player.Wait(1);
    player.Acknowledge();
  }
  player.Back();
}
}  // namespace

void LearnEquipment(TestPlayer& player) {
  player.Add([](TestPlayer& player) { return player.Tap("closeBox"); });
  // The advice after a defeat, which the back key leaves open: the habits below follow it anyway.
  player.Add([](TestPlayer& player) { return player.Sees("window/gacha") && player.Tap("window/close"); });
  player.Add({"gear", 90, LookAfterTheGear});
  player.Add({"fusion", 600, FuseTheSpares});
}
