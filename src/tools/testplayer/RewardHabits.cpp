/*
 * Collects what the game hands out: mission rewards, patrol loot, mailbox gifts and chests. A
 * habit starts on the free main screen, clears what a claim opens with Acknowledge, and goes Back
 * where it has opened a panel. Signs call three of them early; gifts have none.
 */
#include "engine/core/Format.h"
#include "tools/testplayer/TestPlayer.h"

namespace {

/// Whether there was one among the rows that show.
bool ClaimAMission(TestPlayer& player) {
  for (const char* kind : {"plain", "dated"}) {
    for (int index = 0; player.Sees(Format("list/{0}[{1}]", kind, index)); ++index) {
      const std::string row = Format("list/{0}[{1}]", kind, index);
      if (player.Sees(row + "/done") && player.Tap(row)) return true;
    }
  }
  return false;
}

void ClaimMissions(TestPlayer& player) {
  if (!player.Tap("missions")) return;
  for (const char* tab : {"tabs/daily", "tabs/weekly", "tabs/challenge", "tabs/period", "tabs/newbie"}) {
    player.Tap(tab);
    player.Wait(0.5);
    // A claim ends the scan, so each round reads the rows anew from index 0. The limit of 40 ends
    // it should a row stay done.
    for (int claims = 0; claims < 40 && ClaimAMission(player); ++claims) {
      player.Acknowledge();
      player.Wait(0.5);
    }
  }
  player.Back();
}

void ClaimThePatrol(TestPlayer& player) {
  if (!player.Tap("patrolButton") || !player.Sees("collect")) return;
  if (player.Tap("collect")) player.Acknowledge();
  if (player.Tap("fast")) {
    // Buys only while "free" shows; this Back answers the tap on "fast", the last one the patrol
    // button.
    if (player.Sees("free") && player.Tap("buy")) player.Acknowledge();
    player.Back();
  }
  player.Back();
}

void OpenGifts(TestPlayer& player) {
  if (!player.Tap("more")) return;
  player.Wait(0.5);
  if (player.Tap("gifts")) player.Wait(0.5);
  for (int index = 0; player.Sees(Format("mailbox/row[{0}]", index)); ++index) {
    const std::string gift = Format("mailbox/row[{0}]", index);
    if (!player.Sees(gift + "/had") && player.Tap(gift)) player.Acknowledge();
  }
  player.Back();
}

/// What elites have left on the idle stage.
void OpenChests(TestPlayer& player) {
  if (player.Tap("chest")) player.Acknowledge();
}

}  // namespace

void LearnTheRewards(TestPlayer& player) {
  // Once 150 seconds, half of 300, have passed since the last visit, its sign puts it before
  // whatever is merely due.
  player.Add({"missions", 300, ClaimMissions, "missions/new", 1, true});
  player.Add({.Name = "patrol", .Seconds = 1800, .Follow = ClaimThePatrol, .Sign = "patrol/new", .Place = "collect"});
  player.Add({"gifts", 3600, OpenGifts});
  player.Add({"chests", 60, OpenChests, "chest"});
}
