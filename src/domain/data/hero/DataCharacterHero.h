#pragma once
#include <string>

#include "domain/data/character/DataCharacter.h"
#include "domain/data/skill/SkillPropertyId.h"
#include "engine/core/Color.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/Subject.h"

enum class E_MainSkillSlot : int32_t;
enum class E_MoveType : int32_t;
class DataAscendUpgrade;
class DataCharacterAbility;
class DataCharacterPet;
class DataDamageReduce;
class DataEquip;
class DataEquipWeapon;
class DataHeroAbility;
class DataHeroActiveSkill;
class DataHeroSkill;
class DataMainSkill;
class DataMissileScript;
class DataMonsterDamageBonus;
class DataVarkelUpgrade;
class IconLoader;
class StatusSkillManager;
struct HeroAbilitySources;
struct HeroMaster;
struct SkillPropertyMaster;
struct StatusBase;
struct StatusTotals;

/// One of the player's heroes with all that bears on its stats. Every change of a source ends in `UpdateAbilitySkill`,
/// which works everything out anew; stats are then plain sums. Events are sent when the numbers are complete.
///
/// The hero copies the lists that it is given (null ones count as empty) and shares what is in them with the player's
/// models. No stat is limited here: that is up to whoever uses it.
class DataCharacterHero : public DataCharacter {
public:
  using AbilityList = List<Ref<DataCharacterAbility>>;
  using EquipList = List<Ref<DataEquip>>;
  using MainSkillList = List<Ref<DataMainSkill>>;

  DataCharacterHero(const Ref<HeroMaster>& master, const EquipList& equips, const List<Ref<DataCharacterPet>>& pets,
                    const EquipList& runes, int32_t level, int32_t growLevel, const HeroAbilitySources& sources);
  static Ref<DataCharacterHero> Create(const Ref<HeroMaster>& master, const EquipList& equip, int32_t level,
                                       int32_t growLevel);
  /// At level 1, with nothing. The first hero of the table stands in for an unknown id.
  static Ref<DataCharacterHero> CreateHeroForIcon(int32_t id);
  static Ref<DataCharacterHero> CreateHeroForIcon(const Ref<HeroMaster>& master);

  // Who it is.
  const Ref<HeroMaster>& Master() const { return _master; }
  int32_t HeroId() const;
  uint32_t Uid() const { return _uid; }
  void SetUid(uint32_t uid) { _uid = uid; }
  std::string Name() const override;
  std::string Desc() const;
  ::Color Color() const;
  std::string ImageMetaName() const { return ""; }
  const Ref<::IconLoader>& IconLoader() const;
  const std::string& ExWeaponAnimation() const;
  float DefaultMoveSpeedForAnimation() const override;
  E_MoveType MoveType() const override { return _moveType; }
  /// Takes another hero's look and keeps its own stats; null changes nothing.
  void SetAppearance(const Ref<HeroMaster>& master);
  void UnAppearance();

  // Levels.
  int32_t Level() const override { return _level; }
  int32_t GrowLevel() const { return _growLevel; }
  int32_t MaxLevel() const;
  void SetLevel(int32_t level) override { _level = level; }
  /// Makes the level's own stats anew, without abilities and without an event.
  void SetLevel(int32_t level, int32_t growLevel);
  void UpdateLevel(int32_t level);
  void UpdateGrowLevel(int32_t growLevel);

  // Hit points that the next stage starts with, while the flag is set.
  int64_t RemainHp() const { return _remainHp; }
  bool FlagRemainHp() const { return _flagRemainHp; }
  void SetFlagRemainHp(bool isSet) { _flagRemainHp = isSet; }
  void SetRemainHpForNextStage(int64_t hp);

  // Stats. "Plain" and "Base" ones lack the bonuses.
  int64_t Hp() const override;
  int64_t PlainHp() const { return _hp; }
  int64_t Atk() const override;
  int64_t PlainAtk() const { return _atk; }
  int64_t AtkSkill() const;
  int32_t AtkSpeed() const override;
  int32_t AtkWeaponBonus() const;
  int32_t Critical() const override;
  int32_t CriticalDamage() const override;
  int32_t CriticalSkill() const;
  int32_t CriticalDamageSkill() const;
  int32_t SuperCritical() const;
  int32_t SuperCriticalSkill() const;
  int32_t MoveSpeed() const override;
  int32_t BaseMoveSpeed() const { return _moveSpeed + _worn.MoveSpeed; }
  int32_t Evasion() const override;
  int64_t RecoveryHp() const override;
  float HealRate() const;
  int32_t Mana() const;
  float RecoveryMana() const;
  float BaseRecoveryMana() const { return _manaRecovery; }
  int32_t DamageReduce() const;  ///< Thousandths of a hit.
  int32_t DamageCut() const;     ///< Points off a hit.
  int32_t DashSpeed() const;
  int32_t DashCount() const;
  int32_t DashCoolTimeReduce() const;
  int32_t Splash() const;
  int32_t ExpDrop() const;
  int32_t CoinDrop() const;
  int32_t Coin() const;
  int32_t Exp() const;
  int32_t ItemRange() const;
  int32_t SkillUpNormal() const;
  int32_t SkillUpHold() const;
  int32_t SkillUpSpecial() const;
  int32_t SkillUpDash() const;
  int32_t PetAttackUp() const;
  // For skills with a property, in thousandths: more power, less cool-down, less mana.
  int32_t GetPropertyUp(SkillPropertyId property) const;
  int32_t GetPropertyCooltime(SkillPropertyId property) const;
  int32_t GetPropertyMana(SkillPropertyId property) const;
  int32_t GetPropertyUp(std::string_view key) const { return GetPropertyUp(SkillPropertyId(key)); }
  int32_t GetPropertyCooltime(std::string_view key) const { return GetPropertyCooltime(SkillPropertyId(key)); }
  int32_t GetPropertyMana(std::string_view key) const { return GetPropertyMana(SkillPropertyId(key)); }

  // Equipment. Pieces are told apart by their `Uid`.
  EquipList Equips() const { return _equips.Copy(); }
  /// The weapon that it wears; null where it wears none.
  Ref<::DataEquipWeapon> Weapon() const;
  /// The weapon that it fights with: the base weapon where it wears none.
  const Ref<::DataEquipWeapon>& DataEquipWeapon() const { return _weapon; }
  List<Ref<DataMissileScript>> WeaponBaseMissileScripts() const;
  Ref<DataMissileScript> WeaponDashMissileScript() const;
  void InitializeEquips(const EquipList& equips);
  void SetBaseWeapon();
  void SetWeapon(const Ref<::DataEquipWeapon>& weapon);
  void ChangeEquip(Ref<DataEquip> newEquip, Ref<DataEquip> removeEquip);
  /// Leaves the abilities as they are and sends nothing.
  void UnEquip(Ref<DataEquip> equip);
  /// After a worn piece has changed.
  void UpdateEquip();
  /// Sums up the worn pieces, then the bonuses of ascension that rest on them.
  void UpdateEquipStatus();

  // Runes give abilities, no stats.
  EquipList Runes() const { return _runes.Copy(); }
  void ChangeRune(Ref<DataEquip> newEquip, Ref<DataEquip> removeEquip);
  void UnEquipRune(Ref<DataEquip> equip);
  void UpdateRune(Ref<DataEquip> equip);

  // Pets.
  const List<Ref<DataCharacterPet>>& Pets() const { return _pets; }
  /// Either may be null.
  void ChangePet(Ref<DataCharacterPet> remove, Ref<DataCharacterPet> add);
  void UpdatePet() { UpdateAbilitySkill(); }

  // Main skills: those in the slots, and all that the player owns.
  MainSkillList DataMainSkills() const { return _dataMainSkills.Copy(); }
  /// The abilities of the slots: attack, active skill, support.
  AbilityList MainSkills() const;
  const List<Ref<SkillPropertyMaster>>& MainSkillProperties() const { return _mainSkillProperties; }
  /// How often a property stands in `MainSkillProperties`.
  int32_t CountMainSkillProperty(SkillPropertyId property) const;
  void UpdateMainAbility(E_MainSkillSlot slot, const MainSkillList& skills, const MainSkillList& haveSkills);
  void UpdateMainAbility(const MainSkillList& skills, const MainSkillList& haveSkills);
  void UpdateMainAbility(const AbilityList& attack, const AbilityList& support, const AbilityList& active,
                         const AbilityList& haveSkills);
  int32_t GetMainSkillSlotCount(E_MainSkillSlot id) const;
  int32_t GetMainSkillSlotMaxCount(E_MainSkillSlot id) const;
  int32_t GetMainSkillSlotAddCount(E_MainSkillSlot id) const { return _randomAbilityTypeSlotAdd.Get(int32_t(id)); }
  int32_t GetMainSkillLevelByHeroSkill(int32_t id) const { return _mainSkillLevelup.Get(id); }
  // These two last until the next `UpdateAbilitySkill`.
  void ApplyMainSkillSlotCount(int32_t id, int32_t count) { _randomAbilityTypeSlotAdd.Ensure(id) += count; }
  void ApplyAddMainSkillLevel(int32_t id, int32_t level);

  // Upgrades.
  /// All at once, without an event.
  void UpdateUpgrades(const List<Ref<DataAscendUpgrade>>& ascend, const AbilityList& ascendStatus,
                      const List<Ref<DataVarkelUpgrade>>& varkels);
  void UpdateAscendUpgrades(const List<Ref<DataAscendUpgrade>>& upgrades, const AbilityList& status);
  /// Works out the bonuses of the upgrades given last, where any were.
  void UpdateAscendUpgrades();
  void UpdateAscendStatus(const AbilityList& abilities);
  void UpdateVarkelUpgrades(const List<Ref<DataVarkelUpgrade>>& upgrades);
  void UpdateVarkelAbilities(const AbilityList& abilities);

  // Abilities.
  void UpdateAbilitySkill();
  void UpdateAllCharacterAbility(const AbilityList& abilities);
  void UpdateLabAbility(const AbilityList& abilities);
  void UpdateAccountAbility(const AbilityList& abilities);
  void UpdateBuffAbility(const AbilityList& abilities);
  /// Stats go into the manager; bonuses against monsters and damage reductions into the hero's lists.
  void ApplyAbilitySkill(const Ref<DataCharacterAbility>& ability, const Ref<StatusSkillManager>& manager);
  /// Stats lack what abilities give, until the next `UpdateAbilitySkill`.
  void ResetAbilityForDisplay();
  /// All that are in force.
  const AbilityList& Abilities() const { return _abilities; }
  /// Its own, locked ones too.
  const List<Ref<DataHeroAbility>>& CharacterLevelAbilities() const { return _characterLevelAbilities; }
  const List<Ref<DataDamageReduce>>& DamageReduceList() const { return _damageReduceList; }
  const List<Ref<DataMonsterDamageBonus>>& DamageBonus() const { return _damageBonus; }
  void ApplyMonsterDamageBonus(const Ref<DataMonsterDamageBonus>& bonus) { _damageBonus.Add(bonus); }
  /// Removes all with its key; one without a key removes nothing.
  void RemoveMonsterDamageBonus(const Ref<DataMonsterDamageBonus>& bonus);

  // What its abilities add up to.
  int32_t RerollCount() const { return _counters.Reroll; }
  int32_t RerollCountSpecial() const { return _counters.RerollSpecial; }
  int32_t StartRandomSkillCount() const { return _counters.StartRandomSkill; }
  int32_t StartAttackSkillCount() const { return _counters.StartAttackSkill; }
  int32_t StartActiveSkillCount() const { return _counters.StartActiveSkill; }
  int32_t StartSupportSkillCount() const { return _counters.StartSupportSkill; }
  int32_t StartSelectAllCount() const { return _counters.StartSelectAll; }
  int32_t BossEquipDrop() const { return _counters.BossEquipDrop; }
  int32_t EquipStatusUp() const { return _counters.EquipStatusUp; }      ///< Thousandths.
  int32_t EquipStatusUpHp() const { return _counters.EquipStatusUpHp; }  ///< Thousandths.

  // Picks of a battle. Picks of a stacking family become one ability of a higher level.
  void AddSelectRandomAbility(Ref<DataCharacterAbility> add);
  void AddSelectSpecialAbility(Ref<DataCharacterAbility> add);
  /// Puts a pick that is listed already into force and tells of it.
  void SelectAbilityProcess(Ref<DataCharacterAbility> add);
  /// Those granted at the start, then the random picks.
  AbilityList SelectRandomAbilities() const;
  const AbilityList& SelectSpecialAbilities() const { return _selectSpecialAbilities; }
  /// After stacking.
  const AbilityList& CurrentRandomAbilities() const { return _cacheSelectRandomAbilities; }

  // Skills.
  /// The passive skills that it is born with.
  const List<Ref<DataHeroSkill>>& HeroSkills() const { return _heroSkills; }
  void TryAddHeroSkill(const std::string& skillId);
  /// Those that its abilities grant; each `UpdateAbilitySkill` makes new ones.
  const List<Ref<DataHeroActiveSkill>>& ActiveSkills() const { return _cacheActiveSkills; }
  const List<Ref<DataHeroActiveSkill>>& ActiveSkillForAI() const { return _cacheActiveSkills; }
  void SetActiveSkillForAI(List<Ref<DataHeroActiveSkill>> skills) { _skillsForAI = std::move(skills); }
  /// The skill of a change of heroes; null, since no hero has one.
  Ref<DataHeroActiveSkill> ActiveSkill() const { return nullptr; }

  Observable<>& OnLevelUp() { return _subjectLevelUp; }
  /// Its stats have been summed anew, whatever has changed.
  Observable<>& OnUpdateStatus() { return _subjectUpdateStatus; }
  Observable<Ref<::DataEquipWeapon>>& OnWeaponChange() { return _subjectWeaponChange; }
  /// Removed and added piece or rune; either may be null.
  Observable<Ref<DataEquip>, Ref<DataEquip>>& OnEquipChange() { return _subjectEquipChanged; }
  /// Removed and added pet; either may be null.
  Observable<Ref<DataCharacterPet>, Ref<DataCharacterPet>>& OnPetChange() { return _subjectPetChanged; }
  /// The ability now in force, and the lower level that it replaces or null.
  Observable<Ref<DataCharacterAbility>, Ref<DataCharacterAbility>>& OnAddRandomAbilty() {
    return _subjectAddRandomAbility;
  }

private:
  friend class HeroAbilityBuilder;

  struct EquipSums {
    int64_t Hp = 0, RecoveryHp = 0;
    int32_t Atk = 0, AtkSkill = 0, AtkSpeed = 0, MoveSpeed = 0, Mana = 0, ManaRecovery = 0;
    int32_t Critical = 0, CriticalSkill = 0, DamageReduce = 0;
  };
  struct AscendBonuses {
    int64_t Hp = 0, RecoveryHp = 0, Atk = 0, AtkSkill = 0;
    int32_t CriticalDamage = 0, Coin = 0, Exp = 0, MaxLevel = 0, Mana = 0, DamageCut = 0;
  };
  struct Counters {
    int32_t Reroll = 0, RerollSpecial = 0, BossEquipDrop = 0, EquipStatusUp = 0, EquipStatusUpHp = 0;
    int32_t StartRandomSkill = 0, StartAttackSkill = 0, StartActiveSkill = 0, StartSupportSkill = 0, StartSelectAll = 0;
  };

  /// A list of its own, without null entries.
  template <class T>
  static List<Ref<T>> OwnCopy(const List<Ref<T>>& list) {
    return list ? list.Where([](const Ref<T>& item) { return bool(item); }) : List<Ref<T>>();
  }
  /// What abilities of both groups add to a stat.
  template <class T>
  T Bonus(T StatusTotals::* total) const;
  void AddGrowBonus();
  void ShowAddedMainSkillLevels() const;
  StatusBase BaseWithEquipment() const;
  StatusBase BaseWithAscension() const;
  /// The level by which an ability of a growing type is multiplied.
  int32_t GrowthLevelOf(const DataCharacterAbility& ability) const;

  Ref<HeroMaster> _master;
  uint32_t _uid = 0;
  E_MoveType _moveType;
  mutable Ref<::IconLoader> _iconLoader;
  int64_t _remainHp = 0;
  bool _flagRemainHp = false;

  // What the level gives, beside the stats of every character.
  int32_t _level = 0, _growLevel = 0;
  int32_t _criticalSkill = 0, _criticalDamageSkill = 0, _mana = 0, _expDrop = 0, _coinDrop = 0, _dashSpeed = 0;
  float _manaRecovery = 0;

  // Sources.
  List<Ref<DataHeroSkill>> _heroSkills;
  List<Ref<DataHeroActiveSkill>> _skillsForAI;
  EquipList _equips, _runes;
  Ref<::DataEquipWeapon> _weapon;
  List<Ref<DataCharacterPet>> _pets;
  MainSkillList _dataMainSkills, _dataHaveSkills;
  AbilityList _mainSkillAttack, _mainSkillActiveSkill, _mainSkillSupport, _mainSkillHaveSkills;
  AbilityList _allCharacterLevelAbilities, _labAbilities, _accountAbilities, _buffAbilities;
  AbilityList _varkelAbilities, _ascendStatusAbilities, _selectRandomAbilities, _selectSpecialAbilities;
  List<Ref<DataAscendUpgrade>> _ascendUpgradeCaches = nullptr;
  List<Ref<DataVarkelUpgrade>> _varkelUpgradeCaches;

  // Results.
  EquipSums _worn;
  AscendBonuses _ascend;
  Counters _counters;
  Ref<StatusSkillManager> _statusSkillForEquip, _statusSkillForOther;
  AbilityList _abilities, _cacheStartRandomAbilities, _cacheSelectRandomAbilities;
  List<Ref<DataHeroAbility>> _characterLevelAbilities;
  List<Ref<DataHeroActiveSkill>> _cacheActiveSkills;
  List<Ref<DataMonsterDamageBonus>> _damageBonus;
  List<Ref<DataDamageReduce>> _damageReduceList;
  List<Ref<SkillPropertyMaster>> _mainSkillProperties;
  std::vector<SkillPropertyId> _mainSkillPropertyIds;
  Map<int32_t, int32_t> _mainSkillLevelup, _randomAbilityTypeSlotAdd;

  Subject<> _subjectLevelUp, _subjectUpdateStatus;
  Subject<Ref<::DataEquipWeapon>> _subjectWeaponChange;
  Subject<Ref<DataEquip>, Ref<DataEquip>> _subjectEquipChanged;
  Subject<Ref<DataCharacterPet>, Ref<DataCharacterPet>> _subjectPetChanged;
  Subject<Ref<DataCharacterAbility>, Ref<DataCharacterAbility>> _subjectAddRandomAbility;
};
