#pragma once
#include "framework/master/MasterBase.h"

/// All items, currencies among them. Names and descriptions: "ItemName_" and "ItemDesc_" with the id.
struct ItemMaster : MasterBase<int32_t, ItemMaster> {
  int32_t id = 0;
  std::string ItemType;  ///< "BattleField": picked up in battle, shown without name and count.
  std::string Name;      ///< For designers.
  int32_t Grade = 0;
  std::string Icon;
  /// `E_ItemParamType`: what using it does; below 1 it can't be used. The inventory is sorted by it.
  int32_t ParamInt = 0;
  std::string Desc;
  int32_t HideInventory = 0;  ///< 1: not listed there.
  FIELDS(id, ItemType, Name, Grade, Icon, ParamInt, Desc, HideInventory)
};
