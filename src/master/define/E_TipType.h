#pragma once
#include "engine/core/Enum.h"

/// Occasions of the tips on loading screens. Tables and saves hold these members by name or by number: both stay
/// as they are.
ENUM(E_TipType, Common, Ascend, GameOver, GameClear, Raid, League, First, Boss)
