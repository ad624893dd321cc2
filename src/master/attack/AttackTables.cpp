/*
 * Describes the tables behind attacks: volleys, missiles, what missiles do besides, timed effects,
 * damage around a point, and changes to damage. The links can run in a circle: a script names a
 * missile, which can name scripts again, directly or through its properties, and a timed effect
 * can name a script as well. Many columns count only beside a certain value of another, so the
 * conditions here must change together with the battle code that reads those columns.
 */
#include "master/Tables.h"
#include "master/attack/DamageReduceMaster.h"
#include "master/attack/MissileMaster.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/attack/MissileScriptMaster.h"
#include "master/attack/MonsterDamageBonusMaster.h"
#include "master/attack/RadiusDamageMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_MissileLogicType.h"
#include "master/define/E_MissileSkillType.h"
#include "master/define/E_TimeEffect.h"

void Tables::AddAttacks() {
  // Other tables name a script by `Key`, although its rows are keyed by `id`. A single shot has no
  // pause to the next, so `ShotDelay` means nothing there; a single missile per shot likewise has
  // no spread, width or order. A row with `ShotCount` 1 and `MissilePerShot` 5 therefore still
  // uses `AngleRange`, but not `ShotDelay`.
  Add<&MissileScriptMaster::id>()
      .Named({"Key"}, {"Enemy_Arrow_Giant", "Enemy_Hit_Giant", "Enemy_Spores_Giant"})
      .Need("Key", {"Enemy_Firethrower_1"})  // what missile towers shoot
      .Filled({"MissileId", "MissilePerShot", "ShotCount"})
      .Row("MissileMaster", {"MissileId"})
      .Onward()
      .With("CameraShakeTime", {"CameraShakePower"})
      .With("UseAbsAngle", {"AbsAngle"})
      .With("UseCustomPosition", {"CustomPositionX", "CustomPositionY", "CustomPositionZ"})
      .Where("ShotCount", {"1"})
      .Unread({"ShotDelay"})
      .Where("MissilePerShot", {"1"})
      .Unread({"AngleRange", "MissilePerWidth", "MissilePerShotInverseOrder"})
      .Sound("Se/*", {"CreateSE"})
      .Prefab("Effect/*", {"CreateEffect"});

  // `BulletType` decides which columns count, and `And` narrows a condition further. A "Linear"
  // missile ignores `UseAbsDistance`, `DistanceMin` and `DistanceMax`; with `GuideAngle` 0 it
  // ignores `CustomParam1` and `DistanceDivision` too, while with 30 it keeps these two but needs
  // a `GuideCurveSpeed`. `Scale` may be empty only if `ScaleAccel` is set, which in turn asks for
  // `ScaleMax`. The timing of the rotation is idle only when both `Rotation` and `RotationAccel`
  // are 0.
  Add<&MissileMaster::MissileId>()
      .Named({"MissileId"})
      .Filled({"Prefab", "BulletType"})
      .Where("ScaleAccel", {"0"})
      .Filled({"Scale"})
      .Prefab("Missile/*", {"Prefab"})
      .Kind<E_MissileLogicType>("BulletType", {"battle/missile/MissileFactory"})
      .Member<E_MissileSpawnPosition>({"SpawnPosition"})
      .Row("MissileScriptMaster.Key", {"DestroyMissileScript", "MoveMissileScript"})
      .Onward()
      .Row("MissilePropertyMaster.SkillId", {"MissileProperty#"})
      .Onward()
      .Prefab("Effect/*", {"CreateEffect", "DestroyEffect", "HitEffect", "ObstacleCollisionEffect"})
      .Prefab("*", {"WarningPrefab"})
      .Sound("Se/*", {"CreateSE", "HitDamageSE", "HitObstacleSE", "DestroySE"})
      .With("GuideAngle", {"GuideCurveSpeed"})
      .With("UseRotateAroundByStartPosition", {"RotateAroundByStartPositionStartDelay"})
      .With("UseCustomPosition", {"CustomPositionX", "CustomPositionY", "CustomPositionZ"})
      .With("MoveMissileScript", {"MoveMissileStartDelay", "MoveMissileRepeatTime", "MoveMissileLimitCount"})
      .With("WarningTime", {"WarningRange"})
      .With("SpeedAccel", {"SpeedAccelStartDelay", "LimitSpeedMin", "LimitSpeedMax"})
      .With("RotationAccel", {"RotationMin", "RotationMax"})
      .With("CreateEffect", {"CreateEffectScale"})
      .Unless("GuideAngle", {"0"})
      .Filled({"GuideCurveSpeed"})
      .Unless("SpeedAccel", {"0"})  // without a bound it would stand still
      .Filled({"LimitSpeedMax"})
      .Unless("ScaleAccel", {"0"})
      .Filled({"ScaleMax"})
      .Unless("MoveMissileScript", {""})  // one volley a frame
      .And("MoveMissileLimitCount", {"0"})
      .Filled({"MoveMissileRepeatTime"})
      .Where("Rotation", {"0"})
      .And("RotationAccel", {"0"})
      .Unread({"RotationStartDelay", "RotationLifeTime", "RotationInverseTime"})
      .Unless("IgnoreObstacle", {"0"})
      .Unread({"ObstacleForwardOnly"})
      .Unless("BulletType", {"Linear"})
      .Unread({"GuideAngle", "UseRotateAroundByStartPosition"})
      .Unless("BulletType", {"Parabola"})
      .Unread({"ForceSplashRate"})
      .Unless("BulletType", {"Linear", "Parabola"})
      .Unread({"CustomParam1"})
      .Where("BulletType", {"Linear"})
      .Unread({"UseAbsDistance", "DistanceMin", "DistanceMax"})
      .Where("BulletType", {"Linear"})
      .And("GuideAngle", {"0"})
      .Unread({"CustomParam1", "DistanceDivision"})
      .Where("BulletType", {"DirectSelf", "DirectTarget"})
      .And("UseAbsDistance", {"0"})
      .Unread({"DistanceMin", "DistanceMax", "DistanceDivision"})
      .Where("DistanceDivision", {"1"})  // the first of a shot may go farthest
      .MayFall({"DistanceMin"})
      .Where("BulletType", {"DirectSelf", "DirectTarget"})  // exactly so far
      .MayFall({"DistanceMin"})
      .Where("BulletType", {"Lazer"})
      .Unread({"UseAbsDistance", "DistanceDivision", "SpeedStartMin", "SpeedStartMax", "SpeedAccel"});

  // `TargetId` is read by `SkillType`: a script key for "Explosion", a row of
  // `RadiusDamageMaster`, `TimeEffectMaster` or `PetMaster` for others, a prefab for "MoveLazer",
  // and the name of an enum member for the two kinds that raise damage over time. `TimeEffectId`
  // and `MonsterDamageBonusId` keep their one target whatever the kind. Missiles refer to
  // `SkillId`, not to `id`.
  Add<&MissilePropertyMaster::id>()
      .Named({"SkillId"})
      .Filled({"SkillType"})
      .Kind<E_MissileSkillType>("SkillType", {"battle/missile/skills/"})
      .Where("SkillType", {"Explosion"})
      .Row("MissileScriptMaster.Key", {"TargetId"})
      .Needed()
      .Onward()
      .Where("SkillType", {"RadiusDamage"})
      .Row("RadiusDamageMaster", {"TargetId"})
      .Needed()
      .Where("SkillType", {"ChargeAttackTimeEffect"})
      .Row("TimeEffectMaster", {"TargetId"})
      .Needed()
      .Where("SkillType", {"SummonPet"})
      .Row("PetMaster", {"TargetId"})
      .Needed()
      .Where("SkillType", {"MoveLazer"})
      .Prefab("*", {"TargetId"})
      .Needed()
      .Where("SkillType", {"DotDamageUp", "HasDotDamageUp"})
      .Member<E_DotDamageType>({"TargetId"})
      // As strong as what they name; but the text of an ability shows the value.
      .Where("SkillType", {"DrainHp", "Enchant", "Penetrait", "RadiusDamage"})
      .ButNamed("SkillId", {{"EquipSkillMaster.SkillId", "DescPointKey", "", true}, {"HeroSkillMaster.SkillId"}})
      .Unread({"SkillValue", "StartMin", "StartMax"})
      .Row("TimeEffectMaster", {"TimeEffectId"})
      .Row("MonsterDamageBonusMaster", {"MonsterDamageBonusId"})
      .Member<E_MissileAttachPos>({"AttachEffectPos"})
      .Prefab("Effect/*", {"AttachEffect", "CustomEffect"});

  // `Prob` may stay empty where `ProbForBoss` is set, so an effect can be meant for bosses alone.
  // Effects that are only on or off have no strength, which leaves their value columns without
  // use. The exception is the parameter "ConvertSkillToTime": a "Stun" with it still uses
  // `SkillValue` and its growth by level, though not `SkillValueForBoss`. `AddSkillId` leads to
  // another row of this same table.
  Add<&TimeEffectMaster::SkillId>()
      .Named({"SkillId"})
      .Need("SkillId", {"Invincibility1sForTag", "InvincibilityForBattleItem", "InvincibilityForRevive",
                        "MoveSpeedDownSlowTile", "StunForBattleItem"})
      .Filled({"SkillType"})
      .Where("ProbForBoss", {"0"})
      .Filled({"Prob"})
      .Kind<E_TimeEffect>("SkillType", {"battle/character/effects/TimeEffect"})
      .Where("SkillType", {"DotDamage"})
      .Member<E_DotDamageType>({"SkillTypeParam"})
      .Where("SkillType", {"SkillPropertyUp"})
      .Row("SkillPropertyMaster.SkillType", {"SkillTypeParam"})
      .Else()  // those with one word replace each other
      .Free({"SkillTypeParam"})
      .Where("SkillType", {"Freeze", "Invincibility", "Snare", "StatusImmune", "Stun"})  // on or off
      .Unread({"SkillValueForBoss"})
      .Where("SkillType", {"Freeze", "Invincibility", "Snare", "StatusImmune", "Stun"})
      .AndNot("SkillTypeParam", {"ConvertSkillToTime"})
      .Unread({"SkillValue", "AddSkillValueByLevel", "StartMin", "StartMax"})
      .Row("TimeEffectMaster", {"AddSkillId"})
      .Onward()
      .Row("MissileScriptMaster.Key", {"ExtensionMasterKey"})
      .Prefab("Effect/*", {"CreateEffect", "DestroyEffect", "CustomEffect", "AttachEffect"})
      .Member<E_CharacterPosition>({"AttachPosition"});

  // Reached from a missile property of the kind "RadiusDamage" by `SkillId`. `AttachEffect` is
  // required, while `HitEffect` may be left out.
  Add<&RadiusDamageMaster::SkillId>()
      .Named({"SkillId"})
      .Filled({"AttachEffect"})
      .Row("TimeEffectMaster", {"TimeEffectId"})
      .Prefab("Effect/*", {"AttachEffect", "HitEffect"});

  // Abilities of the kind "DamageReduce" name a row by `Key`, so a changed `Key` must be changed
  // there too.
  Add<&DamageReduceMaster::id>()
      .Named({"Key"})
      .Filled({"SkillType"})
      .Kind<E_DamageReduceType>("SkillType", {"domain/data/character/DataDamageReduce"});
  // Named from two sides, by abilities of the kind "MonsterDamageBonus" and by the
  // `MonsterDamageBonusId` of missile properties; a renamed `SkillId` has to be followed in both.
  Add<&MonsterDamageBonusMaster::SkillId>()
      .Named({"SkillId"})
      .Member<E_EnemyGrade>({"MonsterGrade"})
      .Member<E_MonsterType>({"MonsterType#"});
}
