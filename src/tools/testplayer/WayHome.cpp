/*
 * Drives the running game back to its main screen the way a player would: look at what is on
 * screen, tap one thing, wait, look again. `GoHome` repeats this until it is home or the game
 * quits, and `FindWayOut` picks the button for each look. The name found last is carried from look
 * to look, since it decides how a question is answered and when a button counts as stuck.
 */
#include "tools/testplayer/WayHome.h"

#include <ranges>
#include <set>

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/InputField.h"
#include "framework/input/InputBlockController.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
constexpr double LongestWayHome = 90, SecondsBetweenLooks = 0.5;
constexpr int32_t LooksUntilBack = 3;

/// What leads out of places that the back key doesn't close, and out of questions.
const std::set<std::string> waysOut = {"treasure", "dismiss",     "story", "next",  "card",     "confirm",   "claim",
                                       "ok",       "skip",        "close", "start", "closeBox", "closeChat", "giveUp",
                                       "pause",    "leaguePause", "guest", "hard",  "cancel"};

// True only when it has just typed the name. On the next look the field is no longer empty, so the
// loop goes on to the buttons.
bool AnswerWithAName() {
  auto line = InputField::Edited();
  if (!line || !line->GetText().empty()) return false;
  line->SetText("Tester");
  return true;
}

struct WayOut {
  std::string Name;
  std::optional<Vec2> Pixel;
};

/// After which the game asks whether one really wants to.
const std::set<std::string> meantWays = {"giveUp", "guest", "hard"};

/// The topmost one in reach. Questions are answered with no, but for those that lead out.
WayOut FindWayOut(const std::string& before) {
  // After "giveUp" a "yes" is looked for; after "next", a "no".
  const std::string answer = meantWays.contains(before) ? "yes" : "no";
  Screen screen;
  for (auto& item : screen.Items() | std::views::reverse) {
    const std::string& name = item.Shown->Name();
    if (name != answer && !waysOut.contains(name)) continue;
    auto button = item.Shown->GetBelow<Button>();
    if (button && !button->IsInteractable()) continue;
    if (auto pixel = screen.TryReach(*item.Shown)) return {name, pixel};
  }
  return {};
}
}  // namespace

void GoHome(Driver& game, const std::function<void()>& signIn) {
  TestPlayer player(game);
  const double end = Time::Now(Clock::Real) + LongestWayHome;
  std::string last;
  for (int32_t looks = 0; !player.IsHome() && !Engine::HasQuit();) {
    if (Time::Now(Clock::Real) > end) {
      throw std::runtime_error(Format("no way back to the main screen in {0} s; {1}on top stand {2}", LongestWayHome,
                                      InputBlockController::IsBlocking() ? "input is blocked, and " : "",
                                      Screen().Names()));
    }
    if (InputBlockController::IsBlocking() || AnswerWithAName()) {
      player.Wait(SecondsBetweenLooks);
      continue;
    }
    // Comes ahead of `FindWayOut`, which would take "guest".
    if (signIn && player.Reaches("google")) {
      signIn();
      continue;
    }
    if (player.Sees("wayBack")) player.Slide("slide");
    const WayOut way = FindWayOut(last);
    // A button found for the first time gives 0 and is tapped, and so again at 1 and 2; the fourth
    // look in a row gives 3 and presses back instead. The name is cleared then, so a button that
    // is still there gets three more taps.
    looks = std::exchange(last, way.Name) == way.Name ? looks + 1 : 0;
    if (looks >= LooksUntilBack) {
      player.Back();
      last.clear();
    } else {
      if (way.Pixel) Pointer::Tap(*way.Pixel);
      player.Wait(SecondsBetweenLooks);
    }
  }
}
