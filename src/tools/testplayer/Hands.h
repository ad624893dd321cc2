#pragma once
#include <functional>
#include <optional>
#include <set>
#include <string>

#include "engine/core/Task.h"

class Driver;

/// A player's eyes and fingers. Unlike the driver's they never insist: what can't be seen or reached now is left.
class Hands {
public:
  explicit Hands(Driver& game) : _game(game) {}

  bool Sees(const std::string& name) const;
  /// It shows, nothing covers it, and where it is a button, that isn't greyed out.
  bool Reaches(const std::string& name) const { return Aim(name).has_value(); }
  /// Empty where nothing of this name shows a text.
  std::string Read(const std::string& name) const;
  /// The first whole number in that text; "1.2K" and its like count for what they stand for.
  std::optional<int64_t> ReadNumber(const std::string& name) const;

  /// False where it can't be reached. Afterwards the screen has had a moment to answer.
  bool Tap(const std::string& name) const { return Hold(name, 0); }
  bool Hold(const std::string& name, double seconds) const;
  /// Holds it for as long as the screen gives a reason to.
  bool HoldWhile(const std::string& name, const std::function<bool()>& goesOn) const;
  /// The first of these that can be reached.
  bool TapAny(std::initializer_list<const char*> names) const;
  /// Beside the middle of the screen, by units of the reference size.
  void TapField(Vec2 offset, int32_t times = 1) const;
  /// From the control's left end to this share of its width.
  void Slide(const std::string& name, float share = 1) const;
  /// Drags a list, to bring what lies so many units further down into view.
  void Scroll(const std::string& name, float down) const;
  void Back() const;
  void Wait(double seconds) const;

protected:
  /// How long it looks at what a control brings for the first time; later it only glances.
  double _secondsToRead = 0.35, _secondsToGlance = 0.35;

private:
  std::optional<Vec2> Aim(const std::string& name) const;
  void LetItAnswer(const std::string& control = "") const;

  Driver& _game;
  mutable std::set<std::string> _known;  // controls
};
