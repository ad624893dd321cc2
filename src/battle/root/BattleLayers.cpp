#include "battle/root/BattleLayers.h"

#include "engine/physics/Physics.h"
#include "master/define/Const.h"
#include "master/define/SceneNames.h"

namespace {
/// Each layer of one mask with each of the other.
void SetMeeting(uint32_t some, uint32_t others, bool meets) {
  for (int32_t one = 0; one < 32; ++one) {
    for (int32_t other = 0; other < 32; ++other) {
      if ((some >> one & 1) && (others >> other & 1)) Physics::SetMeeting(one, other, meets);
    }
  }
}
}  // namespace

void BattleLayers::SetMeetings() {
  auto layer = [](const char* name) { return Layers::Mask({name}); };
  uint32_t all = 0;
  for (const char* name : SceneNames::Layers) all |= layer(name);
  SetMeeting(all, all, false);

  const uint32_t removers = layer("MissileRemover");
  const uint32_t missiles = layer(Const::LAYER_Missile) | removers, supporters = layer(Const::LAYER_Supporter);
  const uint32_t neutrals = layer(Const::LAYER_Neutral), waders = layer(Const::LAYER_EnemyWalkOnTheWater);
  const uint32_t flyingEnemies = layer(Const::LAYER_EnemyFlying);
  const uint32_t groundEnemies = Layers::Mask({Const::LAYER_Enemy, Const::LAYER_EnemyNoShadow}) | waders;
  const uint32_t enemies = groundEnemies | flyingEnemies | layer(Const::LAYER_EnemyFixed);
  const uint32_t allies = Layers::Mask({Const::LAYER_Player, Const::LAYER_PlayerFlying}) | supporters;
  const uint32_t fighters = allies | enemies | neutrals;
  const uint32_t bystanders = Layers::Mask({Const::LAYER_PlayerGhost, Const::LAYER_Pet, Const::LAYER_PetFlying});
  const uint32_t flyers = Layers::Mask({Const::LAYER_PlayerFlying, Const::LAYER_PetFlying}) | flyingEnemies;
  const uint32_t walkers = (fighters | bystanders) & ~flyers;

  // The stage: walls stop all, obstacles what doesn't fly, water and pits those who need ground under their feet.
  SetMeeting(layer("Default") | layer("Wall"), fighters | bystanders | missiles, true);
  SetMeeting(layer("Obstacle"), walkers | missiles, true);
  SetMeeting(layer("Unwalkable"), walkers & ~waders, true);

  // Sides block and hurt each other; within a side, only those who would stand in one heap otherwise.
  SetMeeting(missiles, fighters, true);
  SetMeeting(removers, missiles, true);
  SetMeeting(allies, enemies, true);
  SetMeeting(neutrals, fighters, true);
  SetMeeting(groundEnemies, groundEnemies, true);
  SetMeeting(flyingEnemies, flyingEnemies, true);
  SetMeeting(supporters, supporters, true);
}
