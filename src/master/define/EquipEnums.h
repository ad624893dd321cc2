#pragma once
#include "engine/core/Enum.h"

// Equipment. Tables and saves hold these members by name or by number: both stay as they are.

ENUM(E_EquipType, Weapon, Helmet, Armor, Boots, Ring, Necklace, Rune)

ENUM(E_EquipSlot, Weapon, Helmet, Armor, Boots, Ring, Necklace, MaxSlot, Rune)

ENUM(E_WeaponType, Default, Sword, Dagger, Axe, Hammer, Bow, Staff)
