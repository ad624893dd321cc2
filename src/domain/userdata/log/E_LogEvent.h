#pragma once
#include "engine/core/Enum.h"

/// What the user log records: gains and incidents from 1, battles from 100, spending from 200. Stored logs hold the
/// numbers, so they never change.
ENUM(E_LogEvent, GameClear = 1, GameOver, UserLevel, DefenceResult, NoDieBossResult, ReturnRuby, ReturnRubyMain, Fusion,
     FusionDrop, FarmingDungeon, FarmingDungeonFast, Patrol, PatrolFast, MonthlyFee, MonthlyFeeStart, RaidClear,
     RankEvent, Coupon, ShopMileage, ShopPurchase, ShopPurchasePending, ShopReward, Gacha, LeagueResult, LeagueUp,
     AscendReward, Ascend, Quest, Review, ChestLevel, EventPass, Gift, Mission, OfflineReward, Login,
     ShopPurchaseBefore, LogSaveFailRestore, BestStage, AnotherDeviceLogin, SaveByManual, FusionGradeError, DailyReset,
     RefillFirst, DefenceDungeonFast, BestStageStatus, AscendUpgradeReset, DungeonResult, DungeonResultFast,
     SkillAwaken, SelectSkillByTicket, SelectEquipByTicket, SkillLevelReset, ShopPayGem, ShopSpecial, KickByAdmin,
     PurchaseInit, PurchaseInitFail, PurchaseStart, PurchaseSuccess, PurchaseFail, PurchaseConnect,
     PurchaseConnectError, AscendError, ExecuteDoctor, BuffAdsActive, BuffAdsLevelup, ExchangeItem, EquipRuneSell,
     EquipRuneAddSlot, EquipSell, BattleGiveUp = 100, BattleStart, BattleStartBreak, BattleStartSpecial, PvpStart,
     RaidStart, RaidFail, RefreshShopTimeSale, PvpEnd, UseBoost = 200, UseTicket, UseRune, UseFastDungeon,
     UseAscendShop, UseCharacterGrowLevel, UseLab, UseEquipRubyUpgrade, UseBattleContinue, UseCharacterAppearance,
     UseVarkelPointReset, UseVarkelPoint, UseRandomSkillReroll, UseSpecialSkillReroll, UseRecoveryEnergy, UseChangeNick,
     UseBattleAccel, UseRubyReset, UseRecovery, UseVarkelAbility, UseEquipRenewal, UseSkillLevelUp,
     UseSelectEquipTicket, UseSelectSkillTicket, UseSpecialShop, UseMileageShop, UsePay, UseEquipLevelUp, UseExchange,
     UseExchangeAscendPoint, UseAscendStatus, UseRuneMythic, UseEquipRuneLevelUp, UseRuneAbyss)
