#pragma once
#include <memory>

#include "engine/animation/AnimationRig.h"

/// A clip on its way through time. Its time counts on from 0 through all rounds of a loop. One that isn't a loop holds
/// its last pose at the end, or its first where it runs backwards.
struct ClipNode {
  Ref<AnimationClip> Clip;
  float Weight = 1;  ///< Beside the others; 0 leaves it out.
  bool IsPlaying = false;

  double Time() const { return _time; }
  /// Events at this moment are called when it plays on from there.
  void SetTime(double seconds);
  void Play();

private:
  friend class ClipGraph;
  double _time = 0;
  int32_t _binding = 0;
  int64_t _lastFrame = 0;  // that counts as gone
  bool _begins = true;
};

/// Plays clips on a node without a state machine, one or several mixed by their weights.
class ClipGraph {
public:
  /// Null clips stand for nothing and last no time.
  ClipGraph(Node& root, const std::vector<Ref<AnimationClip>>& clips);

  std::vector<ClipNode> Nodes;
  float Speed = 1;  ///< Of all clips; below 0 they run backwards.

  /// Moves on what plays and notes the events on the way. False where nothing will move any more.
  bool Advance(float seconds);
  /// Writes the pose, unless it is the same as before.
  void Pose();
  /// Writes it whatever code has changed since, and finds nodes that came later.
  void PoseAnew();

private:
  Node* _root;
  AnimationRig _rig;
  std::vector<AnimationRig::Share> _shares;
};
