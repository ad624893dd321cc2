#pragma once
#include <array>
#include <functional>
#include <string_view>
#include <vector>

#include "battle/character/effects/BattleDamageTimeChecker.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/character/status/DamageTypeSet.h"
#include "engine/core/Time.h"

enum class E_DamageType : int32_t;
class DataDamageReduce;
class GoCharacterBase;
class ICollisionAttacker;

/// What stands between a touch and a character's hit points: evasion, what it ignores, and the gates against hits that
/// come too often. Each life has a new one.
class DamageIntake : public Object {
public:
  /// Swallows a hit by answering true.
  using Interceptor = std::function<bool(ICollisionAttacker&)>;
  /// The longest that an attacker may ask for between two of its hits: nothing older is remembered.
  static constexpr float LongestPause = 1;

  explicit DamageIntake(GoCharacterBase& character);
  ~DamageIntake() override;

  void TakeHit(ICollisionAttacker& attacker);
  int64_t TakeManual(const DamageParameter& attack);

  void AddDamageReduce(Ref<DataDamageReduce> reduction) { _reductions.Add(std::move(reduction)); }
  /// All of its key.
  void RemoveDamageReduce(const DataDamageReduce& reduction);
  /// With `largestOnly` they don't add up.
  float Reduction(const DamageTypeSet& damageTypes, bool largestOnly) const;

  /// One for each `hash`.
  void AddInterruptDamage(int32_t hash, Interceptor swallows) { _interceptors.Set(hash, std::move(swallows)); }
  void RemoveInterruptDamage(int32_t hash) { _interceptors.Remove(hash); }
  // Each of several givers takes back its own: what two have put on lasts until both have taken it off.
  void SetIgnoreDamageType(E_DamageType type, bool on);
  void SetIgnoreHitDamageByAI(bool on) { _ignoresHits = on; }
  void SetIgnoreDotDamageByAI(bool on) { _ignoresDots = on; }
  // By the name of its element. The empty one is no kind; any other unknown one throws.
  void SetIgnoreDotDamage(std::string_view element, bool on);
  bool IsIgnoreDotDamage(std::string_view element) const;

private:
  struct LoggedHit {
    int32_t Attacker;
    double Time;
  };

  bool Evades(const ICollisionAttacker& attacker, const DamageParameter& attack);
  bool Ignores(ICollisionAttacker& attacker, const DamageParameter& attack) const;
  bool PassesRepeatGate(const ICollisionAttacker& attacker);

  Handle<GoCharacterBase> _character;
  Map<int32_t, Interceptor> _interceptors;
  List<Ref<DataDamageReduce>> _reductions;
  std::array<int32_t, 32> _ignoredTypes{}, _ignoredDots{};  // by how many
  bool _ignoresHits = false, _ignoresDots = false;
  std::vector<LoggedHit> _hitLog;  // the latest last
  BattleDamageTimeChecker _damageTimeChecker;
};
