#pragma once
#include "engine/core/Enum.h"

// Missions, events, rankings and mail. Tables and saves hold these members by name or by number: both stay as they are.

/// A tally is no mission: it counts a deed from the player's first day on, for a quest that will ask for it.
ENUM(E_MissionCategory, Daily, Weekly, Challenge, Period, CreateTime, Quest, Tally)

ENUM(E_EventPassType, Ascend, MonsterKill, StageClear, Fusion, BossKill, BossDrop, UserLevel, StageTarget)

ENUM(E_EventPassRewardGoldType, Free, Ads, Pass, Pass2)

ENUM(E_Ranking, Stage, Defence, NoDieBoss, StageHard)

ENUM(E_RankType, TOP, RATE)

ENUM(E_MailType, Normal, Notice)

ENUM(E_MailStatus, Unread, Read)

ENUM(E_MailItemType, Coin = 1, Gem, Item, Equip, Hero, Stamina)
