#pragma once
#include <set>
#include <string>

/// What there is to see in the game, and what has been seen.
class Sights {
public:
  Sights();

  /// At what shows now, on some of the frames.
  void Look();

  /// Prints what was never seen, and what was though it is said to have no way in. The last line sums up.
  /// True where nothing is missing.
  bool Report() const;
  std::string Summary() const;

private:
  std::set<std::string> _all, _seen;
  bool _knowsWorlds = false;  // the tables are read when the game runs
};
