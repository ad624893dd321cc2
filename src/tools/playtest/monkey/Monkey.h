#pragma once
#include <deque>
#include <map>
#include <set>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/net/Network.h"
#include "tools/driver/Driver.h"
#include "tools/playtest/Ledger.h"
#include "tools/playtest/Plan.h"

/// Touches the game without sense but not without luck: mostly where something can be touched, and rather what it has
/// touched least. It is often called away, on a bad line, and has a second device and more than one life besides.
class Monkey {
public:
  explicit Monkey(const Plan& plan);

  /// Throws when the game is stuck.
  void Play(double seconds);

  Driver& Game() { return _game; }
  int32_t ActionCount() const { return _actionCount; }
  void TellLastActions() const;
  /// How often it has followed those habits of which one can't tell by its taps.
  std::string HabitsFollowed() const;

private:
  /// Time away from the game doesn't count.
  void Count(const std::function<void()>& work);
  void Act();
  void Follow();
  /// Before it is done, since it may be the last.
  void Note(std::string action);

  // What its fingers do.
  std::pair<std::string, Vec2> ChooseControl();
  Vec2 ChoosePixel();
  void TapControl();
  void TapAnywhere();
  void TapTwice();
  void Hold();
  void Drag();
  void TapWithTwo();
  void Type();
  void GoBack();
  void PullTheWindow();

  // What comes between it and the game.
  void Rest();
  void LayDown();
  void LeaveApp();
  void LeaveAppFor(TimeSpan span);
  void Travel();
  void LoseTheLine();
  void LoseTheLineInADeal();
  void LoseTheLineFor(float seconds);
  void SetSignal(Network::Signal signal);
  void EnterMode();
  void LoseLogin();
  void EndApp();
  void GoOnAfterQuitting();
  /// What it would seldom come upon by itself: each in its turn, from the main screen.
  void FollowRareHabit();
  void LeaveAWindowOpen();
  void ComeBackAfterHours();
  void Close(bool isKilled);
  void StartAgain(TimeSpan away);

  // Its other device.
  void LinkAccount();
  void ChangeDevice();
  std::string OtherDevice() const { return _device.empty() ? "tablet" : ""; }
  void LogIn();

  // What must hold.
  void CheckTheGame();
  bool HitsAMonster();
  void GoToTheIdleStage();

  Random _whim;  // its own, so that the game's draws don't depend on it
  double _seconds = 0, _lineIsBackAt = INFINITY;
  bool _isLineGood = true;
  int32_t _actionCount = 0, _tapsInThatWindow = 0, _rareHabits, _deals;
  std::deque<std::string> _actions;  // the latest first
  std::map<std::string, int32_t> _touches, _habits;
  std::string _device, _uid;
  std::set<std::string> _unsent;  ///< Devices whose save may have parted from the cloud's.
  LogListener _errorsHeard{[this](LogLevel level, std::string_view) {
    if (level == LogLevel::Error) TellLastActions();
  }};
  int32_t _mostNights = 1;  ///< That the player can have been paid for by now.
  Ledger _ledger;
  Driver _game;
};
