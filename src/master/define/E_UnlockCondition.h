#pragma once
#include "engine/core/Enum.h"

/// From when on an ability is offered. Tables and saves hold these members by name or by number: both stay as they are.
ENUM(E_UnlockCondition, UserLevel, StageClear, WorldClear, AbilityMaxLevel, HasSkill, AscendBestWorld, AscendCount)
