#include <sys/resource.h>

#include <chrono>
#include <cstdio>

#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"
#include "sample/SampleWorld.h"

namespace {
constexpr double frame = 1.0 / 60;

template <class Work>
double Milliseconds(Work work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

/// Options of an engine that draws without a display. Nobody asks it for the file.
Options Drawn() { return {.Seed = 1, .Screenshot = "unused.png", .Size = {720, 1280}}; }
}  // namespace

void BenchSampleFrame() {
  constexpr double seconds = 600;
  TemporaryHome home;
  Engine engine({.Headless = true, .Seed = 1});
  SampleWorld::Open();
  std::printf("ms a frame: %.3f\n", Milliseconds([&] { engine.Play(seconds); }) * frame / seconds);
}

void BenchSamplePictures() {
  constexpr int pairs = 60;  // the engine draws the last two frames of what it plays
  TemporaryHome home;
  Engine engine(Drawn());
  SampleWorld::Open();
  engine.Play(12);
  const double time = Milliseconds([&] {
    for (int i = 0; i < pairs; ++i) engine.Play(2.01 * frame);
  });
  std::printf("pictures a second: %.0f\n", 2000 * pairs / time);
}

void BenchSampleStart() {
  TemporaryHome home;
  const double time = Milliseconds([] {
    Engine engine(Drawn());
    SampleWorld::Open();
    engine.Play(3.01 * frame);  // the scene is there in the second frame
    (void)RenderWorld::Capture();
  });
  rusage usage;
  getrusage(RUSAGE_SELF, &usage);
  std::printf("ms: %.0f, memory so far: %ld MB\n", time, usage.ru_maxrss / 1024);
}
