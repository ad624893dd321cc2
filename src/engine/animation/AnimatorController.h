#pragma once
#include <optional>

#include "engine/animation/AnimationClip.h"
#include "engine/animation/NameHash.h"

/// What an `Animator` follows: parameters that the game sets, and layers of states that they lead through.
///
///   <AnimatorController clips="Animation/Hero">
///     <Float name="Speed"/> <Int name="AttackType" value="1"/> <Bool name="Stun"/> <Trigger name="Attack"/>
///     <Layer name="Base">
///       <Any>
///         <Go to="Stun" if="Stun" fade="0.1"/>
///         <Go to="Attack1" if="Attack, AttackType is 1" fade="0.05"/>
///       </Any>
///       <State name="Locomotion">
///         <Blend by="Speed"> <Clip name="Idle" at="0"/> <Clip name="Run" at="1"/> </Blend>
///       </State>
///       <State name="Attack1" clip="Attack1" speed="1.2" speedBy="AttackSpeed1">
///         <Go to="Locomotion" after="0.9" fade="0.15"/>
///       </State>
///       <State name="Stun" clip="Stun"> <Go to="Locomotion" if="not Stun" fade="0.2"/> </State>
///     </Layer>
///   </AnimatorController>
///
/// A layer starts in its first state. `Go` leads on as soon as all that it names holds: conditions between commas
/// ("Attack", "not Stun", "AttackType is 1", "AttackType not 1", "Speed above 0.5", "Speed below 0.5"), and `after`, a
/// part of the state's length. Of several the first one counts, those of `Any` before the state's own. Both states mix
/// for `fade` seconds; the next change may come meanwhile. `Any` leads into the state at hand only by a trigger.
/// The clips of a later layer cover, by the layer's `weight`, what they move. A state without a clip moves nothing and
/// lasts a second.
///
/// Clips are named as in the file `clips`, or by their full path. Another controller may take over everything but some
/// clips, found by their names:
///
///   <AnimatorOverride controller="Animator/Monster">
///     <Clip name="DefaultAttack01" clip="Animation/troll/Smash"/>
///   </AnimatorOverride>
///
/// What is wrong is reported with file, line and element; the rest loads.
class AnimatorController : public Object {
public:
  enum class ParameterKind { Float, Int, Bool, Trigger };
  struct Parameter {
    std::string Name;
    NameHash Hash;
    ParameterKind Kind;
    float Default = 0;
  };

  struct Condition {
    enum class Test { Is, Not, Above, Below };
    int32_t Parameter;
    Test How;
    float Value;
  };
  struct Transition {
    int32_t To;  ///< The state's place in its layer.
    std::vector<Condition> Conditions;
    std::optional<float> After;  ///< Part of the state's length.
    float Fade = 0;              ///< In seconds.
  };
  struct Motion {
    int32_t Clip;  ///< Its place in `Clips`.
    float At = 0;  ///< The parameter's value at which it plays alone.
  };
  struct State {
    std::string Name;
    NameHash Hash, PathHash;  ///< Of "Attack1" and of "Base.Attack1".
    std::vector<Motion> Motions;
    int32_t BlendBy = -1;  ///< A parameter.
    float Speed = 1;
    int32_t SpeedBy = -1;
    std::vector<Transition> Transitions;
  };
  struct Layer {
    std::string Name;
    float Weight = 1;
    std::vector<State> States;
    std::vector<Transition> FromAny;
  };

  /// A clip of the controller taken over, and what plays instead; null where that is the clip itself.
  struct Override {
    Ref<AnimationClip> Base, Replacement;
  };

  /// By its path in the content folder without ".xml": "Animator/Sword". Null, with a report, where there is none. It
  /// is read once.
  static Ref<AnimatorController> Load(const std::string& path);
  static void ClearCache();

  const std::string& Path() const { return _path; }
  const std::vector<Parameter>& Parameters() const { return _parameters; }
  const std::vector<Layer>& Layers() const { return _layers; }
  /// What plays, replacements included.
  const std::vector<Ref<AnimationClip>>& Clips() const { return _clips; }
  /// Empty for a controller that takes over no other one.
  const std::vector<Override>& Overrides() const { return _overrides; }

private:
  friend class AnimatorReader;
  std::string _path;
  std::vector<Parameter> _parameters;
  std::vector<Layer> _layers;
  std::vector<Ref<AnimationClip>> _clips;
  std::vector<Override> _overrides;
};
