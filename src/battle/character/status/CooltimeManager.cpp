/*
 * Counts up the seconds in each skill's entry every frame, and calls a skill ready once the count
 * reaches the length that the status gives at that moment. Use sets the count back to 0, and
 * reductions push it forward. Initialize has to come first, since it stores the status that
 * lengths are asked of.
 */
#include "battle/character/status/CooltimeManager.h"

#include <algorithm>

#include "battle/character/status/CharacterStatusHero.h"
#include "battle/root/BattleTime.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/FrameLoop.h"

void CooltimeManager::Cooltime::Reduce(float time) {
  if (!CanReduce) return;
  // The cap covers all savings since the last use. With a Target of 10 and a ReduceMax of 30, 3
  // seconds may be saved; after 2 of them, a reduction of 5 still gives 1.
  if (ReduceMax > 0) time = std::min(time, Target * float(ReduceMax) * 0.01f - ReduceSum);
  Current += time;
  ReduceSum += time;
}

void CooltimeManager::Initialize(E_Team team, const Skills& skills, Ref<CharacterStatusHero> status) {
  _status = std::move(status);
  _myTeam = team;
  _list = {};
  UpdateSkills(skills);
  _dispose = EveryFrame().Subscribe(_status->Parent().get(), [this] {
    for (auto& entry : _list.Items()) entry->Current += BattleTime::GetDeltaTime(_myTeam);
  });
}

void CooltimeManager::UpdateSkills(const Skills& skills) {
  constexpr int32_t neverReduced = 1;
  for (auto& skill : skills) {
    // Known skills keep their entry, so an update in the middle of a cool-down doesn't make them
    // ready.
    if (!skill || Get(skill->Id())) continue;
    auto entry = New<Cooltime>();
    entry->Key = skill->Id();
    entry->Current = entry->Target = skill->Master()->Cooltime;
    entry->ReduceMax = skill->Master()->ReduceCooltimeOption;
    entry->CanReduce = entry->ReduceMax != neverReduced;
    entry->Category = skill->Category();
    _list.Add(entry);
  }
}

void CooltimeManager::CopyData(const CooltimeManager& other) {
  // Own entries for the same skills go first, or the list would hold two with one key and Get
  // could find the wrong one.
  _list.RemoveIf([&](const Ref<Cooltime>& own) { return bool(other.Get(own->Key)); });
  _list.AddRange(other._list);
}

Ref<CooltimeManager::Cooltime> CooltimeManager::Get(int32_t id) const {
  return _list.Find([id](const Ref<Cooltime>& entry) { return entry->Key == id; });
}

float CooltimeManager::LengthOf(const Cooltime& entry) const {
  return _status->GetCooltime(entry.Category, entry.Key, entry.Target);
}

bool CooltimeManager::IsSkillReady(int32_t id) const {
  auto entry = Get(id);
  return !entry || entry->Current >= LengthOf(*entry);
}

float CooltimeManager::GetRate(int32_t id) const {
  auto entry = Get(id);
  if (!entry) return 0;
  float length = LengthOf(*entry);
  // A length of 0 counts as ready, which also avoids dividing by it.
  return length > 0 ? std::clamp(entry->Current / length, 0.0f, 1.0f) : 1;
}

float CooltimeManager::GetCurrent(int32_t id) const {
  auto entry = Get(id);
  return entry ? entry->Current : 0;
}

float CooltimeManager::GetRemainTime(int32_t id) const {
  auto entry = Get(id);
  return entry ? std::max(0.0f, LengthOf(*entry) - entry->Current) : 0;
}

void CooltimeManager::Use(int32_t id) {
  if (auto entry = Get(id)) entry->Use();
}

void CooltimeManager::ReduceCoolTime(float time) {
  for (auto& entry : _list) entry->Reduce(time);
}

void CooltimeManager::ReduceCoolTimeByPercent(float rate) {
  for (auto& entry : _list) entry->ReduceByPercent(rate);
}

void CooltimeManager::Clear() {
  for (auto& entry : _list) {
    entry->Current = entry->Target;
    entry->ReduceSum = 0;
  }
}
