#include "engine/core/Format.h"
#include "master/text/Localize.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
/// For as long as nothing says no, or asks for more than it has.
void TapOn(TestPlayer& player, const std::string& name, int32_t most) {
  for (int32_t taps = 0; taps < most && player.Tap(name); ++taps) {
    player.Wait(0.5);
    if (player.Tap("no")) return;
    if (player.Sees("ok")) return player.Acknowledge();
  }
}

/// Fills each place with the first rune that is free, and spends its dust.
void TendTheRunes(TestPlayer& player) {
  if (!player.Tap("runes")) return;
  player.Wait(0.5);
  for (int32_t place = 1; place <= 4; ++place) {
    const std::string slot = Format("slots/slot{0}", place);
    if (player.Sees(slot + "/closed") || !player.Tap(slot) || player.Tap("no")) continue;  // a closed one costs gems
    if (player.Sees(slot + "/empty") && player.Tap("list/cell[0]")) player.Tap("equip");
    TapOn(player, "up", 10);
  }
  player.Tap("close");
}

void RollTheTraits(TestPlayer& player) {
  if (!player.Tap("training")) return;
  player.Tap("traitTab");
  for (int32_t rolls = 0; rolls < 5 && player.Tap("roll"); ++rolls)
    player.TapAny({"yes", "ok"});  // it lets good ones go for others
  player.Acknowledge();
  player.Tap("close");
}

void VisitTheHeroAgain(TestPlayer& player) {
  if (!player.Tap("heroTab")) return;
  player.Wait(0.5);
  TendTheRunes(player);
  RollTheTraits(player);
  player.Tap("battleTab");
}

/// Tickets for a piece or a skill of its choice lie first in the bag; any will do.
void UseTickets(TestPlayer& player) {
  if (!player.Tap("idle/more") || !player.Tap("items/button")) return;
  player.Wait(0.5);
  while (player.Tap("bag/item[0]")) {
    const std::string title = player.Read("head/title");
    if (title != Localize::Get("ItemName_201") && title != Localize::Get("ItemName_202")) break;
    if (!player.Tap("use") || !player.TapAny({"list/cell[0]", "skills/skill[0]"})) break;
    if (!player.TapAny({"take", "confirm"}) || !player.Tap("yes")) break;
    player.Wait(1);
    player.Acknowledge();
  }
}

/// What has piled up goes to the smaller shops. Their prices take the crests that a hero grows by.
void Trade(TestPlayer& player) {
  if (player.IsAskedTo("MissionCharacterGrowLevelUpWithParam") || !player.Tap("shopTab")) return;
  player.Wait(1);
  for (const char* door : {"trade", "minstrel"}) {
    if (!player.Tap(door)) continue;
    player.Wait(0.5);
    for (int32_t row = 0; player.Sees(Format("rows/row[{0}]", row)); ++row) {
      const std::string offer = Format("rows/row[{0}]", row);
      if (player.Sees(offer + "/soldOut") || !player.Tap(offer)) continue;
      player.TapAny({"pay", "no"});
      player.Acknowledge();
    }
    player.Tap("close");
  }
  player.Back();
}
}  // namespace

void LearnToUseLeftovers(TestPlayer& player) {
  player.Add({"runes and traits", 1200, VisitTheHeroAgain, "", 0.05});
  player.Add({"tickets", 3600, UseTickets});
  player.Add({"trade", 3600, Trade, "", 0.05});
}
