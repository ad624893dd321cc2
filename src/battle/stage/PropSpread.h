#pragma once
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Vector.h"
#include "engine/render/mesh/MeshShape.h"
#include "engine/scene/Component.h"

/// Area: all over a rectangle. Rim: along its edge. Ring: along the ellipse within it.
ENUM(SpreadShape, Area, Rim, Ring)

/// Ground on which nothing grows by itself: water, a road, a mosaic.
class BareGround : public Component {
public:
  MeshKind Shape = MeshKind::Disc;  ///< Or a plane.
  Vec2 Size{1, 1};                  ///< Along x and z, around the node.
  FIELDS(Shape, Size)

  bool Holds(Vec3 point) const;
};

/// Repeats its children, in turn, over the ground: a fence, a wood, flowers in the grass. It looks the same each time
/// and leaves the game's random numbers alone.
///
///   <PropSpread shape="Rim" size="17 28" spacing="3" jitter="0.4" vary="0.15"><PropTree/><PropBush/></PropSpread>
class PropSpread : public Component {
public:
  SpreadShape Shape = SpreadShape::Area;
  Vec2 Size{10, 10};     ///< Along x and z, around the node. An area of no width is a row.
  float Spacing = 2;     ///< From one prop to the next, as near as divides the size evenly.
  float Jitter = 0;      ///< How far a prop may stand from its place, along each axis.
  float Vary = 0;        ///< The share by which it may be larger or smaller.
  bool Aligned = false;  ///< Props turn their x axis along the rim or ring, and their front outwards; along a rim they
                         ///< stretch to meet where the spacing gives way.
  float Thickness = 0;   ///< Of a wall along the rim: each side then closes one corner.
  bool Wild = false;     ///< Leaves out the `BareGround` beside it: for grass and pebbles.
  FIELDS(Shape, Size, Spacing, Jitter, Vary, Aligned, Thickness, Wild)

  bool MakesNode() const override { return true; }

protected:
  void Awake() override;

private:
  struct Place {
    Vec2 Position;
    float Turn = 0;     ///< Degrees about y.
    float Stretch = 1;  ///< Of the spacing, to divide the side evenly.
  };
  float Pitch() const;
  int CountAlong(float length) const;
  std::vector<Place> AreaPlaces() const;
  std::vector<Place> RimPlaces() const;
  std::vector<Place> RingPlaces() const;
};
