#pragma once
#include "engine/core/Enum.h"

// Worlds, stages and their waves. Tables and saves hold these members by name or by number: both stay as they are.

ENUM(E_WorldType, Normal, League, FarmingDungeon, Raid, Defence, NoDieBoss, Coin, Challenge, Dungeon)

ENUM(E_SpecialGameMode, PVP, Raid)

ENUM(E_RaidBattleStatus, Start = 1, GameOver, Clear)

ENUM(E_RoomType, Battle)

ENUM(E_RoomStartPosition, Center, Up, Down, Left, Right)

ENUM(E_Direction4, Up, Down, Left, Right)

ENUM(E_ExtraWaveConditionType, Always, CountUnder, Time)

ENUM(E_StagePenaltyType, MoveSpeed, Hp, TagCooltime, ReinforceEnemy, TagLock, ControlDirection4Only, DamageUp)

ENUM(E_PathGraphType, Default, Four, Large)
