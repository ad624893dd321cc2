/*
 * Draws the pictures for particles and lines by calculation. A particle form is a distance
 * function, negative inside, and Shade turns the distance into colour and alpha; LineShade works
 * straight from the place along and across the line. All particle forms share one sheet, whose
 * layout DrawParticles and FrameOf must agree on, while each line form has a picture of its own.
 * Textures are made at the first request with an open GPU and then kept in static variables.
 */
#include "engine/render/effects/EffectArt.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include <cmath>

#include "engine/core/Palette.h"
#include "engine/render/gpu/Bitmap.h"

namespace {

// Four by four cells hold 16 forms, as many as ParticleForm has; one more needs a larger grid.
constexpr int Cells = 4, CellSize = 64;
constexpr float Edge = 0.13f;  // width of the dark border
using Palette::Plum;

float Circle(Vec2 p, Vec2 center, float radius) { return glm::length(p - center) - radius; }
// Outside, the part beyond the half size gives the distance; inside, where that is 0, the nearest
// side gives a negative one.
float Box(Vec2 p, Vec2 half) {
  const Vec2 d = glm::abs(p) - half;
  return glm::length(glm::max(d, Vec2(0))) + std::min(std::max(d.x, d.y), 0.f);
}
// The clamp keeps the nearest point between the ends. The ends must differ, or this divides by
// zero.
float Segment(Vec2 p, Vec2 a, Vec2 b) {
  const Vec2 way = b - a;
  return glm::length(p - a - way * glm::clamp(glm::dot(p - a, way) / glm::dot(way, way), 0.f, 1.f));
}
/// A star of `points` rays, whose waist lies at `inner`.
float StarShape(Vec2 p, int points, float outer, float inner) {
  // Half the angle from ray to ray: 36 degrees for five points.
  const float sector = glm::radians(180.f) / float(points);
  // Adding 20 sectors, which is ten whole rays, doesn't turn the star but keeps the angle
  // positive, since fmod would pass on a minus sign.
  float angle = std::fmod(std::atan2(p.x, p.y) + 20 * sector, 2 * sector);
  // Mirrors each ray onto one half of it, so that a single line from tip to waist bounds the whole
  // star.
  angle = std::min(angle, 2 * sector - angle);
  const Vec2 at = glm::length(p) * Vec2(std::sin(angle), std::cos(angle));
  const Vec2 tip(0, outer), waist = inner * Vec2(std::sin(sector), std::cos(sector)), side = waist - tip;
  return glm::dot(at - tip, Normalize(Vec2(-side.y, side.x)));
}

/// Distance to the border of a form, negative inside; the form fills -1 … 1.
float DistanceTo(ParticleForm form, Vec2 p) {
  // Here min joins forms, max keeps what they share, max with a negated one cuts that out, and
  // subtracting a number swells a form and rounds its corners. The Square thus reaches 0.72 + 0.12
  // = 0.84.
  switch (form) {
    case ParticleForm::Dot: return Circle(p, {0, 0}, 0.88f);
    case ParticleForm::Ring: return std::abs(Circle(p, {0, 0}, 0.74f)) - 0.13f;
    case ParticleForm::Glow: return Circle(p, {0, 0}, 0.95f);
    case ParticleForm::Square: return Box(p, Vec2(0.72f)) - 0.12f;
    case ParticleForm::Star: return StarShape(p, 5, 0.95f, 0.48f);
    case ParticleForm::Spark: return StarShape(p, 4, 0.98f, 0.24f);
    case ParticleForm::Puff: {
      float near = Circle(p, {0, -0.1f}, 0.55f);
      for (Vec2 bump : {Vec2(-0.48f, -0.2f), Vec2(0.5f, -0.22f), Vec2(-0.28f, 0.32f), Vec2(0.3f, 0.36f)})
        near = std::min(near, Circle(p, bump, 0.42f));
      return near;
    }
    case ParticleForm::Flame: {
      const float width = 0.62f * std::sqrt(glm::clamp((0.95f - p.y) / 1.2f, 0.f, 1.f));
      return p.y < -0.3f ? Circle(p, {0, -0.3f}, 0.62f) : std::abs(p.x + 0.12f * std::sin(p.y * 5)) - width;
    }
    case ParticleForm::Cross: return std::min(Box(p, {0.8f, 0.26f}), Box(p, {0.26f, 0.8f})) - 0.06f;
    case ParticleForm::Heart: {
      const Vec2 at(std::abs(p.x), p.y);
      const float lobe = Circle(at, {0.4f, 0.3f}, 0.46f);
      return std::min(lobe, std::max(glm::dot(at - Vec2(0, -0.85f), Normalize(Vec2(0.78f, -0.72f))), at.y - 0.3f));
    }
    case ParticleForm::Leaf: return std::max(Circle(p, {-0.55f, 0}, 1.05f), Circle(p, {0.55f, 0}, 1.05f));
    case ParticleForm::Drop:
      // At y = -0.2 the sides are as far from the axis as the circle's radius, 0.62, so the two
      // parts meet; the tip closes at 0.95.
      return p.y < -0.2f ? Circle(p, {0, -0.2f}, 0.62f) : std::abs(p.x) - 0.62f * (0.95f - p.y) / 1.15f;
    case ParticleForm::Shard: return std::abs(p.x) * 1.6f + std::abs(p.y + 0.1f * p.x) - 0.9f;
    case ParticleForm::Slash: return std::max(Circle(p, {0, -0.1f}, 0.95f), -Circle(p, {0, -0.5f}, 1.02f));
    case ParticleForm::Wave: return std::abs(Circle(p, {0, 0}, 0.86f)) - 0.05f;
    case ParticleForm::Bolt:
      return std::min({Segment(p, {0.25f, 0.9f}, {-0.3f, 0.05f}), Segment(p, {-0.3f, 0.05f}, {0.28f, 0.08f}),
                       Segment(p, {0.28f, 0.08f}, {-0.2f, -0.9f})}) -
             0.1f;
  }
  return 1;
}

// A new form gets the dark border unless it is listed here.
bool HasEdge(ParticleForm form) {
  switch (form) {
    case ParticleForm::Ring:
    case ParticleForm::Glow:
    case ParticleForm::Spark:
    case ParticleForm::Slash:
    case ParticleForm::Wave:
    case ParticleForm::Bolt: return false;
    default: return true;
  }
}

Color Shade(ParticleForm form, Vec2 p) {
  const float pixel = 2.f / CellSize, distance = DistanceTo(form, p);
  if (form == ParticleForm::Glow) {
    const float near = glm::clamp(-distance, 0.f, 1.f);
    return Color{1, 1, 1, near * near};
  }
  // The alpha rises across one pixel: 0.5 on the border, 1 from half a pixel inside.
  const float cover = glm::clamp(0.5f - distance / pixel, 0.f, 1.f);
  // The same ramp, moved inwards by Edge, leads from the dark border to the white body.
  const float body = HasEdge(form) ? glm::clamp(0.5f - (distance + Edge) / pixel, 0.f, 1.f) : 1;
  return Lerp(Plum, Color{}, body).WithAlpha(cover);
}

Bitmap DrawParticles() {
  Bitmap image(Cells * CellSize, Cells * CellSize);
  for (int y = 0; y < image.Height; ++y)
    for (int x = 0; x < image.Width; ++x) {
      // Cells count along the rows: pixel (70, 130) is in column 1 of row 2, so in cell 9.
      const auto form = ParticleForm(y / CellSize * Cells + x / CellSize);
      const Vec2 inside = Vec2(x % CellSize, y % CellSize) + 0.5f;
      image.Set(x, y, Shade(form, inside / float(CellSize) * 2.f - 1.f));
    }
  return image;
}

/// `u` runs along the line, `v` across it, both from 0 to 1.
Color LineShade(LineForm form, float u, float v) {
  const float side = std::abs(v - 0.5f) * 2;
  const auto inside = [](float value) { return glm::clamp(value * 10 + 0.5f, 0.f, 1.f); };
  switch (form) {
    case LineForm::Plain: return {};
    case LineForm::Soft: return {1, 1, 1, 1 - side * side};
    case LineForm::Beam: {
      const float wave = 0.5f + 0.12f * std::sin(u * 6.2832f);
      return Lerp(Color{1, 1, 1, 0.55f}, Color{}, inside(wave - side))
          .WithAlpha(inside(0.95f - side) * (side < wave ? 1 : 0.55f));
    }
    case LineForm::Dashes: return {1, 1, 1, inside(0.3f - std::abs(u - 0.5f))};
    case LineForm::Arrows:
      // The bar's middle lies at u = 0.5 on the axis and at 0.1 on the sides, which makes a tip
      // towards growing u. The fmod carries the part below 0 over to the tile's other end, so that
      // repeats join.
      return {1, 1, 1, inside(0.2f - std::abs(std::fmod(u + side * 0.4f, 1.f) - 0.5f)) * 0.7f + 0.3f};
  }
  return {};
}

Bitmap DrawLine(LineForm form) {
  Bitmap image(64, 32);
  for (int y = 0; y < image.Height; ++y)
    for (int x = 0; x < image.Width; ++x)
      image.Set(x, y, LineShade(form, (float(x) + 0.5f) / float(image.Width), (float(y) + 0.5f) / float(image.Height)));
  return image;
}

}  // namespace

const Texture& EffectArt::Particles() {
  static Texture texture;
  // Without a GPU the empty texture is returned, and a later call tries again.
  if (!texture.IsValid() && Gpu::IsOpen()) texture = Texture(DrawParticles(), {.Mipmaps = true});
  return texture;
}

// Cell 9 gives the corner (0.25, 0.5) and the size 0.25.
Rect EffectArt::FrameOf(ParticleForm form) {
  const int cell = int(form);
  return {Vec2(cell % Cells, cell / Cells) / float(Cells), Vec2(1.f / Cells)};
}

const Texture& EffectArt::Line(LineForm form) {
  // One for each LineForm; a new form needs a longer array.
  static Texture textures[5];
  Texture& texture = textures[int(form)];
  if (!texture.IsValid() && Gpu::IsOpen()) texture = Texture(DrawLine(form), {.Repeat = true, .Mipmaps = true});
  return texture;
}
