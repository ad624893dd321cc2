/*
 * Plays the real game as a player would, with taps, waits and looks at the battle's state, so that
 * a test can be written as a course of play. GoToBoss, Ascend and DismissUntilIdle rest on
 * DismissUntil, which lets frames pass and clears stories, results and rewards until a condition
 * holds. The battle and its UI are singletons that a scene change replaces, so they are looked up
 * at each use and have to exist by then.
 */
#include "BattleGame.h"

#include "app/battle/OfflineRewardManager.h"
#include "base/device/OptionSaveData.h"
#include "engine/runtime/Engine.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Pointer.h"
#include "framework/input/InputBlockController.h"
#include "master/define/E_Localize.h"
#include "tools/driver/Screen.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/modes/league/LeagueResultPanel.h"
#include "ui/reward/result/ResultPanel.h"

namespace {
constexpr const char *email = "ann@example.org", *password = "her password";
}  // namespace

BattleGame::BattleGame(Step start, std::string server, std::string nick)
    : TestGame({.Start = std::move(start),
                .Seed = server.empty() ? 1 : nick[0],  // games of one seed would draw the same keys
                .Screen = {540, 960},
                .Server = std::move(server),
                .Nick = std::move(nick)}) {
  OptionSaveData::Instance()->IsIgnoreSleep = true;
  OptionSaveData::Instance()->Save();
}

bool BattleGame::IsOn(const std::function<bool(const DataWorld&)>& fits) {
  // IsExist has to come first: Battle() dereferences the instance, and between two scenes there is
  // none.
  return BattleManager::IsExist() && Battle().Phase() == BattlePhase::Fighting && fits(*Battle().DataWorld());
}

void BattleGame::Fell(GoCharacterBase& enemy) {
  enemy.Status()->ApplyEndurance(-1);
  enemy.ForceDamage(enemy.CurrentHp(), {}, false, false);
}

void BattleGame::PassTutorial() {
  Starts::SkipStory(*this);
  const Vec2 middle = Vec2(Interface::ScreenSize()) * 0.5f;
  for (int attempt = 0; User().TutorialStep() < 20; ++attempt) {  // a touch on a monster isn't a step
    if (attempt == 20) throw std::runtime_error("the tutorial doesn't end");
    // The dash needs two taps 0.05 s apart, other steps one. Attempt 0 taps 80 to the left of the
    // middle, attempt 1 80 to the right, and so on in turns.
    for (int tap = Shows(Localize::Get(E_Localize::Tutorial_Dash)) ? 2 : 1; tap > 0; --tap) {
      Pointer::Tap(middle + Vec2(attempt % 2 ? 80 : -80, 0));
      Wait(0.05);
    }
    Wait(1);
  }
  Wait(3.5);
}

void BattleGame::GoToBoss() {
  const auto isFree = [] {
    return IsOn(&DataWorld::IsParkingStage) && Ui().StageProgress()->IsBossReady() && !Ui().Panel()->IsStoryShow() &&
           !App::Popup()->IsPopup();
  };
  DismissUntil(isFree, 600);
  Wait(1);
  DismissUntil(isFree);  // what had waited for the story's end
  Tap("boss");
  DismissUntil([] { return IsOn(&DataWorld::IsBossStage); });  // the hero may fall this very moment, and a story begin
}

void BattleGame::DismissUntil(const std::function<bool()>& condition, double mostSeconds) {
  const double end = Time::Now(Clock::Real) + mostSeconds;
  // The condition is asked before the deadline, so one that already holds returns without a frame.
  for (int frame = 1; !condition(); ++frame) {
    if (Time::Now(Clock::Real) > end) throw std::runtime_error("stuck at " + Screen().Names());
    // Only at each 30th frame, which gives a window time to react, and not without a BattleUI,
    // which Dismiss dereferences.
    if (frame % 30 == 0 && !InputBlockController::IsBlocking() && BattleUI::Instance()) Dismiss();
    Wait(Engine::StepSeconds);
  }
}

void BattleGame::Dismiss() {
  // A popup over a story has to be answered first, so the tap on the middle is left for stories
  // without one.
  if (Ui().Panel()->IsStoryShow() && !App::Popup()->IsPopup())
    return Pointer::Tap(Vec2(Interface::ScreenSize()) * 0.5f);
  if (!App::Popup()->IsPopup() && !Ui().Panel()->IsShowRewardPanel() && !IsUp<ResultPanel>() &&
      !IsUp<LeagueResultPanel>())
    return;
  // The first name on the screen with a button below or above it is clicked, and one click ends
  // the call; further windows are left to later calls.
  for (const char* name : {"ok", "dismiss", "next", "treasure", "close"}) {
    auto node = Screen().Find(name);
    if (!node) continue;
    if (auto button = node->GetBelow<Button>() ? node->GetBelow<Button>() : node->GetAbove<Button>())
      return button->Click();
  }
}

void BattleGame::DismissUntilIdle() {
  DismissUntil([] { return IsOn(&DataWorld::IsParkingStage); });
  Starts::WaitForBattle(*this);
}

void BattleGame::Ascend() {
  DismissUntil([&] { return !Ui().Panel()->IsStoryShow() && Shows("ascend"); });
  Wait(2);
  Tap("ascend");
  Starts::SkipStory(*this);
  Tap("ascend");
  Tap("yes");
}

void BattleGame::LinkAccount() {
  Ui().Side("settings").Click();
  Wait(1);
  Starts::LinkAccount(*this, email, password);
  Back();
}

void BattleGame::SignIn(Driver& title) {
  GiveAccount(title);
  Starts::WaitForBattle(title);
}

void BattleGame::GiveAccount(Driver& title) {
  Starts::Title(title);
  title.TapAndGo("google");
  Starts::GiveAccount(title, email, password);
}

void BattleGame::CloseAndRestart(TimeSpan away) {
  PutAway();
  Restart(away);
}
