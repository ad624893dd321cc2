#include "tools/testplayer/WayHome.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/runtime/Engine.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/widgets/InputField.h"
#include "framework/input/InputBlockController.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
constexpr double LongestWayHome = 90;

/// Buttons that lead out of what the back key doesn't close, the most urgent first.
constexpr std::initializer_list<const char*> WaysOut = {"rewardPanel/treasure",
                                                        "rewardPanel/dismiss",
                                                        "story",
                                                        "levelUp/next",
                                                        "heroLevelUp/close",
                                                        "clear/next",
                                                        "defeat/next",
                                                        "modeResult/next",
                                                        "closeBox",
                                                        "cards/card[0]",
                                                        "offer/confirm",
                                                        "claim",
                                                        "ok",
                                                        "skip",
                                                        "close",
                                                        "start",
                                                        "guest",
                                                        "yes",
                                                        "wayBack"};

bool AnswerWithAName() {
  auto line = InputField::Edited();
  if (!line || !line->GetText().empty()) return false;
  line->SetText("Tester");
  return true;
}

bool GiveUpTheFight(TestPlayer& player) {
  if (!player.Tap("pauseView/giveUp")) return player.TapAny({"pause", "leaguePause"});
  return player.Tap("yes");
}
}  // namespace

void GoHome(Driver& game) {
  TestPlayer player(game);
  const double start = Time::Now(Clock::Real);
  for (bool usesKey = true; !player.IsHome() && !Engine::HasQuit(); usesKey = !usesKey) {
    if (Time::Now(Clock::Real) - start > LongestWayHome) {
      throw std::runtime_error(Format("no way back to the main screen in {0} s; {1}on top stand {2}", LongestWayHome,
                                      InputBlockController::IsBlocking() ? "input is blocked, and " : "",
                                      Screen().Names()));
    }
    if (InputBlockController::IsBlocking()) {
      player.Wait(0.5);
    } else if (player.Sees("wayBack")) {
      player.Slide("slide");
    } else if (usesKey) {
      player.Back();
    } else if (!AnswerWithAName() && !GiveUpTheFight(player) && !player.TapAny(WaysOut)) {
      player.Wait(0.5);
    }
  }
}
