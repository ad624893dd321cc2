/*
 * Takes the monkey away from the game: it waits, lays the device down, leaves, closes or kills the
 * app, loses the line or its login. Spans and choices are drawn from _whim, while the rarer habits
 * and the deals take turns. A lost line is given a time of return, which Act watches for. Where
 * the session or the app ends, the ledger is told which save to expect afterwards, and each
 * absence raises the number of nights that CheckTheGame accepts as paid.
 */
#include <ranges>

#include "app/flow/BattleFlow.h"
#include "battle/root/BattleManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IScenes.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Format.h"
#include "engine/net/Network.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/input/Pointer.h"
#include "master/stage/WorldMaster.h"
#include "tools/driver/Screen.h"
#include "tools/playtest/monkey/Monkey.h"
#include "tools/testplayer/Hands.h"
#include "tools/testplayer/TestPlayer.h"
#include "tools/testplayer/WayHome.h"
#include "ui/main/BattleUI.h"
#include "ui/main/IScreenMoves.h"

namespace {
constexpr double longestLie = 120;
constexpr int32_t tapsAfterALie = 6;

/// Of seconds mostly, at times of days.
TimeSpan AnySpan(Random& whim) { return TimeSpan::FromSeconds(std::pow(10.0, whim.Range(-1.0f, 5.5f))); }

// Empty both when the control isn't there and when it can't be reached.
std::optional<Vec2> WayTo(const char* control) {
  const Screen screen;
  const Handle<Node> node = screen.Find(control);
  return node ? screen.TryReach(*node) : std::nullopt;
}

bool IsOnTheIdleStage() {
  const auto battle = BattleManager::Instance();
  return battle && battle->DataWorld() && battle->DataWorld()->IsParkingStage();
}
}  // namespace

void Monkey::Rest() {
  const float seconds = _whim.Range(1.0f, 10.0f);
  Note(Format("waited {0:0.0} s", seconds));
  _game.Wait(seconds);
}

// Every second turn is a deal, so six turns hold three of the six deals, and two rounds go through
// them all. The counter starts at the seed: with seed 4 the first turn is ComeBackAfterHours.
// Without a session the turn isn't used up.
void Monkey::FollowRareHabit() {
  static constexpr void (Monkey::* habits[])() = {&Monkey::ChangeDevice,       &Monkey::LoseTheLineInADeal,
                                                  &Monkey::LeaveAWindowOpen,   &Monkey::LoseTheLineInADeal,
                                                  &Monkey::ComeBackAfterHours, &Monkey::LoseTheLineInADeal};
  if (App::Session()) (this->*habits[size_t(_rareHabits++) % std::size(habits)])();
}

void Monkey::LeaveAWindowOpen() {
  static constexpr const char* windows[] = {"heroTab",  "skillTab",     "shopTab",     "fusionTab",
                                            "missions", "patrolButton", "raid/button", "controls/top/player"};
  const Hands hands(_game);
  // With the automatic battle on, the stage can change behind the open window, which is what
  // LayDown waits for.
  if (!hands.Sees("autoBattle/on")) hands.Tap("autoBattle");
  GoHome(_game);  // the game explains it
  hands.Tap(windows[_whim.Range(0, std::ssize(windows))]);
  LayDown();
}

void Monkey::ComeBackAfterHours() { LeaveAppFor(TimeSpan::FromHours(_whim.Range(1.0f, 80.0f))); }

/// Whatever is open stays open. The player comes back when the automatic battle has gone on behind it, and goes on
/// there.
void Monkey::LayDown() {
  const Handle<BattleUI> screen = BattleUI::Instance();
  if (!screen || !IsOnTheIdleStage()) return;
  // Asked before the screen saver comes up, since the habit is to be named after what was open
  // beneath it.
  const bool isWindowOpen = App::Popup()->IsPopup() || screen->IsPanelShow();
  Note("laid the device down");
  screen->ShowScreenSaver(0);
  // The idle stage is where this began, so being on it proves nothing by itself. Only when the old
  // screen is gone as well has a battle come and passed.
  auto hasMovedOn = [&] { return !screen && IsOnTheIdleStage(); };
  for (double waited = 0; waited < longestLie && !hasMovedOn() && !Engine::HasQuit(); ++waited) _game.Wait(1);
  Note(hasMovedOn() ? "took it up on another stage" : "took it up");
  ++_habits[std::string(isWindowOpen ? "left a window open" : "laid it down") + (hasMovedOn() ? " over a battle" : "")];
  Hands(_game).Slide("slide");
  // Act spends its next six turns on taps alone, so that the window left open is really used.
  _tapsInThatWindow = tapsAfterALie;
}

// AnySpan draws the exponent and not the seconds, so short and long absences are about equally
// likely: -1 gives 0.1 s, 3 gives 1000 s, and 5.5 gives more than three and a half days.
void Monkey::LeaveApp() { LeaveAppFor(AnySpan(_whim)); }

void Monkey::LeaveAppFor(TimeSpan span) {
  ++_habits[span > TimeSpan::FromHours(1) ? "was away for hours" : "was away for a moment"];
  Note(Format("left the app for {0:0.0} s", span.TotalSeconds()));
  // One absence may be paid for once; CheckTheGame holds the game to this.
  ++_mostNights;
  _game.Leave(span);
}

void Monkey::Travel() {
  using enum Network::Signal;
  static constexpr std::pair<Network::Signal, const char*> signals[] = {
      {Good, "good"}, {Slow, "slow"}, {None, "none"}, {Silent, "silent"}, {LosesAnswers, "losing answers"}};
  auto [signal, name] = signals[_whim.Range(0, std::ssize(signals))];
  Note(std::string("signal ") + name);
  SetSignal(signal);
}

void Monkey::SetSignal(Network::Signal signal) {
  // Any signal set by hand cancels a return that was still due.
  _lineIsBackAt = INFINITY;
  _isLineGood = signal == Network::Signal::Good;
  Network::SetSignal(signal);
}

/// Just after some touch, for up to a minute.
void Monkey::LoseTheLine() {
  TapControl();
  // Up to 19 frames, so that the line may go before, during or after whatever the tap has asked
  // for.
  _game.Wait(_whim.Range(0, 20) * Engine::StepSeconds);
  LoseTheLineFor(_whim.Range(1.0f, 60.0f));
}

/// Of the steps, which begin on the main screen, some are there only at times. At the last one the line goes.
void Monkey::LoseTheLineInADeal() {
  struct Deal {
    std::string Name;
    std::vector<const char*> Steps;
  };
  static const std::vector<Deal> deals = {
      {"a purchase", {"shopTab", "gear/gearCard[0]"}},
      {"a claim", {"patrolButton", "collect"}},
      {"a raid", {"raid/button", "create", "window/create"}},
      {"a purchase with money", {"shopTab", "packTab", "regular/Weekly Pack", "buy", "buy"}},
      {"a mission's claim", {"missions", "list/plain[0]"}},
      {"a raid's fight", {"raid/button", "create", "window/create", "raidPanel/start", "raidPanel/stage[0]", "yes"}}};
  const auto& [name, steps] = deals[size_t(_deals++) % deals.size()];
  GoToTheIdleStage();
  // Steps that aren't there are passed over. The last one is held back, as it is the tap that
  // closes the deal.
  for (const char* step : steps | std::views::take(steps.size() - 1)) {
    if (Hands(_game).Tap(step)) _game.Wait(1);
  }
  _game.Reveal(steps.back());
  _game.Wait(Engine::StepSeconds);
  // The spot is looked up first, so that the tap itself costs no time and the line is lost only
  // where there is something to tap.
  const auto pixel = WayTo(steps.back());
  Note(pixel ? "lost the line in " + name : "found no way to " + name);
  // Counts under the text just noted, so Note has to come directly before it.
  ++_habits[_actions.front()];
  if (!pixel) return;
  Pointer::Tap(*pixel);
  _game.Wait(_whim.Range(0, 20) * Engine::StepSeconds);
  LoseTheLineFor(_whim.Range(1.0f, 60.0f));
}

void Monkey::LoseTheLineFor(float seconds) {
  using enum Network::Signal;
  static constexpr Network::Signal signals[] = {None, Silent, LosesAnswers};
  Note(Format("lost the line for {0:0} s", seconds));
  SetSignal(signals[_whim.Range(0, std::ssize(signals))]);
  // After SetSignal, which would otherwise wipe out this time again.
  _lineIsBackAt = Time::Now(Clock::Real) + seconds;
}

/// They lie deeper in the menus than most of its taps get.
void Monkey::EnterMode() {
  static constexpr std::string_view modes[] = {"FarmingDungeon", "Defence", "NoDieBoss", "Challenge"};
  if (!TestPlayer(_game, {}).IsHome()) return;
  const std::string_view mode = modes[_whim.Range(0, std::ssize(modes))];
  const auto levels = WorldMaster::GetList().Where([=](auto& row) { return row->WorldType == mode; });
  const int32_t world = levels[size_t(_whim.Range(0, levels.Count()))]->World;
  Note(Format("went to world {0}", world));
  IScreenMoves::Current().MoveToSceneForSpecialWorld(world).Forget();
}

/// To another device, which leads this one to the title.
void Monkey::LoseLogin() {
  if (!App::Session()) return;
  Note("was sent to the title");
  IScenes::Current().ToTitle();
  _game.Wait(1);  // what was asked for last, such as an ascension, may still come to its end
  // If the session survived, nothing was reloaded and the ledger keeps what it has. Otherwise the
  // save on the device is what the next login should bring.
  if (!App::Session()) _ledger.Expect(*RepositoryStoreLocal::Load());
}

void Monkey::EndApp() {
  const bool isKilled = _whim.Range(0, 2) == 0;
  Note(isKilled ? "killed the app" : "closed the app");
  Close(isKilled);
}

/// The game has ended itself, as it does at the title.
void Monkey::GoOnAfterQuitting() {
  Note("started again");
  Close(false);
}

/// And comes back, an hour or some days later.
void Monkey::Close(bool isKilled) {
  // Only an orderly close gives the game a chance to put itself away, so only then is the ledger
  // told of a closing.
  if (!isKilled) {
    _game.PutAway();
    _ledger.ExpectAfterClosing();
  }
  // Asked before the restart, which begins at the title and so would change the answer.
  const bool isTorn = isKilled && App::Session();
  StartAgain(AnySpan(_whim));
  if (isTorn) _ledger.Expect(*RepositoryStoreLocal::Load());  // which may hold what was just being written
}

void Monkey::StartAgain(TimeSpan away) {
  ++_mostNights;
  _game.Restart(away, Starts::Title);
  _lineIsBackAt = INFINITY;
  _isLineGood = true;
}
