#pragma once
#include "framework/master/MasterBase.h"

/// The projectiles. Distances and speeds are in hundredths of a unit, scales in thousandths, turns in tenths of a
/// degree; real numbers are seconds.
struct MissileMaster : MasterBase<std::string, MissileMaster> {
  int32_t id = 0;
  /// Projectile key; with `CheckOverlapDamageBySameMissile` 1 it is also the key under which repeated hits of the
  /// same projectile are timed
  std::string MissileId;
  std::string Prefab;      ///< Asset name of the projectile's model
  std::string BulletType;  ///< Name of an E_MissileLogicType: the flight kind
  /// `MissileScriptMaster` key fired where the projectile is destroyed; empty for none
  std::string DestroyMissileScript;
  /// `MissilePropertyMaster` skill ids whose rows the projectile carries, at level 1 with roll 0
  std::string MissileProperty1, MissileProperty2;
  std::string SpawnPosition;        ///< Name of an E_MissileSpawnPosition
  int32_t IgnoreObstacle = 0;       ///< Not 0: obstacles do not stop the projectile
  int32_t ObstacleForwardOnly = 0;  ///< 1: only obstacles ahead count
  int32_t KnockbackRate = 0;        ///< Knock-back rate in thousandths
  int32_t GuideAngle = 0;           ///< Above 0: the projectile homes on targets within this angle, in degrees
  float GuideCurveSpeed = 0;        ///< Turning speed while homing, per second
  int32_t SkillRate = 0;            ///< Damage rate of the projectile in thousandths
  int32_t AddCritical = 0;          ///< Critical chance added to the projectile's hits
  int32_t IgnoreChildSpawn = 0;     ///< 1: the projectile spawns no child projectiles
  /// Lower bound of the start speed; the start speed is drawn from `SpeedStartMin` up to but not including
  /// `SpeedStartMax`, or is `SpeedStartMin` when the two are equal
  int32_t SpeedStartMin = 0;
  int32_t SpeedAccel = 0;                        ///< Acceleration per second; 0: none
  int32_t LimitSpeedMin = 0, LimitSpeedMax = 0;  ///< Bounds of the speed while accelerating
  float LifeTime = 0;                            ///< Seconds until the projectile ends; 0 or less: no limit
  float ColliderStartDelay = 0;                  ///< Seconds before the projectile can hit
  float ColliderResetTime = 0;                   ///< Seconds after which the same target can be hit again
  /// Targets pierced; a value of 100 or more pierces up to 99 targets, and the value becomes the piercing damage
  /// reduction
  int32_t Penetration = 0;
  int32_t Scale = 0;                         ///< Model scale in thousandths
  int32_t ScaleAccel = 0;                    ///< Change of scale per second, in thousandths
  int32_t ScaleMin = 0, ScaleMax = 0;        ///< Bounds of the scale, in thousandths
  int32_t Rotation = 0;                      ///< Spin speed, in tenths of a degree
  int32_t RotationAccel = 0;                 ///< Change of spin speed, in tenths of a degree
  int32_t RotationMin = 0, RotationMax = 0;  ///< Bounds of the spin speed, in tenths of a degree
  int32_t DistanceMin = 0, DistanceMax = 0;  ///< Flight distance range, in hundredths; lasers draw their length from it
  std::string CreateEffect;                  ///< Effect asset at launch
  std::string DestroyEffect;                 ///< Effect asset at the end
  std::string HitEffect;                     ///< Effect asset at a hit
  std::string ObstacleCollisionEffect;       ///< Effect asset where an obstacle stops it
  int32_t UseAbsDistance = 0;  ///< 1: the flight distance comes from `DistanceMin`/`DistanceMax` instead of the target
  /// 1: hits of projectiles with the same `MissileId` on one target are timed together
  int32_t CheckOverlapDamageBySameMissile = 0;
  std::string CreateSE;       ///< Sound at launch
  std::string HitDamageSE;    ///< Sound at a hit
  std::string HitObstacleSE;  ///< Sound at an obstacle
  std::string DestroySE;      ///< Sound at the end
  float WarningTime = 0;      ///< Seconds of ground warning before launch; 0 or less: none
  float StartDelayTime = 0;   ///< Seconds before launch
  /// Parameter of the flight kind: linear projectiles read it in ms; parabola projectiles with `ForceSplashRate` set
  /// read a launch angle in degrees (below 1: 45; at most 80), otherwise a factor in hundredths (below 1: the kind's
  /// default)
  int32_t CustomParam1 = 0;
  int32_t SpeedStartMax = 0;  ///< Upper bound of the start speed
  /// 1 or more: the knock-back power is this value times `KnockbackRate`/1000, rounded half to even; otherwise the
  /// shooter's knock-back applies
  int32_t ForceKnockBack = 0;
  int32_t UseSpeedAccel = 0;
  int32_t UseScaleAnimation = 0;
  int32_t UseRotationAnimation = 0;
  int32_t UseCustomPosition = 0;  ///< 1: the projectile starts at the offset below, turned with the shooter
  float CustomPositionX = 0, CustomPositionY = 0, CustomPositionZ = 0;  ///< Start offset in world units
  int32_t IgnoreMissileBlocker = 0;  ///< 1: missile blockers do not stop the projectile
  int32_t LinkParentMove = 0;        ///< 1: the projectile moves with its parent
  /// 1: the projectiles of a shot spread their distance from `DistanceMin` to `DistanceMax` by their index in the
  /// shot
  int32_t DistanceDivision = 0;
  int32_t UseRotateAroundByStartPosition = 0;       ///< 1: the projectile circles its start position
  float RotateAroundByStartPositionStartDelay = 0;  ///< Seconds before the circling starts
  float RotationLifeTime = 0;                       ///< Seconds that the spin lasts
  float RotationStartDelay = 0;                     ///< Seconds before the spin starts
  float RotationInverseTime = 0;                    ///< Seconds after which the spin reverses
  std::string WarningPrefab = "GroundWarning";      ///< Asset name of the ground warning
  int32_t IsRemoveMissile = 0;                      ///< 1: the projectile removes the projectiles that it touches
  /// `MissileScriptMaster` key fired repeatedly while the projectile flies; empty for none
  std::string MoveMissileScript;
  float MoveMissileStartDelay = 0;    ///< Seconds before the first firing of `MoveMissileScript`
  float MoveMissileRepeatTime = 0;    ///< Seconds between its firings
  int32_t MoveMissileLimitCount = 0;  ///< Most firings
  int32_t IsMeleeMissile = 0;         ///< 1: the projectile's damage counts as melee-projectile damage
  float WarningRange = 0;             ///< Size of the ground warning
  float SpeedAccelStartDelay = 0;     ///< Seconds before the acceleration starts
  /// Not 0: a parabola projectile flies as a physical throw at the launch angle of `CustomParam1`
  int32_t ForceSplashRate = 0;
  int32_t CreateEffectScale = 0;    ///< Scale of the launch effect in thousandths; 0 means 1
  int32_t LinkParentDirection = 0;  ///< 1: the projectile keeps its parent's facing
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
