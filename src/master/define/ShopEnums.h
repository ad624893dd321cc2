#pragma once
#include "engine/core/Enum.h"

// Shop and prices. Tables and saves hold these members by name or by number: both stay as they are.

ENUM(E_PayType, Gem, Coin, CoinStage, Item, Ads, Purchase, AscendPoint, Ruby, Mileage, VarkelPoint, PayGem, Free,
     Energy)

ENUM(E_ShopItemType, TimeSale, EquipPack, PayEquipPack, SkillPack, PickupSkillPack, Gem, Coin, Limited, Package,
     Character, Pass, Mileage, MonthlyFee, Step, PayGemShop, SpecialShop, MistrelShop, PaySkillPack, TradeShop)

ENUM(E_ShopPanelType, Invalid, ShopPackageMaster, ShopGachaMaster, ShopChargeMaster)

ENUM(E_LimitShopConditionType, Account, Day, Week, Month)

ENUM(E_RecoveryBuyType, Invalid, Gem, AD)

ENUM(E_AdCount, FarmingDungeon = 1, DefenceDungeon, DugeonStart = 1000)
