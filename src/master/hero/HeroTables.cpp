#include "master/Tables.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_ActiveSkillType.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/E_StatusSkillType.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroAbilityMaster.h"
#include "master/hero/HeroActiveSkillMaster.h"
#include "master/hero/HeroMaster.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/hero/MainSkillMaster.h"
#include "master/hero/SkillPropertyMaster.h"
#include "master/hero/StatusSkillMaster.h"

void Tables::AddHeroes() {
  Add<&HeroMaster::id>()
      .Filled({"Icon", "Prefab", "MoveType"})
      .Text("*", {"NameKey"})
      .Text("HeroDesc_*", {"id"})
      .Sprite("CharacterIcon/*", {"Icon"})
      .Picture("CharacterImage/*_illust", {"Icon"})
      .Prefab("Character/*", {"Prefab"})
      .Member<E_MoveType>({"MoveType"})
      .Row("ShopMaster", {"ShopId"})
      .Row("HeroSkillMaster", {"StartHeroSkill#"})
      .Row("HeroAbilityMaster.GroupKey", {"AbilityGroupId"})
      .Row("PayMaster.GroupId", {"GrowPayGroupId"})
      .Color({"Color"});

  Add<&HeroSkillMaster::HeroSkillId>()
      .Row("SkillPropertyMaster.GroupId", {"Property"})
      .Sprite("AbilityIcon/*", {"Icon"})
      .Filled({"SkillType"})
      .Member<E_HeroSkillType>({"SkillType"})
      .Prefab("Effect/*", {"PenaltyKey"})
      .Where("SkillType", {"ActiveSkillAdd"})
      .Row("HeroActiveSkillMaster", {"SkillId"})
      .Where("SkillType", {"Missile", "MissileAndStatus"})
      .Row("MissilePropertyMaster.SkillId", {"SkillId"})
      .Where("SkillType",
             {"AttackCountMissile", "AttackCountMissileMotion", "AttackProbMissile", "EnemyHitMissile",
              "CriticalMissile", "ThornsMissile", "MissileBySec", "ActiveSkillMissileProb", "ActiveSkillMissileTarget",
              "ActiveSkillMissileTargetRandom", "ActiveSkillMissileCount", "DashSkillMissile", "DashMoveMissile",
              "DashStartEndMissile", "MoveMissileBySec", "MoveMissileByDistance", "DistanceUnderMissile"})
      .Row("MissileScriptMaster.Key", {"SkillId"})
      .Where("SkillType", {"EnemyHitDebuff", "EnemyHitTimeEffect", "EnemyKillTimeEffect", "AttackCountTimeEffect",
                           "PlayerHitTimeEffect", "ActiveSkillTimeEffect", "ActiveSkillTimeEffectProb",
                           "DashSkillTimeEffect", "LastPowerTimeEffect", "CriticalHitTimeEffect", "EvasionTimeEffect",
                           "TimeEffectBySec", "ExpGetTimeEffect", "RangeTimeEffect"})
      .Row("TimeEffectMaster", {"SkillId"})
      .Where("SkillType", {"RadiusDamage"})
      .Row("RadiusDamageMaster", {"SkillId"})
      .Where("SkillType", {"MonsterDamageBonus"})
      .Row("MonsterDamageBonusMaster", {"SkillId"})
      .Where("SkillType", {"DamageReduce", "DamageReduceByPartnerDead"})
      .Row("DamageReduceMaster.Key", {"SkillId"})
      .Where("SkillType", {"RotationAround", "Guardian"})
      .Prefab("CharacterAround/*", {"SkillId"})
      .Where("SkillType", {"SummonPet"})
      .Row("PetMaster", {"SkillId"})
      .Where("SkillType", {"SummonSupporter"})
      .Row("SupporterMaster", {"SkillId"})
      .Where("SkillType", {"AttackProbMissile", "CriticalMissile", "MissileBySec", "MoveMissileBySec",
                           "ActiveSkillMissileProb", "ActiveSkillMissileCount"})
      .Row("MissileScriptMaster.Key", {"SkillId2"})
      .Where("SkillType", {"AttackCountMissile", "AttackCountMissileMotion", "ActiveSkillMissileTarget",
                           "ActiveSkillMissileTargetRandom", "DashSkillMissile", "LastPowerTimeEffect",
                           "RotationAround", "Guardian"})
      .Row("TimeEffectMaster", {"SkillId2"})
      .Where("SkillType", {"EnemyHitDebuff", "EnemyHitLifeSteal"})
      .Prefab("Effect/*", {"SkillId2"});

  Add<&HeroActiveSkillMaster::id>()
      .Filled({"Icon", "Category", "SkillType"})
      .Row("L_HeroActiveSkillMaster", {"id"})
      .OrFirstOfBlock(10)
      .Sprite("AbilityIcon/*", {"Icon"})
      .Member<E_ActiveSkillCategory>({"Category"})
      .Member<E_ActiveSkillType>({"SkillType"})
      .Row("MissileScriptMaster.Key", {"MissileScript"})
      .Row("TimeEffectMaster", {"TimeEffect"})
      .Where("SkillType", {"SummonPet"})
      .Row("PetMaster", {"Param1"})
      .Where("SkillType", {"SummonSupporter"})
      .Row("SupporterMaster", {"Param1"})
      .Where("SkillType", {"SummonPet", "SummonSupporter", "Whirlwind"})
      .Prefab("Effect/*", {"ParamString"})
      .Where("SkillType", {"BlackHole", "HealField"})
      .Prefab("Prefab/*", {"ParamString"});

  Add<&HeroAbilityMaster::id>()
      .Member<E_AbilityApplyType>({"ApplyType"})
      .Row("EquipSkillMaster", {"EquipSkillId"});

  Add<&MainSkillMaster::pId>()
      .WithoutGap({"Key"}, "Index", 0)
      .Filled({"SkillSlot", "Icon"})
      .Member<E_MainSkillSlot>({"SkillSlot"})
      .Sprite("AbilityIcon/*", {"Icon"})
      .Row("EquipSkillMaster", {"EquipSkill", "HaveSkill#"})
      .Row("PayMaster.GroupId", {"LevelUpTable"})
      .Row("SimpleLevelTableMaster.GroupKey", {"AwakenTable"});

  Add<&StatusSkillMaster::id>()
      .Filled({"SkillType", "Apply"})
      // All that reach a hero: the others do nothing, are second names, or go on with the name of a property.
      .NeedEach<E_StatusSkillType>(
          "SkillType", {"ChargeTimeReduce", "Fire", "Ice", "Electric", "Earth", "AutoCast", "PropertyDash",
                        "PropertyActiveSkill", "PropertyAttack", "CriticalNormal", "CriticalDamageNormal", "PropertyUp",
                        "PropertyCooltime", "PropertyMana"})
      .Need("SkillType",
            {"PropertyUpFire", "PropertyUpIce", "PropertyUpElectric", "PropertyUpEarth", "PropertyUpAutoCast",
             "PropertyUpTrigger", "PropertyUpCategoryActive", "PropertyCooltimeAutoCast", "PropertyManaCategoryActive"})
      .Member<E_StatusSkillType>({"SkillType"})
      .OrBefore("SkillPropertyMaster.SkillType", {"PropertyUp", "PropertyCooltime", "PropertyMana"})
      .OneOf({"Percent", "Default", "Ten"}, {"Apply"});
  Add<&SkillPropertyMaster::id>()
      .Need("SkillType", {"Fire", "Ice", "Electric", "Earth", "AutoCast", "Trigger", "CategoryActive"})
      .Text("SkillProperty_*", {"SkillType"});
}
