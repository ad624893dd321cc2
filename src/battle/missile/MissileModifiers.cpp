/*
 * Carries the skills of one missile through its flights. Begin gathers the records, starts a skill
 * for each and passes their bonuses to the damage; Tell then calls the running skills, and End
 * releases them and lays them aside for Start to use again. Each End raises a counter, by which a
 * Tell that is still running knows that its flight is over.
 */
#include "battle/missile/MissileModifiers.h"

#include <algorithm>

#include "battle/character/status/DamageParameter.h"
#include "battle/missile/skills/MissileSkillFactory.h"
#include "domain/data/attack/DataMissile.h"
#include "domain/data/attack/DataMissileSkill.h"

void MissileModifiers::Begin() {
  const int32_t addCritical = _missile.Data()->AddCritical();
  DamageParameter& damage = *_missile.DamageParam();
  // The damage may outlast the flight, so the list that it is given serves no other.
  _conditionProperties = nullptr;
  damage.SetConditionPropertyUp(nullptr);

  GatherRecords();
  for (auto& record : _records) {
    Start(record);
    if (record->MonsterDamageBonus()) damage.AddMonsterDamageBonus(record->MonsterDamageBonus());
  }
  // The missile's own critical bonus travels as a condition that always holds, beside those that
  // the skills add.
  if (addCritical > 0) {
    AddCondition(New<ConditionPropertyUp>(ConditionPropertyUp::E_Condition::Always, 0,
                                          ConditionPropertyUp::E_Property::Critical, addCritical));
  }
}

/// Records are shared with their owners; only those that another is merged into are copies.
void MissileModifiers::GatherRecords() {
  _records = _missile.Data()->SelfMissileSkills().Items();
  auto added = _missile.DamageParam()->MissileSkills;
  if (!added) return;
  for (auto& external : added.Items()) {
    auto same = std::ranges::find(_records, external->SkillType(), [](auto& record) { return record->SkillType(); });
    // An owner's record joins the missile's record of the same type if there is one and Merge
    // accepts it. Otherwise it is added and runs as a skill of its own.
    if (auto merged = same == _records.end() ? nullptr : (*same)->Copy(); merged && merged->Merge(external)) {
      *same = merged;
    } else {
      _records.push_back(external);
    }
  }
}

void MissileModifiers::Start(const Ref<DataMissileSkill>& record) {
  // Spares are matched by skill type, and each serves one record at a time: it leaves the spare
  // list here and returns in End.
  auto spare = std::ranges::find(_spare, record->SkillType(), [](auto& skill) { return skill->Data()->SkillType(); });
  if (spare == _spare.end()) {
    // The factory may have no skill for a record, which is then passed over and doesn't show up in
    // Records.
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
  // If a hook ends the flight and the list is filled again at once, its size alone wouldn't stop
  // the outer Tell; the changed counter does.
  ++_ends;
}

void MissileModifiers::AddCondition(Ref<ConditionPropertyUp> condition) {
  // The list is made and handed to the damage with the first condition, so a missile without any
  // leaves the damage with null.
  if (!_conditionProperties) {
    _conditionProperties = List<Ref<ConditionPropertyUp>>();
    _missile.DamageParam()->SetConditionPropertyUp(_conditionProperties);
  }
  _conditionProperties.Add(std::move(condition));
}

List<Ref<DataMissileSkill>> MissileModifiers::Records() const {
  List<Ref<DataMissileSkill>> records;
  for (auto& skill : _missileSkills) records.Add(skill->Data());
  return records;
}
