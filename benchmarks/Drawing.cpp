/*
 * Measures a frame of a crowded scene, from the step of the frame loop to the end of its drawing.
 * The loop, the scenes, the render world and the animations are set up by hand, without the rest
 * of a game. Prefabs are then placed in the active scene, and 60 frames are timed one by one.
 * Without a display it prints the error and measures nothing.
 */
#include <cstdio>
#include <vector>

#include "Timing.h"
#include "engine/animation/Animations.h"
#include "engine/render/components/Camera.h"
#include "engine/render/components/RenderWorld.h"
#include "engine/render/gpu/Display.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"

namespace {

Handle<Node> Place(const char* prefab, Vec3 place, float turn = 0) {
  auto node = Prefab::Load(prefab)->CopyTo(Scenes::Active()->Top());
  node->SetPosition(place);
  node->SetLocalAngles({0, turn, 0});
  return node;
}

}  // namespace

/// A meadow with 50 toys and 200 missiles with their trails, drawn without a graphics card at 720 × 1280.
void BenchDrawing() {
  auto display = Display::Open({.Width = 720, .Height = 1280, .Offscreen = true});
  if (!display) {
    std::printf("%s\n", display.error().c_str());
    return;
  }
  FrameLoop loop;
  Scenes scenes(loop);
  RenderWorld world(loop);
  Animations animations(loop);
  RenderWorld::RegisterTypes();
  Animations::RegisterTypes();

  auto eye = Node::Create("eye");
  eye->SetLocalAngles({50, 0, 0});
  // The camera stands 40 units back along its own view, so it looks at the origin; the angles must
  // be set first, since Forward follows from them.
  eye->SetPosition(eye->Forward() * -40.f);
  auto camera = eye->Add<Camera>();
  camera->Size = 11;
  camera->Lean = 0.47f;

  Place("Prefab/Toy/ToyGround", {0, 0, 0});
  const char* toys[] = {"Prefab/Toy/ToyGoblin", "Prefab/Toy/ToySwordsman", "Prefab/Toy/ToyMage", "Prefab/Toy/ToyArcher",
                        "Prefab/Toy/ToyKnight"};
  // Seven to a row: toy 8 stands in column 1 of row 1, at x = -3.3 and z = -5.8.
  for (int i = 0; i < 50; ++i) Place(toys[i % 5], {float(i % 7) * 1.7f - 5, 0, float(i / 7) * 2.2f - 8}, float(i) * 40);
  std::vector<Handle<Node>> missiles;
  for (int i = 0; i < 200; ++i)
    missiles.push_back(Place("Prefab/Effect/OrbMissile", {float(i % 10) - 5, 1, float(i / 10) - 10}, float(i) * 73));

  Timings times;
  for (int frame = 0; frame < 60; ++frame) {
    for (auto& missile : missiles) {
      missile->SetPosition(missile->Position() + missile->Forward() * 0.1f);
      missile->SetLocalAngles(missile->LocalAngles() + Vec3(0, 4, 0));
    }
    times.Time([&] {
      loop.Step(1.0 / 60);
      // Waits for the drawing, which would otherwise fall outside the time.
      Gpu::Finish();
    });
  }
  std::printf("ms: %.1f (best %.1f)\n", times.Median(), times.Best());
}
