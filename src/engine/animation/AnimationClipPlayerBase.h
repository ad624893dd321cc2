#pragma once
#include <optional>

#include "engine/animation/Animations.h"
#include "engine/animation/ClipGraph.h"

/// Plays prepared clips on its node without a state machine, and lets others wait for their end.
///
/// It works before its node was ever active, and its time goes on while the node is inactive; where it comes to rest
/// meanwhile, that pose is there when it shows. A new one stands on the first frame. Setting the time poses at once,
/// paused or not. A clip that has ended or is paused leaves alone what code and tweens change later.
class AnimationClipPlayerBase : public AnimatedComponent {
  Clock _clock = Clock::Game;
  FIELDS(_clock)

public:
  /// Plays from the start; the task ends with the clip, or when that is turned round on its way.
  virtual Task<> PlayAsync();
  /// The same for whoever has more to do afterwards than to its node: it also ends where that goes meanwhile.
  Task<> PlayOutAsync();
  /// Plays backwards from the end; the task ends at the start, where the clip is paused, or when that is turned round.
  virtual Task<> PlayBackAsync();
  virtual void Play();
  virtual void Stop();  ///< Back to the start, paused.
  virtual void Pause();
  virtual void Restart();  ///< Plays on from the present time.

  /// 1 is as it was made. `Play` makes 1 of 0 and less.
  virtual void SetSpeed(float speed);
  /// 0 at the start, 1 at the end. While the clip plays on, more than that.
  virtual float NormalizedTime();
  virtual void SetNormalizedTime(float time);
  virtual float Time();  ///< In seconds.
  virtual void SetTime(float seconds);
  virtual float Length();
  virtual bool IsPlaying();

protected:
  virtual std::vector<Ref<AnimationClip>> ClipsToPlay() = 0;
  /// Made on first use.
  ClipGraph& Graph();
  virtual ClipNode& Current() { return Graph().Nodes.front(); }

private:
  bool Animate() override;
  std::optional<ClipGraph> _graph;
};
