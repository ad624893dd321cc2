#pragma once
#include <optional>

#include "engine/core/List.h"
#include "engine/core/Task.h"
#include "engine/core/Vector.h"
#include "master/define/StageEnums.h"

class PathInterpolator;

/// Where a character could go on the stage that is being played.
namespace FieldWays {

inline Vec3 OnGround(Vec3 point) { return {point.x, 0, point.z}; }

/// Any of the places within `searchArea` thousandths of a unit of walking from `start` that belong to the half which
/// lies farthest to the left or right of `character`. Nothing where that half is empty, unless `atLeastOne`.
std::optional<Vec3> PickFarSpot(Vec3 start, int32_t searchArea, Vec3 character, bool atLeastOne = false);

/// Fewer than two points mean that there is no way.
Task<List<Vec3>> FindAsync(Vec3 from, Vec3 to, E_PathGraphType graph = E_PathGraphType::Default);

/// Gives the walker the way with rounded corners, and puts it where that is closest to `position`.
void Follow(PathInterpolator& walker, const List<Vec3>& way, Vec3 position);

/// Where a ray at knee height meets a wall.
std::optional<Vec3> WallAlong(Vec3 position, Vec3 direction, float length);

/// Degrees; 0 where one of them has no length.
float AngleBetween(Vec3 a, Vec3 b);

}  // namespace FieldWays
