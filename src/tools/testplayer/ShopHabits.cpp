#include "engine/core/Format.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
/// An advert, where the last tap has started one, and then what it has brought.
void SitThroughAdvert(TestPlayer& player) {
  for (int seconds = 0; seconds < 10 && player.Sees("skip"); ++seconds) player.Wait(1);
  player.Acknowledge();
}

void TakeFreeOffers(TestPlayer& player) {
  for (int place = 0; place < 6; ++place) {
    const std::string offer = Format("sale/offer[{0}]", place);
    if (!player.Sees(offer) || player.Sees(offer + "/soldOut")) continue;
    // An advert has no price in words.
    const std::string price = player.Read(offer + "/offerCost");
    if ((price.empty() || price == Localize::Get(E_Localize::ShopFree)) && player.Tap(offer + "/offerCost"))
      SitThroughAdvert(player);
  }
}

constexpr int64_t dearestHero = 1800;

/// Ten at a time where it can pay for them; fewer tickets go together. False where it can pay for none.
bool OpenChests(TestPlayer& player, const std::string& section, const std::string& card) {
  for (int size : {1, 0}) {
    const std::string draw = Format("{0}/{1}[{2}]", section, card, size);
    const int64_t price = player.ReadNumber(draw + "/cost").value_or(0);
    const bool isForTickets = price > 0 && !player.Read(draw + "/cost").starts_with(Localize::Get("BuyConfirmButton"));
    const bool isForGems = size == 1 && price <= player.ReadNumber("held/gems").value_or(0) - player.SavedForAHero;
    if (!(isForTickets || isForGems) || !player.Tap(draw)) continue;
    if (!isForTickets) player.Tap("pay");
    // One half for chests, the other for the next hero.
    if (isForGems && !isForTickets) player.SavedForAHero = std::min(player.SavedForAHero + price, dearestHero);
    player.Acknowledge();
    return true;
  }
  return false;
}

/// A few draws a visit, for who has saved up.
void VisitTheChests(TestPlayer& player, const std::string& section, const std::string& card) {
  constexpr int32_t mostDraws = 5;
  if (player.Sees(section + "/due") && player.Tap(section + "/reward")) player.Acknowledge();
  for (int32_t draws = 0; draws < mostDraws && OpenChests(player, section, card); ++draws) continue;
}

void VisitTheShop(TestPlayer& player) {
  if (!player.Tap("shopTab")) return;
  player.Wait(1);
  if (!player.Sees("packTab")) return player.Acknowledge();
  TakeFreeOffers(player);
  player.Scroll("main", 600);
  const bool startsWithGear = player.Whim().Range(0, 2) == 0;
  for (bool isGear : {startsWithGear, !startsWithGear})
    VisitTheChests(player, isGear ? "gear" : "skills", isGear ? "gearCard" : "skillCard");
  player.Scroll("main", -700);
  player.Back();
}

void StartTheBuffs(TestPlayer& player) {
  if (!player.Tap("buffs/button")) return;
  for (int row = 0; player.Sees(Format("buff[{0}]", row)); ++row) {
    const std::string buff = Format("buff[{0}]", row);
    player.Tap(buff + "/raise");
    if (!player.Sees(buff + "/running") && player.Tap(buff + "/start")) SitThroughAdvert(player);
  }
  player.Back();
}

void ClimbTheGrowthPass(TestPlayer& player) {
  if (!player.Sees("growth/new") || !player.Tap("growth/button")) return;
  player.Wait(0.5);
  // It opens at the last step that is reached, and has rows only for those in sight.
  for (int drags = 0; drags < 12 && !player.Sees("steps/0"); ++drags) player.Scroll("steps", -600);
  player.Wait(1);  // a touch on a list that still glides only stops it
  for (int row = 0; row < 20; ++row) {
    const std::string step = Format("steps/{0}", row);
    if (!player.Sees(step)) player.Scroll("steps", 600);
    if (!player.Sees(step + "/reached")) break;
    if (player.Tap(step + "/free")) player.Acknowledge();
  }
  player.Back();
}
}  // namespace

void LearnTheShop(TestPlayer& player) {
  player.Add({.Name = "shop", .Seconds = 240, .Follow = VisitTheShop, .Sign = "shopTab/new", .Place = "packTab"});
  player.Add({"buffs", 900, StartTheBuffs, "buffs/new", 1, true});
  player.Add({"growth pass", 300, ClimbTheGrowthPass, "growth/new"});
}
