#include "app/flow/BattleFlow.h"
#include "battle/root/BattleManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/ports/IScenes.h"
#include "engine/core/Format.h"
#include "engine/net/Network.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/input/Pointer.h"
#include "master/stage/WorldMaster.h"
#include "tools/playtest/monkey/Monkey.h"
#include "tools/testplayer/TestPlayer.h"
#include "ui/main/BattleUI.h"
#include "ui/main/IScreenMoves.h"

namespace {
constexpr double longestLie = 120;
constexpr int32_t tapsAfterALie = 6;

/// Of seconds mostly, at times of days.
TimeSpan AnySpan(Random& whim) { return TimeSpan::FromSeconds(std::pow(10.0, whim.Range(-1.0f, 5.5f))); }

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

/// Whatever is open stays open. The player comes back when the automatic battle has gone on behind it, and goes on
/// there.
void Monkey::LayDown() {
  const Handle<BattleUI> screen = BattleUI::Instance();
  if (!screen || !IsOnTheIdleStage()) return;
  Note("laid the device down");
  screen->ShowScreenSaver(0);
  auto hasMovedOn = [&] { return !screen && IsOnTheIdleStage(); };
  for (double waited = 0; waited < longestLie && !hasMovedOn() && !Engine::HasQuit(); ++waited) _game.Wait(1);
  Note(hasMovedOn() ? "took it up on another stage" : "took it up");
  Hands(_game).Slide("slide");
  _tapsInThatWindow = tapsAfterALie;
}

void Monkey::LeaveApp() {
  const TimeSpan span = AnySpan(_whim);
  Note(Format("left the app for {0:0.0} s", span.TotalSeconds()));
  _game.Leave(span);
}

void Monkey::Travel() {
  using enum Network::Signal;
  static constexpr std::pair<Network::Signal, const char*> signals[] = {
      {Good, "good"}, {Good, "good"}, {None, "none"}, {Silent, "silent"}, {LosesAnswers, "losing answers"}};
  auto [signal, name] = signals[_whim.Range(0, std::ssize(signals))];
  Note(std::string("signal ") + name);
  Network::SetSignal(signal);
}

/// In the middle of a purchase, a claim, a raid, and for up to a minute.
void Monkey::LoseTheLine() {
  using enum Network::Signal;
  static constexpr Network::Signal signals[] = {None, Silent, LosesAnswers};
  const float seconds = _whim.Range(1.0f, 60.0f);
  auto [name, pixel] = ChooseControl(true);
  Note(Format("tapped {0} and lost the line for {1:0} s", name, seconds));
  Pointer::Tap(pixel);
  _game.Wait(_whim.Range(0, 20) * Engine::StepSeconds);
  Network::SetSignal(signals[_whim.Range(0, std::ssize(signals))]);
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
  if (!isKilled) _game.PutAway();
  isKilled ? _ledger.ExpectTheSave() : _ledger.ExpectAfterClosing();
  _lineIsBackAt = INFINITY;
  _game.Restart(AnySpan(_whim), Starts::Title);
}
