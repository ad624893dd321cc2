#include "engine/core/Time.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "tools/testplayer/TestPlayer.h"
#include "ui/settings/SettingActions.h"

namespace {
bool FollowTheTutorial(TestPlayer& player) {
  bool asksForDash = player.Sees(Localize::Get(E_Localize::Tutorial_Dash));
  if (!asksForDash && !player.Sees(Localize::Get(E_Localize::Tutorial_Move))) return false;
  player.TapField({player.Whim().Range(-250.0f, 250.0f), player.Whim().Range(-200.0f, 200.0f)}, asksForDash ? 2 : 1);
  return true;
}

/// The back key asks so where there is nothing to go back from, and the question lies over all else that has to be
/// answered.
bool StayInTheGame(TestPlayer& player) { return player.Sees(SettingActions::TitleQuestion()) && player.Tap("no"); }

bool TakeRewards(TestPlayer& player) {
  if (!player.Sees("rewardPanel")) return player.TapAny({"story", "levelUp/next", "heroLevelUp/close"});
  if (player.TapAny({"rewardPanel/treasure", "rewardPanel/dismiss"})) return true;
  if (!player.Reaches("rewardPanel")) return false;  // another window lies over it, and has to go first
  player.TapField({0, -800});
  return true;
}

bool TakeResults(TestPlayer& player) {
  if (player.Tap("clear/next")) return true;
  if (player.Tap("rushOver/next")) {
    player.DoNext("ascension");  // there are points to spend
    return true;
  }
  if (!player.Tap("defeat/next")) return false;
  player.LostAt = Time::Now(Clock::Real);
  const bool isFirst = !std::exchange(player.HasEverLost, true);
  if (!player.IsNewcomer() || isFirst || player.IsStuck()) player.LookEverywhere();
  player.DoNext("gear");  // the first advice that a defeat gives
  return true;
}

bool WakeTheScreen(TestPlayer& player) {
  if (!player.Sees("wayBack")) return false;
  player.Slide("slide");
  return true;
}

/// It pays for no second try.
bool GiveUp(TestPlayer& player) {
  if (!player.Sees("gemHp")) return false;
  player.Back();
  return true;
}

void SwitchOnTheAutomatics(TestPlayer& player) {
  for (std::string name : {"autoSkill", "autoDash"}) {
    if (!player.Sees(name + "/on") && player.Tap(name)) player.Acknowledge();
  }
}

/// Takes what is due, and goes where the card leads: at once, and again where its task doesn't get on, a newcomer soon.
/// Then it also looks around for what may help.
void FollowTheQuest(TestPlayer& player, std::string& progress, int32_t& looks) {
  constexpr int32_t mostClaims = 10, patience = 5;
  const int32_t looksUntilItAsks = player.IsNewcomer() ? 4 : 12;
  for (int32_t claims = 0; claims < mostClaims && player.Sees("quest/done") && player.Tap("quest"); ++claims) {
    player.Acknowledge();
    player.Wait(0.5);
  }
  const std::string next = player.Read("quest/task");
  const bool isNew = std::exchange(player.Task, next) != next;
  if (isNew) looks = 0;
  if (isNew && player.IsAskedTo("MissionUseSkill")) player.DoNext("automatics");
  const std::string now = player.Read("quest/count");
  const bool getsOn = std::exchange(progress, now) != now && !isNew;
  if (looks++ % looksUntilItAsks == 0 && !getsOn) player.GoWhereTheCardLeads();
  if (looks == patience && !getsOn) player.LookEverywhere();
}

/// After a defeat it first grows for a while; the more often on one day, the longer. A newcomer looks around first, and
/// on hard a run has one defeat only. Who is stuck sees whether to ascend before the next try, and then lets the hero
/// get back to the level at which it had lost.
class BossCaller {
public:
  void operator()(TestPlayer& player) {
    const double now = Time::Now(Clock::Real);
    const bool isHard = player.Sees("progress/easier");
    if (isHard != std::exchange(_wasHard, isHard)) {
      _rest = isHard ? SecondsOnHard : 0;
      if (!isHard) player.GiveUpTheRun();  // whose lost fight on hard has led back to what it has won long ago
    }
    if (std::exchange(_hasComeHome, false) || now < _homeSince) {  // each day's clock begins at 0
      _homeSince = now;
      if (player.LingersFor > 0) player.LookEverywhere();
    }
    if (now - _homeSince < player.LingersFor) return;
    const double wait = player.TriesToday == 0 ? _rest : SecondsForATry * std::min(player.TriesToday, MostTries);
    // Who is new has grown meanwhile, by looking at all that there is, and doesn't wait on top.
    const double since = player.IsNewcomer() && player.TriesToday > 0 ? player.LostAt : _homeSince;
    if (now - since < wait) return;
    if (!player.IsStuck()) {
      _thoughtAfter = 0;
    } else if (!player.IsNewcomer() && _thoughtAfter != player.TriesAtTheBoss) {
      _thoughtAfter = player.TriesAtTheBoss;
      return player.DoNext("ascension");
    }
    const std::string stage = player.Read("idle/stage");
    const int64_t level = player.ReadNumber("heroLevel").value_or(0);
    if (!isHard && stage == _calledAt && level < _calledWith && LetsItGrow(now)) return;
    if (!player.Tap("progress/boss")) return;
    _calledAt = stage;
    _calledWith = level;
    _rest = _growsSince = 0;
    _hasComeHome = true;
    ++player.TriesAtTheBoss;
    ++player.TriesToday;
  }

private:
  static constexpr double SecondsToLookAround = 40, SecondsOnHard = 120, SecondsForATry = 40, PatienceSeconds = 480;
  static constexpr int32_t MostTries = 6;

  bool LetsItGrow(double now) {
    if (_growsSince == 0 || now < _growsSince) _growsSince = now;
    return now - _growsSince < PatienceSeconds;
  }

  double _homeSince = 0, _rest = SecondsToLookAround, _growsSince = 0;
  bool _hasComeHome = true, _wasHard = false;
  int32_t _thoughtAfter = 0;
  std::string _calledAt;  // the stage of the last try, and the hero's level then
  int64_t _calledWith = 0;
};
}  // namespace

void LearnTheMainRoad(TestPlayer& player) {
  for (auto answer : {StayInTheGame, WakeTheScreen, TakeRewards, TakeResults, GiveUp}) player.Add(answer);
  player.Add([](TestPlayer& player) {
    const bool hasBeenAway = player.Sees(Localize::Get(E_Localize::OfflineRewardTitle));
    return player.Tap(hasBeenAway ? "claim" : "ok");
  });
  player.Add(FollowTheTutorial);
  player.Add([](TestPlayer& player) { return player.Sees("userid") && player.Tap("start"); });  // back at the title

  player.Add({"automatics", 600, SwitchOnTheAutomatics});
  auto follow = [progress = std::string(), looks = 0](TestPlayer& player) mutable {
    FollowTheQuest(player, progress, looks);
  };
  player.Add({"quest", 5, follow, "quest/done", 1, true});
  player.Add({"boss", 5, BossCaller(), "progress/boss", 1, true, true});
}
