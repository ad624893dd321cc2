#pragma once
#include <functional>

#include "app/flow/BattleGame.h"
#include "battle/root/BattleManager.h"
#include "domain/data/league/LeagueRecords.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "ui/Purse.h"
#include "ui/main/BattleUI.h"

enum class E_Mission : int32_t;
enum class E_WorldType : int32_t;

/// The real game of a late player, with the ways into the modes and out of their battles.
class ModeGame : public BattleGame, public Purse {
public:
  explicit ModeGame(std::string server = "", std::string nick = "Tester");

  /// And no refill is due today.
  static void SetTickets(int32_t itemId, int64_t count);
  static int32_t Points(E_RecoveryType type);
  /// What the stored missions of a kind have counted together.
  static int32_t Counted(E_Mission kind);
  static bool IsIn(E_WorldType mode) {
    return IsOn([=](auto& world) { return world.WorldType() == mode; });
  }

  /// By the dungeon button.
  void OpenMode(const std::string& titleKey);
  /// By the last button before a battle, until that runs.
  void Enter(E_WorldType mode, const std::string& button = "enter");
  /// Through stories, rewards and messages.
  void Calm();
  /// Lets the battle that is on its way run to its end, until this panel shows on the idle stage.
  void FightOut(E_WorldType mode, const std::string& panel);
  /// By the pause window, in a battle that runs; the advice that follows is sent away.
  void GiveUp();
  /// Starts the app anew without any warning, and waits for the free idle stage.
  void Kill();
  void CreateRaid();
  /// The cards are counted from 0.
  void FightInRaid(const std::string& card);
};
