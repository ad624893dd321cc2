#pragma once
#include <string>

#include "engine/core/List.h"
#include "master/item/EquipMaster.h"

enum class E_EquipSlot : int32_t;
enum class E_EquipType : int32_t;
class DataCharacterAbility;
class IconLoader;
struct Item;
struct UserEquipChangeSkill;
struct UserEquipSkill;

/// A piece of equipment or a rune, owned or only shown: the stats and abilities that it grants at its level, its over
/// level (bought with rubies) and its over grade. It owns its abilities, which look back at it.
class DataEquip : public Object {
public:
  using Abilities = List<Ref<DataCharacterAbility>>;
  struct Bonus {
    int32_t Hp = 0, Atk = 0, AtkSkill = 0, RecoveryHp = 0;
  };

  /// Whether the tables have all that a piece of this id needs.
  static bool Exists(int32_t id);
  /// A `DataEquipWeapon` for weapons; null unless it `Exists`. `uid` is 0 for a piece that is only shown.
  static Ref<DataEquip> Create(int32_t id, int32_t level = 0, uint32_t uid = 0, int32_t addMaxLevel = 0,
                               int32_t overLevel = 0, int32_t overGrade = 0);
  DataEquip(Ref<EquipMaster> master, int32_t level, uint32_t uid, int32_t addMaxLevel, int32_t overLevel,
            int32_t overGrade);

  const Ref<EquipMaster>& Master() const { return _master; }
  E_EquipType EquipType() const { return _equipType; }
  bool IsAcc() const;
  uint32_t Uid() const { return _uid; }
  void SetUid(uint32_t uid) { _uid = uid; }
  int32_t Grade() const { return _master->Grade + _overGrade; }
  /// Only epic gear and better can be reforged, graded up, or take over an effect.
  bool HasWorks() const { return Grade() > 3; }
  std::string Name() const;
  /// "[name]" in the colour of its grade; empty for an unknown id.
  std::string GetNameWithColor() const;
  static std::string GetNameWithColor(int32_t id);
  /// A sprite of the atlas "EquipIcon".
  const std::string& Icon() const { return _master->Icon; }
  const Ref<::IconLoader>& IconLoader() const;
  Ref<Item> ToLogItem() const;

  int64_t Hp() const { return _hp; }
  int32_t Atk() const { return _atk; }
  int32_t AtkSkill() const { return _atkSkill; }
  int32_t AtkSpeed() const { return _atkSpeed; }
  int32_t MoveSpeed() const { return _moveSpeed; }
  int32_t RecoveryHp() const { return _recoveryHp; }
  int32_t Mana() const { return 0; }
  int32_t ManaSpeed() const { return 0; }
  int32_t Critical() const { return _critical; }
  int32_t CriticalSkill() const { return _criticalSkill; }
  int32_t DamageReduce() const { return _damageReduce; }

  /// Its own level; `Level` has those on top that the wearer's abilities add.
  int32_t EquipLevel() const { return _level; }
  int32_t Level() const { return _level + _addLevel; }
  int32_t AddLevel() const { return _addLevel; }
  int32_t MaxLevel() const { return _maxLevel; }
  int32_t OverLevel() const { return _overLevel; }
  int32_t OverGrade() const { return _overGrade; }

  // Each of these computes the stats anew.
  void SetAddMaxLevel(int32_t addMaxLevel);
  void UpdateLevel();
  void UpdateLevel(int32_t level, int32_t overLevel);
  void UpdateOverGrade(int32_t overgrade);
  void AddLevelByEquipSkill(int32_t level);
  void ResetAddLevelForEquipSkill();
  /// At any level of the curve.
  void Update(int32_t level);
  /// A rune's abilities grow with its level; nothing happens to other pieces.
  void UpdateLevelForRune(int32_t level);

  /// The price of all its over levels.
  int64_t GetUsedRuby() const;
  /// What an over grade adds to the present stats; nothing at all where one of the tables is missing.
  Bonus GetBonus(int32_t level, int32_t hptable, int32_t atktable, int32_t skilltable, int32_t recovertable) const;
  /// What an over level gives a type: thousandths of its main stat, or with `sub` 1 the amount of its second one.
  static int32_t GetOverLevelBonus(E_EquipType equipType, int32_t level, int32_t sub = 0);
  static int32_t GetOverLevelBonusSub(E_EquipType equipType, int32_t level);
  static int32_t GetLevelDesign(int32_t level, int32_t levelmax, float min, float max, float pow, float rate);

  /// All that take effect: main, abyss, sub, over and hidden ones, in this order.
  const Abilities& AbilitySkills() const { return _abilitySkills; }
  const Abilities& MainSkills() const { return _mainSkills; }
  const Abilities& SubSkills() const { return _subSkills; }
  const Abilities& OverSkills() const { return _overSkills; }
  const Abilities& AbyssSkills() const { return _abyssSkills; }
  const Abilities& HiddenSkills() const { return _hiddenSkills; }
  /// Builds all abilities anew from the saved ones. Those without a row are left out, and the others keep their index.
  void SetUserSkill(const List<Ref<UserEquipSkill>>& mainSkills, const List<Ref<UserEquipSkill>>& skills,
                    const List<Ref<UserEquipSkill>>& overSkills, const List<Ref<UserEquipChangeSkill>>& changeSkills,
                    const List<Ref<UserEquipSkill>>& abyssSkills);
  void TryAddSkill(const Abilities& list, int32_t key, bool isOverSkill, int32_t userValue, bool isLock,
                   int32_t skillIndex, bool isChangeSkill);
  /// Adds the abilities that every such piece starts with, without values, for a preview.
  void DefaultSkillForDisplay();

private:
  static Ref<DataEquip> _Create(E_EquipType equipType, Ref<EquipMaster> equipMaster, int32_t level, uint32_t uid,
                                int32_t addMaxLevel, int32_t overLevel, int32_t overGrade);
  void ApplyOverLevel();
  void AddMainSkills(const List<Ref<UserEquipSkill>>& mainSkills, const List<Ref<UserEquipChangeSkill>>& changeSkills);

  Ref<EquipMaster> _master;
  E_EquipType _equipType;
  uint32_t _uid;
  int32_t _level, _overLevel, _overGrade, _maxLevel = 1, _addLevel = 0;
  int64_t _hp = 0;
  int32_t _atk = 0, _atkSkill = 0, _atkSpeed = 0, _moveSpeed = 0, _recoveryHp = 0;
  int32_t _critical = 0, _criticalSkill = 0, _damageReduce = 0;
  mutable Ref<::IconLoader> _iconLoader;
  Abilities _abilitySkills, _mainSkills, _subSkills, _overSkills, _abyssSkills, _hiddenSkills;
};

struct DataEquipExtension {
  /// `Weapon` also for runes.
  static E_EquipSlot ConvertEquipSlot(E_EquipType type);
};
