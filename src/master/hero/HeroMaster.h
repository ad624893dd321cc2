#pragma once
#include "framework/master/MasterBase.h"

/// The heroes. Each Min/Max pair runs along a curve with exponent `Pow`, from level 1 to the level
/// `CharacterMaxLevelForDesign`, and on beyond it.
struct HeroMaster : MasterBase<int32_t, HeroMaster> {
  int32_t id = 0;        ///< Hero id; the user's hero records hold it
  int32_t GroupKey = 0;  ///< Hero group; the heroes of one group differ by `Grade`
  int32_t Grade = 0;     ///< Grade within the group
  /// Display name used when the text key `NameKey` has no text; also the hero name sent with the analytics event of a
  /// hero change
  std::string Name;
  std::string NameKey;
  std::string WeaponAnimation;   ///< Name of the hero's own weapon animation set
  int32_t MaxLevel = 0;          ///< Level cap of the hero; the ascension adds to it
  std::string Icon;              ///< Sprite name of the hero icon in the icon set "CharacterIcon"
  std::string Prefab;            ///< Asset name of the hero's model
  std::string MoveType;          ///< Name of an E_MoveType
  float Pow = 0;                 ///< Exponent of the level curve of all Min/Max pairs of the row
  int64_t HpMin = 0, HpMax = 0;  ///< Hit points at level 1 and at the level-design cap
  int32_t AttackMin = 0, AttackMax = 0;
  int32_t AttackSkillMin = 0, AttackSkillMax = 0;
  int32_t AttackSpeedMin = 0, AttackSpeedMax = 0;
  int32_t CriticalMin = 0, CriticalMax = 0;
  int32_t CriticalDamageMin = 0, CriticalDamageMax = 0;
  int32_t ManaMin = 0, ManaMax = 0;
  int32_t ManaSpeedMin = 0, ManaSpeedMax = 0;  ///< Mana speed (the reader keeps the result as a float)
  int32_t MoveSpeedMin = 0, MoveSpeedMax = 0;
  int32_t DashSpeedMin = 0, DashSpeedMax = 0;
  int32_t DefaultMoveSpeedForAnimation = 0;  ///< Reference move speed of the movement animation
  int32_t RecoveryHpMin = 0, RecoveryHpMax = 0;
  int32_t ExpDropMin = 0, ExpDropMax = 0;  ///< The hero's experience-drop stat
  int32_t ShopId = 0;                      ///< Shop id of the hero
  /// `HeroSkillMaster` keys of the passive skills that the hero starts with, at level 1 and without a roll; an empty
  /// or unknown key adds nothing
  std::string StartHeroSkill1, StartHeroSkill2, StartHeroSkill3, StartHeroSkill4, StartHeroSkill5;
  int32_t AbilityGroupId = 0;  ///< `HeroAbilityMaster::GroupKey` of the hero's level abilities
  /// The hero's colour in HTML notation (a number sign and six hexadecimal digits); white when it does not parse
  std::string Color;
  /// 1: the hero is always listed in the hero selection window; other heroes are listed only once the player owns
  /// them
  int32_t IsShow = 0;
  int64_t GrowHp = 0;           ///< Grow bonus to hit points (see below)
  int32_t GrowAttack = 0;       ///< Grow bonus to attack
  int32_t GrowAttackSkill = 0;  ///< Grow bonus to skill attack
  int32_t GrowRecoveryHp = 0;   ///< Grow bonus to hit-point recovery
  int32_t GrowPayGroupId = 0;   ///< Pay group of the price of a grow level
  int32_t Male = 0;  ///< 0: the hero is female, and story lines spoken by the current hero use their female variants
  FIELDS(id, GroupKey, Grade, Name, NameKey, WeaponAnimation, MaxLevel, Icon, Prefab, MoveType, Pow, HpMin, HpMax,
         AttackMin, AttackMax, AttackSkillMin, AttackSkillMax, AttackSpeedMin, AttackSpeedMax, CriticalMin, CriticalMax,
         CriticalDamageMin, CriticalDamageMax, ManaMin, ManaMax, ManaSpeedMin, ManaSpeedMax, MoveSpeedMin, MoveSpeedMax,
         DashSpeedMin, DashSpeedMax, DefaultMoveSpeedForAnimation, RecoveryHpMin, RecoveryHpMax, ExpDropMin, ExpDropMax,
         ShopId, StartHeroSkill1, StartHeroSkill2, StartHeroSkill3, StartHeroSkill4, StartHeroSkill5, AbilityGroupId,
         Color, IsShow, GrowHp, GrowAttack, GrowAttackSkill, GrowRecoveryHp, GrowPayGroupId, Male)

  /// The first hero of this group and grade; null where there is none.
  static Ref<HeroMaster> GetByGroupKey(int32_t groupkey, int32_t grade);
};
