#pragma once
#include <array>
#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "engine/core/Subject.h"
#include "engine/core/Time.h"

/// The stations of a frame, in their order. Libraries hang their work into them with `FrameLoop::Do`.
enum class Phase {
  Transfers,    ///< Finished transfers and loads hand over their results.
  Input,        ///< Pointer, touch and keys.
  FixedUpdate,  ///< Once a physics step: the components' part …
  Physics,      ///< … then movement and contacts.
  Start,        ///< First-frame hooks.
  Update,       ///< Components; then per-frame streams, routines and waits that are over.
  Tweens,
  Animation,   ///< Poses, then the events of the clips.
  LateUpdate,  ///< Followers and cameras, timed effects.
  Layout,
  Draw,
  End,      ///< Waits for the end of the frame.
  Cleanup,  ///< Destroyed objects are freed.
  Count
};

/// Steps the frames of the game. There is one at a time; what happens without any (a wait, a timer) never goes on.
class FrameLoop {
public:
  FrameLoop();
  ~FrameLoop();  ///< Ends every operation that still waits.
  FrameLoop(const FrameLoop&) = delete;

  /// Adds work to a phase, behind what is there.
  void Do(Phase phase, std::function<void()> work);

  /// One frame that lasts this many real seconds. Whoever wants only the last of many pictures leaves out the drawing
  /// of the others.
  void Step(double seconds, bool draws = true);

  /// Runs work once, with the waits of the next frame. Without a loop it never runs.
  static void Post(std::function<void()> work);

  /// Runs work once, when its clock has gone on by this many seconds, in a later call at any rate.
  static void After(double seconds, Clock clock, std::function<void()> work);

private:
  friend struct Time;
  friend Observable<>& EveryFrame();
  friend Observable<>& EveryLateFrame();
  friend Observable<>& EveryFixedStep();
  friend Observable<>& EveryFrameEnd();
  static FrameLoop& Current();

  struct Posted {
    int64_t frame;  // not before this one
    std::function<void()> work;
  };
  using TimerKey = std::pair<double, int64_t>;  // when it is due, and who came first

  void RunPhase(Phase phase);
  void RunPhysics();
  void RunPosted();
  void RunTimers(Clock clock);

  std::array<std::vector<std::function<void()>>, size_t(Phase::Count)> _work;
  std::vector<Posted> _posted;
  std::map<TimerKey, std::function<void()>> _timers[2];
  int64_t _timerCount = 0;

  double _now[2] = {0, 0};
  float _delta[2] = {0, 0};
  float _scale = 1, _fixedStep = 1.0f / 60;
  double _untilStep = 0;
  int64_t _frame = 0;
  int32_t _frameRate = 0;
  Subject<> _everyFrame, _everyLateFrame, _everyFixedStep, _everyEnd;
};

// Streams of the loop. They run on while their owner is inactive and end with its destruction.
Observable<>& EveryFrame();
Observable<>& EveryLateFrame();  ///< After all updates, cameras and followers included.
Observable<>& EveryFixedStep();
Observable<>& EveryFrameEnd();  ///< After drawing.
