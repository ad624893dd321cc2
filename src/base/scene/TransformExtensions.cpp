/*
 * Finds nodes below a parent by a test, and puts a node back to its origin. Two functions call
 * each other for the search: one tries a node, the other goes through the children in their order
 * until something matches.
 */
#include "base/scene/TransformExtensions.h"

namespace {
Handle<Node> SelfOrFirstBelow(const Ref<Node>& node, const TransformExtensions::Query& query) {
  return query(*node) ? Handle<Node>(node) : TransformExtensions::FirstChildOrDefault(*node, query);
}
}  // namespace

Handle<Node> TransformExtensions::FirstChildOrDefault(const Node& parent, const Query& query) {
  for (auto& child : parent.Children()) {
    if (auto match = SelfOrFirstBelow(child, query)) return match;
  }
  return {};
}

std::vector<Handle<Node>> TransformExtensions::FindAll(const Node& parent, const Query& query,
                                                       std::vector<Handle<Node>> found) {
  for (auto& child : parent.Children()) {
    // A child that matches hides its own descendants: they are not looked at, even where they
    // would match too.
    if (auto match = SelfOrFirstBelow(child, query)) found.push_back(match);
  }
  return found;
}

void TransformExtensions::ResetTransform(Node& trm, bool isLocal) {
  if (isLocal) {
    trm.SetLocalPosition(Vec3(0));
    trm.SetLocalAngles(Vec3(0));
    trm.SetLocalScale(1);
  } else {
    trm.SetPosition(Vec3(0));
    trm.SetRotation(Euler(Vec3(0)));
    trm.SetLocalScale(1.0f / trm.WorldScale());
  }
}
