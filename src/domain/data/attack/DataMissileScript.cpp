#include "domain/data/attack/DataMissileScript.h"

#include "master/attack/MissileScriptMaster.h"

Ref<DataMissileScript> DataMissileScript::Extension::CreateCustom(Ref<DataMissile> missile) {
  auto pattern = New<MissileScriptMaster>();
  pattern->ShotCount = 1;
  auto script = New<DataMissileScript>();
  script->AddPattern(pattern, std::move(missile));
  return script;
}

DataMissileScript::DataMissileScript(std::string id) : _id(std::move(id)) {
  for (auto& row : MissileScriptMaster::By<&MissileScriptMaster::Key>(_id)) {
    AddPattern(row, TryGetMissile(row->MissileId));
  }
  _isValid = !_scripts.empty();
}

void DataMissileScript::AddPattern(Ref<MissileScriptMaster> pattern, Ref<DataMissile> missile) {
  auto entry = New<DataEntity>();
  entry->ScriptMaster = std::move(pattern);
  entry->DataMissile = std::move(missile);
  _scripts.Add(std::move(entry));
}

Ref<DataMissile> DataMissileScript::TryGetMissile(const std::string& id) {
  auto row = id.empty() ? nullptr : MissileMaster::Get(id);
  return row ? New<DataMissile>(row) : nullptr;
}

template <class Change>
void DataMissileScript::ForEachMissile(Change change) {
  for (auto& entry : _scripts) {
    if (entry->DataMissile) change(*entry->DataMissile);
  }
}

void DataMissileScript::SetAttackType(DataMissile::E_AttackType type) {
  ForEachMissile([&](DataMissile& missile) { missile.SetAttackType(type); });
}

void DataMissileScript::SetCustomAttackRate(float rate) {
  ForEachMissile([&](DataMissile& missile) { missile.SetCustomAttackRate(rate); });
}

void DataMissileScript::ApplyMissileSkills(const List<Ref<DataMissileSkill>>& skills) {
  ForEachMissile([&](DataMissile& missile) { missile.ApplyMissileSkills(skills); });
}

void DataMissileScript::ApplyMonsterDamageBonus(const List<Ref<DataMonsterDamageBonus>>& bonuses) {
  ForEachMissile([&](DataMissile& missile) { missile.ApplyMonsterBonus(bonuses); });
}

void DataMissileScript::SetKnockback(int32_t power) {
  ForEachMissile([&](DataMissile& missile) { missile.SetKnockback(power); });
}

void DataMissileScript::SetInheritMissile(const Ref<DataMissile>& missile) {
  for (auto& entry : _scripts) {
    if (!entry->DataMissile) entry->DataMissile = missile;
  }
}
