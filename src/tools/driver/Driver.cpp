#include "tools/driver/Driver.h"

#include <filesystem>

#include "app/GameTypes.h"
#include "base/App.h"
#include "engine/core/Format.h"
#include "engine/data/Files.h"
#include "engine/runtime/Engine.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/LateTaps.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/lists/ScrollView.h"
#include "framework/input/InputBlockController.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/popup/PopupManager.h"
#include "framework/scene/SceneManager.h"
#include "master/define/E_Language.h"
#include "master/text/Localize.h"
#include "services/Services.h"
#include "tools/driver/Screen.h"
#include "tools/driver/ScreenFaults.h"

// What the game meets here in the place of what it ships with; all else is the same. A test that replaces more says so.
// - Steps in place of the clock and the calendar: every run goes as fast as it can, and each alike.
// - No window and no sound card, and pictures by a software GPU: build machines have neither.
// - A home folder that goes with the run, so that none finds what another has left.
// - A server that several devices may share. A game without one has a server for itself alone.
// - The first question for language and terms counts as answered, as the run names its language (`Starts::Title`).
// - A second device is another home folder in the same process: the first one has been closed by then. `Together` plays
//   on two that run at once.
// - `Starts::Windows` and `…Player` leave out title, download and battle, which take seconds: for windows and rules.
//   What goes through a battle, a save or a login is tested from `Starts::Title`, `…Game` or `…Battle` on.
namespace {
constexpr int quietFrames = 3;  // between two steps of an operation input may be free for a frame
constexpr int dragFrames = 12;
constexpr double restSeconds = 0.4;  // after which a list is no longer flung

/// The picture behind the windows is taken in the next frame that is drawn. Once they are open, the field has gone.
bool IsFirstWindowOpening() {
  if (!App::Popup() || !App::Popup()->IsPopup()) return false;
  Node& frames = App::Popup()->ContentsRoot().GetNode();
  return std::ranges::any_of(frames.Children(), &Node::IsSelfActive) &&
         frames.Parent()->GetBelow<ScreenSnapshot>()->Alpha() == 0;
}
}  // namespace

Driver::Driver(Options options)
    : _options(std::move(options)),
      _tap([this](LogLevel level, const std::string& line) {
        std::lock_guard lock(_errorsMutex);
        if (level == LogLevel::Error) _errors.push_back(line);
        return true;
      }),
      _missingKeysHeard(
          Localize::OnMissingKey().Subscribe([this](const std::string& key) { _missingKeys.insert(key); })) {
  _options.Home.empty() ? void(_home.emplace()) : Files::SetHomeFolder(_options.Home);
  _folder = Files::HomeFolder();
  if (!_options.HomeLike.empty()) {
    std::filesystem::copy(_options.HomeLike, Files::HomeFolder(),
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::copy_symlinks);
  }
  RegisterGameTypes();
  try {
    Start(_options.Date);
    if (_options.Prepare) _options.Prepare(*this);
  } catch (...) {
    Close();
    throw;
  }
}

Driver::~Driver() { Close(); }

// ---- The app

void Driver::Start(std::optional<DateTime> date) {
  // With the same seed again, a second start would make the ids of the first.
  int32_t seed = _options.Seed + 1'000'003 * _startCount++;
  _engine = std::make_unique<Engine>(::Options{.Headless = !_options.Pictures,
                                               .Seed = seed,
                                               .Size = _options.Screen,
                                               .Offscreen = _options.Pictures,
                                               .Date = date,
                                               .Tap = _options.Tap});
  Localize::SetLanguage(_options.Language);
  _options.Start(*this);
}

void Driver::Restart(TimeSpan away, Step start) {
  if (start) _options.Start = std::move(start);
  DateTime date = DateTime::UtcNow() + away;
  Close();
  if (const std::string home = _folder + _device; home != Files::HomeFolder()) TemporaryHome::MoveTo(home);
  Start(date);
}

void Driver::PutAway() { _engine->PutAway(); }

void Driver::Leave(TimeSpan span) {
  Scenes::Pause(true);
  _engine->Step(false, span.TotalSeconds());  // the first frame after it counts the whole time
  Scenes::Pause(false);
}

void Driver::Close() {
  if (!_engine) return;
  _sight.reset();
  Scenes::Quit();
  _server.reset();
  _engine.reset();
  for (; !_atClose.empty(); _atClose.pop_back()) _atClose.back()();
  SceneManager::Reset();
  InputBlockController::ForceRelease();
  ConnectingCounter::ForceRelease();
  Localize::SetLanguage(E_Language::Eng);
}

const std::string& Driver::Server() {
  if (!_options.Server.empty()) return _options.Server;
  if (!_server) {
    _server =
        std::make_unique<Services>(Services::Options{.DataFolder = _folder + "/server", .OperatorKey = OperatorKey});
  }
  return _server->Address();
}

// ---- Time

void Driver::Frame(bool draws) {
  _sight.reset();
  _engine->Step(draws || (_options.Pictures && IsFirstWindowOpening()), 1.0 / _options.FrameRate);
  if (_options.EachFrame) _options.EachFrame();
}

void Driver::Wait(double seconds) {
  for (auto frames = std::llround(seconds * _options.FrameRate); frames > 0; --frames) Frame();
}

void Driver::Watch(double seconds) {
  const int32_t rate = Time::FrameRate();
  _sight.reset();
  for (auto frames = std::llround(seconds * rate); frames > 0; --frames) _engine->Step(true, 1.0 / rate);
}

void Driver::WaitUntil(const std::function<bool()>& condition, double mostSeconds, const std::string& what) {
  for (double end = Time::Now(Clock::Real) + mostSeconds; !condition(); Frame()) {
    if (Time::Now(Clock::Real) > end)
      throw std::runtime_error(Format("waited {0} s in vain for {1}", mostSeconds, what));
  }
}

void Driver::Settle() {
  int quiet = 0;
  const auto isBusy = [] { return InputBlockController::IsBlocking() || LateTaps::IsResting(); };
  WaitUntil([&] { return (quiet = isBusy() ? 0 : quiet + 1) > quietFrames; }, 60, "input to be free");
}

void Driver::Skip(TimeSpan span) {
  Calendar::Skip(span);
  Wait(1);
}

// ---- Input

void Driver::Reveal(const std::string& name) {
  if (Handle<Node> node = Screen().Find(name)) Reveal(*node);
}

void Driver::Reveal(Node& node) {
  for (Handle<Node> above = node.Parent(); above; above = above->Parent()) {
    auto view = above->Get<ScrollView>();
    if (view && Screen::IsBelow(node, view->Content().GetNode())) view->Reveal(*Box::Of(node));
  }
  _sight.reset();
}

/// While a fallen hero of the idle stage rises, the screen is dark and takes no touch.
Vec2 Driver::Aim(const std::string& name) {
  Settle();
  for (int32_t looks = 0; looks < 100 && Screen().Find("cover/dark/wait"); ++looks) Wait(0.1);
  Handle<Node> node = Find(name);
  Reveal(name);
  Frame();
  const Vec2 pixel = Screen().Reach(*node, name);
  if (!LateTaps::IsLate(pixel)) return pixel;
  WaitUntil([&] { return !LateTaps::IsLate(pixel); }, 1, "the finger to rest");
  return Aim(name);
}

void Driver::Touch(Vec2 pixel, double seconds) {
  Pointer::Down(0, pixel);
  Frame();
  Wait(seconds);
  Pointer::Up(0, pixel);
}

void Driver::Hold(const std::string& name, double seconds) {
  Touch(Aim(name), seconds);
  Settle();
}

void Driver::DoubleTap(const std::string& name) {
  Vec2 pixel = Aim(name);
  Touch(pixel, 0);
  Touch(pixel, 0);
  Settle();
}

void Driver::Drag(const std::string& name, Vec2 way) {
  Vec2 from = Aim(name), pixels = way * Interface::ScreenScale();
  Pointer::Down(0, from);
  // The way counts from where the touch has become a drag.
  from += glm::normalize(way) * (Pointer::DragThreshold * Interface::ScreenScale() + 1);
  for (int frame = 0; frame <= dragFrames; ++frame) {
    Pointer::Move(0, from + pixels * (float(frame) / dragFrames));
    Frame();
  }
  Wait(restSeconds);
  Pointer::Up(0, from + pixels);
  Settle();
}

void Driver::Type(const std::string& name, std::string_view text) {
  Tap(name);
  Press("End");
  Keys::Type(text);
  Settle();
}

void Driver::Press(const std::string& key) {
  Settle();
  Keys::Down(key);
  Frame();
  Keys::Up(key);
  Settle();
}

// ---- Looking

const Screen& Driver::Sight() {
  if (!_sight) _sight = std::make_unique<Screen>();
  return *_sight;
}

bool Driver::Shows(const std::string& name) { return bool(Screen().Find(name)); }

Handle<Node> Driver::Find(const std::string& name) {
  Screen screen;
  Handle<Node> node = screen.Find(name);
  if (!node) throw std::runtime_error("nothing on the screen is called \"" + name + "\"; there are " + screen.Names());
  return node;
}

std::string Driver::TextOf(const std::string& name) {
  Handle<Text> text = Screen().TextAt(*Find(name));
  if (!text) throw std::runtime_error("\"" + name + "\" shows no text");
  return text->GetText();
}

std::vector<std::string> Driver::Faults() { return ScreenFaults(Screen(), _missingKeys); }

Bitmap Driver::Picture() {
  constexpr double moment = 1e-6;  // one picture of the same moment is like another
  if (!_options.Pictures) throw std::runtime_error("the driver was started without Options::Pictures");
  _sight.reset();
  _engine->Step(true, moment);
  return RenderWorld::Capture();
}

void Driver::Picture(const std::string& pngFile) {
  if (!Picture().Save(pngFile)) throw std::runtime_error(pngFile + " can't be written");
}

std::vector<std::string> Driver::TakeErrors() {
  std::lock_guard lock(_errorsMutex);
  return std::exchange(_errors, {});
}
