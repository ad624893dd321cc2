#include <optional>

#include "engine/core/Format.h"
#include "master/text/Localize.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
constexpr int piecesInSight = 8;

/// 0 where there is no such piece.
int64_t StatOfSpare(const TestPlayer& player, int place) {
  return player.ReadNumber(Format("list/stat[{0}]", place)).value_or(0);
}

int64_t StatOfWorn(const TestPlayer& player) { return player.ReadNumber("worn/stat").value_or(0); }

/// Goes by the marks of the window, and of several by what each says when it is tapped.
void WearTheBest(TestPlayer& player) {
  int best = -1;
  int64_t most = 0;
  for (int place = 0; place < piecesInSight; ++place) {
    if (!player.Sees(Format("list/better[{0}]", place)) || !player.Tap(Format("list/cell[{0}]", place))) continue;
    const int64_t gain = player.ReadNumber("worn/gain").value_or(0);
    if (gain > most) best = place, most = gain;
  }
  if (best >= 0 && player.Tap(Format("list/cell[{0}]", best))) player.Tap("equip");
}

/// Only where there are many, so that enough stay for the fusion.
void SellAWeakSpare(TestPlayer& player) {
  const int last = piecesInSight - 1;
  const int64_t stat = StatOfSpare(player, last);
  if (stat == 0 || stat * 2 > StatOfWorn(player) || !player.Tap(Format("list/cell[{0}]", last))) return;
  if (player.Tap("sell") && player.Tap("yes")) player.Wait(1);
  player.Acknowledge();
}

int64_t Coins(const TestPlayer& player) { return player.ReadNumber("holdings/coin").value_or(0); }

/// Taps, or holds the button where there is much to spend, until no more than `rest` coins are left.
void BuyLevels(TestPlayer& player, int64_t rest) {
  constexpr int64_t manyLevels = 8;
  auto price = [&] { return player.ReadNumber("up/cost").value_or(0); };
  for (int32_t taps = 0; taps < manyLevels && price() > 0 && Coins(player) - price() >= rest; ++taps) {
    const bool hasMuch = Coins(player) - rest > manyLevels * price();
    const bool isDone =
        hasMuch ? player.HoldWhile("up",
                                   [&, looks = 0]() mutable {
                                     return ++looks < 275 && Coins(player) - price() > rest && !player.Sees("ok");
                                   })
                : player.Tap("up");
    if (!isDone || player.Sees("ok")) break;
  }
  player.Acknowledge();
}

/// One that may fail takes all levels with it then, so it needs rubies to begin anew.
void BuyRubyLevels(TestPlayer& player) {
  constexpr int64_t certain = 100, daring = 85, pricesToSpare = 15;
  if (!player.Tap("ofWorn/ruby")) return;
  auto isWorthIt = [&] {
    const int64_t spare = player.ReadNumber("holdings/ruby").value_or(0) / pricesToSpare;
    const bool dares = !player.Sees("noBonus") && spare >= player.ReadNumber("up/cost").value_or(0);
    return player.ReadNumber("odds").value_or(0) >= (dares ? daring : certain);
  };
  while (isWorthIt() && player.Tap("up") && !player.Sees("ok")) player.Wait(1);
  player.Acknowledge();
  player.Tap("close");
}

/// What can be done with a worn piece, where the card asks to see it. Simple ones have no such buttons.
void LookAtTheWorks(TestPlayer& player) {
  for (auto [mission, way] : {std::pair{"MissionLookAt18", "renewal"},
                              {"MissionLookAt15", "legend"},
                              {"MissionLookAt16", "legend"},
                              {"MissionLookAt17", "legend"},
                              {"MissionLookAt13", "transfer"}}) {
    if (player.Task != Localize::Get(mission)) continue;
    const std::string works = std::string("works/") + way;
    for (const char* slot : {"helmet", "armor", "boots", "ring", "necklace"}) {
      if (!player.Sees(works)) player.Tap(std::string("tabs/") + slot);
    }
    if (!player.Tap(works)) continue;
    player.Wait(0.5);
    player.Acknowledge();
    player.Back();
  }
}

/// It comes by when there are coins for a few levels, and knows what those cost from its last look.
class GearKeeper {
public:
  void operator()(TestPlayer& player) {
    const int64_t worthAVisit = _coinsWorthAVisit.value_or(player.IsNewcomer() ? 5 : 8);  // who reads earns meanwhile
    const bool isWorthIt = player.IsSentByTheCard || player.ReadNumber("currencies/coins").value_or(0) >= worthAVisit;
    if (!isWorthIt && ++_passes < 12) return;
    _passes = 0;
    if (!player.Sees("closeBox") && !player.Tap("gear/button")) return;
    player.Wait(0.5);
    if (!player.Tap("equipBox/weapon/cell") || !player.Sees("spares")) return;
    player.Wait(0.5);
    LookAtTheWorks(player);
    // What the quest's card asks for comes first, with all that there is.
    for (auto [name, mission] : {std::pair{"weapon", "MissionUpgradeEquipTarget0"},
                                 {"helmet", "MissionUpgradeEquipTarget1"},
                                 {"armor", "MissionUpgradeEquipTarget2"}}) {
      if (!player.IsAskedTo(mission)) continue;
      player.Tap(std::string("tabs/") + name);
      WearTheBest(player);
      BuyLevels(player, 0);
    }
    if (player.IsAskedTo("MissionUpgradeEquipRubyLevel")) BuyRubyLevels(player);
    // The weapon takes the largest share, and what the others leave. Newcomers hardly look at the others.
    struct Slot {
      const char* Name;
      double Share;
    };
    int64_t cheapest = 0;
    for (auto [name, share] : {Slot{"weapon", player.IsNewcomer() ? 0.5 : 0.35},
                               {"armor", 0.35},
                               {"helmet", 0.2},
                               {"boots", 0.25},
                               {"ring", 0.5},
                               {"necklace", 0.4},
                               {"weapon", 1}}) {
      player.Tap(std::string("tabs/") + name);  // the open tab takes none
      WearTheBest(player);
      BuyLevels(player, ToInt64(double(Coins(player)) * (1 - share)));
      SellAWeakSpare(player);
      const int64_t price = player.ReadNumber("up/cost").value_or(0);
      if (price > 0 && (cheapest == 0 || price < cheapest)) cheapest = price;
    }
    _coinsWorthAVisit = 3 * cheapest;
    player.Back();
  }

private:
  std::optional<int64_t> _coinsWorthAVisit;
  int32_t _passes = 0;
};

/// Spares for the worn piece on display: the button opens a window that takes as many as it needs.
void MeltSpares(TestPlayer& player, const std::string& way) {
  if (!player.Tap("works/" + way)) return;
  player.Wait(0.5);
  player.Acknowledge();  // the first time it explains itself
  const std::string melt = way == "legend" ? "window/up" : "runes/up";
  for (int place = 0; !player.Reaches(melt) && player.Tap(Format("list/cell[{0}]", place)); ++place) continue;
  if (player.Tap(melt) && player.Tap("yes")) player.Wait(3);
  player.Acknowledge();
  for (int windows = 0; windows < 4 && !player.Reaches("spares/worn"); ++windows) player.Back();
}

/// A better grade comes first, then what runes can change.
void VisitTheForge(TestPlayer& player) {
  if (!player.Sees("closeBox") && !player.Tap("gear/button")) return;
  player.Wait(0.5);
  if (!player.Tap("equipBox/weapon/cell") || !player.Sees("spares")) return;
  for (const char* slot : {"weapon", "armor", "helmet", "boots", "ring", "necklace"}) {
    player.Tap(std::string("tabs/") + slot);
    BuyRubyLevels(player);
    for (const char* way : {"legend", "renewal"}) MeltSpares(player, way);
  }
  player.Back();
}

void FuseTheSpares(TestPlayer& player) {
  if (!player.Tap("fusionTab")) return;
  player.Wait(1);
  player.Acknowledge();  // the first time somebody explains it
  if (!player.Sees("modes")) return;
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
  player.Add({.Name = "gear", .Seconds = 10, .Follow = GearKeeper(), .Place = "pet1"});
  player.Add({.Name = "forge", .Seconds = 3600, .Follow = VisitTheForge, .Share = 0.05, .Place = "pet1"});
  player.Add({.Name = "fusion", .Seconds = 600, .Follow = FuseTheSpares, .Sign = "fusionTab/new", .Place = "modes"});
}
