#pragma once
#include "framework/master/MasterBase.h"

/// The heroes. Each Min/Max pair runs along a curve with exponent `Pow`, from level 1 to the level
/// `CharacterMaxLevelForDesign`, and on beyond it.
struct HeroMaster : MasterBase<int32_t, HeroMaster> {
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< Of each group the windows list one: the first that is on show or owned.
  /// Nothing in the game asks for it.
  int32_t Grade = 0;
  std::string Name;             ///< Shown where `NameKey` has no text.
  std::string NameKey;          ///< Text key.
  std::string WeaponAnimation;  ///< Name of the hero's own set of weapon motions.
  int32_t MaxLevel = 0;         ///< Ascension adds to it.
  /// In the atlas "CharacterIcon"; the portrait has the same name.
  std::string Icon;
  /// The figure, in "Character/".
  std::string Prefab;
  std::string MoveType;  ///< `E_MoveType`.
  /// The exponent: above 1 the late levels gain more.
  float Pow = 0;
  /// Hit points.
  int64_t HpMin = 0, HpMax = 0;
  /// Of normal attacks and of skills.
  int32_t AttackMin = 0, AttackMax = 0, AttackSkillMin = 0, AttackSkillMax = 0;
  int32_t AttackSpeedMin = 0, AttackSpeedMax = 0;        ///< Hundredths of attacks a second.
  int32_t CriticalMin = 0, CriticalMax = 0;              ///< Thousandths.
  int32_t CriticalDamageMin = 0, CriticalDamageMax = 0;  ///< What a critical hit deals more, in thousandths.
  int32_t ManaMin = 0, ManaMax = 0;                      ///< What casts are paid with.
  /// Mana that comes back a second.
  int32_t ManaSpeedMin = 0, ManaSpeedMax = 0;
  int32_t MoveSpeedMin = 0, MoveSpeedMax = 0;  ///< Hundredths of a unit a second.
  /// The same while it dashes.
  int32_t DashSpeedMin = 0, DashSpeedMax = 0;
  int32_t DefaultMoveSpeedForAnimation = 0;      ///< The speed at which the running motion fits.
  int32_t RecoveryHpMin = 0, RecoveryHpMax = 0;  ///< Hit points that come back by themselves.
  int32_t ExpDropMin = 0, ExpDropMax = 0;        ///< Thousandths of their coins that enemies of boss stages leave.
  int32_t ShopId = 0;                            ///< `ShopMaster` key of the offer that sells the hero.
  /// `HeroSkillMaster` keys; unknown ones add nothing.
  std::string StartHeroSkill1, StartHeroSkill2, StartHeroSkill3, StartHeroSkill4, StartHeroSkill5;
  int32_t AbilityGroupId = 0;  ///< `HeroAbilityMaster::GroupKey`.
  std::string Color;           ///< White where it is no colour.
  int32_t IsShow = 0;          ///< 1: listed even before the player owns the hero.
  /// The Grow fields are what a grow level is worth at level `GrowMaxLevelForDesign`; they begin at 0.
  int64_t GrowHp = 0;
  /// The same of attack, skill attack and recovery.
  int32_t GrowAttack = 0, GrowAttackSkill = 0, GrowRecoveryHp = 0;
  int32_t GrowPayGroupId = 0;  ///< Prices of grow levels: `PayMaster::GroupId`.
  int32_t Male = 0;            ///< 0: a heroine, who may have story lines of her own.
  FIELDS(id, GroupKey, Grade, Name, NameKey, WeaponAnimation, MaxLevel, Icon, Prefab, MoveType, Pow, HpMin, HpMax,
         AttackMin, AttackMax, AttackSkillMin, AttackSkillMax, AttackSpeedMin, AttackSpeedMax, CriticalMin, CriticalMax,
         CriticalDamageMin, CriticalDamageMax, ManaMin, ManaMax, ManaSpeedMin, ManaSpeedMax, MoveSpeedMin, MoveSpeedMax,
         DashSpeedMin, DashSpeedMax, DefaultMoveSpeedForAnimation, RecoveryHpMin, RecoveryHpMax, ExpDropMin, ExpDropMax,
         ShopId, StartHeroSkill1, StartHeroSkill2, StartHeroSkill3, StartHeroSkill4, StartHeroSkill5, AbilityGroupId,
         Color, IsShow, GrowHp, GrowAttack, GrowAttackSkill, GrowRecoveryHp, GrowPayGroupId, Male)

  /// The first hero of this group and grade; null where there is none.
  static Ref<HeroMaster> GetByGroupKey(int32_t groupkey, int32_t grade);
};
