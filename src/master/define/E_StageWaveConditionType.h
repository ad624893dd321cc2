#pragma once
#include "engine/core/Enum.h"

/// When a wave of a stage begins. Tables and saves hold these members by name or by number: both stay as they are.
ENUM(E_StageWaveConditionType, Always, CountUnder, TimeOver, NotClearGroup, NotStartGroup, StartGroup, ClearGroup,
     KillOver, KillUnder)
