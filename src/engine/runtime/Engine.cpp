#include "engine/runtime/Engine.h"

#include <chrono>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/render/gpu/Display.h"

namespace {
constexpr double stepSeconds = 1.0 / 60;      // of a clock that doesn't follow the real one
constexpr double patienceWithServers = 0.05;  // real seconds for which a step of such a clock waits
bool hasQuit = false;

std::unique_ptr<Display> OpenDisplay(const Options& options) {
  if (options.Headless && options.Screenshot.empty()) return nullptr;
  auto display =
      Display::Open({.Width = options.Size.x, .Height = options.Size.y, .Offscreen = !options.Screenshot.empty()});
  if (!display) throw std::runtime_error(display.error());
  return std::move(*display);
}
}  // namespace

Engine::Engine(Options options)
    : _options(std::move(options)),
      _display(OpenDisplay(_options)),
      _network(_loop, IsPlayed() ? 0 : patienceWithServers) {
  hasQuit = false;
  if (IsPlayed()) _audio.emplace(_loop);
  if (_options.Seed) Random::Shared().Reset(*_options.Seed);
  Int2 size = _display ? _display->Size() : _options.Size;
  RenderWorld::SetScreenSize(size);
  Interface::SetScreenSize(size);
}

Engine::~Engine() = default;

void Engine::Quit() { hasQuit = true; }

bool Engine::Run() {
  if (IsPlayed()) {
    RunInRealTime();
    return true;
  }
  Play(_options.Seconds.value_or(INFINITY));
  return _options.Screenshot.empty() || RenderWorld::Capture().Save(_options.Screenshot);
}

void Engine::RunInRealTime() {
  using Clock = std::chrono::steady_clock;
  auto last = Clock::now();
  while (!hasQuit && Time::Now() < _options.Seconds.value_or(INFINITY)) {
    auto now = Clock::now();
    ReadInput();
    _loop.Step(std::chrono::duration<double>(now - last).count());
    _display->Present();
    last = now;
  }
}

void Engine::Play(double seconds) {
  // Of a picture only the last frames are drawn: what came before would be painted over.
  constexpr int drawnFrames = 2;
  auto frames = int64_t(std::min(seconds / stepSeconds, 1e15));
  for (int64_t frame = 0; frame < frames && !hasQuit; ++frame) {
    _loop.Step(stepSeconds, _display && frame >= frames - drawnFrames);
  }
}

void Engine::ReadInput() {
  for (const DisplayEvent& event : _display->Poll()) {
    if (event.Type == DisplayEvent::Kind::Quit) Quit();
    if (event.Type == DisplayEvent::Kind::Pause) Scenes::Pause(true);
    if (event.Type == DisplayEvent::Kind::Resume) Scenes::Pause(false);
    Interface::Take(event);
  }
}
