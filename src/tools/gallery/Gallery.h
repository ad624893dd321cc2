#pragma once
#include <string>
#include <vector>

#include "tools/driver/Driver.h"

/// One picture of the gallery: a window, panel or scene in one of its states.
struct Show {
  std::string Name;
  Driver::Step Open;
  Driver::Step Start;
};

/// All that the gallery shows. A feature adds its own by one function, in a file of its own in shows/:
///
///   void AddTreasureShows(Gallery& gallery) {
///     gallery.Add("TreasurePopup", [](Driver& game) { game.Open<TreasurePopup>(treasure); });
///   }
///
/// and names that function in Shows.cpp. Each show gets a game of its own, with a late player unless it names another
/// start.
class Gallery {
public:
  /// The name is that of its pictures too: the class's, and for other states one more word, "ShopPanel-Empty".
  void Add(std::string name, Driver::Step open, Driver::Step start = Starts::LatePlayer) {
    _shows.push_back({std::move(name), std::move(open), std::move(start)});
  }
  const std::vector<Show>& Shows() const { return _shows; }

  static Gallery OfAllFeatures();

private:
  std::vector<Show> _shows;
};
