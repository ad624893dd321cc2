#pragma once
#include <map>
#include <set>
#include <string>
#include <vector>

#include "tools/playtest/tour/View.h"
#include "tools/testplayer/TestPlayer.h"

class Driver;

/// Goes wherever taps lead: on each screen it tries every button once, looks at what opens in the same way, and comes
/// back. Of buttons with the same ids, as rows have them, it tries one, and another where that did nothing.
class Explorer {
public:
  explicit Explorer(Driver& game) : _game(game), _player(game) {}

  /// From what is on top now.
  void Explore();
  /// Every button is worth a try again.
  void Forget() { _tried.clear(), _visited.clear(); }
  /// To the free main screen.
  void GoHome();

  /// Screens that look wrong or can't be left. Each once.
  std::set<std::string> Faults() const;

private:
  using Place = std::pair<std::string, std::string>;  // a view and one of its buttons

  /// The next button to try, and not one that leads out; empty when all are tried.
  std::string ChooseIn(View& view);
  bool IsWorthATry(const View& view, const std::string& button) const;
  /// Taps it and waits until the screen has answered.
  View Press(const View::Button& button);
  /// Once the scene has changed and the story is told.
  View Arrive(const std::string& from = "");
  /// Types into its empty lines, once.
  void FillIn(View& view);
  /// Scrolls to it. False where no finger gets there.
  bool BringIntoReach(View& view, const std::string& button);
  /// The same after pressing what it hides behind.
  bool Uncover(View& view, const std::string& button);
  /// The same for the first time, and remembers what came of it.
  View Try(const View& view, const std::string& button);
  void Inspect(const View& view);

  /// To the latest view on the way, by the same buttons as before. False where that is no longer possible.
  bool ComeBack();
  void Leave(const View& view);
  bool TakeWayOut();
  void SeeFightThrough();

  Driver& _game;
  TestPlayer _player;
  std::vector<Place> _way;  // from where it began, with the button that led on
  std::set<std::string> _visited;
  std::set<Place> _tried;
  std::set<Place> _gone;                                   // not to be found on this visit
  std::map<std::string, std::vector<std::string>> _known;  // all buttons that a view has ever shown
  std::map<Place, bool> _answers;                          // whether any of these ids has ever done something
  std::map<Place, std::string> _openers;  // the button of the same view behind which this one was hidden
  std::set<std::string> _faults;
  int32_t _storyCount = 0;
};
