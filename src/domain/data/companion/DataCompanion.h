#pragma once
#include "domain/data/character/DataCharacter.h"
#include "engine/core/Color.h"
#include "engine/core/List.h"

enum class E_MoveType : int32_t;
class DataHeroAbility;
class DataMissileScript;
class IconLoader;

/// What pets and supporters have in common; `Row` is the record of their table. Linked to an owner, a companion's
/// attack is thousandths of the owner's; alone it is the number as it stands. Whoever links it does so again when the
/// owner's stats change.
template <class Row>
class DataCompanion : public DataCharacter {
public:
  int64_t Atk() const override { return _cacheAtk; }
  int32_t AtkSpeed() const override { return _cacheAtkSpeed; }
  int32_t Critical() const override { return _critical; }
  int32_t CriticalDamage() const override { return _criticalDamage; }
  int32_t MoveSpeed() const override { return _moveSpeed; }
  int32_t Evasion() const override { return 0; }
  void SetLevel(int32_t level) override { _level = level; }
  int32_t Level() const override { return _level; }
  float Scale() const override { return _master->Scale; }
  float DefaultMoveSpeedForAnimation() const override;
  E_MoveType MoveType() const override { return _moveType; }

  const Ref<Row>& Master() const { return _master; }
  int32_t Id() const { return _master->id; }
  /// Locked ones too.
  const List<Ref<DataHeroAbility>>& CharacterLevelAbilities() const { return _characterLevelAbilities; }

  /// Makes stats and abilities anew; a link stays.
  virtual void ApplyLevel(int32_t level) = 0;
  void UpdateLevel(int32_t level) { ApplyLevel(level); }
  /// Ends the link and attacks with this, until the next `ApplyLevel`.
  void SetAttack(int32_t atk);
  /// Scales a linked supporter's attack from its next change on. Pets ignore it.
  void SetAttackFactor(float factor) { _attackFactor = factor; }

  // Attacks: null where the row names none; times in seconds.
  const Ref<DataMissileScript>& MissileScript() const { return _missileScript; }
  const Ref<DataMissileScript>& SpecialMissileScript() const { return _specialMissileScript; }
  static Ref<DataMissileScript> GetMissileScript(const std::string& id);
  float SpecialCooltime() const;
  float StartSpecialCooltime() const;

  // What screens show.
  ::Color Color() const { return _color; }
  const std::string& Icon() const { return _master->Icon; }
  const Ref<::IconLoader>& IconLoader() const;
  std::string AttackRateForDisplay() const;
  std::string MainAttackType() const;

protected:
  explicit DataCompanion(const Ref<Row>& master);

  /// The stats that both kinds have, on a straight line from level 1 to `levelmax` and beyond; and the abilities.
  void ApplySharedLevel(int32_t level, int32_t levelmax);
  /// Turns own numbers and the owner's into those that the battle reads.
  virtual void Recompute() = 0;

  Ref<Row> _master;
  int64_t _masterAtk = 0, _cacheAtk = 0;
  int32_t _cacheAtkSpeed = 0;
  float _attackFactor = 1;
  bool _isMasterLinked = false;

private:
  int32_t _level = 0;
  E_MoveType _moveType;
  ::Color _color;
  Ref<DataMissileScript> _missileScript, _specialMissileScript;
  List<Ref<DataHeroAbility>> _characterLevelAbilities;
  mutable Ref<::IconLoader> _iconLoader;
};
