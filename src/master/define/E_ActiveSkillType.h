#pragma once
#include "engine/core/Enum.h"

/// What active skills do: each kind has a player of its own in the battle. Tables and saves hold these members by name
/// or by number: both stay as they are.
ENUM(E_ActiveSkillType, Default, SummonPet, SummonSupporter, MovingShot, Maid, Army, Rogue, Guard, Whirlwind,
     JumpAttack, HoldMissile, HoldHeal, HoldChargeMissile, BackJump, RunToTarget, Passive, BlackHole, HealField, Heal)
