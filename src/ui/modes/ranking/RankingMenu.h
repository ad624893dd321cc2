#pragma once

class BattleUI;

/// The buttons of the stage ranking and of the ranking event.
struct RankingMenu {
  static void RegisterTypes();
  static void Wire(BattleUI& ui);
  /// Ends when its window has closed.
  static Task<> ShowStageRanking();
};
