#pragma once
#include "engine/ui/input/Pointer.h"

/// Something that presses on the screen, as it stands in this frame.
class IInputBase : public Object {
public:
  virtual bool IsTouch() const = 0;
  virtual bool IsTouchDown() const = 0;
  virtual bool IsTouchUp() const = 0;
  /// In pixels; zero without a touch.
  virtual Vec2 TouchPoition() const = 0;
  /// From now on this finger counts alone.
  virtual void Follow(int finger) = 0;
};

/// The first finger, until one is to be followed. The engine takes the mouse's left button for one.
class InputTouch : public IInputBase {
public:
  bool IsTouch() const override;
  bool IsTouchDown() const override;
  bool IsTouchUp() const override;
  Vec2 TouchPoition() const override;
  void Follow(int finger) override { _followed = finger; }

private:
  /// Null where it isn't on the screen.
  const Pointer::Finger* Finger() const;

  std::optional<int> _followed;
};

/// The same for a button, which is no longer held in the frame in which it comes up.
class InputMouse : public InputTouch {
public:
  bool IsTouch() const override { return InputTouch::IsTouch() && !IsTouchUp(); }
};
