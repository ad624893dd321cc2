/*
 * Collects what a frame shows and packs colours into bytes. Ribbons share one vertex and one index
 * list: BeginRibbon notes where both end, and AddQuad and AddPair append there and raise the
 * counts of the last ribbon, so one must have been begun before.
 */
#include "engine/render/world/DrawList.h"

#include <algorithm>

uint32_t PackColor(Color color) {
  const auto part = [](float value) { return uint32_t(std::clamp(value, 0.f, 1.f) * 255 + 0.5f); };
  return part(color.R) | part(color.G) << 8 | part(color.B) << 16 | part(color.A) << 24;
}

void DrawList::Clear() {
  Meshes.clear();
  Lights.clear();
  Ribbons.clear();
  RibbonVertices.clear();
  RibbonIndices.clear();
  Fog = {};
}

// The reference holds until the next ribbon begins, since the vector may then move its items.
RibbonItem& DrawList::BeginRibbon(const Texture* picture, Blend mix, int layer) {
  return Ribbons.emplace_back(RibbonItem{.Picture = picture,
                                         .Mix = mix,
                                         .Layer = layer,
                                         .FirstIndex = uint32_t(RibbonIndices.size()),
                                         .FirstVertex = uint32_t(RibbonVertices.size())});
}

void DrawList::AddQuad(const RibbonVertex (&corners)[4]) {
  const auto first = uint32_t(RibbonVertices.size());
  RibbonVertices.insert(RibbonVertices.end(), corners, corners + 4);
  for (uint32_t corner : {0, 1, 2, 0, 2, 3}) RibbonIndices.push_back(first + corner);
  Ribbons.back().IndexCount += 6;
  Ribbons.back().VertexCount += 4;
}

void DrawList::AddPair(RibbonVertex left, RibbonVertex right, bool isFirst) {
  const auto next = uint32_t(RibbonVertices.size());
  RibbonVertices.push_back(left);
  RibbonVertices.push_back(right);
  Ribbons.back().VertexCount += 2;
  if (isFirst) return;
  // Indices count from the start of the common list: with next = 6 the triangles are 4, 5, 6 and
  // 5, 7, 6. Without isFirst on a ribbon's first pair, they would reach back into the vertices
  // before it.
  for (uint32_t corner : {next - 2, next - 1, next, next - 1, next + 1, next}) RibbonIndices.push_back(corner);
  Ribbons.back().IndexCount += 6;
}
