/*
 * Walks depth-first through the screens of the running game, pressing buttons and noting what
 * looks wrong. Explore tries the buttons of the view on top and calls itself for a view that isn't
 * on the way yet; ComeBack then replays the buttons stored in _way to return. ChooseIn picks the
 * next button by what _tried, _gone and _answers remember from earlier presses. Views are
 * snapshots, so after an action the code goes on with a fresh one. An exploration may end on
 * another screen than it began on, and GoHome brings the game back to the main one.
 */
#include "tools/playtest/tour/Explorer.h"

#include "battle/root/BattleManager.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/Pointer.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"

namespace {
// With ten places on the way the tenth is still inspected, but none of its buttons is tried.
constexpr size_t LongestWay = 10;
constexpr int32_t MostSteps = 60;
constexpr double LongestFight = 300;
constexpr double LongestDeparture = 30;
constexpr double LongestBlock = 10;

/// Buttons that lead out of a screen: they are tried when it is left.
constexpr std::initializer_list<std::string_view> Exits = {"close", "no", "cancel", "outside", "giveUp"};
/// What would end the tour, close places, or has a station of its own.
bool IsAvoided(const View& view, const std::string& button) {
  if (button.ends_with("/autoBattle") || (view.Name == "ScTitlePresenter" && button == "start")) return true;
  if (!button.contains("/yes/")) return false;
  // A plain window's name ends with its words, from which digits and line breaks are gone, so the
  // question has to lose them too before the two are compared.
  auto asks = [&](E_Localize question) { return view.Name.ends_with(View::WithoutNumbers(Localize::Get(question))); };
  return view.Name == "AscendConfirmPopup" || asks(E_Localize::ASK_CHANGE_LANG) || asks(E_Localize::AskAppQuit);
}

/// Those of what opens by itself and has no other.
constexpr std::initializer_list<const char*> Answers = {
    "story",      "rewardPanel/treasure", "rewardPanel/dismiss", "levelUp/next", "heroLevelUp/close",
    "clear/next", "defeat/next",          "modeResult/next",     "start",        "closeBox",
    "hideChat",   "pauseView/resume",     "contents/claim",      "rushOver/next"};

bool IsExit(const std::string& button) {
  // Slashes on both sides make whole ids match: "popup/close" is an exit, "closeBox" and
  // "close[1]" are not.
  return std::ranges::any_of(
      Exits, [path = "/" + button + "/"](auto id) { return path.contains(Format("/{0}/", std::string(id))); });
}

std::string WithoutNumber(const std::string& button) { return button.substr(0, button.find('[')); }
}  // namespace

void Explorer::Explore() {
  // Its buttons come a moment after its beginning. The hero may have fallen by then, and what follows is to be seen.
  const auto isBeginning = [&] {
    return View::Now().Name == "fight" && !_player.Reaches("pause") && !_player.Reaches("leaguePause");
  };
  for (int32_t step = 0; step < MostSteps && isBeginning(); ++step) {
    if (!TakeWayOut()) _player.Wait(0.5);
  }
  View view = Arrive();
  Inspect(view);
  _visited.insert(view.Name);
  // A button that was missing on the last visit may be there on this one.
  std::erase_if(_gone, [&](auto& place) { return place.first == view.Name; });
  const std::string name = view.Name;
  _way.push_back({name, ""});
  for (std::string button; _way.size() < LongestWay && !(button = ChooseIn(view)).empty();) {
    if (!Uncover(view, button)) {
      _gone.insert({name, button});
      if (view.Name != name && !ComeBack()) break;
      view = View::Now();
      continue;
    }
    const View after = Try(view, button);
    if (after.Name == name) {
      if (after.Look != view.Look) Inspect(after);
      view = after;
      continue;
    }
    _way.back().second = button;
    if (std::ranges::none_of(_way, [&](auto& place) { return place.first == after.Name; })) Explore();
    // With nothing left to try here, the coming back is left to the caller, from wherever the game
    // is now.
    if (ChooseIn(view).empty() || !ComeBack()) break;
    view = View::Now();
  }
  _way.pop_back();
}

// ---- Looking

std::string Explorer::ChooseIn(View& view) {
  FillIn(view);
  auto& known = _known[view.Name];
  for (auto& button : view.Buttons) {
    if (!IsExit(button.Name) && !std::ranges::count(known, button.Name)) known.push_back(button.Name);
  }
  auto isNext = [&](auto& name) { return IsWorthATry(view, name) && !_gone.contains({view.Name, name}); };
  for (auto& button : view.Buttons) {
    if (!IsExit(button.Name) && isNext(button.Name)) return button.Name;
  }
  // Known buttons that don't show now come last, since they take openers to reach; Uncover finds
  // out whether they still can be.
  auto hidden = std::ranges::find_if(known, isNext);
  return hidden == known.end() ? "" : *hidden;
}

bool Explorer::IsWorthATry(const View& view, const std::string& button) const {
  if (_tried.contains({view.Name, button}) || IsAvoided(view, button)) return false;
  // Of rows with the same ids, "buy" is tried first. Only if it did nothing does "buy[1]" get its
  // turn, and "buy[2]" gets none. Ids that end with "/choice" are free of this rule.
  const std::string ids = WithoutNumber(button);
  if (ids == button || ids.ends_with("/choice")) return true;
  auto answer = _answers.find({view.Name, ids});
  return answer != _answers.end() && !answer->second && button.ends_with("[1]");
}

View Explorer::Try(const View& view, const std::string& button) {
  _tried.insert({view.Name, button});
  const int32_t stories = _storyCount;
  View after = Press(*view.Find(button));
  // The first tap may only have hurried something along, or told a story.
  const bool isOpener = std::ranges::any_of(after.Buttons, [&](auto& shown) { return !view.Find(shown.Name); });
  // A second tap follows when the first changed nothing, or when it told a story and brought no
  // new button.
  const bool isOver = after.Look == view.Look || (after.Name == view.Name && _storyCount > stories && !isOpener);
  if (isOver && after.Find(button)) after = Press(*after.Find(button));
  const bool hasMoved = after.Name != view.Name;
  // One success among the same ids stays, so a later row that does nothing can't undo it.
  _answers[{view.Name, WithoutNumber(button)}] |= hasMoved || after.Look != view.Look;
  for (auto& shown : after.Buttons) {
    // Uncover follows these entries later; the first opener found for a button is kept.
    if (!hasMoved && !view.Find(shown.Name)) _openers.try_emplace({view.Name, shown.Name}, button);
  }
  return after;
}

void Explorer::Inspect(const View& view) {
  auto faults = _game.Faults();
  if (faults.empty()) return;
  _player.Wait(1);  // what is still moving or loading isn't wrong
  const auto later = _game.Faults();
  for (auto& fault : faults) {
    if (std::ranges::count(later, fault)) _faults.insert(view.Name + ": " + fault);
  }
}

std::set<std::string> Explorer::Faults() const { return _faults; }

// ---- Moving

View Explorer::Press(const View::Button& button) {
  if (!button.Pixel) return View::Now();
  // Read before the press, so that Arrive can tell a view that is still to be left from the one
  // that follows.
  const std::string from = View::Now().Name;
  Pointer::Down(0, *button.Pixel);
  _player.Wait(0.02);
  Pointer::Up(0, *button.Pixel);
  _player.Wait(0.35);
  _game.Settle();
  return Arrive(from);
}

void Explorer::FillIn(View& view) {
  // Runs over a copy, because view is replaced inside the loop. The lines share _tried with the
  // buttons, so Forget lets them be filled again.
  for (auto& line : std::vector(view.EmptyLines)) {
    if (!_tried.insert({view.Name, line.Name}).second) continue;
    Press(line);
    Keys::Type("Tester");
    _player.Wait(0.1);
    view = View::Now();
  }
}

bool Explorer::BringIntoReach(View& view, const std::string& button) {
  auto* found = view.Find(button);
  if (!found || found->Pixel) return found;
  _game.Reveal(*found->Shown);
  _player.Wait(0.1);
  view = View::Now();
  found = view.Find(button);
  return found && found->Pixel;
}

View Explorer::Arrive(const std::string& from) {
  // Counts as leaving while the battle is at Moving or later, nothing covers the screen, and the
  // view is still the old one or the stage itself. The loop below gives up after 30 seconds of
  // waiting.
  auto isLeaving = [&] {
    auto& battle = BattleManager::Instance();
    if (!battle || battle->Phase() < BattlePhase::Moving || View::IsCovered()) return false;
    const std::string name = View::Now().Name;
    return name == from || name == "idle stage" || name == "fight";  // others show what was earned, and wait for a tap
  };
  for (double waited = 0; waited < LongestDeparture && isLeaving(); waited += 0.2) _player.Wait(0.2);
  _game.WaitUntil([] { return !View::IsCovered(); }, 90, "the way to another place to end");
  View view = View::Now();
  // A stage that begins takes no touches yet, and may open the panel from which the last fight was entered.
  const auto isBeginning = [&] { return view.Buttons.empty() || BattleManager::Instance()->PlayTime() < 2; };
  for (double waited = 0; waited < LongestBlock && view.Name == "idle stage" && isBeginning(); waited += 0.2) {
    _player.Wait(0.2);
    view = View::Now();
  }
  for (int32_t tap = 0; view.Name == "CharacterTextAnimationPanel" && tap < 100; ++tap) {
    // Counted once per story, however many taps it takes; Try compares the count to see whether a
    // press told one.
    if (tap == 0) ++_storyCount;
    if (!_player.Tap("story")) _player.Wait(0.5);
    view = View::Now();
  }
  return view;
}

bool Explorer::ComeBack() {
  // A copy, since Explore below can add to _way and move its entries.
  const std::string name = _way.back().first;
  int32_t stays = 0;
  std::string last;
  std::map<std::string, int32_t> returns;
  for (int32_t step = 0; step < 2 * MostSteps && stays < MostSteps; ++step) {
    View view = Arrive();
    const bool isOpen = view.Name != "idle stage" || _player.IsHome();
    if (view.Name == name && isOpen) return true;
    stays = std::exchange(last, view.Name) == view.Name ? stays + 1 : 0;
    auto place = std::ranges::find(_way, view.Name, &Place::first);
    if (place == _way.end() && !_visited.contains(view.Name)) {
      Explore();  // it has come by itself
    } else if (view.Name == "idle stage" && isOpen && place == _way.end()) {
      return false;  // it has no way back
    } else if (place == _way.end() || !isOpen) {
      Leave(view);
    } else if (++returns[view.Name] <= 2 && Uncover(view, place->second)) {
      // From the same view the button that led on is pressed at most twice in one call; on a third
      // arrival ComeBack gives up.
      Press(*view.Find(place->second));
    } else {
      return false;  // whatever was there has been used up
    }
  }
  _faults.insert(View::Now().Name + " can't be left");
  return false;
}

bool Explorer::Uncover(View& view, const std::string& button) {
  // If C was hidden behind B, and B behind A, covers grows to C, B, A; then A and B are pressed in
  // turn and C is brought into reach. An opener that is already in the list would mean a circle,
  // and ends the search with false.
  std::vector<std::string> covers = {button};
  while (!view.Find(covers.back())) {
    auto opener = _openers.find({view.Name, covers.back()});
    if (opener == _openers.end() || std::ranges::count(covers, opener->second)) return false;
    covers.push_back(opener->second);
  }
  for (; covers.size() > 1; covers.pop_back()) {
    if (!BringIntoReach(view, covers.back())) return false;
    view = Press(*view.Find(covers.back()));
  }
  return BringIntoReach(view, button);
}

void Explorer::Leave(const View& view) {
  if (view.Name == "fight") return SeeFightThrough();
  if (TakeWayOut()) return;
  // Something is about to come, or has just gone.
  if (view.Name == "idle stage" || view.Buttons.empty()) return _player.Wait(0.5);
  // An exit not tried yet goes first, through Try, so that it is remembered. After that come the
  // back key, an exit once more, and at last a button that isn't avoided.
  auto exit = std::ranges::find_if(view.Buttons,
                                   [&](auto& button) { return IsExit(button.Name) && IsWorthATry(view, button.Name); });
  if (exit != view.Buttons.end()) return void(Try(view, exit->Name));
  _player.Back();
  if (View::Now().Name != view.Name) return;
  exit = std::ranges::find_if(view.Buttons, IsExit, &View::Button::Name);
  if (exit == view.Buttons.end()) {  // then it wants a choice
    exit = std::ranges::find_if(view.Buttons, [&](auto& button) { return !IsAvoided(view, button.Name); });
  }
  if (exit != view.Buttons.end()) return void(Press(*exit));
  _player.Wait(1);
}

bool Explorer::TakeWayOut() {
  if (_player.Sees("wayBack")) return _player.Slide("slide"), true;
  if (_player.TapAny(Answers)) return true;
  if (_player.Sees("rewardPanel")) return _player.TapField({0, -800}), true;
  return _player.Sees("offer/cards") && (_player.Tap("cards/card[0]"), _player.Tap("offer/confirm"));
}

void Explorer::SeeFightThrough() {
  const double start = Time::Now(Clock::Real);
  while (View::Now().Name == "fight") {
    TakeWayOut();
    _player.Wait(1);
    if (Time::Now(Clock::Real) > start + LongestFight) throw std::runtime_error("a fight doesn't end");
  }
}

void Explorer::GoHome() {
  // Makes the main screen the only place on the way, so that ComeBack aims at it. This drops a way
  // still in use, so it must not be called from within Explore.
  _way = {{"idle stage", ""}};
  const bool isHome = ComeBack();
  _way.clear();
  if (!isHome) throw std::runtime_error("no way home from " + View::Now().Name);
}
