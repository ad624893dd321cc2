#pragma once
#include "engine/core/Enum.h"

// Items and equipment. Tables and saves hold these members by name or by number: both stay as they are.

ENUM(E_ItemType, Equip, Item, Skill, Coin, Gem, Ruby, AscendPoint, Treasure, Stamina, Character, CoinStage, Pet,
     Mileage, UserExp, Energy, MonthlyFee, PayGem)

ENUM(E_ItemSubType, Icon, Ticket, Symbol, EventPoint, Event, Pass)

ENUM(E_ItemParamType, None, GoToShop = 10, SelectEquip = 100, SelectSkill)

ENUM(E_EquipType, Weapon, Helmet, Armor, Boots, Ring, Necklace, Rune)

ENUM(E_EquipSlot, Weapon, Helmet, Armor, Boots, Ring, Necklace, MaxSlot, Rune)

ENUM(E_WeaponType, Default, Sword, Dagger, Axe, Hammer, Bow, Staff)

ENUM(E_DailyTicketId, BuffCoin = 1, BuffExp)
