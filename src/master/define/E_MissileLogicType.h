#pragma once
#include "engine/core/Enum.h"

/// How missiles fly: each way has a class of its own in the battle. Tables and saves hold these members by name or by
/// number: both stay as they are.
ENUM(E_MissileLogicType, Linear, Parabola, DirectSelf, DirectTarget, Lazer)
