#pragma once
#include "framework/master/MasterBase.h"

/// All items, currencies among them. Names and descriptions: "ItemName_" and "ItemDesc_" with the id.
struct ItemMaster : MasterBase<int32_t, ItemMaster> {
  /// Item id; the shown name and description are the text keys "ItemName_" and "ItemDesc_" followed by it
  int32_t id = 0;
  /// Item kind; "BattleField" marks the pick-ups of the battle field, whose drop icon shows no name and count
  std::string ItemType;
  std::string Name;
  int32_t Grade = 0;
  std::string Icon;
  /// Use code: below 1 the item cannot be used from its detail window; 10 closes the window after use; the inventory
  /// orders items by it
  int32_t ParamInt = 0;
  std::string Desc;
  int32_t HideInventory = 0;  ///< 1: the item is not listed in the inventory
  FIELDS(id, ItemType, Name, Grade, Icon, ParamInt, Desc, HideInventory)
};
