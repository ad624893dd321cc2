#include <cstdio>
#include <deque>
#include <map>
#include <numeric>

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "domain/ports/IScenes.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/data/Json.h"
#include "engine/data/JsonValue.h"
#include "engine/net/Network.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/InputField.h"
#include "framework/input/InputBlockController.h"
#include "master/stage/WorldMaster.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"
#include "tools/playtest/Plan.h"
#include "tools/testplayer/Hands.h"
#include "tools/testplayer/TestPlayer.h"
#include "tools/testplayer/WayHome.h"
#include "ui/main/IScreenMoves.h"

namespace {
constexpr double SecondsUntilCheck = 60, LongestStandstill = 60;
constexpr size_t ToldActions = 12;

/// Whatever is below zero in a save, by its path.
void FindNegative(const JsonValue& value, const std::string& path, std::vector<std::string>& found) {
  if (auto* members = value.As<JsonValue::Members>()) {
    for (auto& [name, member] : *members) FindNegative(member, path + "/" + name, found);
  } else if (auto* items = value.As<JsonValue::List>()) {
    for (auto& item : *items) FindNegative(item, path, found);
  } else if (value.ToReal() < 0) {
    found.push_back(path + " " + value.Write());
  }
}

/// Touches the game without sense but not without luck: mostly where something can be touched, and rather what it has
/// touched least.
class Monkey {
public:
  explicit Monkey(const Plan& plan)
      : _whim(plan.Seed),
        _game({.Start = PlayerOf(plan.Seed), .Seed = plan.Seed, .Pictures = !plan.Screenshot.empty()}) {}

  /// Throws when the game is stuck.
  void Play(double seconds) {
    for (double check = SecondsUntilCheck; _seconds < seconds;) {
      Count([this] { Act(); });
      if (_seconds < std::min(check, seconds)) continue;
      Count([this] { CheckTheGame(); });
      check = _seconds + SecondsUntilCheck;
    }
  }

  Driver& Game() { return _game; }
  int32_t ActionCount() const { return _actionCount; }

  void TellLastActions() const {
    std::printf("After %.1f s, the last action first:", _seconds);
    for (auto& action : _actions) std::printf(" %s;", action.c_str());
    std::printf("\n");
    std::fflush(stdout);  // a crash may follow
  }

private:
  static Driver::Step PlayerOf(int32_t seed) {
    return std::array{Starts::LateBattle, Starts::NewBattle, Starts::FirstWorldBattle}[size_t(seed) % 3];
  }

  /// Time away from the game doesn't count.
  void Count(const std::function<void()>& work) {
    const int64_t start = Time::Frame();
    work();
    const int64_t end = Time::Frame();  // a game that has started again begins at 0
    _seconds += double(end < start ? end : end - start) * Engine::StepSeconds;
  }

  // ---- What it does

  void Act() {
    struct Habit {
      int32_t Share;
      void (Monkey::*Follow)();
    };
    static constexpr Habit habits[] = {
        {45, &Monkey::TapControl}, {8, &Monkey::TapAnywhere}, {5, &Monkey::TapTwice},     {6, &Monkey::Hold},
        {8, &Monkey::Drag},        {3, &Monkey::TapWithTwo},  {5, &Monkey::Type},         {8, &Monkey::GoBack},
        {2, &Monkey::Rest},        {2, &Monkey::LeaveApp},    {3, &Monkey::Travel},       {2, &Monkey::EnterMode},
        {1, &Monkey::LoseLogin},   {1, &Monkey::EndApp},      {2, &Monkey::PullTheWindow}};
    static constexpr int32_t all = std::accumulate(std::begin(habits), std::end(habits), 0,
                                                   [](int32_t sum, auto& habit) { return sum + habit.Share; });
    int32_t draw = _whim.Range(0, all);
    auto habit = std::ranges::find_if(habits, [&](auto& each) { return (draw -= each.Share) < 0; });
    ++_actionCount;
    (this->*habit->Follow)();
    _game.Wait(_whim.Range(0, 8) == 0 ? _whim.Range(0.0f, 2.0f) : _whim.Range(0.0f, 0.1f));
    // Mostly it sees when nothing can be done.
    for (int32_t waits = _whim.Range(0, 30); waits > 0 && InputBlockController::IsBlocking(); --waits) _game.Wait(0.1);
    if (Engine::HasQuit()) GoOnAfterQuitting();
  }

  /// Before it is done, since it may be the last.
  void Note(std::string action) {
    _actions.push_front(std::move(action));
    if (_actions.size() > ToldActions) _actions.pop_back();
  }

  /// Of some that can be reached the one that it knows least.
  std::pair<std::string, Vec2> ChooseControl() {
    constexpr int32_t choices = 4, tries = 30;
    Screen screen;
    std::vector<Node*> controls;
    for (auto& item : screen.Items()) {
      auto control = item.Shown->Get<PointerHandler>();
      if (control && control->TakesPress()) controls.push_back(item.Shown);
    }
    std::pair<std::string, Vec2> best{"nothing", ChoosePixel()};
    int32_t leastTouches = INT32_MAX;
    for (int32_t i = 0, found = 0; i < tries && found < choices && !controls.empty(); ++i) {
      Node& control = *controls[size_t(_whim.Range(0, int32_t(controls.size())))];
      auto pixel = screen.TryReach(control);
      if (!pixel) continue;
      ++found;
      const std::string path = Screen::PathOf(control);
      const int32_t touches = _touches[path];
      if (touches >= leastTouches) continue;
      leastTouches = touches;
      best = {path, *pixel};
    }
    ++_touches[best.first];
    return best;
  }

  Vec2 ChoosePixel() {
    const Vec2 size(Interface::ScreenSize());
    return {_whim.Range(0.0f, size.x), _whim.Range(0.0f, size.y)};
  }

  void TapControl() {
    auto [name, pixel] = ChooseControl();
    Note("tapped " + name);
    Pointer::Tap(pixel);
  }

  void TapAnywhere() {
    const Vec2 pixel = ChoosePixel();
    Note(Format("tapped at {0:0} {1:0}", pixel.x, pixel.y));
    Pointer::Tap(pixel);
  }

  void TapTwice() {
    auto [name, pixel] = ChooseControl();
    Note("tapped twice " + name);
    Pointer::Tap(pixel);
    if (_whim.Range(0, 2) == 0) _game.Wait(Engine::StepSeconds);
    Pointer::Tap(pixel);
  }

  void Hold() {
    auto [name, pixel] = ChooseControl();
    const float seconds = _whim.Range(0.1f, 3.0f);
    Note(Format("held {0} for {1:0.0} s", name, seconds));
    Pointer::Down(0, pixel);
    _game.Wait(seconds);
    Pointer::Up(0, pixel);
  }

  void Drag() {
    auto [name, from] = ChooseControl();
    const Vec2 to = ChoosePixel();
    Note(Format("dragged {0} to {1:0} {2:0}", name, to.x, to.y));
    const int32_t frames = _whim.Range(1, 20);
    Pointer::Down(0, from);
    for (int32_t frame = 1; frame <= frames; ++frame) {
      _game.Wait(Engine::StepSeconds);
      Pointer::Move(0, glm::mix(from, to, float(frame) / float(frames)));
    }
    Pointer::Up(0, to);
  }

  void TapWithTwo() {
    auto [first, firstPixel] = ChooseControl();
    auto [second, secondPixel] = ChooseControl();
    Note("tapped at once " + first + " and " + second);
    Pointer::Down(0, firstPixel);
    Pointer::Down(1, secondPixel);
    _game.Wait(_whim.Range(0.0f, 0.1f));
    Pointer::Up(_whim.Range(0, 2) == 0 ? 0 : 1, firstPixel);
    Pointer::Up(0, firstPixel);
    Pointer::Up(1, secondPixel);
  }

  void Type() {
    static constexpr const char* texts[] = {
        "1", "99999999999999999999", "-5", "Ann", "영웅", "<size=900>", "{0}", "'\"/..\\%", " ", "🦊🦊"};
    static constexpr const char* keys[] = {"Return", "Backspace", "Delete", "Home", "End", "Left", "Tab", "Space"};
    const char* text = texts[_whim.Range(0, std::ssize(texts))];
    const char* key = keys[_whim.Range(0, std::ssize(keys))];
    Note(Format("typed {0} and {1}", text, key));
    Keys::Type(text);
    Keys::Down(key);
    _game.Wait(Engine::StepSeconds);
    Keys::Up(key);
  }

  void GoBack() {
    Note("pressed back");
    Keys::Down("Escape");
    _game.Wait(Engine::StepSeconds);
    Keys::Up("Escape");
  }

  void Rest() {
    const float seconds = _whim.Range(1.0f, 10.0f);
    Note(Format("waited {0:0.0} s", seconds));
    _game.Wait(seconds);
  }

  /// To any shape, from a narrow strip to a wide one, also below a finger.
  void PullTheWindow() {
    const Int2 size(_whim.Range(300, 2000), _whim.Range(300, 2000));
    Note(Format("pulled the window to {0} x {1}", size.x, size.y));
    const Vec2 pixel = ChoosePixel();
    Pointer::Down(0, pixel);
    Engine::SetScreenSize(size);
    _game.Wait(_whim.Range(0.0f, 0.1f));
    Pointer::Up(0, pixel);
  }

  /// For seconds mostly, at times for a day.
  void LeaveApp() {
    const auto span = TimeSpan::FromSeconds(std::pow(10.0, _whim.Range(-1.0f, 5.2f)));
    Note(Format("left the app for {0:0.0} s", span.TotalSeconds()));
    _game.Leave(span);
  }

  void Travel() {
    using enum Network::Signal;
    static constexpr std::pair<Network::Signal, const char*> signals[] = {
        {Good, "good"}, {Good, "good"}, {None, "none"}, {Silent, "silent"}, {LosesAnswers, "losing answers"}};
    auto [signal, name] = signals[_whim.Range(0, std::ssize(signals))];
    Note(std::string("signal ") + name);
    Network::SetSignal(signal);
  }

  /// They lie deeper in the menus than most of its taps get.
  void EnterMode() {
    static constexpr std::string_view modes[] = {"FarmingDungeon", "Defence", "NoDieBoss", "Challenge"};
    if (!TestPlayer(_game, {}).IsHome()) return;
    const std::string_view mode = modes[_whim.Range(0, std::ssize(modes))];
    const auto levels = WorldMaster::GetList().Where([=](auto& row) { return row->WorldType == mode; });
    const int32_t world = levels[size_t(_whim.Range(0, levels.Count()))]->World;
    Note(Format("went to world {0}", world));
    IScreenMoves::Current().MoveToSceneForSpecialWorld(world).Forget();
  }

  /// To another device, which leads this one to the title.
  void LoseLogin() {
    if (!App::Session()) return;
    Note("was sent to the title");
    IScenes::Current().ToTitle();
  }

  void EndApp() {
    const bool isKilled = _whim.Range(0, 2) == 0;
    Note(isKilled ? "killed the app" : "closed the app");
    if (!isKilled) Scenes::Pause(true);
    StartAgain();
  }

  /// The game has ended itself, as it does at the title.
  void GoOnAfterQuitting() {
    Note("started again");
    Scenes::Pause(true);
    StartAgain();
  }

  /// On whatever line there is.
  void StartAgain() { _game.Restart(TimeSpan::FromSeconds(_whim.Range(1.0f, 1000.0f)), Starts::Title); }

  // ---- What must hold

  void CheckTheGame() {
    Note("went home");
    Network::SetSignal(Network::Signal::Good);
    GoToTheIdleStage();
    if (Engine::HasQuit()) return GoOnAfterQuitting();

    std::vector<std::string> negative;
    FindNegative(JsonValue::Read(Json::Write(*RepositoryStoreLocal::Load())), "", negative);
    if (!negative.empty()) throw std::runtime_error("below zero: " + negative.front());

    OptionSaveData::Instance()->DisableAutoMove = false;  // who doesn't walk may never reach a monster that shoots
    for (const double end = Time::Now(Clock::Real) + LongestStandstill; !HitsAMonster();) {
      if (Time::Now(Clock::Real) > end) throw std::runtime_error("the hero no longer fights");
      GoToTheIdleStage();  // what greets a returning player comes late, and halts the fight
    }
  }

  /// Within a second. A kill may take minutes, with the gear that a monkey puts on.
  bool HitsAMonster() {
    bool hasHit = false;
    Subscription hits;
    if (auto battle = BattleManager::Instance(); battle && battle->EnemyManager())
      hits = battle->EnemyManager()->OnEnemyDamage().Subscribe([&](const DamageInfo&) { hasHit = true; });
    _game.Wait(1);
    return hasHit;
  }

  /// To stay there: the hero calls no boss by himself.
  void GoToTheIdleStage() {
    GoHome(_game);
    const Hands hands(_game);
    if (hands.Sees("autoBattle/on")) hands.Tap("autoBattle");
  }

  Random _whim;  // its own, so that the game's draws don't depend on it
  double _seconds = 0;
  int32_t _actionCount = 0;
  std::deque<std::string> _actions;  // the latest first
  std::map<std::string, int32_t> _touches;
  LogListener _errorsHeard{[this](LogLevel level, std::string_view) {
    if (level == LogLevel::Error) TellLastActions();
  }};
  Driver _game;
};
}  // namespace

int PlayMonkey(const Plan& plan) {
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
  const size_t faults = errors.size() + isStuck;
  if (faults) std::printf("Again: tools/playtest --monkey --minutes %d --seed %d\n", plan.Minutes, plan.Seed);
  std::printf("seed %d, %d minutes, %d actions, %zu faults\n", plan.Seed, plan.Minutes,
              monkey ? monkey->ActionCount() : 0, faults);
  return faults > 0;
}
