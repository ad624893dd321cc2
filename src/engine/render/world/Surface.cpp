/*
 * Lays a material's numbered values over a surface's defaults and turns the result into the style
 * numbers that the toon shader reads for each instance.
 */
#include "engine/render/world/Surface.h"

#include <cmath>

#include "engine/render/world/DrawList.h"

namespace {

Color ToColor(Vec4 v) { return {v.x, v.y, v.z, v.w}; }

}  // namespace

// Changes only what the values name, so that of several calls the later one wins. An id is also
// the index into PropertyNames, and one without a case is passed over.
void Surface::Apply(const MaterialValues& values) {
  for (const auto& [id, value] : values.Entries()) {
    switch (id) {
      case 0: Albedo = ToColor(value); break;
      case 1: Emission = ToColor(value); break;
      case 2: Rim = ToColor(value); break;
      case 3: RimSize = value.x; break;
      case 4: RimMode = int(value.x); break;
      case 5: IsIridescent = value.x != 0; break;
      case 6: Iridescence = ToColor(value); break;
      case 7: IridescenceSize = value.x; break;
      case 8: IsTransparent = value.x != 0; break;
      case 9: Transparency = value.x; break;
      case 10: Outline = value.x; break;
      case 11: Shine = value.x; break;
      case 12: Tile = ToColor(value); break;
      case 13: TileSize = value.x; break;
      case 14: Nearness = value.x; break;
      case 15: LineTint = value.x; break;
    }
  }
}

// A RimSize of 1 gives 1.08 - 0.64 = 0.44, one of 2 about 0.17: larger sizes make a narrower rim.
// No cosine is below -2, which turns it off.
void Surface::SetStyle(MeshInstance& instance) const {
  // The rim covers what faces the viewer by less than this cosine.
  instance.RimEdge = RimMode == 0 || RimSize >= 4 ? -2 : 1.08f - 1.28f * std::pow(0.5f, 1 / std::max(RimSize, 0.01f));
  instance.RimOnLight = RimMode == 2 ? 1 : 0;
  instance.Shine = Shine;
  // The shader multiplies by alpha, so that zero adds no colours.
  instance.Iridescence = PackColor(IsIridescent ? Iridescence : Color{0, 0, 0, 0});
  instance.IridescenceSize = IridescenceSize;
}
