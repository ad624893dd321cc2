#pragma once
#include "engine/core/Enum.h"

/// What research brings. Tables and saves hold these members by name or by number: both stay as they are.
ENUM(E_LabApplyType, UnlockAbility, UnlockSpecialAbility, Character)
