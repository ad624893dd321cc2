#include "engine/render/ToyField.h"
#include "engine/render/gpu/Display.h"
#include "engine/render/world/PictureEffects.h"

#include <chrono>

namespace {

ToyField Battle() {
  ToyField field;
  field.AddWall(9.5f);
  field.AddTree({-5, 0, 8}, 1.2f);
  field.AddTree({5, 0, 7.6f}, 1.4f);
  field.AddTree({5.2f, 0, -4}, 1.1f);
  field.AddRock({-4.6f, 0, -3});
  field.AddRock({3.5f, 0, 0.4f});
  field.AddHero({-1.4f, 0, -2.5f}, Color::Hex(0x3E8FDE), Color::Hex(0xF2A11E));
  field.AddHero({0.4f, 0, -6}, Color::Hex(0xE2543F), Color::Hex(0xC3CAD2));
  field.AddMage({2, 0, -4});
  field.AddHero({-3.2f, 0, -4.6f}, Color::Hex(0x3D9A55), Color::Hex(0x2F7A4A));
  field.AddGoblin({-2.5f, 0, 4});
  field.AddGoblin({-0.6f, 0, 5.5f});
  field.AddGoblin({2.4f, 0, 3.6f});
  field.AddBoss({0.9f, 0, 2.6f});
  return field;
}

TEST(World, DISABLED_Picture) {
  auto display =
      Display::Open({.Width = getenv("SMALL") ? 72 : 720, .Height = getenv("SMALL") ? 128 : 1280, .Offscreen = true});
  ASSERT_TRUE(display);
  ToyField field = Battle();
  for (int i = 0; i < 40; ++i)
    if (getenv("MANY")) field.AddGoblin({float(i % 8) * 1.4f - 5, 0, float(i / 8) * 2.f - 9});
  WorldRenderer renderer;
  const CameraView view = ToyField::Camera();
  PictureEffects effects;
  ImagePass images;
  const PictureSettings settings{.Smooth = getenv("SMOOTH") != nullptr, .Glow = getenv("GLOW") != nullptr};
  const auto draw = [&] {
    renderer.Draw(field.List, view, effects.Begin(settings));
    effects.End(settings, images);
    Gpu::Finish();
  };
  draw();
  const clock_t cpu = clock();
  const auto own = [] {
    timespec t;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
    return t.tv_sec * 1e3 + t.tv_nsec * 1e-6;
  };
  const double mine = own();
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < 30; ++i) {
    draw();
  }
  const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
  printf("%zu meshes, %.2f ms a frame, this thread %.2f, all %.2f\n", field.List.Meshes.size(), time.count() / 30,
         (own() - mine) / 30, double(clock() - cpu) / CLOCKS_PER_SEC * 1000 / 30);
  ASSERT_TRUE(Gpu::Capture().Save("/tmp/world.png"));
}

}  // namespace
