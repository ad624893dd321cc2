/*
 * Reduces lights and fog to a few packed colours for each part. Prepare runs first: it finds the
 * sun of each of the 32 layers and works out the layer's lit and shaded light. The colour methods
 * then add the other lights and the fog at the part's centre. The list is kept by pointer, so it
 * must outlive these calls, and its lights must not change in between, as suns are stored by
 * index.
 */
#include "engine/render/world/Lighting.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include <cmath>

namespace {

constexpr Vec3 ShadeTint{0.80f, 0.71f, 0.76f};  // shade is darker and leans towards violet
constexpr Vec3 Twilight{0.46f, 0.42f, 0.54f};   // where no light reaches
constexpr Vec3 Plum{0.169f, 0.106f, 0.2f};
const LightItem Noon{.Direction = {0.5f, -1, 0.3f}};  // for a world without any lights

uint32_t Pack(Vec3 color, float alpha = 1) { return PackColor({color.x, color.y, color.z, alpha}); }

Vec3 ToVector(Color color) { return {color.R, color.G, color.B}; }

float Ramp(float value, float from, float to, float falloff) {
  // Equal ends make a step instead of a division by zero. With ends 0 and 100 and a falloff of 2,
  // a value of 25 gives 0.25 squared, 0.0625.
  const float share = from == to ? (value >= to ? 1.f : 0.f) : glm::clamp((value - from) / (to - from), 0.f, 1.f);
  return falloff == 1 ? share : std::pow(share, falloff);
}

}  // namespace

void Lighting::Prepare(const DrawList& list, const CameraView& view) {
  _list = &list;
  _camera = view.Position;
  _back = view.WayToEye();
  _hasLamps = false;
  for (int layer = 0; layer < 32; ++layer) {
    Layer& here = _layers[layer] = {};
    for (size_t i = 0; i < list.Lights.size(); ++i) {
      const LightItem& light = list.Lights[i];
      if (!(light.Layers >> layer & 1)) continue;
      // Of equally strong directional lights the first stays the sun, because a later one must be
      // stronger to replace it.
      const bool isSun =
          light.Range <= 0 && (here.Sun < 0 || light.Intensity > list.Lights[size_t(here.Sun)].Intensity);
      if (isSun) here.Sun = int(i);
      // May be true without need, which costs just the loop in LampsAt; a single light that is the
      // sun wherever it reaches leaves it false.
      _hasLamps |= !isSun || list.Lights.size() > 1;
    }
    // A list without lights counts as full white light, while a layer that the existing lights
    // leave without a sun falls to twilight, even if point lights reach it.
    const bool isDark = here.Sun < 0 && !list.Lights.empty();
    const Vec3 sun = here.Sun >= 0 ? SunColor(list.Lights[size_t(here.Sun)]) : Vec3(1);
    here.Lit = isDark ? Twilight : sun;
    here.Shade = isDark ? Twilight : glm::max(sun * ShadeTint, Twilight * 0.5f);
  }
}

Vec3 Lighting::WayToSun(int sun) const {
  return -Normalize(sun >= 0 ? _list->Lights[size_t(sun)].Direction : Noon.Direction);
}

Vec3 Lighting::LampsAt(Vec3 place, int layer) const {
  Vec3 sum(0);
  if (!_hasLamps) return sum;
  for (size_t i = 0; i < _list->Lights.size(); ++i) {
    const LightItem& light = _list->Lights[i];
    // The sun is already part of Lit and Shade, so adding it here would count it twice.
    if (int(i) == SunOf(layer) || !(light.Layers >> layer & 1)) continue;
    // Point lights fade evenly: with a range of 10, a place 4 away gets 0.6 of the light, and one
    // beyond 10 gets none. Further directional lights count half everywhere.
    const float near = light.Range > 0 ? std::max(1 - Distance(light.Position, place) / light.Range, 0.f) : 0.5f;
    sum += SunColor(light) * near;
  }
  return sum;
}

Vec4 Lighting::FogAt(Vec3 place) const {
  const FogSettings& fog = _list->Fog;
  if (!fog.Enabled) return Vec4(0);
  const float far = Ramp(Distance(place, _camera), fog.DistanceStart, fog.DistanceEnd, fog.DistanceFalloff);
  // Full up to HeightStart and gone from HeightEnd on. The falloff is inverted here, and its lower
  // bound of 0.01 keeps the division finite.
  const float low = 1 - Ramp(place.y, fog.HeightStart, fog.HeightEnd, 1 / std::max(fog.HeightFalloff, 0.01f));
  // Grows as the camera looks against the light. The fourth power keeps it narrow: 60 degrees off
  // leaves 0.5^4, about 0.06.
  const float sun = std::pow(std::max(glm::dot(_back, Normalize(fog.LightDirection)), 0.f), 4.f) * fog.Directional.A;
  const Color color = Lerp(Lerp(fog.Start, fog.End, far), fog.Directional, sun);
  return {ToVector(color), far * low * color.A};
}

void Lighting::ColorToon(MeshInstance& instance, const Surface& surface, Vec3 center, int layer) const {
  const Layer& light = _layers[layer & 31];
  const Vec3 albedo = ToVector(surface.Albedo), lamps = LampsAt(center, layer);
  // Alpha is how strongly an emission is laid on: a pulse moves it from 0 to 1.
  const Vec3 glow = ToVector(surface.Emission) * surface.Emission.A;
  const Vec4 fog = FogAt(center);
  // Fog is mixed in last, so that it covers lamps and glow as well.
  const auto seen = [&](Vec3 color) { return glm::mix(color, Vec3(fog), fog.w); };

  instance.Light = Pack(seen(albedo * (light.Lit + lamps) + glow), surface.Alpha());
  instance.Shade = Pack(seen(albedo * (light.Shade + lamps) + glow));
  instance.Rim = Pack(seen(ToVector(surface.Rim) + glow));
}

uint32_t Lighting::OutlineColor(const Surface& surface, Vec3 center) const {
  const Vec4 fog = FogAt(center);
  const Vec3 line = glm::mix(Plum, ToVector(surface.Albedo) * 0.6f, surface.LineTint);
  return Pack(glm::mix(line, Vec3(fog), fog.w), surface.Alpha());
}

void Lighting::ColorUnlit(MeshInstance& instance, const Surface& surface, Vec3 center) const {
  const Vec4 fog = FogAt(center);
  // Light and Rim add up to the mix with the fog: at a fog share of 0.25, Light keeps 0.75 of the
  // albedo and Rim carries 0.25 of the fog's colour.
  instance.Light = Pack(ToVector(surface.Albedo) * (1 - fog.w), surface.Alpha());
  instance.Rim = Pack(Vec3(fog) * fog.w + ToVector(surface.Emission) * surface.Emission.A);  // added to the picture
}

void Lighting::ColorGround(MeshInstance& instance, const Surface& surface, int layer) const {
  instance.Light = Pack(ToVector(surface.Albedo) * _layers[layer & 31].Lit);
  // Shade carries the second tile colour under the same full light here, not a darker tone.
  instance.Shade = Pack(ToVector(surface.Tile) * _layers[layer & 31].Lit);
}
