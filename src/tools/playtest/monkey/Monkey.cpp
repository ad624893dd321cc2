/*
 * Plays the game at random for a given time and checks at intervals that it is still sound. Play
 * alternates between Act, which follows one habit drawn by weight, and CheckTheGame, which goes
 * home and throws if the save, the nights paid or the fight are wrong. A rare habit follows each
 * check. Time is counted in frames, so hours away add nothing. PlayMonkey catches what is thrown,
 * prints the last actions and the seed, and turns the faults into its exit code.
 */
#include "tools/playtest/monkey/Monkey.h"

#include <cstdio>
#include <numeric>

#include "base/device/OptionSaveData.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Format.h"
#include "engine/data/Json.h"
#include "engine/data/JsonValue.h"
#include "engine/net/Network.h"
#include "engine/runtime/Engine.h"
#include "framework/input/InputBlockController.h"
#include "tools/testplayer/Hands.h"
#include "tools/testplayer/WayHome.h"

namespace {
constexpr double SecondsUntilCheck = 60, LongestStandstill = 60;
constexpr size_t ToldActions = 20;

/// Whatever is below zero in a save, by its path.
void FindNegative(const JsonValue& value, const std::string& path, std::vector<std::string>& found) {
  // Items of a list share the path of their list: {"a":{"b":[3,-2]}} gives "/a/b -2".
  if (auto* members = value.As<JsonValue::Members>()) {
    for (auto& [name, member] : *members) FindNegative(member, path + "/" + name, found);
  } else if (auto* items = value.As<JsonValue::List>()) {
    for (auto& item : *items) FindNegative(item, path, found);
  } else if (value.ToReal() < 0) {
    found.push_back(path + " " + value.Write());
  }
}

Driver::Step PlayerOf(int32_t seed) {
  // Seed 4 leaves 1 and so starts with NewBattle.
  return std::array{Starts::LateBattle, Starts::NewBattle, Starts::FirstWorldBattle}[size_t(seed) % 3];
}
}  // namespace

// The game is the last member to be built and the first to go, so the ledger is there whenever a
// frame calls it.
Monkey::Monkey(const Plan& plan)
    : _whim(plan.Seed),
      _rareHabits(plan.Seed),
      _deals(plan.Seed),
      _game(
          {.Start = PlayerOf(plan.Seed), .Seed = plan.Seed, .Pictures = !plan.Screenshot.empty(), .EachFrame = [this] {
             _ledger.Look();
           }}) {}

void Monkey::Play(double seconds) {
  // Has to come first, since ChangeDevice looks up the cloud's save by the account's id.
  LinkAccount();
  for (double check = SecondsUntilCheck; _seconds < seconds;) {
    Count([this] { Act(); });
    // The smaller of the two makes sure of a check at the end as well: 90 seconds are checked at
    // about 60 and again at about 90.
    if (_seconds < std::min(check, seconds)) continue;
    Count([this] { CheckTheGame(); });
    Count([this] { FollowRareHabit(); });
    check = _seconds + SecondsUntilCheck;
  }
}

void Monkey::TellLastActions() const {
  std::printf("After %.1f s, the last action first:", _seconds);
  for (auto& action : _actions) std::printf(" %s;", action.c_str());
  std::printf("\n");
  std::fflush(stdout);  // a crash may follow
}

void Monkey::Count(const std::function<void()>& work) {
  const int64_t start = Time::Frame();
  work();
  const int64_t end = Time::Frame();  // a game that has started again begins at 0
  // From frame 5000 to 5200 counts 200 frames; if the game restarted in between and stands at 120,
  // only those 120 count.
  _seconds += double(end < start ? end : end - start) * Engine::StepSeconds;
}

void Monkey::Act() {
  // With no return due the time is infinite, and this never holds.
  if (Time::Now(Clock::Real) > _lineIsBackAt) SetSignal(Network::Signal::Good);
  ++_actionCount;
  _tapsInThatWindow > 0 ? (--_tapsInThatWindow, TapControl()) : Follow();
  // One time in eight it may dawdle for up to two seconds; otherwise it goes on almost at once.
  _game.Wait(_whim.Range(0, 8) == 0 ? _whim.Range(0.0f, 2.0f) : _whim.Range(0.0f, 0.1f));
  // Mostly it sees when nothing can be done.
  for (int32_t waits = _whim.Range(0, 30); waits > 0 && InputBlockController::IsBlocking(); --waits) _game.Wait(0.1);
  if (Engine::HasQuit()) GoOnAfterQuitting();
}

/// One of its habits.
void Monkey::Follow() {
  struct Habit {
    int32_t Share;
    void (Monkey::*Follow)();
  };
  static constexpr Habit habits[] = {{45, &Monkey::TapControl}, {8, &Monkey::TapAnywhere}, {5, &Monkey::TapTwice},
                                     {6, &Monkey::Hold},        {8, &Monkey::Drag},        {3, &Monkey::TapWithTwo},
                                     {5, &Monkey::Type},        {8, &Monkey::GoBack},      {2, &Monkey::Rest},
                                     {2, &Monkey::LeaveApp},    {2, &Monkey::Travel},      {2, &Monkey::EnterMode},
                                     {1, &Monkey::LoseLogin},   {1, &Monkey::EndApp},      {2, &Monkey::PullTheWindow},
                                     {1, &Monkey::LayDown},     {3, &Monkey::LoseTheLine}, {1, &Monkey::ChangeDevice}};
  // The shares add up to 105, so they are weights and not percentages. A new habit needs no other
  // number changed.
  static constexpr int32_t all = std::accumulate(std::begin(habits), std::end(habits), 0,
                                                 [](int32_t sum, auto& habit) { return sum + habit.Share; });
  int32_t draw = _whim.Range(0, all);
  // Takes off share after share until the draw falls below zero. A draw of 50 leaves 5 after
  // TapControl and -3 after TapAnywhere, which is chosen. As the draw is below the sum, one is
  // always found.
  auto habit = std::ranges::find_if(habits, [&](auto& each) { return (draw -= each.Share) < 0; });
  (this->*habit->Follow)();
}

void Monkey::Note(std::string action) {
  _actions.push_front(std::move(action));
  if (_actions.size() > ToldActions) _actions.pop_back();
}

std::string Monkey::HabitsFollowed() const {
  std::string text;
  for (auto& [habit, count] : _habits) text += Format("{0}{1} {2}", text.empty() ? "" : ", ", habit, count);
  return text;
}

void Monkey::CheckTheGame() {
  Note("went home");
  // The stores can agree only once the line lets the game send what it has.
  SetSignal(Network::Signal::Good);
  GoToTheIdleStage();
  if (Engine::HasQuit()) return GoOnAfterQuitting();

  std::vector<std::string> negative;
  FindNegative(JsonValue::Read(Json::Write(*RepositoryStoreLocal::Load())), "", negative);
  if (!negative.empty()) throw std::runtime_error("below zero: " + negative.front());
  _ledger.CompareStores("on the main screen");
  // No good is lost where a night is paid twice.
  const int32_t nights = PlaySession::CurrentUser()->OfflineCount();
  if (nights > _mostNights) throw std::runtime_error("time away was paid for more often than the player was away");
  // The bound closes in on the real count again. With 3 nights paid it becomes 4, two absences
  // make it 6, and a seventh payment would throw.
  _mostNights = nights + 1;  // which may still be owed

  OptionSaveData::Instance()->DisableAutoMove = false;  // who doesn't walk may never reach a monster that shoots
  // Each look takes a second of play, and the hero has a minute in all to land a hit.
  for (const double end = Time::Now(Clock::Real) + LongestStandstill; !HitsAMonster();) {
    if (Time::Now(Clock::Real) > end) throw std::runtime_error("the hero no longer fights");
    GoToTheIdleStage();  // what greets a returning player comes late, and halts the fight
  }
  // GoToTheIdleStage has switched it off; two times in three the monkey goes on with it.
  if (_whim.Range(0, 3) > 0) Hands(_game).Tap("autoBattle");
}

/// Within a second. A kill may take minutes, with the gear that a monkey puts on.
bool Monkey::HitsAMonster() {
  bool hasHit = false;
  // Declared after the flag that its handler sets, so that it is let go first. Without a battle
  // the second passes all the same and the answer is no.
  Subscription hits;
  if (auto battle = BattleManager::Instance(); battle && battle->EnemyManager())
    hits = battle->EnemyManager()->OnEnemyDamage().Subscribe([&](const DamageInfo&) { hasHit = true; });
  _game.Wait(1);
  return hasHit;
}

/// To stay there: the hero calls no boss by himself.
void Monkey::GoToTheIdleStage() {
  if (!App::Session()) LogIn();
  // The title may still come up on the way home, so the way is given the login too.
  GoHome(_game, [this] { LogIn(); });
  const Hands hands(_game);
  if (hands.Sees("autoBattle/on")) hands.Tap("autoBattle");
}

int PlayMonkey(const Plan& plan) {
  // Built inside the try, so that a game which fails at its start is reported like one that gets
  // stuck later. Everything below must therefore cope with there being no monkey.
  std::optional<Monkey> monkey;
  bool isStuck = false;
  try {
    monkey.emplace(plan);
    monkey->Play(plan.Minutes * 60.0);
  } catch (const std::exception& error) {
    std::printf("The game is stuck: %s\n", error.what());
    isStuck = true;
    if (monkey) monkey->TellLastActions();
  }
  if (monkey && !plan.Screenshot.empty()) monkey->Game().Picture(plan.Screenshot);

  const auto errors = monkey ? monkey->Game().TakeErrors() : std::vector<std::string>();
  for (auto& error : errors) std::printf("%s\n", error.c_str());
  // Being stuck counts as one more fault: two errors and a stuck game make three.
  const size_t faults = errors.size() + isStuck;
  if (faults) std::printf("Again: tools/playtest --monkey --minutes %d --seed %d\n", plan.Minutes, plan.Seed);
  if (monkey) std::printf("%s\n", monkey->HabitsFollowed().c_str());
  std::printf("seed %d, %d minutes, %d actions, %zu faults\n", plan.Seed, plan.Minutes,
              monkey ? monkey->ActionCount() : 0, faults);
  return faults > 0;
}
