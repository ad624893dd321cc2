#include "engine/core/Format.h"
#include "master/text/Localize.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
/// False where a message has said no.
bool TapsAndGets(TestPlayer& player, const std::string& name) {
  if (!player.Tap(name)) return false;
  const bool isRefused = player.Sees("ok");
  player.Acknowledge();
  return !isRefused;
}

/// Of each row in turn, for as long as any can be had: a level, then ten at once, then a hundred. A row that has
/// refused is left alone, and who can't pay for a level doesn't ask for ten.
void BuyFromTheRows(TestPlayer& player) {
  for (const char* step : {"x1", "x10", "x100"}) {
    player.Tap(step);
    if (!player.Sees(step)) return;
    std::set<std::string> refused;
    int32_t bought = 0;
    for (int32_t round = 0, before = -1; round < 10 && std::exchange(before, bought) != bought; ++round) {
      for (int32_t index = 0; player.Sees(Format("list/row[{0}]", index)); ++index) {
        const std::string row = Format("list/row[{0}]/buy", index);
        if (refused.contains(row)) continue;
        if (TapsAndGets(player, row))
          ++bought;
        else
          refused.insert(row);
      }
    }
    if (bought == 0) return;
  }
}

void GrowTheHero(TestPlayer& player, int32_t mostLevels) {
  if (!player.Tap("grow")) return;
  for (int32_t level = 0; level < mostLevels && TapsAndGets(player, "up"); ++level) player.Wait(2);
  player.Tap("close");
}

/// Buys who can be paid for, and raises the others from what the hero in play has left over: some of their abilities
/// serve all.
void TendTheOtherHeroes(TestPlayer& player) {
  if (!player.Tap("heroes")) return;
  auto rowAt = [](int32_t index) { return Format("list/hero[{0}]", index); };
  int32_t inPlay = 0;
  for (int32_t index = 0; player.Tap(rowAt(index)); ++index) {
    if (player.Tap("buy")) {
      const bool isBought = player.TapAny({"pay", "no"}) && !player.Sees("buy");
      player.Acknowledge();
      if (!isBought) continue;
      player.SavedForAHero = 0;
      // The new one goes into battle at once, but the old one has grown.
      if (player.Tap("heroTab") && player.Tap("heroes") && player.Tap(rowAt(inPlay))) player.Tap("change");
      return player.Acknowledge();
    }
    if (player.Reaches("change")) {
      GrowTheHero(player, 1);
    } else {
      inPlay = index;
    }
  }
  player.Tap("close");
}

/// Raises every pet that it can, and fills an empty slot with the last one that is free.
void TendThePets(TestPlayer& player, const std::string& slot) {
  if (!player.Tap(slot + "/cell")) return;
  const bool isEmpty = !player.Sees("remove");
  std::string chosen;
  for (int32_t index = 0; player.Tap(Format("list/pet[{0}]", index)); ++index) {
    const std::string pet = Format("list/pet[{0}]", index);
    while (player.Tap("up")) {
    }
    if (player.Sees("change") && !player.Sees(pet + "/along")) chosen = pet;
  }
  if (!isEmpty || chosen.empty() || !player.Tap(chosen) || !player.Tap("change")) player.Tap("close");
}

void VisitTheHero(TestPlayer& player, bool looksAtAll) {
  if (!player.Tap("heroTab")) return;
  player.Wait(0.5);
  if (!player.Sees("training") && !player.Tap("heroTab")) return;  // a tap just after a reward may be caught
  if (looksAtAll) TendTheOtherHeroes(player);
  if (!player.Sees("training") && !player.Tap("heroTab")) return;
  GrowTheHero(player, 10);
  if (player.Tap("training")) {
    BuyFromTheRows(player);
    if (player.Task == Localize::Get("MissionLookAt23")) player.Tap("traitTab");
    player.Tap("close");
  }
  for (const char* slot : {"pet1", "pet2", "pet3"}) TendThePets(player, slot);
  player.Tap("battleTab");
}

/// All that it has, for points of the other kind.
void ExchangePoints(TestPlayer& player) {
  if (!player.Tap("trade")) return;
  player.Slide("blocks");
  if (player.Tap("window/trade")) {
    player.Wait(1);
    player.Acknowledge();
  }
  if (player.Sees("blocks")) player.Back();  // it has less than a block costs
}

/// A part of what could be bought of each offer in turn, so that none falls behind. What none of them takes is
/// exchanged.
void SpendAscensionPoints(TestPlayer& player) {
  constexpr int32_t mostPurchases = 60, dearest = 1000;
  constexpr float part = 0.3f;
  int32_t purchases = 0;
  auto held = [&] { return player.ReadNumber("held").value_or(0); };
  for (bool hasBought = true; std::exchange(hasBought, false) && purchases < mostPurchases;) {
    for (int32_t index = 0; player.Sees(Format("offers/offer[{0}]", index)); ++index) {
      const std::string offer = Format("offers/offer[{0}]", index);
      const auto price = player.ReadNumber(offer + "/price");
      const int64_t before = held();
      if (!price || *price > before || !player.Tap(offer)) continue;
      player.Slide("window/slider", part);
      TapsAndGets(player, player.Sees("ok") ? "ok" : "buy");
      if (held() >= before) continue;  // it has no further level
      hasBought = true;
      ++purchases;
    }
  }
  const bool isOver = purchases < mostPurchases && held() > dearest;
  if (!player.Tap("stats")) return;
  if (isOver) ExchangePoints(player);
  BuyFromTheRows(player);
  player.Tap("close");
}

/// By the quest card: once, to see what it is about.
bool IsAskedToAscend(const TestPlayer& player) {
  return !player.Task.empty() && Localize::Get("MissionAscend").starts_with(player.Task);
}

/// It comes by now and then to spend its points, and at once when there are many, or when it is stuck.
TestPlayer::Habit VisitingTheAscension() {
  static constexpr double secondsOfARush = 150;
  auto visit = [passes = 0](TestPlayer& player) mutable {
    const bool isAsked = IsAskedToAscend(player), isStuck = player.IsStuck() || isAsked;
    if ((!isStuck && !player.Sees("ascend/new") && ++passes % 15 != 1) || !player.Tap("ascend")) return;
    SpendAscensionPoints(player);
    const bool isWorthIt = !(player.IsNewcomer() || isAsked) || player.ReadNumber("rewards/points") > 0;
    if (isStuck && isWorthIt && TapsAndGets(player, "ascend") && player.Tap("yes")) {
      player.TriesAtTheBoss = player.TriesToday = passes = 0;  // the new points are spent at the next visit
      player.TurnToTheFight();
      player.SeeOut(secondsOfARush);
    } else {
      player.Tap("close");
    }
  };
  return {.Name = "ascension", .Seconds = 40, .Follow = visit, .Sign = "ascend/new", .Place = "rewards/points"};
}
}  // namespace

void LearnHeroes(TestPlayer& player) {
  auto visit = [visits = 0](TestPlayer& player) mutable { VisitTheHero(player, visits++ % 3 == 0); };
  player.Add({.Name = "hero", .Seconds = 300, .Follow = visit, .Share = 0.05, .Place = "pet1"});
  player.Add(VisitingTheAscension());
}
