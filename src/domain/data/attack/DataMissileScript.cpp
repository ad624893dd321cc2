/*
 * Builds the list of shot patterns of an attack, either from the rows of a key or from one
 * projectile handed in. Both ways go through AddPattern, which ties a pattern to its projectile.
 */
#include "domain/data/attack/DataMissileScript.h"

#include "master/attack/MissileScriptMaster.h"

Ref<DataMissileScript> DataMissileScript::Extension::CreateCustom(Ref<DataMissile> missile) {
  // A new row rather than one from the table, so filling it in leaves other scripts alone.
  auto pattern = New<MissileScriptMaster>();
  pattern->ShotCount = 1;
  auto script = New<DataMissileScript>();
  script->AddPattern(pattern, std::move(missile));
  return script;
}

DataMissileScript::DataMissileScript(std::string id, int32_t knockback) : _id(std::move(id)) {
  for (auto& row : MissileScriptMaster::By<&MissileScriptMaster::Key>(_id)) {
    // A pattern whose projectile is not found still gets its entry, so the script stays valid.
    AddPattern(row, TryGetMissile(row->MissileId, knockback));
  }
  _isValid = !_scripts.empty();
}

void DataMissileScript::AddPattern(Ref<MissileScriptMaster> pattern, Ref<DataMissile> missile) {
  auto entry = New<DataEntity>();
  entry->ScriptMaster = std::move(pattern);
  entry->DataMissile = std::move(missile);
  _scripts.Add(std::move(entry));
}

Ref<DataMissile> DataMissileScript::TryGetMissile(const std::string& id, int32_t knockback) {
  auto row = id.empty() ? nullptr : MissileMaster::Get(id);
  return row ? New<DataMissile>(row, knockback) : nullptr;
}
