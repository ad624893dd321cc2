#pragma once
#include "ui/kit/dialogs/SelectButtonPopup.h"

class BattleUI;
class UserChallengeModel;
enum class E_Contents : int32_t;

/// The ways into the modes behind the dungeon button. Each ends when its panel has closed; a battle chosen there is on
/// its way by then.
struct DungeonMenu {
  static void RegisterTypes();
  static void Wire(BattleUI& ui);

  /// The modes that are open, marked where the player can pay for a battle.
  static List<SelectButtonEntity> GetDungeonSelectButtonList();

  /// One of those below.
  static Task<> Show(E_Contents mode);
  static Task<> ShowFarmingDungeon();
  static Task<> ShowDungeon(int32_t groupKey);
  static Task<> ShowDefenceDungeon();
  static Task<> ShowNoDieDungeonDungeon();
  static Task<> ShowChallengeTower(Ref<UserChallengeModel> data);
  static Task<> ShowChallengeTowerOf(int32_t key);
};
