#pragma once
#include <string_view>

#include "engine/core/Color.h"
#include "engine/render/mesh/Mesh.h"
#include "engine/render/world/MaterialValues.h"

/// The look of one drawn thing, once the material's values and the renderer's own are laid over each other.
struct Surface {
  Color Albedo, Emission{0, 0, 0, 1}, Rim, Iridescence{0, 0, 0, 0};
  float RimSize = 5, IridescenceSize = 0.5f, Transparency = 0, Outline = 6, Shine = 0;
  int RimMode = 1;
  bool IsTransparent = false, IsIridescent = false;
  Color Tile;
  float TileSize = 2;
  float Nearness = 0;
  float LineTint = 0;  ///< How much of the line around it has its own colour, darkened; 0 is all plum.

  void Apply(const MaterialValues& values);
  float Alpha() const { return IsTransparent ? glm::clamp(Albedo.A * (1 + Transparency), 0.f, 1.f) : 1.f; }
  /// Fills in what isn't a colour.
  void SetStyle(MeshInstance& instance) const;

  /// In the order of the cases of Apply.
  static constexpr std::string_view PropertyNames[] = {"_AlbedoColor",
                                                       "_EmissionColor",
                                                       "_RimColor",
                                                       "_RimSize",
                                                       "_RimMode",
                                                       "_IridescenceEnabled",
                                                       "_IridescenceColor",
                                                       "_IridescenceSize",
                                                       "_TransparentEnabled",
                                                       "_Tweak_transparency",
                                                       "_OutlineWidth",
                                                       "_Shine",
                                                       "_TileColor",
                                                       "_TileSize",
                                                       "_Nearness",
                                                       "_LineTint"};
};
