#pragma once
#include "engine/core/Enum.h"

/// What lies on the field for the hero to pick up. Tables and saves hold these members by name or by number: both stay
/// as they are.
ENUM(E_BattleFieldDropType, Heal, Boom, Magnet, BigCoin, Freeze, Mana, Item, Thunder, Star, Treasure)
