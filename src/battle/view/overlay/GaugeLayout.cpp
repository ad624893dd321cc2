/*
 * Decides in each frame which gauges unfold. The active gauges below both roots become claims,
 * sorted by weight. Those of living heroes are taken out and placed in any case; then the heroes'
 * bodies are marked as covered. The other gauges unfold in their order where their area is still
 * free, and names of special skills get what room is left. One list of taken areas runs through
 * all this, so the order of the steps is the order of precedence.
 */
#include "battle/view/overlay/GaugeLayout.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/NeutralManager.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/overlay/EnemyHpBars.h"
#include "battle/view/overlay/ScreenArea.h"
#include "engine/core/Time.h"
#include "master/define/CharacterEnums.h"

namespace {
/// A gauge that would show, and what it counts.
struct Claim {
  Handle<HpGaugeBar> Gauge;
  // Compared from left to right, the greater first: an enemy with special skills goes before one
  // without, even if only the other was just struck.
  std::tuple<bool, bool, bool, float> Weight;
};

/// Where it is free.
bool Take(const Rect& area, std::vector<Rect>& taken) {
  if (std::ranges::any_of(taken, [&](auto& other) { return ScreenArea::Overlap(area, other); })) return false;
  // Only an area that is granted is entered, so a gauge that is refused blocks nobody after it.
  taken.push_back(area);
  return true;
}

/// The player's first. Their corpses are in nobody's way.
std::vector<Handle<GoCharacterHero>> LivingHeroes() {
  auto& battle = BattleManager::Instance();
  if (!battle || !battle->Camera()) return {};
  std::vector heroes{BattleManager::PlayersHero()};
  if (battle->NeutralManager()) heroes.push_back(battle->NeutralManager()->GetMainHero());
  std::erase_if(heroes, [](auto& hero) { return !hero || hero->IsDie(); });
  return heroes;
}

Rect AreaOf(const GoCharacterHero& hero) {
  constexpr float widthOfHeight = 0.7f, middle = 0.42f;  // the camera's slant lowers what is near
  const auto& camera = BattleManager::Instance()->Camera()->Camera();
  const Vec2 feet(camera->WorldToScreen(hero.GetPosition(E_CharacterPosition::Bottom)));
  const Vec2 head(camera->WorldToScreen(hero.GetPosition(E_CharacterPosition::Top)));
  const Vec2 size = Vec2(widthOfHeight, 1) * (head.y - feet.y);
  // With the feet at a height of 100 and the head at 200, the area is 70 wide and reaches from 92
  // to 192.
  return {glm::mix(feet, head, middle) - size * 0.5f, size};
}

/// Raises it above the gauges that stand in its way. Answers what it covers.
Rect PlaceHeroGauge(HpGaugeBar& gauge, const std::vector<Rect>& taken) {
  constexpr Vec2 corner{-128, -22}, size{240, 68};  // with level, number and clock
  Node& node = gauge.GetNode();
  // The parent's scale turns units of the canvas into pixels: at 2 the area measures 480 by 136.
  const Vec2 unit(node.Parent()->WorldScale());
  Rect area{Vec2(node.Position()) + corner * unit, size * unit};
  // `taken` holds at most the gauge of the first hero here, so one pass is enough.
  for (auto& other : taken) {
    if (!ScreenArea::Overlap(area, other)) continue;
    // If the other ends at 300 and this one begins at 280, it rises by 20 and just touches it.
    node.SetPosition(node.Position() + Up * (other.Max().y - area.Min.y));
    area.Min.y = other.Max().y;
  }
  gauge.Unfold(true);
  return area;
}

/// Those that show already go before others of their kind, so that no two take turns.
Claim ClaimOf(const Handle<HpGaugeBar>& gauge) {
  constexpr double lately = 1;
  const bool hasSkills = dynamic_cast<const EnemyReinforceHpBar*>(gauge.get());
  const bool isStruck = Time::Now(Clock::Game) - gauge->LastChange() < lately;
  // The height is negated so that, all else being equal, the gauge lower on the screen goes first.
  return {gauge, {hasSkills, isStruck, gauge->IsUnfolded(), -gauge->GetNode().Position().y}};
}

std::vector<Claim> ClaimsBelow(std::initializer_list<const Node*> roots) {
  std::vector<Claim> claims;
  for (auto* root : roots) {
    for (auto& child : root->Children()) {
      if (auto gauge = child->IsSelfActive() ? child->Get<HpGaugeBar>() : nullptr) claims.push_back(ClaimOf(gauge));
    }
  }
  std::ranges::sort(claims, std::greater(), &Claim::Weight);
  return claims;
}
}  // namespace

std::vector<Rect> GaugeLayout::Arrange(const Node& enemies, const Node& companions) {
  auto claims = ClaimsBelow({&enemies, &companions});

  std::vector<Rect> taken;
  const auto heroes = LivingHeroes();
  for (auto& hero : heroes) {
    const auto& own = hero->HpBar();
    // A hero's gauge is placed only if it was among the claims, so one that is switched off is
    // left alone. Once removed, it can't be folded by the loop below.
    if (std::erase_if(claims, [&](auto& claim) { return claim.Gauge == own; })) {
      taken.push_back(PlaceHeroGauge(*own, taken));
    }
  }
  for (auto& hero : heroes) taken.push_back(AreaOf(*hero));
  // Copied before the other gauges take their room, as the answer tells only of the heroes.
  auto ofHeroes = taken;

  for (auto& [gauge, weight] : claims) gauge->Unfold(Take(gauge->Area(), taken));
  // A second pass, so that no names take the room of a gauge. A folded gauge doesn't ask for any
  // room for its names.
  for (auto& [gauge, weight] : claims) {
    if (auto special = dynamic_cast<EnemyReinforceHpBar*>(gauge.get())) {
      special->ShowNames(gauge->IsUnfolded() && Take(special->AreaOfNames(), taken));
    }
  }
  return ofHeroes;
}
