#pragma once
#include "TestGame.h"
#include "battle/Battle.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/scene/Scenes.h"
#include "master/text/Localize.h"
#include "ui/Ui.h"
#include "ui/main/BattleUI.h"

/// The real game on the idle stage, with what a player does there.
class BattleGame : public TestGame {
public:
  explicit BattleGame(Step start, std::string server = "", std::string nick = "Tester");

  static BattleManager& Battle() { return *BattleManager::Instance(); }
  static BattleUI& Ui() { return *BattleUI::Instance(); }
  static UserDataModel& User() { return *Battle().SceneParam()->UserModel; }
  static Handle<GoCharacterHero> Hero() { return Battle().PlayerManager()->ControlHero(); }
  /// Also a boss on guard, which no damage brings down.
  static void Fell(GoCharacterBase& enemy);
  /// The battle runs, and isn't on its way elsewhere.
  static bool IsOn(const std::function<bool(const DataWorld&)>& fits);
  template <class Panel>
  static bool IsUp() {
    return bool(Scenes::FindFirst<Panel>());
  }

  /// Steers and dashes as the tutorial asks.
  void PassTutorial();
  /// Fights until the boss can be called, and calls it.
  void GoToBoss();
  /// Taps stories, results, rewards and messages away until the condition holds.
  void DismissUntil(const std::function<bool()>& condition, double mostSeconds = 120);
  void DismissUntilIdle();
  /// By taps; the rewards may still show.
  void Ascend();
  /// Lets the player go on on another device.
  void LinkAccount();
  /// Brings them into the game there.
  static void SignIn(Driver& title);
  /// The same, until the title has asked for the account.
  static void GiveAccount(Driver& title);
  /// As closing the window does; `Restart` alone is a kill.
  void CloseAndRestart(TimeSpan away = {});

private:
  void Dismiss();
};
