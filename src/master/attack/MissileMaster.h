#pragma once
#include "framework/master/MasterBase.h"

/// The projectiles. Distances and speeds are in hundredths of a unit, scales in thousandths, turns in tenths of a
/// degree; real numbers are seconds.
struct MissileMaster : MasterBase<std::string, MissileMaster> {
  int32_t id = 0;
  /// By which scripts name it.
  std::string MissileId;
  std::string Prefab;                              ///< In "Missile/".
  std::string BulletType;                          ///< `E_MissileLogicType`.
  std::string DestroyMissileScript;                ///< `MissileScriptMaster::Key`, fired where it ends.
  std::string MissileProperty1, MissileProperty2;  ///< `MissilePropertyMaster::SkillId`.
  std::string SpawnPosition;                       ///< `E_MissileSpawnPosition`.
  int32_t IgnoreObstacle = 0;                      ///< Not 0: flies through.
  int32_t ObstacleForwardOnly = 0;                 ///< 1: only what lies ahead stops it.
  int32_t KnockbackRate = 0;                       ///< Thousandths.
  int32_t GuideAngle = 0;                          ///< Homes on targets within this cone, in degrees; 0 for none.
  float GuideCurveSpeed = 0;                       ///< How fast it turns then.
  int32_t SkillRate = 0;                           ///< Damage in thousandths of the attack.
  int32_t AddCritical = 0;                         ///< More critical chance, in thousandths.
  int32_t IgnoreChildSpawn = 0;                    ///< 1: calls no further shots forth.
  int32_t SpeedStartMin = 0;                       ///< The least speed that it may start with.
  int32_t SpeedAccel = 0;                          ///< For each second.
  /// Bounds of a speed that changes.
  int32_t LimitSpeedMin = 0, LimitSpeedMax = 0;
  float LifeTime = 0;            ///< 0 for no limit.
  float ColliderStartDelay = 0;  ///< Hits nobody before.
  float ColliderResetTime = 0;   ///< May hit the same target again after.
  /// How many targets it goes through. From 100 on it is the damage lost at each instead, and 99 are the limit.
  int32_t Penetration = 0;
  /// Size in thousandths, and what it gains a second.
  int32_t Scale = 0, ScaleAccel = 0;
  int32_t ScaleMin = 0, ScaleMax = 0;  ///< With 0 as its most, a projectile that grows ends at once.
  /// Turn a second, what that gains a second, and its bounds.
  int32_t Rotation = 0, RotationAccel = 0, RotationMin = 0, RotationMax = 0;
  /// The length of lasers, and how far others fly or land: hundredths of a unit. Without `UseAbsDistance` those that
  /// are thrown take it as thousandths of the way to the target.
  int32_t DistanceMin = 0, DistanceMax = 0;
  /// In "Effect/": where it starts, ends, hits somebody, and meets a wall.
  std::string CreateEffect, DestroyEffect, HitEffect, ObstacleCollisionEffect;
  int32_t UseAbsDistance = 0;                   ///< 1: flies so far, wherever the target is.
  int32_t CheckOverlapDamageBySameMissile = 0;  ///< 1: all of this kind count as one for the time between hits.
  /// In "Se/": where it starts, hits somebody, meets a wall, and ends.
  std::string CreateSE, HitDamageSE, HitObstacleSE, DestroySE;
  float WarningTime = 0;  ///< Marks the ground so long before.
  /// Seconds from the shot to its start.
  float StartDelayTime = 0;
  int32_t CustomParam1 = 0;  ///< By the way of flight: milliseconds, a launch angle in degrees, or hundredths.
  /// The most. Each draws its own between the two.
  int32_t SpeedStartMax = 0;
  int32_t ForceKnockBack = 0;  ///< Not 0: counts instead of the shooter's.
  /// Nothing reads these: the values themselves switch it on.
  int32_t UseSpeedAccel = 0, UseScaleAnimation = 0, UseRotationAnimation = 0;
  int32_t UseCustomPosition = 0;  ///< 1: starts at this offset from the shooter, in units.
  /// That offset.
  float CustomPositionX = 0, CustomPositionY = 0, CustomPositionZ = 0;
  /// 1: shields that orbit a hero let it pass.
  int32_t IgnoreMissileBlocker = 0;
  int32_t LinkParentMove = 0;  ///< 1: moves with whom it comes from.
  /// 1: those of a shot share the range from least to most. Of one that homes the milliseconds until it stops doing so.
  int32_t DistanceDivision = 0;
  int32_t UseRotateAroundByStartPosition = 0;       ///< 1: circles the place where it started.
  float RotateAroundByStartPositionStartDelay = 0;  ///< Seconds before it circles.
  float RotationLifeTime = 0;                       ///< Seconds that it spins; 0 for always.
  float RotationStartDelay = 0;                     ///< Seconds before it spins.
  float RotationInverseTime = 0;                    ///< Turns the other way after.
  std::string WarningPrefab = "GroundWarning";      ///< The mark on the ground.
  int32_t IsRemoveMissile = 0;                      ///< 1: ends the projectiles that it touches.
  std::string MoveMissileScript;                    ///< `MissileScriptMaster::Key`, fired again and again on its way.
  /// Seconds before the first and between two of these volleys.
  float MoveMissileStartDelay = 0, MoveMissileRepeatTime = 0;
  int32_t MoveMissileLimitCount = 0;  ///< How many volleys; 0 for no limit.
  int32_t IsMeleeMissile = 0;         ///< 1: counts as the hit of a weapon in the hand.
  float WarningRange = 0;             ///< Size of the mark on the ground.
  /// Seconds before its speed changes.
  float SpeedAccelStartDelay = 0;
  int32_t ForceSplashRate = 0;    ///< Not 0: a parabola flies as a thrown body.
  int32_t CreateEffectScale = 0;  ///< 0 means 1000.
  /// 1: looks where the one looks whom it comes from.
  int32_t LinkParentDirection = 0;
  FIELDS(id, MissileId, Prefab, BulletType, DestroyMissileScript, MissileProperty1, MissileProperty2, SpawnPosition,
         IgnoreObstacle, ObstacleForwardOnly, KnockbackRate, GuideAngle, GuideCurveSpeed, SkillRate, AddCritical,
         IgnoreChildSpawn, SpeedStartMin, SpeedAccel, LimitSpeedMin, LimitSpeedMax, LifeTime, ColliderStartDelay,
         ColliderResetTime, Penetration, Scale, ScaleAccel, ScaleMin, ScaleMax, Rotation, RotationAccel, RotationMin,
         RotationMax, DistanceMin, DistanceMax, CreateEffect, DestroyEffect, HitEffect, ObstacleCollisionEffect,
         UseAbsDistance, CheckOverlapDamageBySameMissile, CreateSE, HitDamageSE, HitObstacleSE, DestroySE, WarningTime,
         StartDelayTime, CustomParam1, SpeedStartMax, ForceKnockBack, UseSpeedAccel, UseScaleAnimation,
         UseRotationAnimation, UseCustomPosition, CustomPositionX, CustomPositionY, CustomPositionZ,
         IgnoreMissileBlocker, LinkParentMove, DistanceDivision, UseRotateAroundByStartPosition,
         RotateAroundByStartPositionStartDelay, RotationLifeTime, RotationStartDelay, RotationInverseTime,
         WarningPrefab, IsRemoveMissile, MoveMissileScript, MoveMissileStartDelay, MoveMissileRepeatTime,
         MoveMissileLimitCount, IsMeleeMissile, WarningRange, SpeedAccelStartDelay, ForceSplashRate, CreateEffectScale,
         LinkParentDirection)

  Ref<MissileMaster> Clone() const { return New<MissileMaster>(*this); }
};
