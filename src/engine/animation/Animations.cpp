/*
 * Runs the animation phase of a frame: listed components animate in turn, and only then are the
 * clip events noted on the way called on their nodes' receivers. A component enters the list
 * through `Run` and leaves it when `Animate` returns false. `PassEvents` turns a stretch of clip
 * time into pending calls, which wait in the current instance, so one must exist before anything
 * runs.
 */
#include "engine/animation/Animations.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>

#include "engine/animation/AnimationClipPlayer.h"
#include "engine/animation/AnimationClipPlayerTrack.h"
#include "engine/animation/AnimationClipsPlayer.h"
#include "engine/animation/AnimationReceiver.h"
#include "engine/animation/Animator.h"
#include "engine/animation/MultipleAnimationClipPlayer.h"
#include "engine/core/Log.h"
#include "engine/scene/FetchNext.h"

namespace {
Animations* current = nullptr;

/// A misspelt name would otherwise go unnoticed.
void ReportUnknown(const std::string& function, const AnimationClip& clip) {
  static std::unordered_set<std::string> reported;
  if (reported.insert(clip.Path() + " " + function).second) {
    LogWarning(clip.Path() + " calls " + function + ", which no component answers");
  }
}
}  // namespace

Animations::Animations(FrameLoop& loop) {
  if (current) throw std::logic_error("there are animations already");
  current = this;
  loop.Do(Phase::Animation, [this] { Step(); });
}

Animations::~Animations() { current = nullptr; }

Animations& Animations::Current() {
  if (!current) throw std::logic_error("there are no animations");
  return *current;
}

void Animations::RegisterTypes() {
  TypeRegistry::Shared().Add<AnimationClipPlayer, MultipleAnimationClipPlayer, AnimationClipsPlayer, Animator>();
  TypeRegistry::Shared().Add<AnimationClipPlayerTrack>();
}

void AnimatedComponent::Run() {
  if (_isListed || IsDestroyed()) return;
  Animations::Current()._animated.push_back(Ref(this));
  _isListed = true;
}

void Animations::PassEvents(Node& node, const Ref<AnimationClip>& clip, double from, double to, bool begins) {
  // Where time stands still nothing is noted, not even an event at the very start, so the caller
  // keeps `begins` true until the clip moves.
  if (clip->Events().empty() || from == to) return;
  auto& calls = Current()._calls;
  size_t first = calls.size();
  bool isBackwards = to < from;
  double low = std::min(from, to), high = std::max(from, to);
  bool isLoop = clip->IsLoop() && clip->Length() > 0;
  // With a length of 2, a run from 1.5 to 4.5 touches rounds 0 to 2; an event at 0.5 falls on 0.5,
  // 2.5 and 4.5, of which the last two are passed.
  double round = isLoop ? std::floor(low / clip->Length()) : 0,
         lastRound = isLoop ? std::floor(high / clip->Length()) : 0;
  for (; round <= lastRound; ++round) {
    for (auto& event : clip->Events()) {
      double moment = event.Time + round * clip->Length();
      bool isPassed = moment == from ? begins : moment >= low && moment <= high;
      if (isPassed) calls.push_back({&node, clip, &event});
    }
  }
  // Only the calls from `first` on are turned round; those noted before by others keep their
  // order.
  if (isBackwards) std::reverse(calls.begin() + ptrdiff_t(first), calls.end());
}

void Animations::Step() {
  // What is listed during the loop lands behind `count` and waits for the next frame.
  size_t count = _animated.size();
  for (size_t i = 0; i < count; ++i) {
    FetchNext(_animated, i);
    Ref<AnimatedComponent> animated = _animated[i];
    // Cleared beforehand, so that a `Run` from within `Animate` adds a new entry. This slot is
    // then emptied, or the component would be stepped twice a frame.
    animated->_isListed = false;
    bool goesOn = false;
    if (!animated->IsDestroyed()) Guard([&] { goesOn = animated->Animate(); });
    // It may have been listed anew from within.
    if (goesOn && !animated->_isListed) {
      animated->_isListed = true;
    } else {
      _animated[i] = nullptr;
    }
  }
  std::erase(_animated, nullptr);
  CallEvents();
}

void Animations::CallEvents() {
  // A handler may play a clip, but no events come from that before the next frame.
  for (auto& call : std::exchange(_calls, {})) {
    // An earlier handler may have destroyed or switched off the node.
    if (!call.Target || !call.Target->IsActive()) continue;
    bool isKnown = false;
    auto receivers = call.Target->GetAll<AnimationReceiver>();
    for (auto& receiver : receivers) {
      if (receiver) Guard([&] { isKnown |= receiver->CallByName(*call.Event); });
    }
    if (!isKnown && !receivers.empty()) ReportUnknown(call.Event->Function, *call.Clip);
  }
}
