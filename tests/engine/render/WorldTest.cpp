#include <chrono>
#include <ctime>

#include "engine/render/ToyField.h"

namespace {

TEST(World, DISABLED_Picture) {
  ToyField field(getenv("SMALL") ? Int2(72, 128) : Int2(720, 1280));
  field.AddBattle(getenv("MANY") ? 40 : 3);
  RenderWorld::SetQuality({.Smooth = getenv("SMOOTH") != nullptr});
  field.Frames(2);
  Gpu::Finish();
  const clock_t cpu = clock();
  const auto own = [] {
    timespec t;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
    return double(t.tv_sec) * 1e3 + double(t.tv_nsec) * 1e-6;
  };
  const double mine = own();
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < 30; ++i) {
    field.Frames(1);
    Gpu::Finish();
  }
  const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
  printf("%.2f ms a frame, this thread %.2f, all %.2f\n", time.count() / 30, (own() - mine) / 30,
         double(clock() - cpu) / CLOCKS_PER_SEC * 1000 / 30);
  ASSERT_TRUE(RenderWorld::Capture().Save("/tmp/world.png"));
}

}  // namespace
