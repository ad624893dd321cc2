#pragma once
#include "engine/scene/Node.h"

/// Searches below a node, depth first; the node itself is never the answer.
namespace TransformExtensions {
using Query = std::function<bool(const Node&)>;

Handle<Node> FirstChildOrDefault(const Node& parent, const Query& query);
inline Handle<Node> FirstChildOrDefault(const Node& parent, std::string_view findname) { return parent.Find(findname); }
/// Of each child at most one node: the child, or else the first match below it. They come behind those of `found`.
std::vector<Handle<Node>> FindAll(const Node& parent, const Query& query, std::vector<Handle<Node>> found = {});

/// To the origin, unturned. Locally the scale becomes 1; in the world it becomes the inverse of the present world
/// scale.
void ResetTransform(Node& trm, bool isLocal);
}  // namespace TransformExtensions
