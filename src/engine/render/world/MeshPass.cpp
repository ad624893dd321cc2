/*
 * Turns a draw list into few GPU calls. Gather must come first: it drops what the view can't see,
 * works out surfaces, stores instances, and records entries that tie a form to a stage and an
 * instance. Sorting brings entries that can share a call together, and the public draw methods
 * then walk the stages in a fixed order. Toon items with a line also go into one of two outline
 * passes during the same sweep. Entries point to forms and materials of the list, so these must
 * live until the drawing is done.
 */
#include "engine/render/world/MeshPass.h"

#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include <algorithm>
#include <cmath>
#include <tuple>

namespace {

/// A part's own mesh has corners enough for this many pixels a unit; the next finer one, for twice as many.
constexpr float CoarsePixelsPerUnit = 60;

// Each step finer doubles what is enough. At 150 pixels a unit, 60 and 120 are too few and 240
// ends the loop, so the form is two steps finer than the part's own.
Mesh* FormFor(Mesh* form, float pixelsPerUnit) {
  for (float enough = CoarsePixelsPerUnit; enough < pixelsPerUnit; enough *= 2) form = &form->Finer();
  return form;
}

/// Shadows and marks on the ground show once for each pixel, so the first covers the others. What differs by a few
/// thousandths of a unit lies equally high.
int HighestFirst(float height) {
  constexpr float step = 0.004f;
  // Negated, so that the ascending sort puts the highest first: a height of 1 gives -250, one of
  // 0.5 gives -125. The clamp keeps the result within 250000 either way, where the conversion to
  // int can't overflow.
  return -int(std::lround(std::clamp(height, -1e3f, 1e3f) / step));
}

// Later steps win: the material's values, then the item's outline and shine unless they are
// negative, then the renderer's own values. The tint multiplies whatever colour comes out of that,
// so it must stay last.
Surface SurfaceOf(const MeshItem& item) {
  Surface surface;
  surface.Apply(item.Look->Values);
  if (item.Outline >= 0) surface.Outline = item.Outline;
  if (item.Shine >= 0) surface.Shine = item.Shine;
  if (item.Own) surface.Apply(*item.Own);
  surface.Albedo = surface.Albedo * item.Tint;
  surface.Tile = surface.Tile * item.Tint;
  // The toon shader asks for transparency to be enabled; the others have it or don't.
  const Material::Kind kind = item.Look->GetKind();
  if (kind != Material::Kind::Toon)
    surface.IsTransparent =
        kind != Material::Kind::Unlit && kind != Material::Kind::Ground && kind != Material::Kind::Image;
  return surface;
}

}  // namespace

void MeshPass::Gather(const DrawList& list, const CameraView& view, Int2 target) {
  // Kept as a pointer and read again by SetGround for fog and lamps, so the list must outlive the
  // draw calls.
  _list = &list;
  _view = view;
  _target = target;
  _toClip = view.ToClip(target);
  const Vec2 pixels = Vec2(target) * view.Area.Size;
  // Line widths are meant for a shorter side of 1080 pixels. A view of 1280 by 720 gives 0.667, so
  // a width of 3 becomes 2 pixels.
  _outlineScale = std::min(pixels.x, pixels.y) / 1080;

  // The projection takes a unit to clip space, and half the height takes that to pixels. An
  // orthographic view 10 units high on 1080 pixels gives 540 * 0.2 = 108.
  _pixelsPerUnit = pixels.y / 2 * view.Projection(target)[1][1];
  _room = ViewRoom(_toClip);
  _lighting.Prepare(list, view);
  // A range of zero or less marks a light without a place, a sun. The first one that casts shadows
  // is used for all of them; -1 means that no body throws a shadow.
  const auto sun = std::ranges::find_if(list.Lights, [](const LightItem& l) { return l.CastsShadows && l.Range <= 0; });
  _shadowSun = sun == list.Lights.end() ? -1 : int(sun - list.Lights.begin());

  _entries.clear();
  _instances.clear();
  _outlines.Begin(view, target);
  _clearOutlines.Begin(view, target);
  for (const MeshItem& item : list.Meshes)
    if (view.Layers >> item.Layer & 1) Add(item);
  // Draw needs this order twice: to find a stage by binary search, and to join neighbours whose
  // Call is equal. Being stable, the sort leaves equal entries in the order of the list.
  std::ranges::stable_sort(_entries, [](const Entry& a, const Entry& b) { return a.Call() < b.Call(); });
}

void MeshPass::Add(const MeshItem& item) {
  const Vec3 x(item.Place[0]), y(item.Place[1]), z(item.Place[2]);
  // The longest axis gives the greatest stretch, so the scaled radius still encloses a form that
  // is stretched unevenly.
  const float scale = std::sqrt(std::max({glm::dot(x, x), glm::dot(y, y), glm::dot(z, z)}));
  const Vec3 center(item.Place * Vec4(item.Form->Box().Center(), 1));
  if (!_room.Reaches(center, item.Form->Radius() * scale)) return;
  const Surface surface = SurfaceOf(item);
  if (surface.Alpha() <= 0) return;

  // Size doesn't depend on distance in an orthographic view, hence 1. Otherwise the lower bound
  // avoids a division by zero for a form at the camera's own place.
  const float distance = _view.Orthographic ? 1 : std::max(Distance(_view.Position, center), 0.01f);
  Mesh* form = FormFor(item.Form, _pixelsPerUnit / distance);
  const bool isToon = item.Look->GetKind() == Material::Kind::Toon;
  uint32_t instance = AddInstance(item, surface, center);
  if (isToon && ThrowsShadow(item)) {
    _entries.push_back({.When = Stage::BodyShadow, .Sun = int8_t(_shadowSun), .Form = form, .Instance = instance});
  }
  // Comes after the shadow's entry, which has already taken the number of the unmoved instance.
  if (surface.Nearness != 0) instance = MoveNearer(instance, surface.Nearness);
  const Stage stage = StageOf(item.Look->GetKind(), surface.Alpha() < 1);
  // The sign of the triple product tells whether the placement mirrors the form, as a scale of -1
  // on one axis does. Toon entries carry no material, so that toys of different materials can
  // share a call; their colours are in the instance.
  _entries.push_back({.When = stage,
                      .Order = stage == Stage::Shadow ? HighestFirst(center.y) : 0,
                      .IsMirrored = glm::dot(glm::cross(x, y), z) < 0,
                      .IsIridescent = isToon && surface.IsIridescent,
                      .Sun = int8_t(isToon ? _lighting.SunOf(item.Layer) : -1),
                      .Form = form,
                      .Look = isToon ? nullptr : item.Look,
                      .Instance = instance});

  if (!isToon || surface.Outline <= 0) return;
  // A line also shows where a part of a figure rests on the next one, but the blocks of a wall stand flush.
  const bool isScenery = surface.LineTint > 0;
  const Vec3 thickness = form->Box().Extents() * 2.f * Vec3(glm::length(x), glm::length(y), glm::length(z));
  // A tenth of the thinnest side, so that a thin part's line isn't lifted through its neighbour,
  // and at most 0.04: a thickness of 0.2 gives 0.02, one of 1 gives 0.04.
  const float lift = isScenery ? 0 : std::min(0.1f * std::min({thickness.x, thickness.y, thickness.z}), 0.04f);
  OutlinePass& outlines = stage == Stage::Toon ? _outlines : _clearOutlines;
  outlines.Add(
      *form, _instances[instance].Rows,
      {.Width = surface.Outline * _outlineScale, .Lift = lift, .Color = _lighting.OutlineColor(surface, center)});
}

MeshPass::Stage MeshPass::StageOf(Material::Kind kind, bool isClear) {
  switch (kind) {
    case Material::Kind::Toon: return isClear ? Stage::ClearToon : Stage::Toon;
    case Material::Kind::Ground: return Stage::Ground;
    case Material::Kind::Shadow: return Stage::Shadow;
    case Material::Kind::Glowing: return Stage::Glowing;
    case Material::Kind::UnlitTransparent: return Stage::ClearUnlit;
    default: return Stage::Unlit;
  }
}

bool MeshPass::ThrowsShadow(const MeshItem& item) const {
  return _shadowSun >= 0 && (item.CastsShadow || _list->Lights[size_t(_shadowSun)].ShadowLayers >> item.Layer & 1);
}

uint32_t MeshPass::AddInstance(const MeshItem& item, const Surface& surface, Vec3 center) {
  MeshInstance& instance = _instances.emplace_back();
  // glm stores columns. Transposed, the first three rows hold the whole placement, with the shift
  // in their fourth numbers; the last row is 0 0 0 1 for such matrices and is left out.
  const Mat4 rows = glm::transpose(item.Place);
  for (int i = 0; i < 3; ++i) instance.Rows[i] = rows[i];
  surface.SetStyle(instance);
  switch (item.Look->GetKind()) {
    case Material::Kind::Toon: _lighting.ColorToon(instance, surface, center, item.Layer); break;
    case Material::Kind::Ground: _lighting.ColorGround(instance, surface, item.Layer); break;
    default: _lighting.ColorUnlit(instance, surface, center);
  }
  return uint32_t(_instances.size() - 1);
}

/// A copy, since the shadow stays. An orthographic view shows it at the same place.
uint32_t MeshPass::MoveNearer(uint32_t instance, float distance) {
  MeshInstance copy = _instances[instance];
  const Vec3 way = _view.WithoutLean(Rotate(_view.Rotation, -Forward)) * distance;
  for (int i = 0; i < 3; ++i) copy.Rows[i].w += way[i];
  _instances.push_back(copy);
  return uint32_t(_instances.size() - 1);
}

void MeshPass::DrawSolids() {
  Draw(Stage::Toon, {});
  _outlines.Draw({});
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
  const DrawState find{.ColorWrite = false}, color{.Mix = Blend::Alpha, .DepthWrite = false};
  Draw(Stage::ClearToon, find);
  _clearOutlines.Draw(find);
  Draw(Stage::ClearToon, color);
  _clearOutlines.Draw(color);
  // These aren't sorted by distance. Since they write no depth, one that is drawn early doesn't
  // cut away another behind it.
  Draw(Stage::ClearUnlit, {.Mix = Blend::Alpha, .Faces = Cull::None, .DepthWrite = false});
  Draw(Stage::Glowing, {.Mix = Blend::Add, .Faces = Cull::None, .DepthWrite = false});
}

// Shaders are made when first needed. The camera's values are set at every start, because a shader
// outlives the view it was last used for.
const Shader& MeshPass::Begin(SurfaceShader kind) {
  Shader& shader = _shaders[int(kind)];
  if (!shader.IsValid()) shader = MakeSurfaceShader(kind);
  shader.Use();
  shader.Set("toClip", _toClip);
  // The fourth number tells the two cases apart: 0 for a direction that holds everywhere, 1 for a
  // place.
  shader.Set("eye", _view.Orthographic ? Vec4(_view.WayToEye(), 0) : Vec4(_view.Eye(), 1));
  return shader;
}

void MeshPass::Draw(Stage stage, DrawState state) {
  const Shader* shader = nullptr;
  int kind = -1, sun = -2;
  const auto [begin, end] = std::ranges::equal_range(_entries, stage, {}, &Entry::When);
  for (auto first = begin; first != end;) {
    const Entry& entry = *first;
    // Instances were stored in the order of the list, so those of one call lie scattered. Entries
    // with instances 0, 2 and 5 are packed side by side and drawn as three copies.
    _packed.clear();
    // One call draws all entries that differ in their instance alone.
    for (; first != end && first->Call() == entry.Call(); ++first) _packed.push_back(_instances[first->Instance]);

    const SurfaceShader wanted = stage == Stage::Ground       ? SurfaceShader::Ground
                                 : stage == Stage::BodyShadow ? SurfaceShader::BodyShadow
                                 : entry.Look                 ? SurfaceShader::Unlit
                                 : entry.IsIridescent         ? SurfaceShader::Iridescent
                                                              : SurfaceShader::Toon;
    if (kind != int(wanted) || sun != entry.Sun) {
      shader = &Begin(wanted);
      shader->Set("sun", _lighting.WayToSun(entry.Sun));
      // Shadows sink by 0.35 against the ground's 0.4, so that the two don't compete at the same
      // depth.
      shader->Set("sink", stage == Stage::Ground                                 ? GroundSink
                          : stage == Stage::Shadow || stage == Stage::BodyShadow ? GroundSink - 0.05f
                                                                                 : 0.f);
      kind = int(wanted);
      sun = entry.Sun;
    }
    if (stage == Stage::Ground) {
      SetGround(*shader, *entry.Look);
    } else if (entry.Look) {
      if (!_white.IsValid()) _white = Texture(Bitmap(1, 1, Color{}));
      (entry.Look->Picture ? *entry.Look->Picture : _white).Bind();
      shader->Set("pictureFrame", Vec4(entry.Look->PictureScale, entry.Look->PictureOffset));
    }
    DrawState own = state;
    // Mirroring reverses the order in which a triangle's corners run, so the faces to drop are the
    // opposite ones. Where both sides show, nothing needs to change.
    if (entry.IsMirrored && own.Faces != Cull::None) own.Faces = Cull::Front;
    Gpu::Set(own);
    Geometry& geometry = entry.Form->OnGpu();
    geometry.SetInstances(std::span<const MeshInstance>(_packed));
    geometry.DrawInstances(0, entry.Form->Data().Indices.size(), _packed.size());
  }
}

void MeshPass::SetGround(const Shader& shader, const Material& look) {
  // Taken from the material, which all instances of the call share.
  Surface surface;
  surface.Apply(look.Values);
  shader.Set("tileSize", surface.TileSize);

  const FogSettings& fog = _list->Fog;
  // The fourth power keeps the glow close to the light's direction: in line with it the factor is
  // 1, at 60 degrees 0.5 to the fourth, about 0.06, and from 90 degrees on 0.
  const float glow =
      fog.Directional.A * std::pow(std::max(glm::dot(_view.WayToEye(), Normalize(fog.LightDirection)), 0.f), 4.f);
  shader.Set("cameraPlace", _view.Position);
  shader.Set("fogStart", fog.Start);
  shader.Set("fogEnd", fog.End);
  shader.Set("fogGlow", fog.Directional.WithAlpha(glow));
  shader.Set("fogDistance", Vec4(fog.DistanceStart, fog.DistanceEnd, fog.DistanceFalloff, fog.Enabled ? 1 : 0));
  shader.Set("fogHeight", Vec3(fog.HeightStart, fog.HeightEnd, fog.HeightFalloff));

  std::vector<Vec4> lamps, colors;
  for (const LightItem& light : _list->Lights) {
    // Suns are passed over, and the first eight lamps in the order of the list count; later ones
    // don't light the ground.
    if (light.Range <= 0 || lamps.size() == 8) continue;
    lamps.emplace_back(light.Position, light.Range);
    colors.emplace_back(Lighting::SunColor(light), 0);
  }
  shader.Set("lampCount", int(lamps.size()));
  // The arrays keep their old contents then, so the count must be set before this return.
  if (lamps.empty()) return;
  shader.Set("lamps", std::span<const Vec4>(lamps));
  shader.Set("lampColors", std::span<const Vec4>(colors));
}
