/*
 * Listens to fighters and lets a number rise from a pool for each blow or healing. Start makes one
 * pool per kind of text before it subscribes, as events may ask for one from then on. When a
 * number has finished rising, its copy goes back to its pool.
 */
#include "sample/hud/BattleNumbers.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "sample/battle/Arena.h"
#include "sample/hud/RisingNumber.h"

void BattleNumbers::Start() {
  for (auto& kind : {_damage, _critical, _healing}) _pools[kind.get()] = New<NodePool>(kind, &GetNode());
  Arena& arena = Arena::Current();
  // Heroes who entered before the subscription below would otherwise be missed.
  for (auto& hero : arena.Fighters(Side::Heroes)) Watch(hero);
  arena.OnFirstEnter().Subscribe(this, [this](Handle<Fighter> fighter) { Watch(fighter); });
}

/// Of blows only those that monsters take: how the heroes fare, their bars tell.
void BattleNumbers::Watch(Handle<Fighter> fighter) {
  if (fighter->GetSide() == Side::Heroes) {
    fighter->OnHeal().Subscribe(this,
                                [=, this](int32_t amount) { Show(_healing, "+{0:N0}", amount, fighter->Head()); });
    return;
  }
  fighter->OnHurt().Subscribe(this, [=, this](const Blow& blow) {
    Show(blow.IsCritical ? _critical : _damage, blow.IsCritical ? "{0:N0}!" : "{0:N0}", blow.Damage, fighter->Head());
  });
}

void BattleNumbers::Show(const Handle<Node>& kind, const char* format, int32_t number, Vec3 place) {
  constexpr float scatter = 0.5f;
  // The key is the template itself, so the kind must be one of the three that Start made pools
  // for.
  auto pool = _pools.at(kind.get());
  Handle<Node> copy = pool->Rent();
  copy->SetAsLastSibling();
  // Numbers that come in quick succession would otherwise cover each other.
  place.x += Random::Shared().Range(-scatter, scatter);
  copy->Get<RisingNumber>()->Show(Format(format, number), place).OnEnd([=] { pool->Return(copy); });
}
