#pragma once
#include <span>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/core/Color.h"
#include "engine/scene/Node.h"

/// What a node's clips move, found once by path and name, and the mixing of several clips into one pose.
///
/// A value is written when it differs from the one before, so that a clip which holds its end leaves alone what code
/// and tweens do later. What one clip moved and the next one doesn't goes back to how it stood before all animation.
class AnimationRig {
public:
  /// A clip's part in a pose.
  struct Share {
    int32_t Clip;  ///< As `Bind` returned it.
    float Moment;  ///< In seconds, within the clip's length.
    float Weight;  ///< Those of a layer add up to 1.
    int32_t Layer = 0;
    float LayerWeight = 1;  ///< How far this layer covers those below, where its clips move something.
    bool operator==(const Share&) const = default;
  };

  explicit AnimationRig(Node& root) : _root(&root) {}

  /// The number under which shares speak of the clip.
  int32_t Bind(const Ref<AnimationClip>& clip);
  /// Looks again for what was missing or has been destroyed since.
  void Refresh();

  /// Shares stand in the order of their layers.
  void Pose(std::span<const Share> shares);
  /// The next pose is written whole, whatever has changed since the last one. Flags, texts and whole numbers may be
  /// left to the moment at which another clip decides them.
  void Forget(bool alsoSteps = true);

private:
  struct Property {
    ClipTrack::Kind What;
    int32_t Floats = 0;
    Handle<Node> Place;
    Handle<Component> Owner;  // of a field
    void* Field = nullptr;
    const FieldType* Type = nullptr;

    Vec4 Rest{0};  // as it was before all animation; rotations are quaternions here
    bool IsMoved = false;
    bool IsDue = false;      // has a new value that is still to be written
    bool IsWritten = false;  // with these:
    Vec4 Written{0};
    const ClipTrack* WrittenSource = nullptr;

    bool IsAlive() const { return Field ? bool(Owner) : bool(Place); }
  };
  /// A property's value while a pose is worked out. It doesn't outlast that, so one list serves the rigs of a crowd.
  struct Mix {
    bool IsInPose = false;
    Vec4 Value{0};
    const ClipTrack* Source = nullptr;  // which decided it, where it can't be mixed

    // What the clips of one layer add up to. What can't be mixed is taken from the one with the greatest weight.
    Vec4 Sum{0};
    float Weight = 0;
    const ClipTrack* Greatest = nullptr;
    float GreatestWeight = 0, GreatestValue = 0;
  };
  struct Binding {
    Ref<AnimationClip> Clip;
    std::vector<int32_t> Properties;  // of each track; -1 where there is none
  };

  int32_t FindProperty(const ClipTrack& track);
  static void FindField(const ClipTrack& track, Property& found);
  static void ReadRest(Property& property);
  void Add(const Share& share);
  void FinishLayer(float layerWeight);
  static void Decide(Property& property, const Mix& mix);
  static void Write(const Property& property);
  static void WriteField(const Property& property);

  Node* _root;  // which owns whoever owns the rig
  std::vector<Binding> _bindings;
  std::vector<Property> _properties;
  std::vector<Share> _last;
  static inline std::vector<Mix> _mixes;  // of each property of the rig that is posed
};
