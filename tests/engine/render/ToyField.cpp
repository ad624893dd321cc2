#include "engine/render/ToyField.h"

namespace {

constexpr Color Skin = Color::Hex(0xFFD9B0), Plum = Color::Hex(0x2B1B33), Steel = Color::Hex(0xDDE4EC),
                Gold = Color::Hex(0xF6AE2D), Wood = Color::Hex(0x8C6242);

}  // namespace

ToyField::ToyField() : _ground(New<Material>("Ground")), _shadow(New<Material>("Shadow")) {
  _ground->Values.SetColor("_AlbedoColor", Color::Hex(0x7DBF62));
  _ground->Values.SetColor("_TileColor", Color::Hex(0x84C569));
  _shadow->Values.SetColor("_AlbedoColor", Plum.WithAlpha(0.28f));
  List.Lights.push_back({.Direction = {0.55f, -1, 0.35f}});
  List.Fog = {.Enabled = true,
              .Start = Color::Hex(0xC4E3C4),
              .End = Color::Hex(0xC4E3C4),
              .Directional = {1, 1, 1, 0},
              .DistanceStart = 44,
              .DistanceEnd = 58,
              .HeightStart = 4,
              .HeightEnd = 12};

  const SizedMesh field = MeshOf({.Kind = MeshKind::Field});
  _meshes.push_back(field.Form);
  List.Meshes.push_back(
      {.Form = field.Form.get(), .Look = _ground.get(), .Place = Transform({0, 0, 0}, {1, 0, 0, 0}, Vec3(80))});
}

CameraView ToyField::Camera(Vec3 at, float size) {
  const Quat tilt = Euler({50, 0, 0});  // as the battle
  return {.Position = at - Rotate(tilt, Forward) * 40.f, .Rotation = tilt, .Size = size, .Far = 100, .Lean = 0.47f};
}

Material* ToyField::Look(Color color, float outline) {
  for (const Known& known : _looks)
    if (known.Tint == color && known.Outline == outline) return known.Look.get();
  auto look = New<Material>();
  look->Values.SetColor("_AlbedoColor", color);
  look->Values.SetFloat("_OutlineWidth", outline);
  _looks.push_back({color, outline, look});
  return look.get();
}

void ToyField::Begin(Vec3 place, float turn, float size, int layer) {
  _figure = Transform(place, Euler({0, turn, 0}), Vec3(size));
  _layer = layer;
  _own.emplace_back();
}

void ToyField::Part(const MeshShape& shape, Vec3 at, Color color, Vec3 angles, float outline) {
  const SizedMesh mesh = MeshOf(shape, _figure[1][1]);
  _meshes.push_back(mesh.Form);
  List.Meshes.push_back({.Form = mesh.Form.get(),
                         .Look = Look(color, outline),
                         .Own = &_own.back(),
                         .Place = _figure * Transform(at, Euler(angles), mesh.Scale),
                         .Layer = _layer});
}

void ToyField::Shadow(float radius) {
  const SizedMesh disc = MeshOf({.Kind = MeshKind::Disc, .Size = {radius * 2, 1, radius * 2}});
  _meshes.push_back(disc.Form);
  List.Meshes.push_back({.Form = disc.Form.get(),
                         .Look = _shadow.get(),
                         .Place = _figure * Transform({0, 0, 0}, {1, 0, 0, 0}, disc.Scale)});
}

void ToyField::Body(Color cloth, Color skin, Color legs) {
  Shadow(0.62f);
  for (float side : {-1.f, 1.f}) {
    Part({.Kind = MeshKind::Capsule, .Size = {0.26f, 0.5f, 0.26f}}, {0.19f * side, 0.25f, 0}, legs);
    Part({.Size = Vec3(0.3f)}, {0.56f * side, 0.78f, 0.08f}, skin);
  }
  Part({.Kind = MeshKind::Box, .Size = {0.82f, 0.66f, 0.5f}, .Round = 0.12f, .Taper = 0.25f}, {0, 0.76f, 0}, cloth);
  Part({.Size = {1, 0.86f, 0.9f}}, {0, 1.44f, 0}, skin);
}

void ToyField::Eyes(float z) {
  for (float side : {-1.f, 1.f}) Part({.Size = {0.12f, 0.16f, 0.1f}}, {0.2f * side, 1.46f, z}, Plum, {0, 0, 0}, 0);
}

void ToyField::AddHero(Vec3 place, Color cloth, Color helmet, float turn) {
  Begin(place, turn, 1.25f);
  Body(cloth, Skin, cloth);
  Part({.Kind = MeshKind::Dome, .Size = {1.1f, 0.56f, 1.04f}}, {0, 1.82f, 0}, helmet);
  Eyes();
  Part({.Kind = MeshKind::Blade, .Size = {0.26f, 1.2f, 0.12f}}, {0.74f, 1.5f, 0.1f}, Steel);
  Part({.Kind = MeshKind::Box, .Size = {0.44f, 0.1f, 0.14f}, .Round = 0.04f}, {0.74f, 0.92f, 0.1f}, Gold);
}

void ToyField::AddMage(Vec3 place, float turn) {
  const Color violet = Color::Hex(0x5B3A8C);
  Begin(place, turn, 1.25f);
  Body(violet, Skin, violet);
  Part({.Kind = MeshKind::Hat, .Size = {1.4f, 1.2f, 1.4f}, .Round = 0.05f, .Bend = 0.25f}, {0, 2.2f, 0},
       Color::Hex(0x7A50B5));
  Eyes();
  Part({.Kind = MeshKind::Cylinder, .Size = {0.1f, 1.7f, 0.1f}, .Round = 0.03f}, {0.74f, 0.9f, 0.1f}, Wood);
  Part({.Size = Vec3(0.34f)}, {0.74f, 1.85f, 0.1f}, Color::Hex(0x5BD3E6));
}

void ToyField::AddGoblin(Vec3 place, float turn) {
  const Color green = Color::Hex(0x8FD06A);
  Begin(place, turn, 1.05f);
  Body(Color::Hex(0x7B4DB5), green, Color::Hex(0x7B4DB5));
  for (float side : {-1.f, 1.f})
    Part({.Kind = MeshKind::Cone, .Size = {0.22f, 0.42f, 0.22f}, .Round = 0.02f}, {0.3f * side, 2.02f, 0},
         Color::Hex(0xFFF3DA), {0, 0, -18 * side});
  Eyes();
}

void ToyField::AddBoss(Vec3 place, float turn) {
  const Color red = Color::Hex(0xB8324A), skin = Color::Hex(0xE78A55);
  Begin(place, turn, 2.1f);
  Body(red, skin, red);
  Part({.Kind = MeshKind::Dome, .Size = {1.1f, 0.56f, 1.04f}}, {0, 1.82f, 0}, Color::Hex(0x4A4A55));
  for (float side : {-1.f, 1.f})
    Part({.Kind = MeshKind::Cone, .Size = {0.26f, 0.6f, 0.26f}, .Round = 0.02f, .Bend = 0.2f * side},
         {0.4f * side, 2.1f, 0}, Color::Hex(0xFFF3DA), {0, 0, -20 * side});
  Eyes();
  Part({.Kind = MeshKind::Blade, .Size = {0.3f, 1.1f, 0.14f}}, {0.74f, 1.45f, 0.1f}, Steel);
  Part({.Kind = MeshKind::Box, .Size = {0.5f, 0.1f, 0.16f}, .Round = 0.04f}, {0.74f, 0.9f, 0.1f}, Gold);
}

void ToyField::AddTree(Vec3 place, float size) {
  Begin(place, 0, size);
  Shadow(1);
  Part({.Kind = MeshKind::Cylinder, .Size = {0.4f, 1.6f, 0.4f}, .Round = 0.05f}, {0, 0.7f, 0}, Wood);
  Part({.Size = {2.2f, 2.1f, 2.2f}}, {0, 2.3f, 0}, Color::Hex(0x55AE4C));
  LastFigure().SetFloat("_Shine", 0.5f);
}

void ToyField::AddRock(Vec3 place) {
  Begin(place, 0, 1);
  Part({.Kind = MeshKind::Rock, .Size = {1.6f, 0.9f, 1}}, {0, 0.4f, 0}, Color::Hex(0xB2ABA6));
}

void ToyField::AddWall(float z) {
  Begin({0, 0, z}, 0, 1);
  for (int i = -4; i <= 4; ++i)
    Part({.Kind = MeshKind::Box, .Size = {3.2f, 1.2f, 0.8f}, .Round = 0.06f}, {3.2f * float(i), 0.6f, 0},
         Color::Hex(0xA67C52));
}
