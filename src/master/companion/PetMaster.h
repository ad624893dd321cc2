#pragma once
#include "framework/master/MasterBase.h"

/// Pets, which follow a hero and attack beside it. Each Min/Max pair runs in a straight line from level 1 to the level
/// `PetMaxForLevelDesign`.
struct PetMaster : MasterBase<int32_t, PetMaster> {
  /// Pet id; the user's pet records and summon skills name it; the pet's name and description are the text keys
  /// "Pet_" and "PetDesc_" followed by the id ("Unknown" when missing)
  int32_t id = 0;
  int32_t GroupKey = 0;  ///< Pet group
  int32_t Grade = 0;
  std::string Prefab;           ///< Asset name of the pet's model
  float Scale = 0;              ///< Size factor of the model
  std::string AI;               ///< Behaviour-tree asset of the pet, loaded as "BehaviourTree/" followed by this name
  std::string MoveType;         ///< Name of an E_MoveType
  std::string MissileScriptId;  ///< Missile script of the normal attack
  /// Attack at level 1 and at the level-design cap `PetMaxForLevelDesign` (default 10), on a straight line (exponent
  /// 1)
  int32_t AttackMin = 0, AttackMax = 0;
  int32_t AttackSpeedMin = 0, AttackSpeedMax = 0;        ///< Attack speed, same scale
  float AttackCooltime = 0;                              ///< Seconds between two normal attacks
  int32_t CriticalMin = 0, CriticalMax = 0;              ///< Critical chance, same scale
  int32_t CriticalDamageMin = 0, CriticalDamageMax = 0;  ///< Critical damage, same scale
  int32_t MoveSpeedMin = 0, MoveSpeedMax = 0;            ///< Move speed, same scale
  /// Reference move speed of the movement animation (converted to in-game speed when read)
  int32_t DefaultMoveSpeedForAnimation = 0;
  /// Damage of touching enemies as a fraction of the pet's attack, in thousandths; 0 or less: the pet does no touch
  /// damage
  int32_t BodyAttackRate = 0;
  int32_t BodyAttackIntervalTime = 0;  ///< Ms between two touch hits; at least 0.1 seconds is used
  std::string SpecialMissileId;        ///< Missile script of the special attack; empty for none
  int32_t SpecialCooltime = 0;         ///< Cool-down of the special attack in ms
  int32_t HeroAbilityKey = 0;  ///< `HeroAbilityMaster::GroupKey` of the abilities that the pet unlocks by its level
  std::string Icon;
  std::string Color;   ///< Colour in HTML notation; white when empty or not parsable
  int32_t IsShow = 0;  ///< Listing flag
  /// 0: the pet's attack derives from the owner hero's attack; otherwise from the owner's skill attack. The shown
  /// attack type is text PetAttackTypeNormal or `PetAttackTypeSkill` accordingly
  int32_t HeroAttackType = 0;
  int32_t SpecialStartCooltime = 0;  ///< Ms of battle time before the first special attack
  /// 1: the pet attacks at the attack speed of the owner's weapon; otherwise at `PetAttackSpeedDefault` (default 150)
  int32_t IsWeaponSpeed = 0;
  FIELDS(id, GroupKey, Grade, Prefab, Scale, AI, MoveType, MissileScriptId, AttackMin, AttackMax, AttackSpeedMin,
         AttackSpeedMax, AttackCooltime, CriticalMin, CriticalMax, CriticalDamageMin, CriticalDamageMax, MoveSpeedMin,
         MoveSpeedMax, DefaultMoveSpeedForAnimation, BodyAttackRate, BodyAttackIntervalTime, SpecialMissileId,
         SpecialCooltime, HeroAbilityKey, Icon, Color, IsShow, HeroAttackType, SpecialStartCooltime, IsWeaponSpeed)
};
