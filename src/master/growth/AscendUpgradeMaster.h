#pragma once
#include "framework/master/MasterBase.h"

/// Upgrades bought with ascension points; their value is `Param1` times the level.
struct AscendUpgradeMaster : MasterBase<int32_t, AscendUpgradeMaster> {
  int32_t id = 0;  ///< Upgrade id
  /// Name of an E_AscendUpgradeType: `AttackNormal`, `AttackSkill`, `CriticalDamage`, `Hp`, `RecoveryHp`, `Coin`,
  /// `OfflineCoin`, `MaxLevelEquip`, `CharacterExp`, `MaxLevelCharacter`; the shown name is the text key "Ascend"
  /// followed by it
  std::string Type;
  std::string Name;
  int32_t Order = 0;
  std::string Icon;
  /// Value per level: the upgrade's value is `Param1` × level; for `MaxLevelEquip` and `MaxLevelCharacter` a number
  /// of levels shown as "+" and the number, for the other types thousandths shown as a whole percentage
  int32_t Param1 = 0;
  int32_t Param2 = 0;
  std::string Desc;
  int32_t MaxLevel = 0;
  int32_t PayGroupId = 0;  ///< Pay group; its level n + 1 is the price of level n + 1
  FIELDS(id, Type, Name, Order, Icon, Param1, Param2, Desc, MaxLevel, PayGroupId)
};
