#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "engine/core/Calendar.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Random.h"
#include "engine/data/Files.h"
#include "framework/save/TemporaryHome.h"
#include "services/Services.h"
#include "tools/playtest/Plan.h"
#include "tools/playtest/Victim.h"

namespace {
using namespace std::chrono_literals;

constexpr int32_t longestLife = 3'000;       // in frames
constexpr int32_t frameMicroseconds = 2000;  // more than most frames take, so that a kill falls anywhere in one
constexpr auto patience = 300s;              // without a frame, after which the game hangs; a busy machine is slow

/// What the player may expect to find after a kill.
///
/// The game saves what is bought, opened, claimed, fused or won before it shows that, so whatever the screen has shown
/// while nothing was waited for has to be there again. What was under way may be there or not, but only as a whole: the
/// save must be one of the states that the game has been in since, or what the last frame has saved and not lived to
/// end. Anything else has got lost, or was had twice.
class Expectation {
public:
  /// Returns what is wrong.
  std::vector<std::string> Compare(const std::vector<Victim::Note>& notes) {
    std::vector<std::string> faults;
    for (auto& [news, text] : notes) {
      const Holdings holdings = Holdings::Read(text);
      if (news == Victim::News::Error) faults.push_back(text);
      if (news == Victim::News::Saved) _savedInFrame.push_back(holdings);
      if (news == Victim::News::LoggedIn) {
        _possible.insert(_possible.end(), _savedInFrame.begin(), _savedInFrame.end());
        std::vector<std::string> losses;
        for (auto& state : _possible) losses.push_back(holdings.Against(state));
        const auto least = std::ranges::min_element(losses, {}, &std::string::size);
        if (least != losses.end() && !least->empty()) faults.push_back(*least);
        _possible = {holdings};
      }
      if (news != Victim::News::Saved) _savedInFrame.clear();
      if (news == Victim::News::Changed) _possible.push_back(holdings);
      if (news == Victim::News::Shown) _possible = {_possible.back()};
    }
    return faults;
  }

private:
  std::vector<Holdings> _possible, _savedInFrame;
};

/// The game's home, its server, and the kills.
class Killing {
public:
  explicit Killing(int32_t seed) : _seed(seed), _whim(seed) {}

  void Run(int32_t kills) {
    Live(0);
    for (_kills = 0; _kills < kills; ++_kills) Live(_whim.Range(0, longestLife));
    Live(0);
  }
  int32_t Kills() const { return _kills; }
  int32_t Losses() const { return _losses; }

private:
  /// So many frames, or until the game has come up.
  void Live(int32_t frames) {
    ChooseServer();
    Victim victim(
        {Files::HomeFolder(), _server ? _server->Address() : "", _seed * 10'007 + _lives++, Calendar::UtcNow()});
    int64_t seen = 0;
    auto movedAt = std::chrono::steady_clock::now();
    auto isOver = [&] { return frames > 0 ? victim.Heart().Frames >= frames : IsUp(victim); };
    while (!isOver() && victim.IsAlive() && std::chrono::steady_clock::now() - movedAt < patience) {
      if (const int64_t drawn = victim.Heart().Frames; std::exchange(seen, drawn) != drawn)
        movedAt = std::chrono::steady_clock::now();
      FollowCalendar(victim);
      std::this_thread::sleep_for(1ms);
    }
    const bool isWell = isOver() && victim.IsAlive();
    if (isWell) std::this_thread::sleep_for(std::chrono::microseconds(_whim.Range(0, frameMicroseconds)));
    victim.Kill();
    FollowCalendar(victim);

    auto faults = _expectation.Compare(victim.ReadNotes());
    if (!isWell)
      faults.push_back("the game has ended or hangs:\n" + Files::Read(Files::HomeFolder() + "/log").value_or(""));
    for (auto& fault : faults) std::printf("life %d: %s\n", _lives, fault.c_str());
    std::fflush(stdout);
    _losses += !faults.empty();
    Calendar::Skip(TimeSpan::FromMinutes(_whim.Range(0, 10) == 0 ? 600 : 1));
  }

  static bool IsUp(const Victim& victim) {
    const auto notes = victim.ReadNotes();
    return std::ranges::find(notes, Victim::News::Home, &Victim::Note::What) != notes.end();
  }

  /// Most lives are played on a server that goes on; the others take theirs with them.
  void ChooseServer() {
    const bool isOwn = _whim.Range(0, 4) == 0;
    if (isOwn) _server.reset();
    if (!isOwn && !_server)
      _server = std::make_unique<Services>(
          Services::Options{.DataFolder = Files::HomeFolder() + "/home/server", .OperatorKey = Victim::OperatorKey});
  }

  /// The server's time is that of the game, which runs many times as fast as the clock on the wall.
  static void FollowCalendar(const Victim& victim) {
    const auto date = DateTime::FromTicks(victim.Heart().Date, DateKind::Utc);
    if (date > Calendar::UtcNow()) Calendar::SkipTo(date);
  }

  int32_t _seed, _kills = 0, _losses = 0, _lives = 0;
  Random _whim;
  TemporaryHome _folder;
  FrameLoop _loop;
  SteppedCalendar _calendar{_loop};
  std::unique_ptr<Services> _server;
  Expectation _expectation;
};
}  // namespace

int PlayKills(const Plan& plan) {
  if (const auto orders = Victim::FindOrders()) return Victim::Play(*orders);
  Killing killing(plan.Seed);
  killing.Run(plan.Kills);
  std::printf("%d kills, %d losses\n", killing.Kills(), killing.Losses());
  return killing.Losses() > 0;
}
