#pragma once
#include "engine/path/PathGrid.h"

/// What the nodes of a stage's path grid mean.
struct StagePaths {
  /// The play field: where characters may be put.
  static constexpr uint8_t FieldTag = 1;
  static constexpr uint32_t FieldTags = 1u << FieldTag;

  /// Lays all graphs over the colliders that stand now. The play field is the ground that can be walked to from
  /// `start`; the rest is closed, so that nobody is put where the hero can't follow.
  static void Scan(PathGrid& grid, Vec3 start);
};
