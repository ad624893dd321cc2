#pragma once
#include <string>

#include "domain/data/attack/DataMissile.h"
#include "master/define/AttackEnums.h"

struct MissileScriptMaster;

/// What an attack fires: shot patterns in their order, each with its projectile. Any number of shots may read it at
/// once, so nothing is changed on it; what differs from shot to shot travels with the damage.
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
  /// `knockback` is the power of the weapon that fires it.
  explicit DataMissileScript(std::string id, int32_t knockback = 0);

  const std::string& Id() const { return _id; }
  /// False for a key without rows.
  bool IsValid() const { return _isValid; }
  const List<Ref<DataEntity>>& Scripts() const { return _scripts; }

  /// Null where the key is empty or has no row.
  static Ref<DataMissile> TryGetMissile(const std::string& id, int32_t knockback = 0);

private:
  void AddPattern(Ref<MissileScriptMaster> pattern, Ref<DataMissile> missile);

  std::string _id;
  List<Ref<DataEntity>> _scripts;
  bool _isValid = true;
};
