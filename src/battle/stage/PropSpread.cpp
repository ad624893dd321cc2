/*
 * Fills an area, a rim or a ring with copies of the node's children. Awake first lets one of three
 * methods work out the places, all of which divide their lengths through CountAlong, then copies
 * the children in turn, shifts, scales and turns each copy, and finally removes the originals.
 * BareGround only answers whether a point lies on it, which Awake asks for each copy when Wild is
 * set.
 */
#include "battle/stage/PropSpread.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Random.h"
#include "engine/scene/Node.h"

bool BareGround::Holds(Vec3 point) const {
  const Vec3 local = GetNode().ToLocal(point);
  // Doubled, the share is 1 at the edge: on a Size.x of 4, a point 2 from the middle gives 2 / 4 *
  // 2 = 1 and is just outside.
  const Vec2 share = glm::abs(Vec2(local.x, local.z) / Size) * 2.0f;
  return Shape == MeshKind::Disc ? glm::length(share) < 1 : std::max(share.x, share.y) < 1;
}

void PropSpread::Awake() {
  const std::vector<Ref<Node>> patterns = GetNode().Children();
  if (patterns.empty()) return;

  const auto places = Shape == SpreadShape::Area  ? AreaPlaces()
                      : Shape == SpreadShape::Rim ? RimPlaces()
                                                  : RingPlaces();
  std::vector<Handle<BareGround>> bare;
  if (auto parent = GetNode().Parent(); parent && Wild) bare = parent->GetAllBelow<BareGround>(true);
  // A generator of its own, seeded from size and spacing, repeats the same layout on each load.
  Random random(int32_t(Size.x * 131 + Size.y * 17 + Spacing * 1009));
  for (size_t i = 0; i < places.size(); ++i) {
    Ref<Node> prop = patterns[i % patterns.size()]->Copy();
    const float x = places[i].Position.x + random.Range(-Jitter, Jitter);
    const float z = places[i].Position.y + random.Range(-Jitter, Jitter);
    prop->SetLocalPosition(prop->LocalPosition() + Vec3(x, 0, z));
    prop->SetLocalScale(prop->LocalScale() * (1 + random.Range(-Vary, Vary)));
    if (Aligned) {
      prop->SetLocalAngles({0, places[i].Turn, 0});
      prop->SetLocalScale(prop->LocalScale() * Vec3(places[i].Stretch, 1, 1));
    }
    prop->SetParent(&GetNode(), false);
    // Tested after SetParent, since the world position depends on the parent. The random numbers
    // are drawn by then, so a removed prop doesn't shift those after it.
    if (std::ranges::any_of(bare, [&](auto& ground) { return ground->Holds(prop->Position()); })) prop->Destroy();
  }
  for (auto& pattern : patterns) pattern->Destroy();
}

float PropSpread::Pitch() const {
  constexpr float closest = 0.1f;
  return std::max(Spacing, closest);
}

// Rounds to the nearest whole count: 10 at a spacing of 3 gives 3 props, 3.33 apart. A length of 0
// still gives one.
int PropSpread::CountAlong(float length) const { return std::max(1, int(std::lround(length / Pitch()))); }

std::vector<PropSpread::Place> PropSpread::AreaPlaces() const {
  const Int2 count{CountAlong(Size.x), CountAlong(Size.y)};
  std::vector<Place> places;
  for (int z = 0; z < count.y; ++z) {
    for (int x = 0; x < count.x; ++x) places.push_back({((Vec2(x, z) + 0.5f) / Vec2(count) - 0.5f) * Size});
  }
  return places;
}

std::vector<PropSpread::Place> PropSpread::RimPlaces() const {
  const Vec2 half = Size * 0.5f;
  const Vec2 corners[] = {{-half.x, half.y}, half, {half.x, -half.y}, -half};
  std::vector<Place> places;
  for (int side = 0; side < 4; ++side) {
    // Both ends move back by half the thickness, so a side covers the corner it starts from and
    // stops short of the next, which the following side covers.
    const Vec2 reach = Normalize(corners[(side + 1) % 4] - corners[side]) * Thickness * 0.5f;
    const Vec2 from = corners[side] - reach, to = corners[(side + 1) % 4] - reach;
    const float length = side % 2 == 0 ? Size.x : Size.y;
    const int count = CountAlong(length);
    for (int i = 0; i < count; ++i) {
      // A side of 17 at a spacing of 3 takes 6 props, each stretched to 17 / 18 = 0.94.
      places.push_back({from + (to - from) * ((float(i) + 0.5f) / float(count)), float(side) * 90,
                        length / (float(count) * Pitch())});
    }
  }
  return places;
}

std::vector<PropSpread::Place> PropSpread::RingPlaces() const {
  constexpr float pi = std::numbers::pi_v<float>;
  const int count = CountAlong(pi * (Size.x + Size.y) / 2);
  std::vector<Place> places;
  for (int i = 0; i < count; ++i) {
    const float angle = 2 * pi * float(i) / float(count);
    const Vec2 way{std::sin(angle), std::cos(angle)};
    // Swapping the two sizes gives the ellipse's outward normal; the plain angle would be right
    // only on a circle.
    places.push_back({way * Size * 0.5f, std::atan2(way.x * Size.y, way.y * Size.x) * 180 / pi});
  }
  return places;
}
