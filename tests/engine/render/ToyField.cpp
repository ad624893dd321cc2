/*
 * Builds the stage for tests and pictures: a camera, a sun, fog and the ground, to which prefabs
 * are then added by name. The scene, animation and render systems are members and so exist before
 * the constructor's body runs. They all hang on one loop, which Frames drives by hand.
 */
#include "engine/render/ToyField.h"

#include "engine/render/components/HeightFog.h"
#include "engine/render/components/Light.h"
#include "engine/scene/Prefab.h"

ToyField::ToyField(Int2 pixels) {
  // With no width Screen stays empty and everything else runs as usual.
  if (pixels.x > 0) {
    auto display = Display::Open({.Width = pixels.x, .Height = pixels.y, .Offscreen = true});
    if (!display) throw std::runtime_error(display.error());
    Screen = std::move(*display);
  }
  // Must come before the first Add, as prefabs are made of registered types.
  Animations::RegisterTypes();
  RenderWorld::RegisterTypes();

  auto eye = Node::Create("camera");
  eye->SetLocalAngles({50, 0, 0});
  // Steps back along its own line of sight, which keeps the origin in the middle at a distance of
  // 40. The angles must be set first, since Forward depends on them.
  eye->SetPosition(-eye->Forward() * 40.f);
  Eye = eye->Add<Camera>();
  Eye->Size = 11;
  Eye->Lean = 0.47f;
  Eye->Far = 100;

  auto sun = Node::Create("sun");
  sun->SetForward({0.55f, -1, 0.35f});
  sun->Add<Light>();

  auto fog = Node::Create("fog")->Add<HeightFog>();
  fog->Start = fog->End = Color::Hex(0xC4E3C4);
  fog->DistanceStart = 44;
  fog->DistanceEnd = 58;
  fog->HeightStart = 6;
  fog->HeightEnd = 20;
  Add("Toy/ToyGround", {0, 0, 0});
}

Handle<Node> ToyField::Add(const std::string& prefab, Vec3 place, float turn, float size) {
  auto node = Prefab::Load("Prefab/" + prefab)->CopyTo(Scenes::Active()->Top());
  node->SetPosition(place);
  node->SetLocalAngles({0, turn, 0});
  // Multiplies, so that a prefab keeps a scale of its own.
  node->SetLocalScale(node->LocalScale() * size);
  return node;
}

void ToyField::AddBattle(int goblins) {
  Add("Toy/ToyWall", {0, 0, 9.5f})->SetLocalScale({2, 1, 1});
  Add("Toy/ToyTree", {-5, 0, 7.6f}, 0, 1.2f);
  Add("Toy/ToyTree", {5, 0, 7.2f}, 0, 1.4f);
  Add("Toy/ToyTree", {5.4f, 0, -6});
  Add("Stage/Prop/PropRock", {-4.6f, 0.4f, -4.5f});
  Add("Stage/Prop/PropRock", {4.2f, 0.4f, -0.5f});
  Add("Toy/ToySwordsman", {-1.4f, 0, -2.5f}, 200);
  Add("Toy/ToyKnight", {0.4f, 0, -6}, 170);
  Add("Toy/ToyMage", {2, 0, -4}, 190);
  Add("Toy/ToyArcher", {-3.2f, 0, -5}, 160);
  Add("Toy/ToyOgre", {0.9f, 0, 2.6f}, 180);
  // Rows of five, each 1.3 nearer to the heroes: goblin 7 stands at x = -2.5 + 1.6 * 2 = 0.7 and z
  // = 3.9.
  for (int i = 0; i < goblins; ++i)
    Add("Toy/ToyGoblin", {-2.5f + 1.6f * float(i % 5), 0, 5.2f - 1.3f * float(i / 5)}, 165);
}

void ToyField::Frames(int count, double seconds) {
  while (count--) Loop.Step(seconds);
}
