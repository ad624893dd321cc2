/*
 * Copies a health bar for the fighters already in the arena, then for those its first-enter event
 * reports.
 */
#include "sample/hud/HealthBars.h"

#include "sample/battle/Arena.h"
#include "sample/hud/HealthBar.h"

void HealthBars::Start() {
  Arena& arena = Arena::Current();
  for (Side side : {Side::Heroes, Side::Monsters}) {
    for (auto& fighter : arena.Fighters(side)) Give(fighter);
  }
  arena.OnFirstEnter().Subscribe(this, [this](Handle<Fighter> fighter) { Give(fighter); });
}

void HealthBars::Give(Handle<Fighter> fighter) {
  // Whoever isn't a hero gets the monster bar.
  auto& original = fighter->GetSide() == Side::Heroes ? _heroBar : _monsterBar;
  original->CopyTo(GetNode())->Get<HealthBar>()->Follow(fighter);
}
