/*
 * Holds two compile-time lists of names, one for layers and one for tags, joining plain literals
 * with the constants that code uses from `Const`. Checks can so compare content with the same
 * names that code uses.
 */
#pragma once
#include <array>

#include "master/define/Const.h"

/// All layers and tags that content may name. The build refuses any other.
namespace SceneNames {
// Size and element type are deduced from the entries. The literals decay to `const char*`, so each
// constant must do so too: a `std::string_view` among them would not compile.
inline constexpr std::array Layers{"Default",
                                   "Wall",
                                   "Obstacle",
                                   "Unwalkable",
                                   "PickingGround",
                                   "UICharacter",
                                   Const::LAYER_PlayerGhost,
                                   Const::LAYER_Player,
                                   Const::LAYER_PlayerFlying,
                                   Const::LAYER_Enemy,
                                   Const::LAYER_EnemyNoShadow,
                                   Const::LAYER_EnemyFlying,
                                   Const::LAYER_EnemyFixed,
                                   Const::LAYER_EnemyWalkOnTheWater,
                                   Const::LAYER_Missile,
                                   "MissileRemover",
                                   Const::LAYER_Neutral,
                                   Const::LAYER_Pet,
                                   Const::LAYER_PetFlying,
                                   Const::LAYER_Supporter};

// Tags are apart from layers even where a word occurs in both, such as "Wall"; a new name must go
// into the list it is used for.
inline constexpr std::array Tags{"MainCamera",       Const::TAG_Missile, Const::TAG_Player,   Const::TAG_Enemy,
                                 Const::TAG_Neutral, Const::TAG_Wall,    Const::TAG_Obstacle, Const::TAG_Water,
                                 Const::TAG_Trap,    Const::TAG_Pet,     Const::TAG_Supporter};
}  // namespace SceneNames
