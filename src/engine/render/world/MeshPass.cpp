#include "engine/render/world/MeshPass.h"

#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include <algorithm>
#include <tuple>

#include "engine/render/world/Surface.h"
#include "engine/render/world/SurfaceShader.h"

namespace {

constexpr Color Plum = Color::Hex(0x2B1B33);
constexpr Vec3 ShadeTint{0.74f, 0.66f, 0.80f};  // shade is darker and leans towards violet
constexpr Vec3 Unlit{0.46f, 0.42f, 0.54f};      // where no light reaches
constexpr size_t MaxLamps = 8;

Vec3 ColorOf(const LightItem& light) { return Vec3(light.Tint.R, light.Tint.G, light.Tint.B) * light.Intensity; }
float Inverse(float length) { return length == 0 ? 1e6f : 1 / length; }

}  // namespace

bool MeshPass::Entry::SharesCall(const Entry& other) const {
  return std::tie(When, HasOutline, IsMirrored, Lights, Form, Look) ==
         std::tie(other.When, other.HasOutline, other.IsMirrored, other.Lights, other.Form, other.Look);
}

void MeshPass::Gather(const DrawList& list, const View& view, Int2 target) {
  _list = &list;
  _view = view;
  _target = target;
  _toClip = view.ToClip(target);
  const Vec2 pixels = Vec2(target) * view.Area.Size;
  _outlineScale = std::min(pixels.x, pixels.y * 9 / 16) / 1080;

  const Mat4 rows = glm::transpose(_toClip);
  for (int i = 0; i < 6; ++i) {
    _planes[i] = rows[3] + rows[i / 2] * (i % 2 ? 1.f : -1.f);
    _planes[i] /= glm::length(Vec3(_planes[i]));
  }

  _shadowLayers = 0;
  _sun = -1;
  std::fill(std::begin(_lightsOfLayer), std::end(_lightsOfLayer), 0);
  for (size_t i = 0; i < std::min<size_t>(list.Lights.size(), 32); ++i) {
    const LightItem& light = list.Lights[i];
    for (int layer = 0; layer < 32; ++layer)
      if (light.Layers >> layer & 1) _lightsOfLayer[layer] |= 1u << i;
    if (light.Range > 0 || !light.CastsShadows || _sun >= 0) continue;
    _sun = int(i);
    _shadowLayers = light.ShadowLayers;
  }

  _entries.clear();
  _instances.clear();
  for (const MeshItem& item : list.Meshes)
    if (view.Layers >> item.Layer & 1) Add(item, list);
  std::stable_sort(_entries.begin(), _entries.end(), [](const Entry& a, const Entry& b) {
    return std::tie(a.When, a.HasOutline, a.IsMirrored, a.Lights, a.Form, a.Look) <
           std::tie(b.When, b.HasOutline, b.IsMirrored, b.Lights, b.Form, b.Look);
  });
}

void MeshPass::Add(const MeshItem& item, const DrawList& list) {
  const Mat4& place = item.Place;
  const Vec3 x(place[0]), y(place[1]), z(place[2]);
  const float scale = std::sqrt(std::max({glm::dot(x, x), glm::dot(y, y), glm::dot(z, z)}));
  const Vec4 center = place * Vec4(item.Form->Box().Center(), 1);
  const float radius = item.Form->Radius() * scale;
  for (const Vec4& plane : _planes)
    if (glm::dot(plane, center) < -radius) return;

  Surface surface;
  surface.Apply(item.Look->Values);
  if (item.Own) surface.Apply(*item.Own);
  const Material::Kind kind = item.Look->GetKind();
  if (kind != Material::Kind::Toon) surface.IsTransparent = true;
  if (surface.Alpha() <= 0) return;

  MeshInstance instance = surface.ToInstance(_outlineScale);
  const Mat4 rows = glm::transpose(place);
  for (int i = 0; i < 3; ++i) instance.Rows[i] = rows[i];

  Entry entry{.HasOutline = false,
              .IsMirrored = glm::dot(glm::cross(x, y), z) < 0,
              .Lights = _lightsOfLayer[item.Layer & 31],
              .Form = item.Form,
              .Look = item.Look,
              .Instance = uint32_t(_instances.size())};
  switch (kind) {
    case Material::Kind::Toon:
      entry.When = surface.Alpha() < 1 ? Stage::ClearToon : Stage::Toon;
      entry.HasOutline = surface.Outline > 0;
      entry.Look = nullptr;
      break;
    case Material::Kind::Ground: entry.When = Stage::Ground; break;
    case Material::Kind::Shadow: entry.When = Stage::Shadow; break;
    case Material::Kind::Glowing: entry.When = Stage::Glowing; break;
    case Material::Kind::UnlitTransparent: entry.When = Stage::ClearUnlit; break;
    case Material::Kind::Unlit:
    case Material::Kind::Image: entry.When = Stage::Unlit; break;
  }
  _instances.push_back(instance);
  _entries.push_back(entry);

  if (_sun < 0 || !(item.CastsShadow || _shadowLayers >> item.Layer & 1)) return;
  entry.When = Stage::BodyShadow;
  entry.Lights = 0;
  entry.HasOutline = false;
  entry.Look = nullptr;
  _entries.push_back(entry);
}

void MeshPass::DrawSolids() {
  Draw(Stage::Toon, {});
  Draw(Stage::Unlit, {.Faces = Cull::None});
  Draw(Stage::Ground, {.Faces = Cull::None});
}

void MeshPass::DrawShadows() {
  const DrawState once{.Mix = Blend::Alpha, .Faces = Cull::None, .DepthWrite = false, .Once = true};
  Draw(Stage::Shadow, once);
  Draw(Stage::BodyShadow, once);
}

void MeshPass::DrawTransparent() {
  // What lies inside a figure must not shine through: the first round finds the surface in front, the second colours
  // it.
  Draw(Stage::ClearToon, {.ColorWrite = false});
  Draw(Stage::ClearToon, {.Mix = Blend::Alpha, .DepthWrite = false});
  Draw(Stage::ClearUnlit, {.Mix = Blend::Alpha, .Faces = Cull::None, .DepthWrite = false});
  Draw(Stage::Glowing, {.Mix = Blend::Add, .Faces = Cull::None, .DepthWrite = false});
}

const Shader& MeshPass::ShaderOf(Stage stage) {
  SurfaceShader kind = SurfaceShader::Unlit;
  if (stage == Stage::Toon || stage == Stage::ClearToon) kind = SurfaceShader::Toon;
  if (stage == Stage::Ground) kind = SurfaceShader::Ground;
  if (stage == Stage::BodyShadow) kind = SurfaceShader::Shadow;
  Shader& shader = _shaders[int(kind)];
  if (!shader.IsValid()) shader = MakeSurfaceShader(kind);
  return shader;
}

void MeshPass::Begin(const Shader& shader) {
  shader.Use();
  shader.Set("toClip", _toClip);
  const Vec3 back = Rotate(_view.Rotation, -Forward);
  shader.Set("eye", _view.Orthographic ? Vec4(back, 0) : Vec4(_view.Position, 1));
  shader.Set("cameraPlace", _view.Position);
  shader.Set("pixel", 2.f / (Vec2(_target) * _view.Area.Size));
  shader.Set("outlineColor", Plum);

  const FogSettings& fog = _list->Fog;
  const float glow = fog.Directional.A * std::pow(std::max(glm::dot(back, Normalize(fog.LightDirection)), 0.f), 4.f);
  shader.Set("fogStart", fog.Start);
  shader.Set("fogEnd", fog.End);
  shader.Set("fogGlow", fog.Directional.WithAlpha(glow));
  shader.Set("fogDistance", Vec4(fog.DistanceStart, Inverse(fog.DistanceEnd - fog.DistanceStart), fog.DistanceFalloff,
                                 fog.Enabled ? 1 : 0));
  shader.Set("fogHeight", Vec4(fog.HeightEnd, Inverse(fog.HeightEnd - fog.HeightStart), fog.HeightFalloff, 0));
}

void MeshPass::SetLights(const Shader& shader, uint32_t lights) {
  const std::vector<LightItem>& all = _list->Lights;
  const LightItem* sun = nullptr;
  for (size_t i = 0; i < all.size() && i < 32; ++i)
    if (lights >> i & 1 && all[i].Range <= 0 && (!sun || all[i].Intensity > sun->Intensity)) sun = &all[i];

  static const LightItem noon{.Direction = {0.5f, -1, 0.3f}};
  if (all.empty()) sun = &noon;
  const Vec3 lit = sun ? ColorOf(*sun) : Unlit;
  shader.Set("sun", sun ? -Normalize(sun->Direction) : Up);
  shader.Set("litColor", lit);
  shader.Set("shadeColor", sun ? glm::max(lit * ShadeTint, Unlit * 0.5f) : Unlit);

  std::vector<Vec4> places, colors;
  for (size_t i = 0; i < all.size() && i < 32 && places.size() < MaxLamps; ++i) {
    const LightItem& light = all[i];
    if (!(lights >> i & 1) || &light == sun) continue;
    places.push_back(light.Range > 0 ? Vec4(light.Position, light.Range) : Vec4(-light.Direction, 0));
    colors.push_back(Vec4(ColorOf(light), 0));
  }
  shader.Set("lampCount", int(places.size()));
  if (places.empty()) return;
  shader.Set("lamps", std::span<const Vec4>(places));
  shader.Set("lampColors", std::span<const Vec4>(colors));
}

void MeshPass::Draw(Stage stage, const DrawState& state) {
  const auto [begin, end] = std::ranges::equal_range(_entries, stage, {}, &Entry::When);
  if (begin == end) return;
  const Shader& shader = ShaderOf(stage);
  Begin(shader);
  if (stage == Stage::BodyShadow) shader.Set("sun", -Normalize(_list->Lights[size_t(_sun)].Direction));

  uint32_t lights = ~begin->Lights;
  for (auto first = begin; first != end;) {
    const auto last = std::find_if(first, end, [&](const Entry& entry) { return !first->SharesCall(entry); });
    _packed.clear();
    for (auto entry = first; entry != last; ++entry) _packed.push_back(_instances[entry->Instance]);

    DrawState own = state;
    if (first->IsMirrored && own.Faces != Cull::None) own.Faces = Cull::Front;
    Gpu::Set(own);
    if (stage != Stage::BodyShadow && lights != first->Lights) SetLights(shader, lights = first->Lights);
    if (const Material* look = first->Look) {
      if (!_white.IsValid()) _white = Texture(Image(1, 1, Color{}));
      (look->Picture ? *look->Picture : _white).Bind();
      shader.Set("pictureFrame", Vec4(look->PictureScale, look->PictureOffset));
      Surface surface;
      surface.Apply(look->Values);
      shader.Set("tileSize", surface.TileSize);
    }
    Geometry& mesh = first->Form->OnGpu();
    mesh.SetInstances(std::span<const MeshInstance>(_packed));
    mesh.DrawInstances(0, first->HasOutline ? first->Form->AllIndices() : first->Form->SurfaceIndices(),
                       _packed.size());
    first = last;
  }
}
