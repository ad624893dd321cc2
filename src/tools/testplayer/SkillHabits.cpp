#include "engine/core/Format.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
/// Rather the next level of one that it has than something new, and by chance among equals.
bool PickAnAbility(TestPlayer& player) {
  if (!player.Sees("offer/cards")) return false;
  constexpr int32_t cards = 3;
  std::string favourite = "cards/card[0]";
  for (int32_t most = -1, step = 0, first = player.Whim().Range(0, cards); step < cards; ++step) {
    const std::string card = Format("cards/card[{0}]", (first + step) % cards);
    player.Offered.insert(player.Read(card + "/name"));
    int32_t level = 0;
    while (player.Sees(Format("{0}/pip[{1}]", card, level))) ++level;
    if (player.Sees(card) && level > most) favourite = card, most = level;
  }
  if (player.Tap(favourite) || player.Tap("cards/card[0]")) player.Tap("offer/confirm");
  return true;
}

/// With which a fully grown hero begins a run.
bool ChooseFreely(TestPlayer& player) {
  if (!player.Sees("freeChoice")) return false;
  constexpr int32_t inSight = 20;
  if (player.Tap(Format("freeChoice/offer[{0}]", player.Whim().Range(0, inSight))) || player.Tap("freeChoice/offer[0]"))
    player.Tap("freeChoice/confirm");
  return true;
}

/// Its window is open. A free slot takes it; otherwise now and then another skill makes way.
void TendSkill(TestPlayer& player) {
  const bool isEquipped = player.Sees("owned/unequip");
  if (player.Sees("owned/new") && player.Tap("owned/awakening")) {
    player.Tap("awakening");
    player.Back();
  }
  auto isWorthIt = [&] {
    constexpr int64_t pricesToSpare = 10;  // for skills that only wait for their turn
    const int64_t spare = player.ReadNumber("holdings/item1").value_or(0) / pricesToSpare;
    return isEquipped || spare > player.ReadNumber("owned/up/price").value_or(spare);
  };
  for (int level = 0; level < 5 && isWorthIt() && player.Tap("owned/up"); ++level) {
    if (player.Tap("ok")) break;
  }
  if (!player.Tap("owned/equip")) return player.Back();
  if (player.Tap("contents/slots/empty")) return;
  if (player.Whim().Range(0, 6) != 0 ||
      !player.Tap(Format("contents/slots/slot[{0}]/skill", player.Whim().Range(0, 2))))
    player.Back();
}

/// Those in use, those with a sign, and those that have just become usable; the others get a look now and then.
bool IsWorthALook(TestPlayer& player, const std::string& skill) {
  if (player.Sees(skill + "/lock")) return false;
  return player.Sees(skill + "/equipped") || player.Sees(skill + "/new") || player.Read(skill + "/level") == "Lv.0" ||
         player.Whim().Range(0, 6) == 0;
}

void TendSkills(TestPlayer& player) {
  if (!player.Tap("skillTab")) return;
  player.Acknowledge();
  for (std::string tab : {"attackTab", "supportTab", "activeTab"}) {
    player.Tap(tab);  // the open one takes no tap
    for (int place = 0; player.Sees(Format("skills/skill[{0}]", place)); ++place) {
      const std::string skill = Format("skills/skill[{0}]", place);
      if (IsWorthALook(player, skill) && player.Tap(skill)) TendSkill(player);
    }
  }
  player.Tap("skillPanel/close");
}

/// The quest's card leads here, too, which takes the sign away.
void Research(TestPlayer& player) {
  if (!(player.Sees("lab/new") || player.IsAskedTo("MissionLabAbility")) || !player.Tap("lab")) return;
  while (player.Tap("story")) continue;
  player.Tap("research");
  player.Acknowledge();
  player.Back();
}
}  // namespace

void LearnSkills(TestPlayer& player) {
  player.Add(PickAnAbility);
  player.Add(ChooseFreely);
  player.Add({"abilities", 2, [](TestPlayer& player) { player.Tap("waiting/pick"); }, "waiting/pick", 1, true});
  player.Add({.Name = "skills", .Seconds = 300, .Follow = TendSkills, .Sign = "skillTab/new", .Place = "attackTab"});
  player.Add({.Name = "lab", .Seconds = 120, .Follow = Research, .Sign = "lab/new", .Place = "research"});
}
