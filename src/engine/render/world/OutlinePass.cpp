#include "engine/render/world/OutlinePass.h"

#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <numbers>
#include <span>

namespace {

constexpr std::string_view OutlineVertexSource = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 tint;
flat out vec4 color;
void main() {
  gl_Position = vec4(position, 1);
  color = tint;
}
)";

constexpr std::string_view OutlineFragmentSource = R"(
flat in vec4 color;
out vec4 result;
void main() { result = color; }
)";

/// Sixteen directions are tried at once.
constexpr int LaneCount = 16;
using Lanes = float __attribute__((ext_vector_type(LaneCount)));
using LaneBits = uint32_t __attribute__((ext_vector_type(LaneCount)));

struct Directions {
  Lanes X, Y;
};

/// A whole turn in steps of equal angle.
template <int Count>
std::array<Directions, Count> MakeTurn() {
  std::array<Directions, Count> turn;
  for (int i = 0; i < Count * LaneCount; ++i) {
    const float angle = 2 * std::numbers::pi_v<float> * (float(i) + 0.5f) / (Count * LaneCount);
    turn[size_t(i / LaneCount)].X[i % LaneCount] = std::cos(angle);
    turn[size_t(i / LaneCount)].Y[i % LaneCount] = std::sin(angle);
  }
  return turn;
}

/// A body with many corners or of many pixels is looked at from more directions, or the line would cut off corners that
/// lie between two of them.
std::span<const Directions> TurnFor(std::span<const Vec3> corners) {
  static const auto coarse = MakeTurn<1>();
  if (corners.size() <= 32) return coarse;
  static const auto medium = MakeTurn<2>();
  static const auto fine = MakeTurn<4>();
  static const auto finest = MakeTurn<16>();
  const auto [left, right] = std::ranges::minmax(corners, {}, &Vec3::x);
  const float pixels = right.x - left.x;
  if (pixels < 100) return medium;
  if (pixels < 500) return fine;
  return finest;
}

/// The way out of a body around which an edge leads counter-clockwise.
Vec2 NormalOf(Vec3 from, Vec3 to) {
  const Vec2 normal(to.y - from.y, from.x - to.x);
  return normal / std::sqrt(std::max(glm::dot(normal, normal), 1e-12f));
}

}  // namespace

void OutlinePass::Begin(const CameraView& view, Int2 target) {
  _toClip = view.ToClip(target);
  _ahead = view.WithoutLean(Rotate(view.Rotation, Forward));
  _halfPicture = Vec2(target) * view.Area.Size * 0.5f;
  // Of corners that lie behind each other the rear one counts: the line then doesn't cover what the body touches.
  _depthWeight = 0.01f * (view.Far - view.Near) * _halfPicture.y * view.Projection(target)[1][1];
  _vertices.clear();
  _indices.clear();
  _isOnGpu = false;
}

void OutlinePass::Add(const Mesh& form, const Vec4 (&rows)[3], const Line& line) {
  Mat4 place = glm::transpose(Mat4(rows[0], rows[1], rows[2], Vec4(0, 0, 0, 1)));
  // A little nearer than it is, so that a line also shows where a part rests on the next one.
  place[3] -= Vec4(_ahead * line.Lift, 0);
  const Mat4 toClip = _toClip * place;
  for (const std::vector<Mesh::Corner>& body : form.Bodies()) {
    if (!Project(body, toClip)) continue;
    FindSilhouette();
    if (_silhouette.size() > 2) AddWidened(body, line);
  }
}

/// Gives false for what has no outline: it reaches behind the camera, or is nothing at all.
bool OutlinePass::Project(const std::vector<Mesh::Corner>& body, const Mat4& toClip) {
  _corners.clear();
  for (const Mesh::Corner& corner : body) {
    const Vec4 clip = toClip * Vec4(corner.Position, 1);
    if (clip.w <= 0) return false;
    _corners.push_back(Vec3(clip) / clip.w * Vec3(_halfPicture, 1));
  }
  return !_corners.empty();
}

/// Finds the farthest corner in each direction. The lowest bits of a distance hold the corner's number, so that a
/// single comparison settles both.
void OutlinePass::FindSilhouette() {
  const uint32_t number = std::bit_ceil(uint32_t(_corners.size())) - 1;
  const Vec3 middle = _corners[_corners.size() / 2];
  _silhouette.clear();
  for (const Directions& ways : TurnFor(_corners)) {
    Lanes farthest = -1e30f;
    for (uint32_t at = 0; at < _corners.size(); ++at) {
      const Vec3 corner = _corners[at] - middle;
      const Lanes distance = ways.X * corner.x + ways.Y * corner.y + corner.z * _depthWeight;
      const auto numbered = reinterpret_cast<Lanes>((reinterpret_cast<LaneBits>(distance) & ~number) | at);
      farthest = __builtin_elementwise_max(farthest, numbered);
    }
    const auto found = reinterpret_cast<LaneBits>(farthest) & number;
    for (int i = 0; i < LaneCount; ++i)
      if (_silhouette.empty() || _silhouette.back() != found[i]) _silhouette.push_back(found[i]);
  }
  while (_silhouette.size() > 1 && _silhouette.back() == _silhouette.front()) _silhouette.pop_back();
}

/// A fan around the body's rearmost corner, so that the body hides all but the rim.
void OutlinePass::AddWidened(const std::vector<Mesh::Corner>& body, const Line& line) {
  const Vec3 toPicture = 1.f / Vec3(_halfPicture, 1);
  const auto [nearest, rearmost] = std::ranges::minmax(_corners, {}, &Vec3::z);
  const auto fan = uint32_t(_vertices.size()), count = uint32_t(_silhouette.size());
  _vertices.push_back({rearmost * toPicture, line.Color});
  Vec3 middle(0);
  for (const uint32_t corner : _silhouette) middle += _corners[corner] / float(count);

  Vec2 before = NormalOf(_corners[_silhouette[count - 1]], _corners[_silhouette[0]]);
  for (uint32_t i = 0; i < count; ++i) {
    const uint32_t next = i + 1 < count ? i + 1 : 0;
    Vec3 corner = _corners[_silhouette[i]];
    const Vec2 after = NormalOf(corner, _corners[_silhouette[next]]), out = before + after;
    before = after;
    // The line lies in the plane of what it surrounds; where another body goes on, behind that.
    const float reach = std::max(glm::distance(Vec2(corner), Vec2(middle)), 0.3f * line.Width);
    corner.z += (corner.z - middle.z) * line.Width / reach;
    if (body[_silhouette[i]].IsCut) corner.z = std::max(corner.z, rearmost.z) + (rearmost.z - nearest.z) / 2;
    corner += Vec3(out / std::max(glm::length(out), 1e-3f) * line.Width, 0);
    _vertices.push_back({corner * toPicture, line.Color});
    for (const uint32_t at : {0u, i + 1, next + 1}) _indices.push_back(fan + at);
  }
}

void OutlinePass::Draw(DrawState state) {
  if (_indices.empty()) return;
  if (!_shader.IsValid()) {
    static const VertexField fields[] = {{0, 3, offsetof(Vertex, Position)},
                                         {1, 4, offsetof(Vertex, Color), VertexField::Kind::Byte}};
    _shader = Shader("Outline", OutlineVertexSource, OutlineFragmentSource);
    _geometry = Geometry(sizeof(Vertex), fields);
    _isOnGpu = false;
  }
  if (!std::exchange(_isOnGpu, true)) {
    _geometry.SetVertices(std::span<const Vertex>(_vertices));
    _geometry.SetIndices(std::span<const uint32_t>(_indices));
  }
  state.Faces = Cull::None;
  Gpu::Set(state);
  _shader.Use();
  _geometry.Draw(0, _indices.size());
}
