#include "sample/hud/BattleNumbers.h"

#include "engine/core/Format.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "sample/battle/Arena.h"
#include "sample/hud/RisingNumber.h"

void BattleNumbers::Start() {
  for (auto& kind : {_damage, _critical, _healing}) _pools[kind.get()] = New<NodePool>(kind, &GetNode());
  Arena& arena = Arena::Current();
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
  fighter->OnHurt().Subscribe(this,
                              [=, this, tally = Tally()](const Blow& blow) mutable { Count(blow, *fighter, tally); });
}

void BattleNumbers::Count(const Blow& blow, const Fighter& monster, Tally& tally) {
  tally.Damage += blow.Damage;
  tally.IsCritical |= blow.IsCritical;
  if (monster.IsAlive() && Time::Now() < tally.Again) return;
  Show(tally.IsCritical ? _critical : _damage, tally.IsCritical ? "{0:N0}!" : "{0:N0}", tally.Damage, monster.Head());
  tally = {.Again = Time::Now() + _pause};
}

void BattleNumbers::Show(const Handle<Node>& kind, const char* format, int32_t number, Vec3 place) {
  constexpr float scatter = 0.8f;
  auto pool = _pools.at(kind.get());
  Handle<Node> copy = pool->Rent();
  copy->SetAsLastSibling();
  place.x += Random::Shared().Range(-scatter, scatter);
  copy->Get<RisingNumber>()->Show(Format(format, number), place).OnEnd([=] { pool->Return(copy); });
}
