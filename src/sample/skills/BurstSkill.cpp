/*
 * Casts one burst or a series near the first hero. Cast only checks that a monster is in sight and
 * starts the routine, which chooses a place anew for each burst. A single burst takes the densest
 * place, a series takes random monsters.
 */
#include "sample/skills/BurstSkill.h"

#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "sample/battle/Arena.h"
#include "sample/battle/Props.h"

namespace {
/// Of monsters that are seen, say by where the camera looks.
std::vector<Handle<Fighter>> MonstersNearHeroes() {
  constexpr float sight = 14;
  std::vector<Handle<Fighter>> near;
  auto& heroes = Arena::Current().Fighters(Side::Heroes);
  if (heroes.empty()) return near;
  // Sight is measured from the first hero alone, and height doesn't count.
  const Vec3 from = heroes.front()->GetNode().Position();
  for (auto& monster : Arena::Current().Fighters(Side::Monsters)) {
    if (DistanceXZ(from, monster->GetNode().Position()) < sight) near.push_back(monster);
  }
  return near;
}

/// The one with the most others around.
Vec3 DensestPlace(const std::vector<Handle<Fighter>>& monsters, float radius) {
  Vec3 best(0);
  size_t most = 0;
  for (auto& monster : monsters) {
    const Vec3 place = monster->GetNode().Position();
    const size_t around = Arena::FoesNear(Side::Heroes, place, radius).size();
    // On a tie the earlier monster stays: counts of 3, 5 and 5 choose the second.
    if (around <= most) continue;
    most = around;
    best = place;
  }
  return best;
}
}  // namespace

bool BurstSkill::Cast() {
  if (MonstersNearHeroes().empty()) return false;
  StartRoutine(Burst());
  return true;
}

Routine BurstSkill::Burst() {
  for (int32_t i = 0; i < _count; ++i) {
    // Looked up again for each burst, since monsters may have fallen or moved during the delay.
    auto monsters = MonstersNearHeroes();
    if (monsters.empty()) co_return;
    const size_t any = size_t(Random::Shared().Range(0, int32_t(monsters.size())));
    const Vec3 place = _count > 1 ? monsters[any]->GetNode().Position() : DensestPlace(monsters, _radius);
    Props::Show(_effect, place, 2);
    for (auto& monster : Arena::FoesNear(Side::Heroes, place, _radius)) {
      const bool isCritical = Random::Shared().Chance(300);
      monster->Take(
          {.Damage = isCritical ? _damage * 2 : _damage, .IsCritical = isCritical, .From = place, .Push = _push});
    }
    co_await Delay(_every);
  }
}
