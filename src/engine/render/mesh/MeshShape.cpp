/*
 * Turns the description of a part into a shared mesh and the scale to draw it with. MeshAt reduces
 * the shape to what matters for its corners, chooses the detail from size and scale, and looks in
 * a static cache. On a miss, Build picks the generator, TaperAndBend deforms the result, and the
 * new mesh gets a maker for the next finer level. The generators work around the origin.
 */
#include "engine/render/mesh/MeshShape.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <cmath>
#include <numbers>
#include <unordered_map>

#include "engine/render/mesh/Solids.h"

namespace {

constexpr int FinestLevel = 4;

/// Into how many pieces curves are cut: as few as stay within a pixel of the curve, since every corner of every toy is
/// worked on in each frame.
struct Detail {
  float Pixel;  ///< In the shape's own units.
  int Circle;   ///< Pieces of the whole shape's circle; an even number.

  // Pixel must stay declared before Circle, because Pieces uses it here. Circle is an even number
  // from 4 to 40: diameter 1 at scale 1 needs 10.4 pieces, half of that rounds up to 6, and Circle
  // becomes 12.
  Detail(float diameter, float scale)
      : Pixel(0.0225f / scale), Circle(2 * glm::clamp(int(std::ceil(Pieces(diameter / 2) / 2)), 2, 20)) {}
  /// The radius that an edge is built with: none where a pixel covers what that takes away.
  float Edge(float round) const { return round * (std::numbers::sqrt2_v<float> - 1) < Pixel ? 0 : round; }
  /// Steps around an edge of this radius.
  int Corner(float radius) const { return std::max(int(std::ceil(Pieces(radius) / 4)), 1); }

private:
  // A chord over the angle 2a strays from its arc by radius * (1 - cos a). Setting that to Pixel
  // gives a, and pi / a chords fill the circle. The condition keeps the argument of acos between 0
  // and 1.
  float Pieces(float radius) const {
    return radius > Pixel ? std::numbers::pi_v<float> / std::acos(1 - Pixel / radius) : 1;
  }
};

MeshData Quad(Vec3 right, Vec3 up, Vec3 normal) {
  MeshData mesh;
  for (Vec2 uv : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)})
    mesh.AddVertex(right * (uv.x - 0.5f) + up * (uv.y - 0.5f), normal, uv);
  mesh.AddQuad(0, 1, 2, 3);
  return mesh;
}

MeshData Field() {
  constexpr int pieces = 24;
  MeshData mesh;
  for (int z = 0; z <= pieces; ++z)
    for (int x = 0; x <= pieces; ++x) {
      const Vec2 uv = Vec2(x, z) / float(pieces);
      mesh.AddVertex({uv.x - 0.5f, 0, uv.y - 0.5f}, Up, uv);
    }
  for (int z = 0; z < pieces; ++z)
    for (int x = 0; x < pieces; ++x) {
      const int at = z * (pieces + 1) + x;
      mesh.AddQuad(uint16_t(at), uint16_t(at + 1), uint16_t(at + pieces + 2), uint16_t(at + pieces + 1));
    }
  return mesh;
}

MeshData Disc() {
  MeshData mesh;
  constexpr int segments = 24;
  mesh.AddVertex({0, 0, 0}, Up, {0.5f, 0.5f});
  // The arc's 25th point repeats the first, so the fan below closes without wrapping its indices.
  for (const OutlinePoint& point : ArcOutline({0.5f, 0.5f}, 0, 360, segments))
    mesh.AddVertex({point.Position.x, 0, point.Position.y}, Up, point.Position + 0.5f);
  for (uint16_t i = 1; i <= segments; ++i) mesh.AddTriangle(0, i, uint16_t(i + 1));
  return mesh;
}

MeshData Ball(Detail detail) {
  // Circle 12 gives 5 steps from pole to pole. The lower bound is for small balls: Circle 4 would
  // give 1, a mere line between the poles, and gets 2.
  return Lathe(ArcOutline({0.5f, 0.5f}, -90, 90, std::max(detail.Circle * 9 / 20, std::min(detail.Circle / 2, 4))),
               detail.Circle);
}

MeshData Dome(Detail detail) {
  // The floor ends at 0.46 and the wall begins at 0.5 on the same height; the strip between them
  // leads the normals from downwards to outwards.
  std::vector<OutlinePoint> line = {{{0, -0.5f}, {0, -1}}, {{0.46f, -0.5f}, {0, -1}}};
  for (OutlinePoint point : ArcOutline({0.5f, 1}, 0, 90, std::max(detail.Circle / 4, 2)))
    line.push_back({point.Position - Vec2(0, 0.5f), point.Normal});
  return Lathe(line, detail.Circle);
}

MeshData RoundedBox(const MeshShape& shape, Detail detail) {
  const Vec2 half = Vec2(shape.Size) * 0.5f;
  const float round = std::min({shape.Round, half.x, half.y, shape.Size.z / 2});
  const std::vector<OutlineCorner> corners = {
      {{half.x, -half.y}, round}, {half, round}, {{-half.x, half.y}, round}, {-half, round}};
  return Extrude(RoundedOutline(corners, true, detail.Corner(round)), shape.Size.z, round, detail.Corner(round));
}

/// A body turned about its height, from corners given as shares of the half width and of the height.
MeshData Turned(const MeshShape& shape, Detail detail, std::initializer_list<Vec2> corners) {
  std::vector<OutlineCorner> line;
  for (Vec2 corner : corners)
    line.push_back({{corner.x * shape.Size.x / 2, (corner.y - 0.5f) * shape.Size.y}, shape.Round});
  MeshData mesh = Lathe(RoundedOutline(line, false, detail.Corner(shape.Round)), detail.Circle);
  // Lathe made the body as deep as it is wide. Where z is squeezed, the normal's z must grow by
  // the same factor: at half the depth it doubles, before it is normalized.
  const float depth = shape.Size.z / shape.Size.x;
  for (MeshData::Vertex& vertex : mesh.Vertices) {
    vertex.Position.z *= depth;
    vertex.Normal = Normalize(vertex.Normal * Vec3(1, 1, 1 / depth));
  }
  return mesh;
}

MeshData Capsule(const MeshShape& shape, Detail detail) {
  MeshShape round = shape;
  // Set before Turned derives its steps from it; the given Round is ignored. Width 1 and height 1
  // give 0.25, half of the floor line's length of 0.5, which is all that RoundedOutline allows.
  round.Round = std::min(shape.Size.x / 2, shape.Size.y) / 2;  // as much as there is room for
  return Turned(round, detail, {{0, 0}, {1, 0}, {1, 1}, {0, 1}});
}

/// Four long faces that meet in a ridge, so that one half lies in the shade.
MeshData Blade(Vec3 size) {
  const Vec3 h = size * 0.5f;
  const float shoulder = h.y * 0.45f;
  const Vec3 corners[] = {{-h.x, -h.y, 0},
                          {0, -h.y, -h.z},
                          {h.x, -h.y, 0},
                          {0, -h.y, h.z},
                          {-h.x * 0.85f, shoulder, 0},
                          {0, shoulder, -h.z},
                          {h.x * 0.85f, shoulder, 0},
                          {0, shoulder, h.z},
                          {0, h.y, 0}};
  const std::vector<int> faces[] = {{0, 1, 5, 4}, {1, 2, 6, 5}, {2, 3, 7, 6}, {3, 0, 4, 7}, {4, 5, 8},
                                    {5, 6, 8},    {6, 7, 8},    {7, 4, 8},    {0, 1, 2, 3}};
  return Faceted(corners, faces);
}

MeshData Gem(Vec3 size) {
  constexpr int sides = 6;
  std::vector<Vec3> corners = {{0, -0.5f, 0}};
  std::vector<std::vector<int>> faces = {{}};
  for (int i = 0; i < sides; ++i) {
    const float angle = glm::radians(360.f * float(i) / sides);
    const Vec3 out(std::cos(angle), 0, std::sin(angle));
    corners.push_back(out * 0.5f + Up * 0.2f);
    corners.push_back(out * 0.3f + Up * 0.5f);
    // Corner 0 is the lower tip; each side adds a wide corner at an odd index and an upper one
    // after it. The last side has here = 11 and wraps to next = 1.
    const int here = 1 + 2 * i, next = 1 + 2 * ((i + 1) % sides);
    faces.push_back({0, here, next});
    faces.push_back({here, next, next + 1, here + 1});
    faces[0].push_back(here + 1);
  }
  for (Vec3& corner : corners) corner *= size;
  return Faceted(corners, faces);
}

MeshData Rock(Vec3 size) {
  // Faceted turns normals away from the origin, so these corners must keep it inside.
  const std::vector<Vec3> shape = {{-0.5f, -0.5f, -0.4f}, {0.5f, -0.5f, -0.45f}, {0.45f, -0.5f, 0.5f},
                                   {-0.45f, -0.5f, 0.4f}, {-0.35f, 0.3f, -0.2f}, {0.1f, 0.5f, -0.25f},
                                   {0.38f, 0.2f, 0.1f},   {-0.2f, 0.35f, 0.25f}};
  const std::vector<int> faces[] = {{0, 1, 5, 4}, {1, 6, 5}, {1, 2, 6}, {2, 3, 7, 6},
                                    {3, 0, 4, 7}, {4, 5, 6}, {4, 6, 7}, {0, 1, 2, 3}};
  std::vector<Vec3> corners;
  for (Vec3 corner : shape) corners.push_back(corner * size);
  return Faceted(corners, faces);
}

MeshData Star(const MeshShape& shape) {
  std::vector<OutlineCorner> corners;
  for (int i = 0; i < 10; ++i) {
    const float angle = glm::radians(90 + 36.f * float(i)), reach = i % 2 == 0 ? 0.5f : 0.26f;
    corners.push_back({Vec2(std::cos(angle), std::sin(angle)) * reach * Vec2(shape.Size), shape.Round});
  }
  return Extrude(RoundedOutline(corners, true, 2), shape.Size.z, 0, 1);
}

// A kind that ignores Size here has to be listed in IsScaled, so that MeshAt hands its size on as
// a scale.
MeshData Build(const MeshShape& shape, Detail detail) {
  const Vec3 size = shape.Size;
  switch (shape.Kind) {
    case MeshKind::Sphere: return Ball(detail);
    case MeshKind::Dome: return Dome(detail);
    case MeshKind::Capsule: return Capsule(shape, detail);
    case MeshKind::Box: return RoundedBox(shape, detail);
    case MeshKind::Cylinder: return Turned(shape, detail, {{0, 0}, {1, 0}, {1, 1}, {0, 1}});
    case MeshKind::Cone: return Turned(shape, detail, {{0, 0}, {1, 0}, {0, 1}});
    case MeshKind::Hat: return Turned(shape, detail, {{0, 0.04f}, {1, 0}, {0.97f, 0.1f}, {0.45f, 0.42f}, {0, 1}});
    case MeshKind::Ring: {
      // The tube lies around this middle line, so its radius comes off: size 1 and Round 0.08 give
      // 0.42, and the rim ends at 0.5.
      const Vec2 middle = Vec2(size) * 0.5f - shape.Round;
      return Tube(middle, shape.Round, shape.Arc,
                  std::max(int(float(detail.Circle + 2) * std::min(shape.Arc, 360.f) / 360), 3), 6);
    }
    case MeshKind::Blade: return Blade(size);
    case MeshKind::Gem: return Gem(size);
    case MeshKind::Rock: return Rock(size);
    case MeshKind::Star: return Star(shape);
    case MeshKind::Plane: return Quad(Right, Forward, Up);
    case MeshKind::Disc: return Disc();
    case MeshKind::Picture: return Quad(Right, Up, -Forward);
    case MeshKind::Field: return Field();
  }
  return {};
}

void TaperAndBend(MeshData& mesh, const MeshShape& shape) {
  if (shape.Taper == 0 && shape.Bend == 0) return;
  Bounds box;
  for (const MeshData::Vertex& vertex : mesh.Vertices) box.Add(vertex.Position);
  const float height = box.Max.y - box.Min.y;
  for (MeshData::Vertex& vertex : mesh.Vertices) {
    // The mesh must have some height to divide by. Halfway up, a Taper of 0.5 leaves 0.75 of the
    // width.
    const float up = (vertex.Position.y - box.Min.y) / height, width = 1 - shape.Taper * up;
    const Vec3 out = Normalize(Vec3(vertex.Position.x, 0, vertex.Position.z));
    // Must come before the position is narrowed, as it needs the radius of the untapered point.
    const float slope = shape.Taper * glm::dot(vertex.Position, out) / height;
    vertex.Position *= Vec3(width, 1, width);
    vertex.Position.x += shape.Bend * up * up;
    // Tilts the normal by the slope of the side. At the top of height 1, Bend 0.2 leans by 2 * 0.2
    // = 0.4, so a normal of (1, 0, 0) becomes (1, -0.4, 0).
    vertex.Normal.y += slope * glm::dot(vertex.Normal, out) - 2 * shape.Bend * up / height * vertex.Normal.x;
    vertex.Normal = Normalize(vertex.Normal);
  }
}

/// Shapes without edges of their own look the same at every size, so that one mesh serves them all.
bool IsScaled(const MeshShape& shape) {
  switch (shape.Kind) {
    case MeshKind::Sphere:
    case MeshKind::Dome:
    case MeshKind::Plane:
    case MeshKind::Disc:
    case MeshKind::Picture:
    case MeshKind::Field: return true;
    default: return false;
  }
}

// Level is in the key because Circle stops growing at 40: without it, a finer level could find the
// very mesh that it is to refine.
struct KnownMesh {
  MeshShape Form;
  int Circle, Level;
  bool operator==(const KnownMesh&) const = default;
};

struct ShapeHash {
  size_t operator()(const KnownMesh& known) const {
    const MeshShape& shape = known.Form;
    // Circle * 5 + Level is at most 40 * 5 + 4 = 204. That stays below the 256 between two kinds,
    // and levels 0 to 4 fit into the step of 5.
    size_t hash = size_t(shape.Kind) * 256 + size_t(known.Circle * 5 + known.Level);
    for (float part : {shape.Size.x, shape.Size.y, shape.Size.z, shape.Round, shape.Taper, shape.Bend, shape.Arc})
      hash = hash * 1000003 + std::hash<float>()(part);
    return hash;
  }
};

/// The lowest level is for a battle on a small screen; each further one, for a picture that shows everything twice as
/// large.
SizedMesh MeshAt(int level, const MeshShape& shape, float scale) {
  static std::unordered_map<KnownMesh, Ref<Mesh>, ShapeHash> known;
  MeshShape form = shape;
  SizedMesh sized;
  if (IsScaled(shape)) {
    // Size, Round and Arc keep their defaults, so that all sizes meet in one entry. The scale
    // stretches the bend as well, hence the division: Bend 0.4 at width 2 is stored as 0.2.
    form = {.Kind = shape.Kind, .Taper = shape.Taper, .Bend = shape.Bend / std::max(shape.Size.x, 1e-6f)};
    sized.Scale = shape.Size;
  }
  form.Size = glm::max(form.Size, Vec3(1e-3f));

  const Detail detail(std::max(shape.Size.x, shape.Size.z), scale * float(1 << level));
  // Edges too small to see become 0, so shapes that differ only there share a mesh. A Ring's Round
  // is its tube and has to stay.
  if (!IsScaled(shape) && shape.Kind != MeshKind::Ring) form.Round = detail.Edge(shape.Round);
  if (known.size() > 4096) known.clear();  // somebody animates sizes; who still shows a mesh keeps it
  // This reference must be taken after the clearing above, and nothing may clear the map while it
  // is in use. The finer mesh is made later, outside this call.
  Ref<Mesh>& mesh = known[{form, detail.Circle, level}];
  if (!mesh) {
    MeshData data = Build(form, detail);
    TaperAndBend(data, form);
    mesh = New<Mesh>(std::move(data));
    // Captures the shape as it was given, not form, since a finer pixel may bring back an edge
    // that was dropped here.
    if (level < FinestLevel) mesh->SetFiner([=] { return MeshAt(level + 1, shape, scale).Form; });
  }
  sized.Form = mesh;
  return sized;
}

}  // namespace

SizedMesh MeshOf(const MeshShape& shape, float scale) { return MeshAt(0, shape, scale); }
