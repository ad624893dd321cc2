#pragma once
#include <string>

#include "domain/data/attack/DataMissile.h"

struct MissileScriptMaster;

/// What an attack fires: shot patterns in their order, each with a projectile of its own, so that what is set on one
/// script never reaches another.
class DataMissileScript : public Object {
public:
  struct DataEntity : Object {
    E_MissileShootPos ShootPos = E_MissileShootPos::Center;
    Ref<MissileScriptMaster> ScriptMaster;
    Ref<::DataMissile> DataMissile;  ///< Null where the pattern names none.
  };

  struct Extension {
    /// One shot of this projectile, with a pattern of its own that the caller may fill in.
    static Ref<DataMissileScript> CreateCustom(Ref<DataMissile> missile);
  };

  DataMissileScript() = default;
  explicit DataMissileScript(std::string id);

  const std::string& Id() const { return _id; }
  /// False for a key without rows.
  bool IsValid() const { return _isValid; }
  const List<Ref<DataEntity>>& Scripts() const { return _scripts; }

  /// Null where the key is empty or has no row.
  static Ref<DataMissile> TryGetMissile(const std::string& id);

  // These reach the projectile of every pattern.
  void SetAttackType(DataMissile::E_AttackType type);
  void SetCustomAttackRate(float rate);
  void ApplyMissileSkills(const List<Ref<DataMissileSkill>>& skills);
  void ApplyMonsterDamageBonus(const List<Ref<DataMonsterDamageBonus>>& bonuses);
  void SetKnockback(int32_t power);
  /// Patterns without a projectile fire this one.
  void SetInheritMissile(const Ref<DataMissile>& missile);

private:
  void AddPattern(Ref<MissileScriptMaster> pattern, Ref<DataMissile> missile);
  template <class Change>
  void ForEachMissile(Change change);

  std::string _id;
  List<Ref<DataEntity>> _scripts;
  bool _isValid = true;
};
