#pragma once
#include <memory>
#include <optional>

#include "engine/animation/Animations.h"
#include "engine/audio/Audio.h"
#include "engine/core/Calendar.h"
#include "engine/core/FrameLoop.h"
#include "engine/net/Network.h"
#include "engine/physics/Physics.h"
#include "engine/render/components/RenderWorld.h"
#include "engine/runtime/Options.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Interface.h"

class Display;

/// The engine with all its libraries, each hung into the one frame loop. With a window it keeps real time; headless, or
/// for a picture, it steps a clock of its own as fast as it can, and the `Calendar` with it
/// unless it plays on a foreign server.
class Engine {
public:
  /// Throws `std::runtime_error`, with a text for the player, where there is nothing to draw on.
  explicit Engine(Options options);
  ~Engine();
  Engine(const Engine&) = delete;

  /// Until the player quits, or the time of the options is over. False where the picture asked for can't be written.
  [[nodiscard]] bool Run();
  /// As a phone does with an app before it ends it: the game hears of a pause, and saves. What it then tells its
  /// servers gets some seconds, in which nothing moves.
  void PutAway();
  static inline double FarewellSeconds = 3;  ///< Tests of a dead server shorten it.
  /// Goes on by these seconds of a clock of its own, as fast as it can. Where there is a picture, only the last frames
  /// are drawn.
  void Play(double seconds);
  /// One frame of that clock.
  void Step(bool draws, double seconds = StepSeconds) { _loop.Step(seconds, draws && _display); }
  static constexpr double StepSeconds = 1.0 / 60;
  /// Lets the present frame be the last.
  static void Quit();
  static bool HasQuit();
  /// Another size of the picture, at once for all that is laid out. Without an engine it does nothing.
  static void SetScreenSize(Int2 pixels, bool fullScreen = false);

private:
  bool IsPlayed() const { return _display && _options.Screenshot.empty() && !_options.Offscreen; }
  void RunInRealTime();
  /// A frame in which no time passes, so nothing moves; but whoever waits for a server goes on.
  void StandStill() { _loop.Step(0, false); }
  void SetBackground(bool isInBackground);
  void ReadInput();
  void TellScreenSize();

  Options _options;
  bool _isInBackground = false;
  std::unique_ptr<Display> _display;  // null where nothing is drawn
  FrameLoop _loop;
  std::unique_ptr<SteppedCalendar> _calendar;  // null where the device tells the time
  Network _network;
  Scenes _scenes{_loop};
  Animations _animations{_loop};
  Physics _physics{_loop};
  RenderWorld _render{_loop};
  Interface _interface{_loop};
  std::optional<Audio> _audio;  // where somebody listens
};
