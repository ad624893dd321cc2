/*
 * Moves values over time by calling a step function with an eased part between 0 and 1. A new
 * tween enters a common list; `StepAll` advances its time, `Seek` turns that into round and part,
 * and `Finish` or `Stop` ends it. The parts of a sequence leave the list and are driven by the
 * sequence through `SeekInside` and `Rewind`, so they can also run backwards and repeat.
 */
#include "engine/core/Tween.h"

#include <algorithm>
#include <cmath>
#include <span>

struct Tween::State : Object {
  struct Part {
    float start;
    Ref<State> tween;
  };

  Handle<Object> target;
  std::function<void(float)> step;
  std::string_view property;
  std::vector<Part> parts;  // of a sequence
  float seconds = 0, wait = 0, time = 0;
  Easing easing = Easing::OutQuad;
  Clock clock = Clock::Game;
  int32_t loops = 1;
  bool pingPong = false, running = true, killed = false;
  bool partOfSequence = false, begun = false;
  int64_t lastRound = 0;
  int64_t firstFrame = 0;
  std::vector<std::function<void()>> ends;
  std::optional<Completion<>> completion;

  float Length() const { return loops < 0 ? INFINITY : wait + seconds * float(loops); }

  /// The step may kill its own tween, and runs to its end all the same.
  void Show(float part) {
    if (!step) return;
    auto call = std::exchange(step, nullptr);
    call(part);
    // `Stop` can't clear a step that is out on a call, so `killed` keeps it from coming back.
    if (!killed) step = std::move(call);
  }

  /// `earlier` are the tweens that were started before this one.
  void TakeOver(std::span<const Ref<State>> earlier) {
    for (auto& other : earlier) {
      bool isRival = other->property == property && other->target == target && !other->partOfSequence;
      // The rival loses its step but runs on, so its end is still told in time. An endless one
      // keeps its step.
      if (isRival && other->begun && other->loops >= 0) other->step = nullptr;
    }
  }

  /// Puts everything into the state of this moment.
  void Seek(float moment) {
    if (moment < wait) return;
    float rounds = seconds > 0 ? (moment - wait) / seconds : float(std::max(loops, 1));
    bool over = moment >= Length();
    if (over) rounds = float(loops);
    float t = rounds - std::floor(rounds);
    int64_t round = int64_t(rounds);
    // A full round shows its end, not the start of the next. With wait 1, seconds 2 and loops 3,
    // moment 5 gives round 1 at 1, and moment 7, which is over, round 2 at 1.
    if (over || (t == 0 && round > 0)) --round, t = 1;
    if (pingPong && round % 2) t = 1 - t;
    // Both ends skip the curve and so stay exact; `SeekParts` compares with 1.
    float part = t == 0 || t == 1 ? t : ::Ease(easing, t);
    Show(part);
    if (parts.empty() || killed) return;
    // A frame may step over the end of a round; the parts must not.
    if (int64_t last = std::exchange(lastRound, round); last != round) SeekParts(pingPong && last % 2 ? 0 : 1);
    SeekParts(part);
  }

  /// Parts that come later go back to their start first, the last before the others: they may move the same thing.
  void SeekParts(float part) {
    for (size_t i = parts.size(); i-- > 0;) {
      if (part * seconds < parts[i].start) parts[i].tween->Rewind();
    }
    for (size_t i = 0; i < parts.size() && !killed; ++i) {
      // At the end infinity stands in, so that rounding can't leave a part short of its own end.
      parts[i].tween->SeekInside(part == 1 ? INFINITY : part * seconds - parts[i].start);
    }
  }

  void SeekInside(float moment) {
    bool isOver = moment >= Length();
    // A part tells its end once, until a rewind or a moment inside its length sets it running
    // again.
    if (moment < 0 || killed || (isOver && !running)) return;
    begun = running = true;
    Seek(std::min(moment, Length()));
    if (isOver) TellEnd();
  }

  void Rewind() {
    if (!std::exchange(begun, false) || killed) return;
    running = true;
    lastRound = 0;
    Show(0);
    for (size_t i = parts.size(); i-- > 0;) parts[i].tween->Rewind();
  }

  void TellEnd() {
    // Goes first: an end call that kills this tween then stops nothing, and the remaining calls
    // still come.
    running = false;
    for (size_t i = 0; i < ends.size(); ++i) Guard(std::function(ends[i]));  // a copy: it may change the list
    if (completion) completion->Set();
  }

  void Finish() {
    TellEnd();
    DropEnds();
  }

  // For the final end only. A looping sequence needs the end calls of its parts again, so
  // `SeekInside` uses `TellEnd` alone.
  void DropEnds() {
    ends.clear();
    for (auto& part : parts) part.tween->DropEnds();
  }

  void Stop() {
    running = false;
    killed = true;
    step = nullptr;
    ends.clear();
    for (auto& part : parts) part.tween->Stop();
    completion.reset();  // whoever waits goes on as cancelled
  }
};

namespace {
template <class State>
std::vector<Ref<State>>& All() {
  static std::vector<Ref<State>> all;
  return all;
}
}  // namespace

Tween::Tween(const Object* target, float seconds, std::function<void(float)> step) : _state(New<State>()) {
  _state->target = const_cast<Object*>(target);
  _state->seconds = std::max(0.0f, seconds);
  _state->step = std::move(step);
  // Started in frame 10, it first moves in frame 11, so the time before its start doesn't count.
  _state->firstFrame = Time::Frame() + 1;
  All<State>().push_back(_state);
}

Tween& Tween::Ease(Easing easing) { return _state->easing = easing, *this; }
Tween& Tween::Wait(float seconds) { return _state->wait = seconds, *this; }
Tween& Tween::On(Clock clock) { return _state->clock = clock, *this; }
Tween& Tween::Loop(int32_t times, bool pingPong) { return _state->loops = times, _state->pingPong = pingPong, *this; }
Tween& Tween::Of(std::string_view property) { return _state->property = property, *this; }
Tween& Tween::OnEnd(std::function<void()> call) { return _state->ends.push_back(std::move(call)), *this; }

bool Tween::IsRunning() const { return _state->running; }
void Tween::Kill() const {
  if (_state->running) _state->Stop();
}

void Tween::KillAll(const Object* target) {
  for (size_t i = 0; i < All<State>().size(); ++i) {
    Ref<State> tween = All<State>()[i];
    if (tween->running && tween->target == target) tween->Stop();
  }
}

Task<> Tween::End() const {
  if (!_state->completion) _state->completion.emplace();
  Task<> end = _state->completion->Wait();
  // After this the `Set` below is ignored; a tween that ended normally is completed by it at once.
  if (_state->killed) _state->completion->Cancel();
  if (!_state->running) _state->completion->Set();
  return end;
}

void Tween::StepAll() {
  auto& all = All<State>();
  size_t count = all.size();
  for (size_t i = 0; i < count; ++i) {
    // A step may start tweens and so move the list's storage; hence the index, the copied
    // reference and the count taken beforehand.
    Ref<State> tween = all[i];
    if (!tween->running || tween->partOfSequence || Time::Frame() < tween->firstFrame) continue;
    if (!tween->target) {
      tween->Stop();
      continue;
    }
    tween->time += Time::Delta(tween->clock);
    // `begun` stays false through the wait, so rivals lose their step only when this tween starts
    // to move.
    bool begins = tween->time >= tween->wait && !std::exchange(tween->begun, true);
    if (begins && !tween->property.empty()) tween->TakeOver({all.data(), i});
    try {
      tween->Seek(tween->time);
    } catch (...) {
      ReportError(std::current_exception());
      tween->Stop();
    }
    if (tween->running && tween->time >= tween->Length()) tween->Finish();
  }
  std::erase_if(all, [](auto& tween) { return !tween->running || tween->partOfSequence; });
}

void Tween::DropAll() {
  for (auto& tween : std::exchange(All<State>(), {})) tween->Stop();
}

// Linear, so that part times length is the sequence's own time; the parts bring their own easing.
Sequence::Sequence(const Object* target) : Tween(target, 0, nullptr) { _state->easing = Easing::Linear; }

Sequence& Sequence::Append(Tween tween) { return Insert(_state->seconds, std::move(tween)); }

Sequence& Sequence::Insert(float second, Tween tween) {
  auto& part = static_cast<Sequence&>(tween)._state;
  if (part->loops < 0) throw std::invalid_argument("a tween without an end has no place in a sequence");
  part->partOfSequence = true;
  _state->parts.push_back({second, part});
  // The length is read now, so wait and loops must be set before. A tween with wait 0.25, 1 second
  // and 2 loops, inserted at 0.5, makes a sequence of 1 second last 2.75.
  _state->seconds = std::max(_state->seconds, second + part->Length());
  return *this;
}
