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
  player.LookEverywhere();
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

/// Takes what is due, and goes where the card leads: at once, and again where its task doesn't get on. Then it also
/// looks around for what may help.
void FollowTheQuest(TestPlayer& player, std::string& progress, int32_t& looks) {
  constexpr int32_t mostClaims = 10, patience = 5, looksUntilItAsks = 4;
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
/// on hard a run has one defeat only. Who is stuck sees whether to ascend before the next try.
TestPlayer::Habit CallingTheBoss() {
  static constexpr double secondsToLookAround = 40, secondsOnHard = 120, secondsForATry = 40;
  static constexpr int32_t mostTries = 6;
  auto call = [homeSince = 0.0, rest = secondsToLookAround, hasComeHome = true, wasHard = false,
               thoughtAfter = 0](TestPlayer& player) mutable {
    const double now = Time::Now(Clock::Real);
    const bool isHard = player.Sees("progress/easier");
    if (isHard != std::exchange(wasHard, isHard)) {
      rest = isHard ? secondsOnHard : 0;
      if (!isHard) player.GiveUpTheRun();  // whose lost fight on hard has led back to what it has won long ago
    }
    if (std::exchange(hasComeHome, false) || now < homeSince) homeSince = now;  // each day's clock begins at 0
    const double wait = player.TriesToday == 0 ? rest : secondsForATry * std::min(player.TriesToday, mostTries);
    if (now - homeSince < wait) return;
    if (!player.IsStuck()) {
      thoughtAfter = 0;
    } else if (!player.IsNewcomer() && thoughtAfter != player.TriesAtTheBoss) {
      thoughtAfter = player.TriesAtTheBoss;
      return player.DoNext("ascension");
    }
    if (!player.Tap("progress/boss")) return;
    rest = 0;
    hasComeHome = true;
    ++player.TriesAtTheBoss;
    ++player.TriesToday;
  };
  return {"boss", 5, call, "progress/boss", 1, true, true};
}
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
  player.Add(CallingTheBoss());
}
