#include "engine/scene/NodeTweens.h"

#include <cmath>

#include "engine/core/Random.h"

namespace {
Tween Vector(Handle<Node> node, Vec3 (Node::*get)() const, void (Node::*set)(Vec3), Vec3 to, float seconds) {
  return Tween::To(
      node.get(), [=] { return ((*node).*get)(); }, to, seconds, [=](Vec3 value) { ((*node).*set)(value); });
}
}  // namespace

Tween MoveTo(Handle<Node> node, Vec3 position, float seconds) {
  return Vector(node, &Node::Position, &Node::SetPosition, position, seconds);
}

Tween MoveLocalTo(Handle<Node> node, Vec3 position, float seconds) {
  return Vector(node, &Node::LocalPosition, &Node::SetLocalPosition, position, seconds);
}

Tween MoveLocalAxisTo(Handle<Node> node, int axis, float to, float seconds) {
  return Tween::To(
      node.get(), [=] { return node->LocalPosition()[axis]; }, to, seconds,
      [=](float value) {
        Vec3 position = node->LocalPosition();
        position[axis] = value;
        node->SetLocalPosition(position);
      });
}

Tween MoveAlong(Handle<Node> node, std::vector<Vec3> points, float seconds) {
  std::vector<float> ways{0};
  for (size_t i = 1; i < points.size(); ++i) ways.push_back(ways.back() + Distance(points[i - 1], points[i]));
  return Tween(node.get(), seconds, [=](float t) {
    if (points.empty()) return;
    float way = t * ways.back();
    size_t next = 1;
    while (next + 1 < points.size() && ways[next] < way) ++next;
    node->SetPosition(next < points.size()
                          ? Lerp(points[next - 1], points[next], InverseLerp(ways[next - 1], ways[next], way))
                          : points.back());
  });
}

Tween ScaleTo(Handle<Node> node, Vec3 scale, float seconds) {
  return Vector(node, &Node::LocalScale, &Node::SetLocalScale, scale, seconds);
}

Tween ScaleTo(Handle<Node> node, float scale, float seconds) { return ScaleTo(node, Vec3(scale), seconds); }

Tween RotateBy(Handle<Node> node, Vec3 degrees, float seconds) {
  return Tween(node.get(), seconds, [=, from = std::optional<Vec3>()](float t) mutable {
    if (!from) from = node->LocalAngles();
    node->SetLocalAngles(*from + degrees * t);
  });
}

Tween Shake(Handle<Node> node, Shaking shaking, float seconds) {
  struct Jolts {
    Vec3 home, from{0}, to{0};
    int32_t count = -1;
    float angle = 0;
  };
  Tween shake(node.get(), seconds, [=, jolts = std::optional<Jolts>()](float t) mutable {
    if (!jolts) jolts = Jolts{.home = node->LocalPosition()};
    float jolt = t * float(shaking.Vibrato) * seconds;
    if (int32_t(jolt) != jolts->count) {
      jolts->count = int32_t(jolt);
      jolts->angle += 180 + Random::Shared().Range(-shaking.Randomness, shaking.Randomness);
      float radians = jolts->angle * 0.0174533f;
      jolts->from = jolts->to;
      jolts->to = shaking.Strength * Vec3(std::cos(radians), std::sin(radians), std::sin(radians));
    }
    float strength = t == 1 ? 0 : shaking.FadeOut ? 1 - t : 1;
    node->SetLocalPosition(jolts->home + Lerp(jolts->from, jolts->to, jolt - std::floor(jolt)) * strength);
  });
  shake.Ease(Easing::Linear);
  return shake;
}
