#pragma once
#include <span>
#include <vector>

#include "engine/render/mesh/Mesh.h"
#include "engine/render/mesh/Outline.h"

// Ways from an outline to a body.

/// Turns a line about the y axis: x is the distance from the axis, and the line runs from the lower pole to the upper
/// one.
MeshData Lathe(const std::vector<OutlinePoint>& line, int segments);
/// Gives an outline around the origin a thickness along z, with edges rounded by `bevel`, which must not exceed the
/// radius of the outline's corners.
MeshData Extrude(const std::vector<OutlinePoint>& outline, float depth, float bevel, int bevelSteps);
/// A tube bent along an arc in the plane of x and y; a whole circle closes, a part has round ends.
MeshData Tube(Vec2 radius, float tube, float degrees, int segments, int sides);
/// A body of flat faces around its centre. Each face lists its corners in order.
MeshData Faceted(std::span<const Vec3> corners, std::span<const std::vector<int>> faces);
