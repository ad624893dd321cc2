/*
 * Registers the seven tables of heroes and their skills and states what their rows must hold. A
 * hero names its passive skills in `HeroSkillMaster` and its abilities by group; abilities and
 * main skills lead to `EquipSkillMaster`, whose `SkillId` leads back to `HeroSkillMaster`. Many
 * columns change their meaning with the row's `SkillType`, so the long chains sort the kinds into
 * groups and give each group its own target table or asset. Column, table and kind names are
 * mostly plain text here: after renaming one, change it here too, as the compiler won't point it
 * out.
 */
#include "master/Tables.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_ActiveSkillType.h"
#include "master/define/E_HeroSkillType.h"
#include "master/define/E_StatusSkillType.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"
#include "master/hero/HeroAbilityMaster.h"
#include "master/hero/HeroActiveSkillMaster.h"
#include "master/hero/HeroMaster.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/hero/MainSkillMaster.h"
#include "master/hero/SkillPropertyMaster.h"
#include "master/hero/StatusSkillMaster.h"

// In the patterns, "*" takes the value of the column and "#" the number at the end of a column's
// name: "StartHeroSkill#" covers `StartHeroSkill1` to `StartHeroSkill5`. A `Where` narrows the
// checks that follow it, and the next `Where` on the kind takes its place, as a row has just one
// kind. `Needed`, `Several`, `ForEach` and `Or` refine the check right before them, so a line put
// in between would change which check they belong to.
void Tables::AddHeroes() {
  // Two steps from a card to its passive skill: `MainSkillMaster` rows whose `SkillSlot` is
  // `Attack` give an `EquipSkill`, and that row of `EquipSkillMaster` gives the `SkillId`. A card
  // in the `Support` slot doesn't count. The skills found this way are the exceptions below, where
  // strength columns are otherwise declared unread: the battle power goes by `SkillValue` and
  // `BattleRateWeight` of an attacking card whatever its kind does with them.
  const std::vector<ColumnOfRows> attackingCards{{"MainSkillMaster.EquipSkill", "SkillSlot", "Attack"},
                                                 {"EquipSkillMaster.SkillId"}};

  // `Icon` serves two assets: with the value "Knight" the row needs the sprite
  // "CharacterIcon/Knight" and the picture "CharacterImage/Knight_illust". The description hangs
  // on the id instead, so hero 12 needs the text "HeroDesc_12", and a changed id needs a new text.
  // `SoldBy` ties the offer in `ShopId` back to this hero by the type `Character` and the id,
  // which a mere link to some row of `ShopMaster` would not do. `GrowPayGroupId` must be filled
  // because grow levels take their prices from it.
  Add<&HeroMaster::id>()
      .Filled({"Icon", "Prefab", "MoveType", "MaxLevel", "Pow", "HpMin", "AttackMin", "AttackSpeedMin", "MoveSpeedMin",
               "DashSpeedMin", "DefaultMoveSpeedForAnimation", "GrowPayGroupId"})
      .Text("*", {"NameKey"})
      .Text("HeroDesc_*", {"id"})
      .Sprite("CharacterIcon/*", {"Icon"})
      .Picture("CharacterImage/*_illust", {"Icon"})
      .Prefab("Character/*", {"Prefab"})
      .Member<E_MoveType>({"MoveType"})
      .Row("ShopMaster", {"ShopId"})
      .SoldBy("ShopId", "Character", "id")
      .Row("HeroSkillMaster", {"StartHeroSkill#"})
      .Row("HeroAbilityMaster.GroupKey", {"AbilityGroupId"})
      .Row("PayMaster.GroupId", {"GrowPayGroupId"})
      .Color({"Color"});

  // `SkillType` decides what `SkillId`, `SkillId2` and the parameters name. For
  // `AttackCountMissile`, `SkillId` must name a missile script, while `SkillId2` may name a timed
  // effect or stay empty. For `CooltimeReduce`, `Param1` 1 makes `Param2` a category, and 2 makes
  // it the id of one active skill. `SameElementMissile` needs a script for each of four elements.
  // A new kind therefore has to be entered in every group that fits it: for `SkillId`, for
  // `SkillId2`, for the parameters, among the kinds that need a pause or distance, and among those
  // whose strength columns go unread.
  Add<&HeroSkillMaster::HeroSkillId>()
      .Named({"HeroSkillId"})
      .Row("SkillPropertyMaster.GroupId", {"Property"})
      .Sprite("AbilityIcon/*", {"Icon"})
      .Filled({"SkillType"})
      .Kind<E_HeroSkillType>(
          "SkillType", {"battle/skill/passive/", "battle/skill/triggered/", "domain/data/hero/HeroAbilityBuilder"})
      .Where("SkillType", {"ActiveSkillMissileByManaRate", "MoveAutoAttack"})
      .Prefab("Effect/*", {"PenaltyKey"})
      // What these two name depends on the kind. One that isn't listed leaves them empty.
      .Where("SkillType", {"AttackCountMissile",
                           "AttackCountMissileMotion",
                           "AttackCountMissileByPartner",
                           "AttackProbMissile",
                           "EnemyHitMissile",
                           "CriticalMissile",
                           "ThornsMissile",
                           "MissileBySec",
                           "RepeatMissileRandomTarget",
                           "PartnerAttackByTime",
                           "ActiveSkillMissileProb",
                           "ActiveSkillMissileTarget",
                           "ActiveSkillMissileTargetRandom",
                           "ActiveSkillMissileHoldRepeatTime",
                           "ActiveSkillMissileHoldRepeatTimeRandom",
                           "ActiveSkillMissileCount",
                           "DashSkillMissile",
                           "DashMoveMissile",
                           "DashStartEndMissile",
                           "MoveMissileBySec",
                           "MoveMissileByDistance",
                           "DistanceUnderMissile",
                           "DistanceUnderMissileByPartner",
                           "ConvertSkillToAttackSpecial"})
      .Row("MissileScriptMaster.Key", {"SkillId"})
      .Needed()
      .Where("SkillType", {"AttackCountMissileByWeapon"})
      .Row("MissileScriptMaster.Key", {"SkillId"})
      .Needed()
      .ForEach<E_WeaponType>()
      .Where("SkillType", {"SameElementMissile"})
      .Row("MissileScriptMaster.Key", {"SkillId"})
      .Needed()
      .ForEach({"Fire", "Ice", "Electric", "Earth"})
      .Where("SkillType",
             {"EnemyHitDebuff", "EnemyHitTimeEffect", "EnemyKillTimeEffect", "AttackCountTimeEffect",
              "PlayerHitTimeEffect", "ActiveSkillTimeEffect", "ActiveSkillTimeEffectProb", "DashSkillTimeEffect",
              "CriticalHitTimeEffect", "EvasionTimeEffect", "TimeEffectBySec", "ExpGetTimeEffect", "RangeTimeEffect"})
      .Row("TimeEffectMaster", {"SkillId"})
      .Needed()
      // These do something without it as well.
      .Where("SkillType", {"MoveChargeAttack", "ActiveSkillMissileByManaRate", "ChangeActiveSkill",
                           "ChangeActiveSkillNormal", "ChangeActiveSkillNormalNoMotion"})
      .Row("MissileScriptMaster.Key", {"SkillId"})
      .Where("SkillType", {"MoveAutoAttack", "LastPowerTimeEffect", "ChangeActiveSkillTimeEffect",
                           "ChangeActiveSkillTimeEffectNoMotion", "ChangeActiveSkillTimeEffectNormal",
                           "ChangeActiveSkillTimeEffectNormalNoMotion"})
      .Row("TimeEffectMaster", {"SkillId"})
      .Where("SkillType", {"ActiveSkillAdd"})
      .Row("HeroActiveSkillMaster", {"SkillId"})
      .Needed()
      .Where("SkillType", {"Missile", "MissileAndStatus"})
      .Row("MissilePropertyMaster.SkillId", {"SkillId"})
      .Needed()
      .Where("SkillType", {"RadiusDamage"})
      .Row("RadiusDamageMaster", {"SkillId"})
      .Needed()
      .Where("SkillType", {"MonsterDamageBonus"})
      .Row("MonsterDamageBonusMaster", {"SkillId"})
      .Needed()
      .Where("SkillType", {"DamageReduce", "DamageReduceByPartnerDead"})
      .Row("DamageReduceMaster.Key", {"SkillId"})
      .Needed()
      .Where("SkillType", {"MaxHpUpWithHeal"})
      .Row("StatusSkillMaster.SkillId", {"SkillId"})
      .Needed()
      .Where("SkillType", {"RotationAround", "Guardian"})
      .Prefab("CharacterAround/*", {"SkillId"})
      .Needed()
      .Where("SkillType", {"SummonPet"})
      .Row("PetMaster", {"SkillId"})
      .Needed()
      .Where("SkillType", {"SummonSupporter"})
      .Row("SupporterMaster", {"SkillId"})
      .Needed()
      .Where("SkillType", {"SkillPropertyUp", "SkillPropertyCooltimeReduce"})
      .Row("SkillPropertyMaster.SkillType", {"SkillId"})
      .Needed()
      .Where("SkillType", {"SkillPropertyUpByManaRate", "SamePropertyUp", "MoveProperty"})
      .Row("SkillPropertyMaster.SkillType", {"SkillId"})
      .Needed()
      .Several()
      .Where("SkillType", {"IgnoreDotDamage"})
      .Member<E_DotDamageType>({"SkillId"})
      .Needed()
      .Where("SkillType", {"MainSkillLevelUp"})
      .OneOf({"Attack", "Support", "ActiveSkill"}, {"SkillId"})
      .Where("SkillType", {"ManaUnderConditionUp", "ManaOverConditionUp"})
      .OneOf({"Attack", "AttackNormal", "AttackSkill", "AttackSpeed", "RecoveryHp", "RecoveryMana", "Critical",
              "CriticalSkill", "CriticalDamage", "CriticalDamageSkill", "DamageReduce"},
             {"SkillId"})
      .Needed()
      .Where("SkillType", {"MoveStatusUpBySec", "StatisticsActiveSkill", "StatisticsDash", "StatisticsEnemyKill",
                           "StatisticsKillByActiveSkill", "StatisticsKillByAttackNormal", "StatisticsPlayerHit"})
      .OneOf({"Attack", "AttackSpeed", "Critical", "CriticalDamage", "MoveSpeed", "SkillDamage", "Mana", "RecoveryMana",
              "AttackWeaponBonus"},
             {"SkillId"})
      .Where("SkillType", {"NoHitStatusUpBySec"})
      .OneOf({"Attack", "AttackSpeed", "Critical", "CriticalDamage", "MoveSpeed", "SkillDamage", "RecoveryMana"},
             {"SkillId"})
      .Needed()

      .Where("SkillType",
             {"AttackProbMissile", "CriticalMissile", "MissileBySec", "MoveMissileBySec", "ActiveSkillMissileProb",
              "ActiveSkillMissileCount", "ChangeActiveSkillTimeEffect", "ChangeActiveSkillTimeEffectNoMotion",
              "ChangeActiveSkillTimeEffectNormal", "ChangeActiveSkillTimeEffectNormalNoMotion"})
      .Row("MissileScriptMaster.Key", {"SkillId2"})
      .Where("SkillType",
             {"AttackCountMissile", "AttackCountMissileMotion", "AttackCountMissileByPartner",
              "ActiveSkillMissileTarget", "ActiveSkillMissileTargetRandom", "ActiveSkillMissileHoldRepeatTime",
              "ActiveSkillMissileHoldRepeatTimeRandom", "DashSkillMissile", "LastPowerTimeEffect", "RotationAround",
              "Guardian", "ConvertSkillToAttackSpecial", "ChangeActiveSkill", "ChangeActiveSkillNormal",
              "ChangeActiveSkillNormalNoMotion"})
      .Row("TimeEffectMaster", {"SkillId2"})
      .Where("SkillType", {"ActiveSkillMissileByManaRate", "MoveAutoAttack", "SameElementMissile"})
      .Row("SkillPropertyMaster.SkillType", {"SkillId2"})
      .Several()
      .Where("SkillType", {"EnemyHitDebuff", "EnemyHitLifeSteal", "Thorns", "SkillPropertyUpByManaRate"})
      .Prefab("Effect/*", {"SkillId2"})
      .Where("SkillType", {"MoveChargeAttack"})
      .Color({"SkillId2"})

      .Where("SkillType",
             {"ManaReduceActiveSkill", "ChangeActiveSkill", "ChangeActiveSkillNormal",
              "ChangeActiveSkillNormalNoMotion", "ChangeActiveSkillTimeEffect", "ChangeActiveSkillTimeEffectNoMotion",
              "ChangeActiveSkillTimeEffectNormal", "ChangeActiveSkillTimeEffectNormalNoMotion"})
      .Row("HeroActiveSkillMaster", {"Param1"})
      .Where("SkillType", {"RandomAbilityUpgrade"})
      .Row("EquipSkillMaster", {"Param1"})
      .Where("SkillType", {"ActiveSkillMissileTarget", "ActiveSkillMissileTargetRandom",
                           "ActiveSkillMissileHoldRepeatTime", "ActiveSkillMissileHoldRepeatTimeRandom"})
      .Row("HeroActiveSkillMaster", {"Param1"})
      .Or({"1000", "2000", "3000"})  // all of a category
      .Where("SkillType", {"CooltimeReduce"})
      .And("Param1", {"1"})
      .Member<E_ActiveSkillCategory>({"Param2"})
      .Where("SkillType", {"CooltimeReduce"})
      .And("Param1", {"2"})
      .Row("HeroActiveSkillMaster", {"Param2"})
      // Without a pause, or a way to walk, they would act in each frame.
      .Where("SkillType", {"MissileBySec", "MoveMissileBySec", "RangeTimeEffect", "RecoveryHealSec",
                           "SameElementMissile", "TimeEffectBySec"})
      .Filled({"Param1"})
      .Where("SkillType", {"RepeatMissileRandomTarget"})
      .Filled({"Param2"})
      .Where("SkillType", {"DashMoveMissile", "DistanceUnderMissile", "MoveMissileByDistance"})
      .Filled({"Param3"})
      // The combat power takes the strength of all skills that an attacking card grants.
      .ButNamed("HeroSkillId", attackingCards)
      .Unread({"BattleRateWeight"})
      // Their strength is that of the missile's properties or of the timed effect, or they have none.
      .Where("SkillType",
             {"Missile", "ActiveSkillTimeEffect", "AttackCountTimeEffect", "CriticalHitTimeEffect",
              "DashSkillTimeEffect", "EnemyHitTimeEffect", "EnemyKillTimeEffect", "EvasionTimeEffect",
              "ExpGetTimeEffect", "LastPowerTimeEffect", "PlayerHitTimeEffect", "RangeTimeEffect", "TimeEffectBySec",
              "IgnoreDotDamage", "IgnoreFirstDamage", "IgnoreMoveSpeedDown", "Levitation"})
      .ButNamed("HeroSkillId", attackingCards)
      .Unread({"SkillValue", "AddSkillByLevel", "StartMin", "StartMax", "BalanceRate"})
      // Theirs are the numbers below `Param1` and its like, or another table's; but an ability's text may show the
      // value.
      .Where("SkillType", {"AllCharacterMoveSpeedUp", "AttackUpUntilDamage", "BattleClearHealAll",
                           "BattleClearHealSelf", "DamageReduce", "DistanceUnderMissile", "DistanceUnderMoveSpeedDown",
                           "DistanceUnderNotExistEnemyAttackSpeedUp", "FixedBodyAttackDamage", "Guardian",
                           "MaxHpUpWithHeal", "MissileAndStatus", "MonsterDamageBonus", "RepeatMissileRandomTarget",
                           "ThornsMissile", "TimeStopByDamage"})
      .ButNamed("HeroSkillId", {{"EquipSkillMaster.SkillId", "DescPointKey", "", true}})
      .Unread({"SkillValue", "AddSkillByLevel", "StartMin", "StartMax", "BalanceRate"});

  // `ParamString` is a timed effect for `Heal`, an effect prefab for `SummonPet`, a prefab from
  // another folder for `BlackHole` and a missile script for `HoldChargeMissile`; a new kind must
  // join the group that matches how its code uses the text. A skill without a text row of its own
  // may fall back on the first of its block of ten ids. A row with `Mana` 0 must have a
  // `Cooltime`, since neither price nor pause would otherwise limit its casts. `CheckDistance`
  // must be filled because a cast needs a target within that range.
  Add<&HeroActiveSkillMaster::id>()
      .Named({"id"})
      .Filled({"Icon", "Category", "SkillType", "CheckDistance"})
      .Row("L_HeroActiveSkillMaster", {"id"})
      .OrFirstOfBlock(10)
      .Sprite("AbilityIcon/*", {"Icon"})
      .Member<E_ActiveSkillCategory>({"Category"})
      .OneOf({"0", "1", "2"}, {"MotionIndex"})
      .Kind<E_ActiveSkillType>("SkillType", {"battle/skill/active/"})
      .Row("MissileScriptMaster.Key", {"MissileScript"})
      .Row("TimeEffectMaster", {"TimeEffect"})
      .Where("SkillType", {"SummonPet"})
      .Row("PetMaster", {"Param1"})
      .Needed()
      .Where("SkillType", {"SummonSupporter"})
      .Row("SupporterMaster", {"Param1"})
      .Needed()
      // Who casts without these pays mana for nothing.
      .Where("Mana", {"0"})
      .Filled({"Cooltime"})
      .Where("SkillType", {"SummonPet", "SummonSupporter"})
      .Filled({"Param3"})
      .Where("SkillType", {"BlackHole", "HealField"})
      .Filled({"ParamString", "Param4", "Param5"})
      .Where("SkillType", {"Heal", "HoldHeal", "SummonPet", "SummonSupporter"})
      .Unread({"MissileScript"})
      .Where("SkillType", {"HoldHeal", "HoldMissile", "HoldChargeMissile", "SummonPet", "Whirlwind"})
      .Unread({"TimeEffect"})
      // Three texts by the kind. One that isn't listed leaves them empty.
      .Where("SkillType", {"Default", "Heal", "BackJump"})
      .Row("TimeEffectMaster", {"ParamString"})
      .Where("SkillType", {"SummonPet", "SummonSupporter", "Whirlwind"})
      .Prefab("Effect/*", {"ParamString"})
      .Where("SkillType", {"BlackHole", "HealField"})
      .Prefab("Prefab/*", {"ParamString"})
      .Where("SkillType", {"SummonPet", "SummonSupporter", "Heal"})
      .Prefab("Effect/*", {"ParamString2"})
      .Where("SkillType", {"HoldMissile"})
      .Sound("Se/*", {"ParamString2"})
      .Where("SkillType", {"HoldChargeMissile"})
      .Row("MissileScriptMaster.Key", {"ParamString", "ParamString2", "ParamString3"});

  // The cap on `Level` isn't a number in the code but the `ValueInt` of the `GlobalConfigMaster`
  // row whose `Key` is `MaxGrowLevel`. If that were 50, an ability at level 50 would pass and one
  // at 51 would not, since no hero could grow far enough to unlock it. Lowering the setting can
  // therefore make existing rows fail. `EquipSkillId` is needed because the row itself carries no
  // effect: what the ability does, its icon and its kind all come from `EquipSkillMaster`.
  Add<&HeroAbilityMaster::id>()
      .Named({"GroupKey"})
      .AtMost({{"GlobalConfigMaster.ValueInt", "Key", "MaxGrowLevel"}}, {"Level"})
      .Member<E_AbilityApplyType>({"ApplyType"})
      .Row("EquipSkillMaster", {"EquipSkillId"})
      .Needed();

  // Rows are registered by `pId`, but those of one skill share a `Key` and are counted by `Index`
  // from 0, unlike levels that start at 1: three rows have 0, 1 and 2. The slot builds the text
  // keys, so `Attack` needs "AttackAwakeInfo" and may also have "AttackAwakeInfo_1". The two
  // growth columns point to different tables: `LevelUpTable` to a price group in `PayMaster`,
  // `AwakenTable` to a group in `SimpleLevelTableMaster`. `HaveSkill#` isn't among the filled
  // columns, whereas `EquipSkill` is.
  Add<&MainSkillMaster::pId>()
      .Named({"Key"})
      .WithoutGap({"Key"}, "Index", 0)
      .Filled({"SkillSlot", "Icon", "EquipSkill", "MaxLevel", "LevelUpTable", "AwakenTable"})
      .Member<E_MainSkillSlot>({"SkillSlot"})
      .Text("*AwakeInfo", {"SkillSlot"})
      .OptionalText("*AwakeInfo_1", {"SkillSlot"})
      .Sprite("AbilityIcon/*", {"Icon"})
      .Row("EquipSkillMaster", {"EquipSkill", "HaveSkill#"})
      .Row("PayMaster.GroupId", {"LevelUpTable"})
      .Row("SimpleLevelTableMaster.GroupKey", {"AwakenTable"});

  // Some kinds are put together from a prefix and the name of a skill property: `PropertyUpFire`
  // is `PropertyUp` followed by `Fire`, and `PropertyManaCategoryActive` is `PropertyMana`
  // followed by `CategoryActive`. The bare prefixes are therefore excepted from the members that
  // need a row, and the full names wanted are listed by hand. `OrBefore` lets such a name pass
  // although it is no member of the enum, as long as its ending is a `SkillType` of
  // `SkillPropertyMaster`. A new member of `E_StatusSkillType` needs a row or a place among the
  // exceptions.
  Add<&StatusSkillMaster::id>()
      .Named({"SkillId"})
      .Filled({"SkillType", "Apply"})
      // All that reach a hero: the others do nothing, are second names, or go on with the name of a property.
      .NeedEach<E_StatusSkillType>(
          "SkillType", {"ChargeTimeReduce", "Fire", "Ice", "Electric", "Earth", "AutoCast", "PropertyDash",
                        "PropertyActiveSkill", "PropertyAttack", "CriticalNormal", "CriticalDamageNormal", "PropertyUp",
                        "PropertyCooltime", "PropertyMana"})
      .Need("SkillType",
            {"PropertyUpFire", "PropertyUpIce", "PropertyUpElectric", "PropertyUpEarth", "PropertyUpAutoCast",
             "PropertyUpTrigger", "PropertyUpCategoryActive", "PropertyCooltimeAutoCast", "PropertyManaCategoryActive"})
      .Kind<E_StatusSkillType>("SkillType",
                               {"domain/rules/ability/StatusSkillManager", "domain/data/hero/HeroAbilityBuilder"})
      .OrBefore("SkillPropertyMaster.SkillType", {"PropertyUp", "PropertyCooltime", "PropertyMana"})
      .OneOf({"Percent", "Default", "Ten"}, {"Apply"});
  // The seven names needed here are the endings that the `PropertyUp` kinds above are built with,
  // so both lists have to change together: without `Trigger`, `PropertyUpTrigger` would have no
  // property to refer to. Other tables reach a property in two ways, neither of them by `id`: the
  // `Property` of a hero skill names the `GroupId`, while kinds such as `SkillPropertyUp` name the
  // `SkillType` in their `SkillId`. A new property also needs its text, as "SkillProperty_Fire"
  // for `Fire`.
  Add<&SkillPropertyMaster::id>()
      .Named({"GroupId"})
      .Need("SkillType", {"Fire", "Ice", "Electric", "Earth", "AutoCast", "Trigger", "CategoryActive"})
      .Text("SkillProperty_*", {"SkillType"});
}
