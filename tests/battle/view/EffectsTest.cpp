/*
 * Checks the effects named in the missile and time effect tables against the time they are given.
 * Each length is worked out from the prefab's settings, so nothing has to be played.
 */
#include "domain/Player.h"
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/render/components/ParticleSystem.h"
#include "engine/scene/Prefab.h"
#include "master/attack/MissileMaster.h"
#include "master/attack/TimeEffectMaster.h"

namespace {
/// How long the effect has something to show.
float SecondsOfEffect(const std::string& name) {
  Node& effect = Prefab::Load("Prefab/Effect/" + name)->Template();
  // A looping clip never ends, whatever the particles do. The length of any other clip is not
  // counted.
  if (auto clip = effect.Get<AnimationClipPlayer>(); clip && clip->Clip()->IsLoop()) return INFINITY;
  float seconds = 0;
  for (auto& system : effect.GetAllBelow<ParticleSystem>()) {
    // The last particle may be born as the emission ends and live longest: 0.2 + 1 + 0.5 gives 1.7
    // s, which fits into 2 but not into 1.
    seconds = std::max(seconds, system->Looping ? INFINITY : system->Delay + system->Duration + system->Lifetime.Max);
  }
  return seconds;
}
}  // namespace

// Pools take an effect back after a fixed time, whatever it still shows.
TEST(Effects, ThoseOfAMomentEndInTimeAndThoseOfAStateGoOn) {
  Player player;
  auto expectOverWithin = [](float seconds, const std::string& name) {
    if (!name.empty()) EXPECT_LE(SecondsOfEffect(name), seconds) << name;
  };
  for (auto& row : MissileMaster::GetList()) {
    for (auto& name : {row->HitEffect, row->ObstacleCollisionEffect}) expectOverWithin(1, name);
    for (auto& name : {row->CreateEffect, row->DestroyEffect}) expectOverWithin(2, name);
  }
  for (auto& row : TimeEffectMaster::GetList()) {
    for (auto& name : {row->CreateEffect, row->DestroyEffect, row->CustomEffect}) expectOverWithin(2, name);
    if (!row->AttachEffect.empty()) EXPECT_EQ(SecondsOfEffect(row->AttachEffect), INFINITY) << row->AttachEffect;
  }
}
