#pragma once
#include "engine/core/Enum.h"

// Items. Tables and saves hold these members by name or by number: both stay as they are.

ENUM(E_ItemType, Equip, Item, Skill, Coin, Gem, Ruby, AscendPoint, Treasure, Stamina, Character, CoinStage, Pet,
     Mileage, UserExp, Energy, MonthlyFee, PayGem)

ENUM(E_ItemSubType, Icon, Ticket, Symbol, EventPoint, Event, Pass)

ENUM(E_ItemParamType, None, GoToShop = 10, SelectEquip = 100, SelectSkill)

ENUM(E_DailyTicketId, BuffCoin = 1, BuffExp)
