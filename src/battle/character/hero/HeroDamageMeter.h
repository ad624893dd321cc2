#pragma once
#include <utility>
#include <vector>

#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Subject.h"

class DataHeroSkill;
class GoCharacterBase;
class GoCharacterHero;
class MissileShooter;

/// Who among a hero's skills has dealt how much. Each has a shooter of its own, made at its first shot, which counts
/// its damage and reports its kills; what arrives without a shooter is collected by the group of its ability.
class HeroDamageMeter : public Object {
public:
  static constexpr int32_t DashKey = 1;  ///< Of the shooter for the weapon's dash attack.

  explicit HeroDamageMeter(Handle<GoCharacterHero> hero) : _hero(std::move(hero)) {}

  Ref<MissileShooter> ActiveShooter(int32_t key);
  Ref<MissileShooter> PassiveShooter(const DataHeroSkill& skill);
  Ref<MissileShooter> FindShooter(int32_t group) const;
  List<Ref<MissileShooter>> ActiveShooters() const;

  void AddCustom(int32_t group, int64_t damage);
  int64_t Custom(int32_t group) const { return _customDamageCollector.Get(group); }

  /// With key 0 the weapon, its dash included; then each main skill by its own key; then what else has dealt damage, by
  /// the id of its ability. Those are longer than any main skill's key.
  std::vector<std::pair<int32_t, int64_t>> Rows() const;
  void Clear();

  // Damage a second while the hero attacks, where the tables ask for it.
  void CheckDps(bool enable);
  void StopDps() { _disposeFps.Dispose(); }
  void ResetDps();

private:
  int64_t DamageOf(int32_t group) const;
  Ref<MissileShooter> MakeShooter(const Subject<Handle<GoCharacterBase>>& kills);

  Handle<GoCharacterHero> _hero;
  Map<int32_t, Ref<MissileShooter>> _shootersForHeroSkill, _activeShooters;
  Map<int32_t, int64_t> _customDamageCollector;
  Subscriptions _disposeFps;
  float _curTimeForDps = 0;
  int64_t _totalDamageForDps = 0;
};
