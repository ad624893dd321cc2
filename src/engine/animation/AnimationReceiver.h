#pragma once
#include <type_traits>

#include "engine/animation/AnimationEvent.h"
#include "engine/core/Macros.h"

/// A component whose methods clips call by name. It lists them next to its fields:
///
///   class Archer : public Component, public AnimationReceiver {
///     Handle<Node> _bow;
///     FIELDS(_bow)
///     CLIP_METHODS(Shoot, PlaySound, FootL)
///
///     void Shoot(const AnimationEvent& event);   // all that the event holds,
///     void PlaySound(std::string name);          // or its text, int32_t or float,
///     void FootL() {}                            // or nothing
///   };
///
/// A method may return a task, which is started and not awaited. The list of a derived class adds to that of its base.
class AnimationReceiver {
public:
  virtual ~AnimationReceiver() = default;

  /// False where it has no method of this name.
  virtual bool CallByName(const AnimationEvent& event) { return false; }

protected:
  template <class Self, class Class, class Result, class... Parameters>
  static bool Call(Self& self, Result (Class::*method)(Parameters...), const AnimationEvent& event) {
    static_cast<void>((self.*method)(Argument<std::remove_cvref_t<Parameters>>(event)...));
    return true;
  }

private:
  template <class T>
  static const auto& Argument(const AnimationEvent& event) {
    if constexpr (std::is_same_v<T, int32_t>) {
      return event.Int;
    } else if constexpr (std::is_same_v<T, float>) {
      return event.Float;
    } else if constexpr (std::is_same_v<T, AnimationEvent>) {
      return event;
    } else {
      return event.Text;
    }
  }
};

/// Lists the methods that clips may call. It ends a private section: name the next one.
#define CLIP_METHODS(...)                                  \
public:                                                    \
  bool CallByName(const AnimationEvent& event) override {  \
    using Self = std::remove_reference_t<decltype(*this)>; \
    EACH(CLIP_METHODS_ONE, __VA_ARGS__)                    \
    return __super::CallByName(event);                     \
  }
#define CLIP_METHODS_ONE(name) \
  if (event.Function == #name) return Call(*this, &Self::name, event);
