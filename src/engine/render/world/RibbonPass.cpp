/*
 * Picks the ribbons that a view can see, sorts them from back to front and draws them with
 * blending. Draw leads through the steps: Choose fills _order with pointers into the list, Pack
 * copies vertices and indices in that order, and the loop at the end makes one call for each run
 * of neighbours with equal state. Both walk the same _order, so an index count summed up in one is
 * a place in the buffer of the other.
 */
#include "engine/render/world/RibbonPass.h"

#include <glm/geometric.hpp>

#include <algorithm>

#include "engine/render/world/MeshPass.h"

namespace {

// A corner is moved only here, as its way depends on the camera: along the screen's axes, or,
// where along isn't zero, by offset.y along it and by offset.x across it as seen. The 1e-12 keeps
// a strip that points straight at the viewer from dividing by zero. Only the depth is taken from
// another height: a corner at -0.15 has under 0.2 and is sorted as if at 0.25, but stays where it
// is on the screen.
constexpr std::string_view RibbonVertexSource = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 corner;
layout(location = 2) in vec4 tint;
layout(location = 3) in vec2 offset;
layout(location = 4) in vec3 along;
uniform mat4 toClip;
uniform float sink;            // how much deeper than it lies something is sorted
uniform vec3 right, up;        // of the screen, in the world
uniform vec3 seenX, seenY;     // how far something in the world reaches to the right and upwards on the screen
out vec2 uv;
out vec4 color;
void main() {
  uv = corner;
  color = tint;
  vec3 place = position + right * offset.x + up * offset.y;
  if (along != vec3(0)) {
    vec2 seen = vec2(dot(along, seenX), dot(along, seenY));
    vec2 across = vec2(seen.y, -seen.x) * inversesqrt(max(dot(seen, seen), 1e-12));
    place = position + (right * across.x + up * across.y) * offset.x + along * offset.y;
  }
  gl_Position = toClip * vec4(place, 1);
  // What faces the camera would be cut off where it reaches into the ground: it is sorted as if that part stood on it.
  float under = offset == vec2(0) || sink > 0.0 ? 0.0 : max(0.05 - place.y, 0.0);
  gl_Position.z = (toClip * vec4(place + vec3(0, 2.0 * under - sink, 0), 1)).z;
}
)";

constexpr std::string_view RibbonFragmentSource = R"(
uniform sampler2D picture;
in vec2 uv;
in vec4 color;
out vec4 result;
void main() { result = texture(picture, uv) * color; }
)";

}  // namespace

void RibbonPass::Begin() {
  if (_shader.IsValid()) return;
  // The first number of each is the location in the vertex shader, the second its count of
  // components: they change together.
  static const VertexField fields[] = {{0, 3, offsetof(RibbonVertex, Position)},
                                       {1, 2, offsetof(RibbonVertex, Uv)},
                                       {2, 4, offsetof(RibbonVertex, Color), VertexField::Kind::Byte},
                                       {3, 2, offsetof(RibbonVertex, Offset)},
                                       {4, 3, offsetof(RibbonVertex, Along)}};
  _shader = Shader("Ribbon", RibbonVertexSource, RibbonFragmentSource);
  _geometry = Geometry(sizeof(RibbonVertex), fields);
  // Bound for items without a picture, so that one shader serves both.
  _white = Texture(Bitmap(1, 1, Color{}));
}

// Offsets turn with the camera, so the box holds the bare positions and the sphere around it grows
// by twice the largest offset. With offsets of 3 a corner lies up to 4.24 away, and 6 are added.
bool RibbonPass::IsSeen(const RibbonItem& item, const DrawList& list, const ViewRoom& room) {
  Bounds box;
  float reach = 0;  // to the sides, on the screen
  for (const RibbonVertex& vertex : std::span(list.RibbonVertices).subspan(item.FirstVertex, item.VertexCount)) {
    box.Add(vertex.Position);
    reach = std::max({reach, std::abs(vertex.Offset.x), std::abs(vertex.Offset.y)});
  }
  return room.Reaches(box.Center(), glm::length(box.Extents()) + 2 * reach);
}

void RibbonPass::Draw(const DrawList& list, const CameraView& view, Int2 target, bool ground) {
  Choose(list, view, target, ground);
  if (_order.empty()) return;
  Begin();
  Pack(list);
  _shader.Use();
  _shader.Set("toClip", view.ToClip(target));
  // Sorts ground ribbons 0.02 higher than something sunk by all of GroundSink.
  _shader.Set("sink", ground ? MeshPass::GroundSink - 0.02f : 0);
  const Vec3 right = Rotate(view.Rotation, Right), up = Rotate(view.Rotation, Up);
  _shader.Set("right", view.WithoutLean(right));
  _shader.Set("up", view.WithoutLean(up));
  // Height shifts things on the screen too: the dot product with this is a direction's own share
  // to the right plus its height times that of the lean.
  _shader.Set("seenX", right + Up * glm::dot(view.LeanPerHeight(), right));
  _shader.Set("seenY", up + Up * glm::dot(view.LeanPerHeight(), up));

  size_t drawn = 0;
  for (size_t i = 0; i < _order.size();) {
    const RibbonItem& item = *_order[i];
    size_t count = 0;
    // Takes at least the item itself, so i moves on. Pictures A, A, B, A make three calls: joining
    // the last A with the first would break the order of blending.
    for (; i < _order.size() && _order[i]->Picture == item.Picture && _order[i]->Mix == item.Mix &&
           _order[i]->DepthTest == item.DepthTest;
         ++i)
      count += _order[i]->IndexCount;
    Gpu::Set({.Mix = item.Mix, .Faces = Cull::None, .DepthTest = item.DepthTest, .DepthWrite = false});
    (item.Picture ? *item.Picture : _white).Bind();
    _geometry.Draw(drawn, count);
    drawn += count;
  }
}

// The pointers hold only as long as the list's ribbons stay in place.
void RibbonPass::Choose(const DrawList& list, const CameraView& view, Int2 target, bool ground) {
  const ViewRoom room(view.ToClip(target));
  _order.clear();
  for (const RibbonItem& item : list.Ribbons) {
    // Layer is the number of a bit: Layers 5 shows layers 0 and 2.
    if (item.IndexCount > 0 && item.IsGround == ground && view.Layers >> item.Layer & 1 && IsSeen(item, list, room))
      _order.push_back(&item);
  }
  const Vec3 ahead = Rotate(view.Rotation, Forward);
  // Stable, so that ribbons of equal order and depth keep the list's order and don't swap from
  // frame to frame.
  std::ranges::stable_sort(_order, [&](const RibbonItem* a, const RibbonItem* b) {
    if (a->Order != b->Order) return a->Order < b->Order;
    return glm::dot(a->Center, ahead) > glm::dot(b->Center, ahead);
  });
}

void RibbonPass::Pack(const DrawList& list) {
  _vertices.clear();
  _indices.clear();
  for (const RibbonItem* item : _order) {
    // May wrap around below zero, which the addition undoes: with 40 vertices packed and a
    // FirstVertex of 100, index 103 becomes 43.
    const uint32_t moved = uint32_t(_vertices.size()) - item->FirstVertex;
    const auto first = list.RibbonVertices.begin() + item->FirstVertex;
    _vertices.insert(_vertices.end(), first, first + item->VertexCount);
    for (uint32_t i = 0; i < item->IndexCount; ++i)
      _indices.push_back(list.RibbonIndices[item->FirstIndex + i] + moved);
  }
  _geometry.SetVertices(std::span<const RibbonVertex>(_vertices));
  _geometry.SetIndices(std::span<const uint32_t>(_indices));
}
