#include "tools/testplayer/TestPlayer.h"

#include <limits>

#include "engine/core/Format.h"
#include "engine/core/Task.h"
#include "engine/core/Time.h"
#include "engine/ui/widgets/Slider.h"
#include "framework/input/InputBlockController.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"

namespace {
constexpr double LookSeconds = 1, StandstillSeconds = 300, PatienceSeconds = 2, SignSeconds = 45, LongestDelay = 400,
                 CourtesySeconds = 10,  // a victory is seen to its end
    newcomerSeconds = 3600;

double RealNow() { return Time::Now(Clock::Real); }
}  // namespace

TestPlayer::TestPlayer(Driver& game)
    : TestPlayer(game, {LearnTheMainRoad, LearnEquipment, LearnSkills, LearnTheRewards, LearnTheShop, LearnHeroes,
                        LearnToUseLeftovers, LearnRaids, LearnTheModes}) {
}  // the modes last, since they take long: a short day goes to growing first

TestPlayer::TestPlayer(Driver& game, std::initializer_list<Lesson> lessons)
    : Hands(game), _whim(game.GetOptions().Seed) {
  for (const Lesson learn : lessons) learn(*this);
  Wake();
}

/// Each day begins with the fight, and the player looks at the rest bit by bit.
void TestPlayer::Wake() {
  for (auto& habit : _habits) {
    habit.CalledBy = Call::None;
    habit.At = RealNow() + std::min(habit.What.Seconds / 4, LongestDelay);
    habit.FollowedAt = -std::numeric_limits<double>::infinity();  // whatever shines is due
  }
  _movedAt = _strayedAt = RealNow();
  _leftAt = _staysUntil = 0;
  TriesToday = 0;
  Task.clear();  // the card is looked at anew
}

void TestPlayer::BeginAsNewcomer(double secondsToRead) {
  _newFor = newcomerSeconds;
  _secondsToRead = secondsToRead;
  _secondsToGlance = secondsToRead / 8;
}

void TestPlayer::NoteTime(double played) {
  if (IsNewcomer()) _newFor -= played;
}

void TestPlayer::TurnToTheFight() {
  constexpr double secondsForAChore = 60;
  double choreAt = RealNow() + LongestDelay;
  for (auto& habit : _habits) {
    const bool isChore = habit.What.Share < 1;
    if (habit.What.IsFirst) continue;
    habit.CalledBy = Call::None;
    habit.At = std::max(habit.At, isChore ? choreAt : RealNow() + std::min(habit.What.Seconds / 4, LongestDelay));
    if (isChore) choreAt += secondsForAChore;  // or they would all come due together, before the next boss
  }
  _habits.back().At = RealNow();  // where it stands now, there is something to spend
}

void TestPlayer::LookEverywhere() {
  for (auto& habit : _habits) habit.At = std::min(habit.At, RealNow());
}

void TestPlayer::SeeOut(double seconds) { _staysUntil = RealNow() + seconds; }

void TestPlayer::DoNext(const std::string& habit) {
  for (auto& each : _habits) {
    if (each.What.Name == habit) each.Raise(Call::Next);
  }
}

void TestPlayer::GoWhereTheCardLeads() {
  if (!Tap("quest")) return;
  Wait(LookSeconds);
  for (auto& habit : _habits) {
    if (!habit.What.Place.empty() && Sees(habit.What.Place)) habit.Raise(Call::CardLeadsThere);
  }
}

bool TestPlayer::IsAskedTo(const std::string& mission) const {
  const std::string text = Localize::Get(mission);
  return IsNewcomer() &&
         Task.starts_with(text.substr(0, std::min(text.find(" ×{"), text.find('{'))));  // "×1" is left out
}

void TestPlayer::Play(double seconds, const std::function<void()>& eachSecond) {
  double now = RealNow();
  const double end = now + seconds;
  while (now < end || (!IsHome() && now < std::max(end + CourtesySeconds, _staysUntil))) {
    if (AnswerAnything()) {
      _strayedAt = RealNow();
    } else if (IsHome()) {
      FollowAHabit();
      _strayedAt = RealNow() - PatienceSeconds;
    } else if (Sees("pause") || Sees("leaguePause")) {  // a fight that needs no help
      if (!Reaches("pause") && !Reaches("leaguePause") && RealNow() - _strayedAt > 10 * PatienceSeconds) Back();
      Wait(LookSeconds);
    } else if (RealNow() - _strayedAt >= PatienceSeconds) {
      if (!TapAny({"no", "close"})) Back();  // some windows have no other way out
      _strayedAt = RealNow();                // or the next one would open what this one is closing
    } else {
      Wait(LookSeconds / 2);
    }
    eachSecond();
    WatchForStandstill();
    const double last = std::exchange(now, RealNow());
    NoteTime(now - last);
  }
}

bool TestPlayer::IsHome() const { return Sees("idle") && Reaches("controls/autoSkill") && Reaches("idle/more"); }

bool TestPlayer::AnswerAnything() {
  return std::ranges::any_of(_answers, [this](auto& answer) { return answer(*this); });
}

void TestPlayer::Acknowledge() {
  constexpr int32_t most = 40;
  for (int32_t count = 0; count < most && AnswerAnything();) ++count;
}

/// Tries count for one stage: with those at the last, a victor would ascend as one who is stuck.
void TestPlayer::NoticeTheStage() {
  const std::string stage = Read("idle/stage");
  if (stage != std::exchange(_stage, stage)) TriesAtTheBoss = TriesToday = 0;
}

/// What shines is due, and some of it before all else, the quickest first. A newcomer lets a boss wait while it looks
/// around, but not its gear behind a row of chores, and passes by no sign for long.
void TestPlayer::HeedItsSign(Due& habit) {
  constexpr double linesToLookAround = 50, secondsForAGlance = 10, longestWait = 60, longestPassing = 120;
  const auto& what = habit.What;
  const double since = RealNow() - habit.FollowedAt;
  const bool isOverdue = IsNewcomer() && !what.LeadsOn && what.Seconds <= secondsForAGlance && since > longestWait;
  if (isOverdue) habit.Raise(Call::CantWait);
  const bool canWait = !what.IsFirst || (IsNewcomer() && what.LeadsOn && since < linesToLookAround * _secondsToRead);
  const double sawItLately = IsNewcomer() && !canWait ? 0 : SignSeconds;
  if (what.Sign.empty() || since < std::max(sawItLately, what.Seconds / 2) || !Sees(what.Sign)) return;
  habit.At = std::min(habit.At, RealNow());
  if (!canWait || (IsNewcomer() && RealNow() - habit.At > longestPassing)) habit.Raise(Call::CantWait);
}

/// The one that is called for, or else has waited longest.
void TestPlayer::FollowAHabit() {
  NoticeTheStage();
  // The last one ends only now that the main screen is free again, be it after a fight.
  if (const double left = std::exchange(_leftAt, 0); left > 0)
    _habits.back().At += (RealNow() - left) * (1 / _habits.back().What.Share - 1);
  for (auto& habit : _habits) HeedItsSign(habit);
  auto next = std::ranges::min_element(_habits, {}, [](const Due& habit) {
    return std::tuple(habit.CalledBy, habit.CalledBy == Call::None ? habit.At : habit.What.Seconds,
                      habit.What.LeadsOn);  // the gift that shines before the next boss
  });
  if (next->CalledBy == Call::None && next->At > RealNow()) return Wait(LookSeconds);
  IsSentByTheCard = std::exchange(next->CalledBy, Call::None) == Call::CardLeadsThere;
  next->At = RealNow() + next->What.Seconds;
  next->FollowedAt = _leftAt = RealNow();
  std::rotate(next, next + 1, _habits.end());  // so that after waking the others come first
  _habits.back().What.Follow(*this);
}

/// Coins, kills, mana and the clock of a fight are what moves while the game lives. On hard no coins fall.
void TestPlayer::WatchForStandstill() {
  if (RealNow() - _movedAt < StandstillSeconds / 10) return;
  std::string sign = Read("currencies/coins") + " " + Read("stage") + " " + Read("kills") + " " + Read("playTime");
  if (auto mana = Screen().Find("skills/mana")) sign += Format(" {0}", mana->Get<Slider>()->Value());
  if (std::exchange(_lastSign, sign) != sign) _movedAt = RealNow();
  if (RealNow() - _movedAt < StandstillSeconds) return;
  throw std::runtime_error(std::string("nothing has moved for five minutes; ") +
                           (InputBlockController::IsBlocking() ? "input is blocked, and " : "") + "on top stand " +
                           Screen().Names());
}
