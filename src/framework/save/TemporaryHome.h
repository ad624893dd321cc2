#pragma once
#include <string>

/// A home folder for runs that nobody plays: they begin with nothing saved, each like the other, and leave the player's
/// state alone. It goes with the object, which has to outlive the engine.
class TemporaryHome {
public:
  TemporaryHome();
  ~TemporaryHome();
  TemporaryHome(const TemporaryHome&) = delete;

private:
  static void MoveTo(std::string folder);
  std::string _before;
};
