/*
 * Keeps one streak per attacker, with its target, its count and a marker from a pool. OveralAttack
 * records hits, and the frame subscription made by Start ages the streaks and moves their markers.
 * InitializeAsync must have finished before the first hit, because it creates the pool.
 */
#include "battle/character/effects/OverlapAttackManager.h"

#include "base/scene/PoolTransform.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/BattleTime.h"
#include "master/define/CharacterEnums.h"

OverlapAttackManager::OverlapAttackManager() = default;
OverlapAttackManager::~OverlapAttackManager() = default;

Task<> OverlapAttackManager::InitializeAsync(Ref<BattlePrefabCache> prefabs) {
  auto marker = co_await prefabs->GetOrLoadAsync("OverlapAttackMarker");
  _pool = New<PoolTransform>(&marker->Template());
}

void OverlapAttackManager::Start() {
  _dispose = EveryFrame().Subscribe([this] {
    for (auto& [attacker, streak] : _dic) streak->Process();
  });
}

void OverlapAttackManager::Clear() {
  // The markers go back to the pool before the streaks that know them are dropped.
  for (auto& [attacker, streak] : _dic) _pool->Return(streak->Marker);
  _dic.Clear();
}

void OverlapAttackManager::OveralAttack(int32_t attacker, const Handle<GoCharacterBase>& target, float clearTime) {
  auto& streak = _dic.Ensure(attacker);
  if (!streak) {
    streak = New<Streak>();
    streak->ClearTime = clearTime;
  }
  if (!streak->Marker) streak->Marker = _pool->Rent();
  // A change of target starts over: hits on A, A and B give counts of 1, 2 and 1.
  if (streak->Target != target) streak->Count = 0;
  streak->Target = target;
  streak->SinceHit = 0;
  ++streak->Count;
  streak->ShowMarker();
}

int32_t OverlapAttackManager::GetOverlapCount(int32_t attacker) const {
  auto streak = _dic.Find(attacker);
  return streak ? (*streak)->Count : 0;
}

bool OverlapAttackManager::CanOverlapAttack(int32_t attacker, const GoCharacterBase& character) const {
  auto streak = _dic.Find(attacker);
  return streak && (*streak)->Target == &character;
}

void OverlapAttackManager::Streak::Process() {
  // An ended streak is skipped; its marker was hidden in the frame that ended it and stays rented
  // for the next one.
  if (Count < 1) return;
  // The pause is measured in the time of the target's team, so it stretches when that team is
  // slowed.
  if (Target) SinceHit += BattleTime::GetDeltaTime(Target->MyTeam());
  if (!Target || Target->IsDie() || SinceHit > ClearTime) {
    Target = nullptr;
    Count = 0;
  }
  // Runs after the reset too, since a missing target is what hides the marker.
  ShowMarker();
}

void OverlapAttackManager::Streak::ShowMarker() const {
  if (!Marker) return;
  Marker->SetActive(Target && Target->IsActive());
  if (Target) Marker->SetPosition(Target->GetPosition(E_CharacterPosition::Center));
}
