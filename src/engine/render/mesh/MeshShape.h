#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Ref.h"
#include "engine/core/Vector.h"
#include "engine/render/mesh/Mesh.h"

/// The kinds of part that toys are built from. All stand upright around their centre, except for the flat ones:
/// Plane, Disc and Field (a plane in many pieces, for big grounds under fog) lie on the ground, Picture faces the
/// viewer (-z) with the texture upright on it.
ENUM(MeshKind, Sphere, Dome, Capsule, Box, Cylinder, Cone, Hat, Ring, Blade, Gem, Rock, Star, Plane, Disc, Picture,
     Field)

/// One part's form. Equal shapes share one mesh; spheres of any size do, too.
struct MeshShape {
  MeshKind Kind = MeshKind::Sphere;
  Vec3 Size{1, 1, 1};   ///< Whole width, height and depth.
  float Round = 0.08f;  ///< Radius of the edges; of a Ring its tube.
  float Taper = 0;      ///< How much narrower the top is than the bottom: 0 … 1; negative widens it.
  float Bend = 0;       ///< How far the top leans towards +x, for horns and hats.
  float Arc = 360;      ///< Degrees of a Ring that are there, from the right over the top: 180 makes a bow.

  bool operator==(const MeshShape&) const = default;
};

/// A mesh with the scale that gives it the shape's size.
struct SizedMesh {
  Ref<Mesh> Form;
  Vec3 Scale{1, 1, 1};
};
/// `scale` is the size at which the part will stand in the world: small parts get fewer corners.
SizedMesh MeshOf(const MeshShape& shape, float scale = 1);
