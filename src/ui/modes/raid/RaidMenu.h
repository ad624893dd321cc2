#pragma once

class BattleUI;
class DataRaidRoom;

/// The ways to the raids.
struct RaidMenu {
  static void RegisterTypes();
  static void Wire(BattleUI& ui);
  /// Ends when the panel shows; at once for null.
  static Task<> ShowRaidPanel(Ref<DataRaidRoom> room);
};
