/*
 * Keeps the living fighters of each side and answers who is near whom. Awake makes this arena the
 * current one and sets which missiles pass through what; Start marks where one can walk. Fighters
 * come and go through Enter and Leave. NearestFoe searches these lists, while FoesNear asks the
 * physics and so goes by bodies.
 */
#include "sample/battle/Arena.h"

#include <algorithm>
#include <cmath>

#include "engine/path/PathGrid.h"
#include "engine/physics/Physics.h"

namespace {
Handle<Arena> current;

// The masks are picked by the value of the side, so their order must follow the enum.
uint32_t LayerOf(Side side) {
  static const uint32_t masks[] = {Layers::Mask({"Hero"}), Layers::Mask({"Monster"})};
  return masks[int(side)];
}

/// Missiles fly through their own side and through each other.
void SetMeetings() {
  const auto part = [](const char* one, const char* other) {
    Physics::SetMeeting(Layers::Index(one), Layers::Index(other), false);
  };
  part("HeroMissile", "Hero");
  part("MonsterMissile", "Monster");
  part("HeroMissile", "MonsterMissile");
  part("HeroMissile", "HeroMissile");
  part("MonsterMissile", "MonsterMissile");
}
}  // namespace

Arena& Arena::Current() { return *current; }

void Arena::Awake() {
  current = this;
  SetMeetings();
}

void Arena::Start() {
  const uint32_t walls = Layers::Mask({"Wall"});
  // A node can be walked on if a sphere half a unit above it touches no wall.
  Get<PathGrid>()->Scan([walls](PathNode& node, float radius) {
    node.Walkable = !Physics::CheckSphere(node.Position + Vec3(0, 0.5f, 0), radius, walls);
  });
}

void Arena::Enter(Fighter& fighter) {
  _fighters[int(fighter.GetSide())].push_back(&fighter);
  // The ids stay known after Leave, so a fighter that comes back is listed again but not announced
  // again.
  if (_known.insert(fighter.InstanceId()).second) _subjectFirstEnter.Send(&fighter);
}

void Arena::Leave(Fighter& fighter) { std::erase(_fighters[int(fighter.GetSide())], &fighter); }

// Two measures are at work: the limit counts from the place, the choice goes by the gap to the
// fighter. Within 5, a foe 4 from the place with gap 3 beats one 6 away with gap 1. Of equal gaps
// the first to have entered wins.
Handle<Fighter> Arena::NearestFoe(const Fighter& of, Vec3 place, float within) const {
  Handle<Fighter> nearest;
  float least = INFINITY;
  for (auto& foe : Fighters(Other(of.GetSide()))) {
    if (DistanceXZ(place, foe->GetNode().Position()) > within) continue;
    const float gap = of.GapTo(*foe);
    if (gap >= least) continue;
    least = gap;
    nearest = foe;
  }
  return nearest;
}

std::vector<Handle<Fighter>> Arena::FoesNear(Side side, Vec3 center, float radius) {
  std::vector<Handle<Fighter>> foes;
  for (auto& collider : Physics::OverlapSphere(center, radius, LayerOf(Other(side)))) {
    auto foe = collider->Get<Fighter>();
    if (foe && foe->IsAlive()) foes.push_back(foe);
  }
  return foes;
}
