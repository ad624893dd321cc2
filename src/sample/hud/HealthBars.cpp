#include "sample/hud/HealthBars.h"

#include "sample/battle/Arena.h"
#include "sample/hud/HealthBar.h"

void HealthBars::Start() {
  _pools[int(Side::Heroes)] = New<NodePool>(_heroBar, &GetNode());
  _pools[int(Side::Monsters)] = New<NodePool>(_monsterBar, &GetNode());
  Arena& arena = Arena::Current();
  for (Side side : {Side::Heroes, Side::Monsters}) {
    for (auto& fighter : arena.Fighters(side)) Give(fighter);
  }
  arena.OnEnter().Subscribe(this, [this](Handle<Fighter> fighter) { Give(fighter); });
}

void HealthBars::Give(Handle<Fighter> fighter) {
  auto pool = _pools[int(fighter->GetSide())];
  Handle<Node> bar = pool->Rent();
  bar->Get<HealthBar>()->OnEnd().SubscribeOnce(this, [pool, bar] { pool->Return(bar); });
  bar->Get<HealthBar>()->Follow(fighter);
}
