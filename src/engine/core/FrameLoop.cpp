/*
 * Moves the game on by one frame per `Step`: both clocks advance first, then the phases run in a
 * fixed order, with streams, posted work and timers between them. `Do` adds work for every frame,
 * `Post` and `After` for a single run. The stream functions and `Time` reach the one loop through
 * `current` and throw without it, whereas `Post` and `After` drop their work.
 */
#include "engine/core/FrameLoop.h"

#include <algorithm>
#include <iterator>

#include "engine/core/Tween.h"

namespace {
FrameLoop* current = nullptr;

// A frame that took longer, say after the game came back from the background, moves the game by no more than this.
constexpr double longestFrame = 1.0 / 3;

// Sums of frames may fall short of a moment by a hair.
constexpr double rounding = 1e-6;
}  // namespace

FrameLoop::FrameLoop() {
  if (current) throw std::logic_error("there is a frame loop already");
  current = this;
  Do(Phase::Tweens, Tween::StepAll);
}

// `current` is reset last, since destroying waiting closures may run code that still asks for the
// loop. Posted work is moved out first, so that a `Post` from a closure's destructor doesn't grow
// the vector being cleared.
FrameLoop::~FrameLoop() {
  detail::Wait::CancelAll();
  Tween::DropAll();
  auto posted = std::exchange(_posted, {});
  for (auto& timers : _timers) timers.clear();
  posted.clear();
  current = nullptr;
}

FrameLoop& FrameLoop::Current() {
  if (!current) throw std::logic_error("there is no frame loop");
  return *current;
}

void FrameLoop::Do(Phase phase, std::function<void()> work) { _work[size_t(phase)].push_back(std::move(work)); }

void FrameLoop::Post(std::function<void()> work) {
  // Work posted in frame 7 is marked 8, so it waits even if `RunPosted` of frame 7 is still to
  // come.
  if (current) current->_posted.push_back({current->_frame + 1, std::move(work)});
}

void FrameLoop::After(double seconds, Clock clock, std::function<void()> work) {
  if (!current) return;
  double due = current->_now[int(clock)] + std::max(0.0, seconds);
  current->_timers[int(clock)].emplace(TimerKey(due, ++current->_timerCount), std::move(work));
}

void FrameLoop::Step(double seconds, bool draws) {
  ++_frame;
  // Cap and scale touch the game clock alone: 2 seconds at scale 0.5 move it by 1/6, the real
  // clock by 2.
  float gameDelta = float(std::min(seconds, longestFrame)) * _scale;
  _delta[int(Clock::Game)] = gameDelta;
  _delta[int(Clock::Real)] = float(seconds);
  _now[int(Clock::Game)] += gameDelta;
  _now[int(Clock::Real)] += seconds;

  RunPhase(Phase::Transfers);
  RunPhase(Phase::Input);
  RunPhysics();
  RunPhase(Phase::Start);
  RunPhase(Phase::Update);
  _everyFrame.Send();
  RunPosted();
  RunTimers(Clock::Game);
  RunTimers(Clock::Real);
  RunPhase(Phase::Tweens);
  RunPhase(Phase::Animation);
  RunPhase(Phase::LateUpdate);
  _everyLateFrame.Send();
  RunPhase(Phase::Layout);
  if (draws) RunPhase(Phase::Draw);
  RunPhase(Phase::End);
  _everyEnd.Send();
  RunPhase(Phase::Cleanup);
}

void FrameLoop::RunPhase(Phase phase) {
  auto& work = _work[size_t(phase)];
  for (size_t i = 0; i < work.size(); ++i) Guard(work[i]);
}

void FrameLoop::RunPhysics() {
  float frameDelta = _delta[int(Clock::Game)];
  _untilStep += frameDelta;
  // Takes whole steps and carries the rest over: with steps of 1/60, a frame of 0.04 runs two and
  // leaves about 0.0067. The scale is read before each, so work that sets it to 0 stops the
  // remaining ones.
  while (_untilStep + rounding >= _fixedStep && _scale > 0) {
    _untilStep -= _fixedStep;
    _delta[int(Clock::Game)] = _fixedStep;
    RunPhase(Phase::FixedUpdate);
    _everyFixedStep.Send();
    RunPhase(Phase::Physics);
  }
  _delta[int(Clock::Game)] = frameDelta;
}

void FrameLoop::RunPosted() {
  auto due = std::exchange(_posted, {});
  auto later = std::ranges::find_if(due, [this](auto& each) { return each.frame > _frame; });  // they stand in order
  _posted.assign(std::move_iterator(later), std::move_iterator(due.end()));  // before those that come now
  due.erase(later, due.end());
  for (auto& each : due) Guard(each.work);
}

void FrameLoop::RunTimers(Clock clock) {
  auto& timers = _timers[int(clock)];
  // What these timers start waits for a later frame, even if it is due at once.
  int64_t last = _timerCount;
  for (auto timer = timers.begin(); timer != timers.end() && timer->first.first <= _now[int(clock)] + rounding;) {
    if (timer->first.second > last) {
      ++timer;
      continue;
    }
    auto work = std::move(timer->second);
    // The timer leaves the map before its work runs, and the search then restarts from the front,
    // so no iterator is held across the call.
    timer = timers.erase(timer);
    Guard(work);
    timer = timers.begin();
  }
}

Observable<>& EveryFrame() { return FrameLoop::Current()._everyFrame; }
Observable<>& EveryLateFrame() { return FrameLoop::Current()._everyLateFrame; }
Observable<>& EveryFixedStep() { return FrameLoop::Current()._everyFixedStep; }
Observable<>& EveryFrameEnd() { return FrameLoop::Current()._everyEnd; }

float Time::Delta(Clock clock) { return FrameLoop::Current()._delta[int(clock)]; }
double Time::Now(Clock clock) { return FrameLoop::Current()._now[int(clock)]; }
int64_t Time::Frame() { return FrameLoop::Current()._frame; }
float Time::Scale() { return FrameLoop::Current()._scale; }
void Time::SetScale(float scale) { FrameLoop::Current()._scale = std::max(0.0f, scale); }
float Time::FixedStep() { return FrameLoop::Current()._fixedStep; }
void Time::SetFixedStep(float seconds) {
  // This form of the test refuses NaN too; a step of 0 would keep `RunPhysics` looping.
  if (!(seconds > 0)) throw std::invalid_argument("a physics step needs a length");
  FrameLoop::Current()._fixedStep = seconds;
}

int32_t Time::FrameRate() { return FrameLoop::Current()._frameRate; }
void Time::SetFrameRate(int32_t frames) { FrameLoop::Current()._frameRate = std::max(0, frames); }
