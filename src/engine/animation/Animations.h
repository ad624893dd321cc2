#pragma once
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/core/FrameLoop.h"
#include "engine/scene/Node.h"

/// A component that changes with every frame's animation phase.
class AnimatedComponent : public Component {
protected:
  /// Has `Animate` called from now on, also while the node is inactive.
  void Run();

private:
  friend class Animations;
  /// Moves on by the frame's time, poses, and notes the events on the way. False where there is nothing to do until the
  /// next `Run`.
  virtual bool Animate() = 0;

  bool _isListed = false;
};

/// Steps all that is animated: first every pose, then the events of all clips, so that their handlers find everybody in
/// place. There is one for each frame loop.
class Animations {
public:
  explicit Animations(FrameLoop& loop);
  ~Animations();
  Animations(const Animations&) = delete;

  /// Makes the components known to prefabs.
  static void RegisterTypes();

  /// Notes the events of a clip that runs from one moment to another, backwards too; in a loop those of every round.
  /// Both count in seconds from the start of the first round. The events are called on the node's components when all
  /// poses are done, unless the node is inactive by then. One that lies on `from` belongs to the time before, but where
  /// the clip begins there.
  static void PassEvents(Node& node, const Ref<AnimationClip>& clip, double from, double to, bool begins);

private:
  friend class AnimatedComponent;
  struct Call {
    Handle<Node> Target;
    Ref<AnimationClip> Clip;
    const AnimationEvent* Event;
  };

  static Animations& Current();
  void Step();
  void CallEvents();

  std::vector<Ref<AnimatedComponent>> _animated;
  std::vector<Call> _calls;
};
