#pragma once
#include <set>
#include <string>

#include "engine/core/Subject.h"

/// What there is to see in the game, and what has been seen: it watches the screen by itself.
class Sights : public Object {
public:
  Sights();

  /// Of the game that has just started.
  void Watch();

  /// Prints what was never seen, and what was though it is said to have no way in. The last line sums up.
  /// True where nothing is missing.
  bool Report() const;
  std::string Summary() const;

private:
  void Look();

  std::set<std::string> _all, _seen;
  bool _knowsWorlds = false;  // the tables are read when the game runs
};
