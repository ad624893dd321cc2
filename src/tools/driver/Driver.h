#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <set>

#include "base/App.h"
#include "engine/core/DateTime.h"
#include "engine/core/LogTap.h"
#include "engine/render/gpu/Bitmap.h"
#include "framework/popup/PopupManager.h"
#include "framework/save/TemporaryHome.h"
#include "master/define/E_Language.h"
#include "tools/driver/Starts.h"

class AudioTap;
class Engine;
class Screen;
class Services;

/// A window that the driver has opened, and the task of its `ShowAsync`.
template <class T, class Showing>
struct Opened {
  Handle<T> Window;
  Showing Answer;
  T* operator->() const { return &*Window; }
};

/// Plays the game as a player would, without a display and as fast as it can: for tests, the gallery and play tests. It
/// has a home folder, a stepped calendar and a server of its own. There is one at a time.
///
///   Driver game;
///   auto shop = game.Open<ShopPopup>(tab);
///   game.Tap("offers/offer[2]/buy");
///   game.Tap("yes");
///   game.TextOf("coins");
///
/// Controls are named as `Screen::Find` tells. What can't be done (no such control, something covers it, a wait that
/// doesn't end) throws a `std::runtime_error` that says why.
class Driver {
public:
  using Step = std::function<void(Driver&)>;
  struct Options {
    Step Start = Starts::NewPlayer;  ///< Brings up what is to be played, also after a restart.
    Step Prepare;                    ///< Once, after the first start: gives the player what the run needs.
    int32_t Seed = 1;
    E_Language Language = E_Language::Eng;
    Int2 Screen{1080, 1920};          ///< In pixels.
    bool Pictures = false;            ///< They need a software GPU, which takes a moment to open.
    std::string Server;               ///< The address of one that others share; empty for one of its own.
    int32_t FrameRate = 60;           ///< Fewer frames a second take less time to play, as on a slow device.
    std::string Nick = "Tester";      ///< Of a newcomer in the real game.
    std::string Home;                 ///< A folder that stays; empty for one of its own.
    std::string HomeLike;             ///< Its own begins as a copy of this folder.
    std::function<void()> EachFrame;  ///< For who wants to see whatever shows, on the way into the game too.
    AudioTap* Tap = nullptr;          ///< Hears the game.
    /// Of the first start.
    std::optional<DateTime> Date;
  };

  Driver() : Driver(Options{}) {}
  explicit Driver(Options options);
  ~Driver();
  Driver(const Driver&) = delete;

  const Options& GetOptions() const { return _options; }

  // ---- The app
  /// Ends at once, as a kill does, and starts again so much later, with the same saves and the same server's data. With
  /// another start, what one has prepared is played by the next.
  void Restart(TimeSpan away = {}, Step start = nullptr);
  /// Closes the game as a player does, who then restarts it: it saves, and tells its server.
  void PutAway();
  /// The next restart is on another device of the player. The first has no name; each keeps what it has.
  void TakeDevice(const std::string& name) { _device = name.empty() ? "" : "/" + name; }
  /// Sends the app to the background, and fetches it back so much later. No frame passes meanwhile.
  void Leave(TimeSpan span);
  /// Quits for good; errors can still be read.
  void Close();
  /// The address of the run's own server, which starts at the first call.
  const std::string& Server();
  static constexpr const char* OperatorKey = "operator";  ///< Of that server.
  /// For starts: undoes something of theirs when the engine has gone, the latest first.
  void AtClose(std::function<void()> work) { _atClose.push_back(std::move(work)); }

  /// Makes the window, calls its `ShowAsync` and waits until it stands.
  template <class T, class... Arguments>
  auto Open(Arguments&&... arguments) {
    Handle<T> window = Await(App::Popup()->CreateAsync<T>());
    auto showing = window->ShowAsync(std::forward<Arguments>(arguments)...);
    Settle();
    if (showing.HasFailed()) Await(showing);
    return Opened<T, decltype(showing)>{window, showing};
  }

  // ---- Time
  void Wait(double seconds);
  /// The same as a window would: at the frame rate that the game asks for, and every frame drawn.
  void Watch(double seconds);
  /// Throws when the condition doesn't come true in so many seconds.
  void WaitUntil(const std::function<bool()>& condition, double mostSeconds = 60, const std::string& what = "it");
  /// Until nothing blocks input: windows have opened or closed, requests are answered, scenes have changed.
  void Settle();
  /// Moves the calendar on at once, without a frame in between: hours or weeks. Then one second is played.
  void Skip(TimeSpan span);
  /// The task's result, or its error.
  template <class T>
  T Await(Task<T> task, double mostSeconds = 60) {
    WaitUntil([&] { return task.IsDone(); }, mostSeconds, "the end of a task");
    return task.operator co_await().await_resume();
  }

  // ---- Input, through the paths that fingers and keys take. Each settles before and after.
  /// Scrolls to it first where it lies outside its list's window.
  void Tap(const std::string& name) { Hold(name, 0); }
  /// Returns at once, for what must be caught on the way.
  void TapAndGo(const std::string& name) { Touch(Aim(name), 0); }
  /// Twice, a frame apart, whatever the first tap brings about.
  void DoubleTap(const std::string& name);
  void Hold(const std::string& name, double seconds);
  /// From its middle, by units of the reference size, y upwards. The finger rests before it lifts.
  void Drag(const std::string& name, Vec2 way);
  /// Scrolls its lists until it is in view, where there is such a thing.
  void Reveal(const std::string& name);
  void Reveal(Node& node);
  /// Brings what lies so many units further down into view.
  void Scroll(const std::string& name, float down) { Drag(name, {0, down}); }
  /// Taps the input line and types, behind what it holds.
  void Type(const std::string& name, std::string_view text);
  /// "Return", "Backspace", "A" …
  void Press(const std::string& key);
  void Back() { Press("Escape"); }

  // ---- Looking
  /// As the last frame has left it. Looking again costs nothing until the next one, so this is for whoever looks often.
  const Screen& Sight();
  bool Shows(const std::string& name);
  Handle<Node> Find(const std::string& name);
  /// Of the node, or of the first text below it.
  std::string TextOf(const std::string& name);
  /// What is wrong with the screen as it stands: see `ScreenFaults`.
  std::vector<std::string> Faults();
  /// Needs `Options::Pictures`.
  Bitmap Picture();
  void Picture(const std::string& pngFile);

  /// All that were reported since the last call, the server's too.
  std::vector<std::string> TakeErrors();

private:
  void Start(std::optional<DateTime> date);
  void Frame(bool draws = false);
  /// A pixel at which a finger reaches the control.
  Vec2 Aim(const std::string& name);
  void Touch(Vec2 pixel, double seconds);

  Options _options;
  std::mutex _errorsMutex;
  std::vector<std::string> _errors;
  LogTap _tap;
  std::set<std::string> _missingKeys;
  Subscription _missingKeysHeard;

  std::optional<TemporaryHome> _home;
  std::string _folder, _device;  // the first device's home, which holds the server and the other devices too
  std::unique_ptr<Engine> _engine;
  std::unique_ptr<Screen> _sight;  // null where nobody has looked since the last frame
  std::unique_ptr<Services> _server;
  std::vector<std::function<void()>> _atClose;
  int32_t _startCount = 0;
};
