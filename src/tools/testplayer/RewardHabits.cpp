#include "engine/core/Format.h"
#include "tools/testplayer/TestPlayer.h"

namespace {

/// What waits to be claimed stands at the head of its list.
void ClaimMissions(TestPlayer& player) {
  if (!player.Tap("missions")) return;
  for (const char* tab : {"tabs/daily", "tabs/weekly", "tabs/challenge", "tabs/period", "tabs/newbie"}) {
    player.Tap(tab);
    for (int claims = 0; claims < 40; ++claims) {
      player.Wait(0.5);
      if (!player.Sees("list/done")) break;
      if (!player.Sees("list/mission/done")) {  // the list is sorted anew when its tab opens
        player.TapAny({"tabs/daily", "tabs/weekly"});
        player.Tap(tab);
        continue;
      }
      player.Tap("list/row");
      player.Acknowledge();
    }
  }
  player.Back();
}

void ClaimThePatrol(TestPlayer& player) {
  if (!player.Tap("patrolButton") || !player.Sees("collect")) return;
  if (player.Tap("collect")) player.Acknowledge();
  if (player.Tap("fast")) {
    if (player.Sees("free") && player.Tap("buy")) player.Acknowledge();
    player.Back();
  }
  player.Back();
}

void OpenGifts(TestPlayer& player) {
  if (!player.Tap("more")) return;
  player.Wait(0.5);
  if (player.Tap("gifts")) player.Wait(0.5);
  for (int index = 0; player.Sees(Format("mailbox/gift[{0}]", index)); ++index) {
    const std::string gift = Format("mailbox/gift[{0}]", index);
    if (!player.Sees(gift + "/had") && player.Tap(gift + "/row")) player.Acknowledge();
  }
  player.Back();
}

}  // namespace

void LearnTheRewards(TestPlayer& player) {
  player.Add({"missions", 300, ClaimMissions});
  player.Add({"patrol", 1800, ClaimThePatrol});
  player.Add({"gifts", 3600, OpenGifts});
}
