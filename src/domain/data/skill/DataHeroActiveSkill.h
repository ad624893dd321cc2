#pragma once
#include <string>

#include "domain/data/skill/SkillBonuses.h"
#include "master/hero/HeroActiveSkillMaster.h"

enum class E_ActiveSkillCategory : int32_t;
enum class E_ActiveSkillType : int32_t;
enum class E_HeroAttackType : int32_t;
class DataTimeEffect;
class IconLoader;
struct HeroSkillMaster;

/// A skill that a hero casts, at a level. Its properties raise its value and lower its mana and cool-down by what the
/// linked hero has collected for them.
class DataHeroActiveSkill : public Object {
public:
  DataHeroActiveSkill(const Ref<HeroActiveSkillMaster>& master, int32_t level);

  /// The skill that a passive one of the kind `ActiveSkillAdd` grants, with that one's properties and attack type; null
  /// where it names none.
  static Ref<DataHeroActiveSkill> CreateGrantedBy(const HeroSkillMaster& passive, int32_t level);

  const Ref<HeroActiveSkillMaster>& Master() const { return _master; }
  int32_t Id() const { return _master->id; }
  E_ActiveSkillType SkillType() const { return _skillType; }
  E_ActiveSkillCategory Category() const { return _category; }
  int32_t FocusCamera() const { return _master->FocusCamera; }
  int32_t CheckDistance() const { return _master->CheckDistance; }  ///< Hundredths of a unit.
  /// Whether it needs an enemy to be cast.
  bool CheckEnemyExist() const;

  // Values.
  int32_t Level() const { return _level; }
  void UpdateLevel(int32_t level);
  int32_t SkillValue() const;  ///< Thousandths of the attack.
  int32_t BaseMana() const { return _master->Mana; }
  int32_t Mana() const;
  int32_t CooltimeReduceBySkillProperty() const { return _bonuses.CooltimeReduce(); }
  float Cooltime() const;  ///< Seconds.
  /// For estimates: the cool-down, or a fifth of a second for a skill that has none.
  float SecondsBetweenCasts() const;
  /// Null where the row names none.
  const Ref<DataTimeEffect>& TimeEffect() const { return _timeEffect; }
  /// Its share of the combat power: damage a second, weighted. 0 without a hero.
  int64_t GetBattleRate() const;

  // The cast, which a passive skill may exchange until it is restored.
  const std::string& MissileScriptId() const { return _missileScriptId; }
  int32_t MotionIndex() const { return _motionIndex; }    ///< 0 for no motion.
  int32_t CustomDamage() const { return _customDamage; }  ///< Thousandths of the value; 0 while nothing is exchanged.
  E_HeroAttackType HeroAttackType() const { return _heroAttackType; }
  /// Its own, to which it is restored.
  void SetHeroAttackType(E_HeroAttackType type) { _ownAttackType = _heroAttackType = type; }
  /// An empty script leaves the present one.
  void ChangeMissileScript(const std::string& script, int32_t damagePercent, E_HeroAttackType attackType,
                           bool noMotion);
  void RestoreMissileScript();

  // Where it comes from, and whose bonuses count.
  /// The family of the ability that added it; 0 for none.
  int32_t Key() const { return _key; }
  void SetRandomAbilityGroupId(int32_t key) { _key = key; }
  int32_t IdForMainSKill() const { return _idForMainSkill; }
  void SetMainSkillId(int32_t id);
  /// The table's own list: never change it.
  const List<Ref<SkillPropertyMaster>>& SkillPropertyMasters() const { return _skillPropertyMasters; }
  void SetSkillProperty(int32_t groupId);
  void SetLinkHero(Handle<ISkillOwner> hero) { _bonuses.Owner = std::move(hero); }
  void SetLinkHero(const Ref<DataCharacterHero>& hero);

  // What screens show.
  const std::string& Icon() const { return _customIcon.empty() ? _master->Icon : _customIcon; }
  void SetCustonIcon(std::string icon) { _customIcon = std::move(icon); }
  const Ref<::IconLoader>& IconLoader() const;
  std::string Name() const;
  /// Empty where the text doesn't fit the skill's values.
  std::string Desc() const;
  /// From now on the description tells this level, and mana and cool-down as they are now.
  void InitDesc(int32_t level) { _described = {level, Mana(), Cooltime()}; }

private:
  struct Described {
    int32_t Level = 0, Mana = 0;
    float Cooltime = 0;
  };
  int32_t ValueAt(int32_t level) const;
  std::string FillDesc(int32_t value) const;

  Ref<HeroActiveSkillMaster> _master;
  E_ActiveSkillType _skillType;
  E_ActiveSkillCategory _category;
  int32_t _level = 0;
  Ref<DataTimeEffect> _timeEffect;
  std::string _missileScriptId;
  int32_t _motionIndex = 0, _customDamage = 0;
  E_HeroAttackType _ownAttackType, _heroAttackType;
  int32_t _key = 0, _idForMainSkill = 0;
  List<Ref<SkillPropertyMaster>> _skillPropertyMasters;
  SkillBonuses _bonuses;
  std::string _customIcon;
  mutable Ref<::IconLoader> _iconLoader;
  Described _described;
};
