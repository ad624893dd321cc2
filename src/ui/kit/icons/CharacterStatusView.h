#pragma once
#include "engine/scene/Component.h"
#include "ui/kit/icons/StatusTextWithIconView.h"

enum class E_CharacterStatus : int32_t;
class DataCharacterHero;

/// The table of a hero's stats. A prefab names the rows that it wants; the piece `StatTable` has all.
class CharacterStatusView : public Component {
public:
  void Initialize(const Ref<DataCharacterHero>& dataCharacter, const Ref<DataCharacterHero>& nextLevelData = nullptr,
                  bool isShowNextLevel = true);
  /// These two rows alone.
  void Initialize(const Ref<DataCharacterHero>& hero, int64_t atk, int64_t hp);
  void Init(const Handle<StatusTextWithIconView>& row, const Ref<DataCharacterHero>& current,
            const Ref<DataCharacterHero>& next, E_CharacterStatus status);
  /// The rows rise one after the other, or all together, until the next `Initialize`.
  Task<> PlayLevelUpAnimation(bool sequence = false);

private:
  bool _isShowNextLevel = true;
  int32_t _shownCount = 0;

  Maybe<StatusTextWithIconView> _atk, _atkSkill, _atkWeaponBonus, _hp, _atkSpeed, _critical, _criticalDamage,
      _recoveryHp, _mana, _manaSpeed, _moveSpeed, _evasion, _damageReduce, _dashSpeed, _dashCooltimeReduce,
      _criticalSkill, _criticalSkillDamage, _superCritical, _supercriticalSkill, _propertyIce, _propertyFire,
      _propertyElectric, _propertyEarth, _propertyActive, _propertyAutocast, _propertyCooltimeAutocast,
      _propertyTrigger;
  FIELDS(_atk, _atkSkill, _atkWeaponBonus, _hp, _atkSpeed, _critical, _criticalDamage, _recoveryHp, _mana, _manaSpeed,
         _moveSpeed, _evasion, _damageReduce, _dashSpeed, _dashCooltimeReduce, _criticalSkill, _criticalSkillDamage,
         _superCritical, _supercriticalSkill, _propertyIce, _propertyFire, _propertyElectric, _propertyEarth,
         _propertyActive, _propertyAutocast, _propertyCooltimeAutocast, _propertyTrigger)
};
