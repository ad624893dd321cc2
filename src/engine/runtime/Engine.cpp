/*
 * Sets up the engine's parts around one frame loop and drives it, either by the real clock or by
 * steps of fixed length. Run chooses between the two, then saves the picture, says farewell to the
 * servers and ends the scenes. Input arrives inside a step and may quit or send the game to the
 * background, so the loops look at these flags again afterwards. The flag for quitting and the
 * current engine are shared by the whole process.
 */
#include "engine/runtime/Engine.h"

#include <chrono>
#include <cmath>
#include <thread>

#include "engine/core/Entropy.h"
#include "engine/core/Random.h"
#include "engine/core/Trace.h"
#include "engine/render/gpu/Display.h"
#include "engine/ui/widgets/InputField.h"

using namespace std::chrono_literals;

namespace {
constexpr double patienceWithServers = 0.05;  // real seconds for which a step of a clock of our own waits
bool hasQuit = false;
Engine* current = nullptr;

/// All of it since the device was started.
std::chrono::nanoseconds SleepOfDevice() { return Calendar::SteadyThroughSleep() - Calendar::Steady(); }

// Null only for a headless run without a screenshot; a screenshot needs something to draw on and
// gets it offscreen.
std::unique_ptr<Display> OpenDisplay(const Options& options) {
  if (options.Headless && options.Screenshot.empty()) return nullptr;
  auto display = Display::Open({.Width = options.Size.x,
                                .Height = options.Size.y,
                                .Offscreen = options.Offscreen || !options.Screenshot.empty()});
  if (!display) throw std::runtime_error(display.error());
  return std::move(*display);
}
}  // namespace

// Members are made in the order of the header: IsPlayed reads the options and the display, so both
// must stay declared before what asks it here.
Engine::Engine(Options options)
    : _options(std::move(options)),
      _display(OpenDisplay(_options)),
      _calendar(IsPlayed() || !_options.Server.empty()
                    ? nullptr
                    : std::make_unique<SteppedCalendar>(_loop, _options.Date.value_or(SteppedCalendar::Start()))),
      _network(_loop, IsPlayed() ? 0 : patienceWithServers) {
  Trace::LogFatalSignals();
  // An engine made after another has quit would otherwise end at once.
  hasQuit = false;
  if (IsPlayed() || _options.Tap) _audio.emplace(_loop, _options.Tap);
  if (IsPlayed()) {
    _loop.Do(Phase::Input, [this] { ReadInput(); });
  }
  if (_options.Seed) Random::Shared().Reset(*_options.Seed);
  if (_calendar) Entropy::Repeat(_options.Seed);
  TellScreenSize();
  current = this;
}

Engine::~Engine() {
  detail::Wait::CancelAll();  // while there is all that somebody may still reach for who goes on without an answer
  Entropy::Repeat(std::nullopt);
  current = nullptr;
}

void Engine::Quit() { hasQuit = true; }
bool Engine::HasQuit() { return hasQuit; }

void Engine::SetScreenSize(Int2 pixels, bool fullScreen) {
  if (!current) return;
  // Kept as well, since without a display TellScreenSize takes the size from here.
  current->_options.Size = pixels;
  if (current->_display) current->_display->SetSize(pixels, fullScreen);
  current->TellScreenSize();
}

void Engine::TellScreenSize() {
  Int2 size = _display ? _display->Size() : _options.Size;
  RenderWorld::SetScreenSize(size);
  Interface::SetScreenSize(size);
}

bool Engine::Run() {
  IsPlayed() ? RunInRealTime() : Play(_options.Seconds.value_or(INFINITY));
  // Before the display is hidden and the scenes end, while the last frame still stands.
  bool hasSucceeded = _options.Screenshot.empty() || RenderWorld::Capture().Save(_options.Screenshot);
  if (_display) _display->Hide();
  PutAway();
  Scenes::Quit();
  return hasSucceeded;
}

void Engine::PutAway() {
  SetBackground(true);
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(FarewellSeconds);
  // What an answer leads to is sent a frame later.
  constexpr int32_t quietFrames = 2;
  for (int32_t quiet = 0; quiet < quietFrames && std::chrono::steady_clock::now() < end;) {
    StandStill();
    std::this_thread::sleep_for(1ms);
    // Any sending starts the count anew, so that two frames in a row must be quiet; a server that
    // doesn't answer holds this up no longer than FarewellSeconds.
    quiet = _network.IsSending() ? 0 : quiet + 1;
  }
}

void Engine::SetBackground(bool isInBackground) {
  _isInBackground = isInBackground;
  if (_audio) _audio->Pause(isInBackground);
  // Only pauses. The way back is in RunInRealTime, after the next step.
  if (isInBackground) Scenes::Pause(true);
}

void Engine::RunInRealTime() {
  using Clock = std::chrono::steady_clock;
  auto last = Clock::now();
  auto slept = SleepOfDevice();
  while (!hasQuit && Time::Now() < _options.Seconds.value_or(INFINITY)) {
    if (SleepOfDevice() - slept > 1s) {  // nobody tells of a lid that is shut: the pause comes with the return
      slept = SleepOfDevice();
      const bool wasInBackground = _isInBackground;
      SetBackground(true);
      // Undoes the pause only for a game that was in front before the sleep.
      SetBackground(wasInBackground);
    }
    if (_isInBackground) {
      StandStill();
      std::this_thread::sleep_for(50ms);
      continue;
    }
    auto now = Clock::now();
    _loop.Step(std::chrono::duration<double>(now - last).count());  // all the time in the background, too
    // Asked again, as the input of this step may just have sent the game to the background.
    if (!_isInBackground) Scenes::Pause(false);
    _display->Present();
    // The start of this frame, not its end, so that the time spent on drawing counts in the next
    // step.
    last = now;
    // A rate of 0 doesn't wait here; 60 waits until 16.7 ms after the frame began.
    if (int32_t rate = Time::FrameRate()) {
      std::this_thread::sleep_until(
          now + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / rate)));
    }
  }
}

void Engine::Play(double seconds) {
  // Of a picture only the last frames are drawn: what came before would be painted over.
  constexpr int drawnFrames = 2;
  // The limit makes an endless run fit into the integer. Fractions are cut off: 1.01 seconds are
  // 60 frames, of which 58 and 59 are drawn.
  auto frames = int64_t(std::min(seconds / StepSeconds, 1e15));
  for (int64_t frame = 0; frame < frames && !hasQuit; ++frame) {
    Step(frame >= frames - drawnFrames);
  }
}

void Engine::ReadInput() {
  std::optional<Rect> line;
  if (auto field = InputField::Edited()) {
    auto corners = field->GetBox().Corners();
    line = {Vec2(corners[0]), Vec2(corners[2] - corners[0])};
  }
  // Without an edited field this is empty, and the display is told so in every frame.
  _display->SetTyping(line);
  for (const DisplayEvent& event : _display->Poll()) {
    if (event.Type == DisplayEvent::Kind::Quit) Quit();
    if (event.Type == DisplayEvent::Kind::Pause) SetBackground(true);
    if (event.Type == DisplayEvent::Kind::Resume) SetBackground(false);
    Interface::Take(event);
  }
}
