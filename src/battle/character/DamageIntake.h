#pragma once
#include <array>
#include <functional>
#include <vector>

#include "battle/character/effects/BattleDamageTimeChecker.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/character/status/DamageTypeSet.h"
#include "engine/core/Time.h"

class DataDamageReduce;
class GoCharacterBase;
class ICollisionAttacker;

/// What stands between a touch and a character's hit points: evasion, what it ignores, and the gates against hits that
/// come too often. Each life has a new one.
class DamageIntake : public Object {
public:
  /// Swallows a hit by answering true.
  using Interceptor = std::function<bool(ICollisionAttacker&)>;

  explicit DamageIntake(GoCharacterBase& character);
  ~DamageIntake() override;

  void TakeHit(ICollisionAttacker& attacker);
  int64_t TakeManual(const DamageParameter& attack);
  /// With `largestOnly` they don't add up.
  float Reduction(const DamageTypeSet& damageTypes, bool largestOnly) const;

  Map<int32_t, Interceptor> Interceptors;  ///< By their owners.
  List<Ref<DataDamageReduce>> Reductions;
  uint32_t IgnoredTypes = 0, IgnoredDots = 0;  ///< A bit for each `E_DamageType`, each `E_DotDamageType`.
  bool IgnoresHits = false, IgnoresDots = false;

private:
  struct LoggedHit {
    int32_t Attacker;
    double Time, KeptUntil;
  };

  bool Evades(const ICollisionAttacker& attacker, const DamageParameter& attack);
  bool Ignores(ICollisionAttacker& attacker, const DamageParameter& attack) const;
  bool PassesRepeatGate(const ICollisionAttacker& attacker);

  Handle<GoCharacterBase> _character;
  std::vector<LoggedHit> _hitLog;
  BattleDamageTimeChecker _damageTimeChecker;
};
