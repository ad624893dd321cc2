#include "battle/missile/MissileModifiers.h"

#include <algorithm>

#include "battle/character/status/DamageParameter.h"
#include "battle/missile/skills/MissileSkillFactory.h"
#include "domain/data/attack/DataMissile.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "domain/data/character/DataMonsterDamageBonus.h"

void MissileModifiers::Begin() {
  const DataMissile& data = *_missile.Data();
  DamageParameter& damage = *_missile.GetBaseDamageParameter();
  // The damage may outlast the flight, so the lists that it is given serve no other.
  _conditionProperties = nullptr;
  damage.SetConditionPropertyUp(nullptr);
  List<Ref<DataMonsterDamageBonus>> bonuses = nullptr;

  GatherRecords();
  for (auto& record : _records) {
    Start(record);
    if (!record->MonsterDamageBonus()) continue;
    if (!bonuses) bonuses = List<Ref<DataMonsterDamageBonus>>();
    bonuses.Add(record->MonsterDamageBonus());
  }
  if (data.AddCritical() > 0) {
    AddCondition(New<ConditionPropertyUp>(ConditionPropertyUp::E_Condition::Always, 0,
                                          ConditionPropertyUp::E_Property::Critical, data.AddCritical()));
  }
  if (bonuses) bonuses.AddRange(data.DamageBonusListFromExternal());
  damage.SetMonsterDamageBonus(bonuses ? bonuses : data.DamageBonusListFromExternal());
}

/// Records are shared with their owners; only those that another is merged into are copies.
void MissileModifiers::GatherRecords() {
  const DataMissile& data = *_missile.Data();
  _records = data.SelfMissileSkills().Items();
  if (!data.DataMissileSkillsFromExternal()) return;
  for (auto& external : data.DataMissileSkillsFromExternal().Items()) {
    auto same = std::ranges::find(_records, external->SkillType(), [](auto& record) { return record->SkillType(); });
    if (auto merged = same == _records.end() ? nullptr : (*same)->Copy(); merged && merged->Merge(external)) {
      *same = merged;
    } else {
      _records.push_back(external);
    }
  }
}

void MissileModifiers::Start(const Ref<DataMissileSkill>& record) {
  auto spare = std::ranges::find(_spare, record->SkillType(), [](auto& skill) { return skill->Data()->SkillType(); });
  if (spare == _spare.end()) {
    if (auto skill = MissileSkillFactory::Get(_missile, record)) _missileSkills.push_back(std::move(skill));
    return;
  }
  _missileSkills.push_back(std::move(*spare));
  _spare.erase(spare);
  _missileSkills.back()->Initialize(_missile, record);
}

void MissileModifiers::End() {
  Tell([](MissileSkillBase& skill) { skill.ReleaseFlight(); });
  std::ranges::move(_missileSkills, std::back_inserter(_spare));
  _missileSkills.clear();
  ++_ends;
}

void MissileModifiers::AddCondition(Ref<ConditionPropertyUp> condition) {
  if (!_conditionProperties) {
    _conditionProperties = List<Ref<ConditionPropertyUp>>();
    _missile.GetBaseDamageParameter()->SetConditionPropertyUp(_conditionProperties);
  }
  _conditionProperties.Add(std::move(condition));
}

List<Ref<DataMissileSkill>> MissileModifiers::Records() const {
  List<Ref<DataMissileSkill>> records;
  for (auto& skill : _missileSkills) records.Add(skill->Data());
  return records;
}
