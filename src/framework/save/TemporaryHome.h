#pragma once
#include <string>

/// A home folder for runs that nobody plays: they begin with nothing saved, each like the other, and leave the player's
/// state alone. It goes with the object, which has to outlive the engine; what a killed process leaves, the next one
/// removes.
class TemporaryHome {
public:
  TemporaryHome();
  ~TemporaryHome();
  TemporaryHome(const TemporaryHome&) = delete;

  /// Lets the game read its tables where the build has left them, without a download.
  static void UseBuiltTables();

  /// The home folder is another one from now on, as on another device. What was read from the old one is forgotten.
  static void MoveTo(std::string folder);

private:
  std::string _before, _folder;
  int _lock = -1;
};
