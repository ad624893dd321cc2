/*
 * Builds tweens that move, turn, scale or shake a node. Moves to a target and scalings pair a
 * getter and a setter from a Property in Whole or Axis, while MoveAlong, RotateBy and Shake
 * compute the node's state from t in a step function. The node is the target of each tween.
 */
#include "engine/scene/NodeTweens.h"

#include <cmath>

#include "engine/core/Random.h"

namespace {
/// A vector of a node, with the names under which tweens change all of it, or one axis.
struct Property {
  Vec3 (Node::*Get)() const;
  void (Node::*Set)(Vec3);
  std::string_view Name, Axes[3];
};
constexpr Property worldPosition{&Node::Position, &Node::SetPosition, "position", {"x", "y", "z"}};
constexpr Property localPosition{&Node::LocalPosition, &Node::SetLocalPosition, "position", {"x", "y", "z"}};
constexpr Property localScale{&Node::LocalScale, &Node::SetLocalScale, "scale", {"scale x", "scale y", "scale z"}};

Tween Whole(Handle<Node> node, const Property& property, Vec3 to, float seconds) {
  auto get = [node, get = property.Get] { return ((*node).*get)(); };
  auto set = [node, set = property.Set](Vec3 value) { ((*node).*set)(value); };
  return Tween::To(node.get(), get, to, seconds, set).Of(property.Name);
}

Tween Axis(Handle<Node> node, const Property& property, int axis, float to, float seconds) {
  auto get = [node, axis, get = property.Get] { return ((*node).*get)()[axis]; };
  // The whole vector is read anew at each step and one component replaced, so tweens of x and y
  // can run side by side without writing back each other's old values.
  auto set = [node, axis, get = property.Get, set = property.Set](float value) {
    Vec3 whole = ((*node).*get)();
    whole[axis] = value;
    ((*node).*set)(whole);
  };
  return Tween::To(node.get(), get, to, seconds, set).Of(property.Axes[axis]);
}
}  // namespace

Tween MoveTo(Handle<Node> node, Vec3 position, float seconds) { return Whole(node, worldPosition, position, seconds); }

Tween MoveLocalTo(Handle<Node> node, Vec3 position, float seconds) {
  return Whole(node, localPosition, position, seconds);
}

Tween MoveLocalAxisTo(Handle<Node> node, int axis, float value, float seconds) {
  return Axis(node, localPosition, axis, value, seconds);
}

Tween MoveAlong(Handle<Node> node, std::vector<Vec3> points, float seconds) {
  // The way covered up to each point: (0,0,0), (3,0,0), (3,1,0) give 0, 3, 4. At t = 0.9 the way
  // is 3.6, which lies 0.6 along the second line.
  std::vector<float> ways{0};
  for (size_t i = 1; i < points.size(); ++i) ways.push_back(ways.back() + Distance(points[i - 1], points[i]));
  auto step = [=](float t) {
    if (points.empty()) return;
    float way = t * ways.back();
    // A single point leaves next past the end, so the node is put on that point. With more, next
    // stops at the last index even where the way exceeds the total.
    size_t next = 1;
    while (next + 1 < points.size() && ways[next] < way) ++next;
    node->SetPosition(next < points.size()
                          ? Lerp(points[next - 1], points[next], InverseLerp(ways[next - 1], ways[next], way))
                          : points.back());
  };
  return Tween(node.get(), seconds, step).Of(worldPosition.Name);
}

Tween ScaleTo(Handle<Node> node, Vec3 scale, float seconds) { return Whole(node, localScale, scale, seconds); }

Tween ScaleTo(Handle<Node> node, float scale, float seconds) { return ScaleTo(node, Vec3(scale), seconds); }

Tween ScaleAxisTo(Handle<Node> node, int axis, float scale, float seconds) {
  return Axis(node, localScale, axis, scale, seconds);
}

Tween RotateTo(Handle<Node> node, Vec3 degrees, float seconds) {
  auto set = [=](Vec3 angles) { node->SetLocalAngles(angles); };
  return Tween::To(node.get(), [=] { return node->LocalAngles(); }, degrees, seconds, set).Of("rotation");
}

Tween RotateBy(Handle<Node> node, Vec3 degrees, float seconds) {
  // The start is read at the first step, and each step is computed from it, not from angles read
  // back, so rounding doesn't add up.
  auto step = [=, from = std::optional<Vec3>()](float t) mutable {
    if (!from) from = node->LocalAngles();
    node->SetLocalAngles(*from + degrees * t);
  };
  return Tween(node.get(), seconds, step).Of("rotation");
}

Tween Shake(Handle<Node> node, Shaking shaking, float seconds) {
  struct Jolts {
    Vec3 home, from{0}, to{0};
    int32_t count = -1;
    float angle = 0;
  };
  Tween shake(node.get(), seconds, [=, jolts = std::optional<Jolts>()](float t) mutable {
    if (!jolts) jolts = Jolts{.home = node->LocalPosition()};
    // Whole part and fraction are the jolt's number and how far it has got: 10 a second over 0.5
    // seconds give 2.5 at t = 0.5, halfway through jolt 2. As count starts at -1, the first step
    // draws a jolt too.
    float jolt = t * float(shaking.Vibrato) * seconds;
    if (int32_t(jolt) != jolts->count) {
      jolts->count = int32_t(jolt);
      // Half a turn sends each jolt to the other side of home, give or take the random angle.
      jolts->angle += 180 + Random::Shared().Range(-shaking.Randomness, shaking.Randomness);
      float radians = jolts->angle * 0.0174533f;
      jolts->from = jolts->to;
      jolts->to = shaking.Strength * Vec3(std::cos(radians), std::sin(radians), std::sin(radians));
    }
    // Zero at the end puts the node exactly back home, also without FadeOut.
    float strength = t == 1 ? 0 : shaking.FadeOut ? 1 - t : 1;
    node->SetLocalPosition(jolts->home + Lerp(jolts->from, jolts->to, jolt - std::floor(jolt)) * strength);
  });
  shake.Ease(Easing::Linear);
  return shake;
}
