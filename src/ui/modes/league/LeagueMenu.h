#pragma once

class BattleUI;

/// The league's tab, and the bar of its battles.
struct LeagueMenu {
  static void RegisterTypes();
  static void Wire(BattleUI& ui);
};
