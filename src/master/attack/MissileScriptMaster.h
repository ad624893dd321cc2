#pragma once
#include "framework/master/MasterBase.h"

/// What an attack fires: all rows of a script, in the order of the file, each a projectile with its pattern. Angles
/// are in degrees.
struct MissileScriptMaster : MasterBase<int32_t, MissileScriptMaster> {
  int32_t id = 0;
  std::string Key;  ///< Script key, named by enemy attacks, destroy and move scripts, missile skills and timed effects
  std::string Desc;
  /// `MissileMaster` key of the projectile; a key that names no projectile leaves the entry without one
  std::string MissileId;
  int32_t UseAbsAngle = 0;  ///< 1: fire at the absolute angle `AbsAngle` instead of the shooter's facing
  int32_t AbsAngle = 0;     ///< Absolute firing angle in degrees
  /// Spread of a shot in degrees over which `MissilePerShot` projectiles are fanned; below 1, or with fewer than 2
  /// projectiles, no fan
  int32_t AngleRange = 0;
  int32_t CustomAngle = 0;  ///< Fixed angle by which the firing direction is turned, in degrees; 0: none
  /// Above 0: the firing direction is turned by a random angle from -`RandomAngle`/2 to +`RandomAngle`/2 degrees
  int32_t RandomAngle = 0;
  float StartDelay = 0;        ///< Seconds before the first shot
  int32_t UpdatePosition = 0;  ///< 1: each shot starts from the current position of the shooter's firing point
  /// Above 0: the firing direction is taken again before each shot, by the shooter's re-aiming rules
  int32_t UpdateShootDirection = 0;
  /// Above 0: each projectile of a shot is turned by a random angle from -`MissilePerRandomAngle`/2 to
  /// +`MissilePerRandomAngle`/2 degrees
  int32_t MissilePerRandomAngle = 0;
  int32_t MissilePerShot = 0;              ///< Projectiles per shot
  int32_t ShotCount = 0;                   ///< Number of shots
  int32_t MissilePerWidth = 0;             ///< Side spacing of the projectiles of a shot, in hundredths
  float ShotDelay = 0;                     ///< Seconds between shots; 0 or less: no wait
  std::string CreateSE;                    ///< Sound played when a shot is fired
  float MissilePerDelay = 0;               ///< Seconds between the projectiles of a shot
  int32_t IsTeamNeutral = 0;               ///< 1: the projectiles belong to the neutral team instead of the shooter's
  float CameraShakeTime = 0;               ///< Seconds of camera shake per shot; 0 or less: none
  int32_t MissilePerShotInverseOrder = 0;  ///< 1: the projectiles of a shot are laid out in reverse order
  int32_t CheckCharacterDie = 0;           ///< 1: the shot's projectiles are tied to the shooter and destroyed with it
  std::string CreateEffect;                ///< Effect asset shown when a shot is fired
  int32_t CameraShakePower = 0;            ///< Strength of the camera shake in thousandths; 0 means 1
  int32_t UseCustomPosition = 0;           ///< 1: shots start at the offset below, turned with the shooter
  float CustomPositionX = 0, CustomPositionY = 0, CustomPositionZ = 0;  ///< Start offset in world units
  FIELDS(id, Key, Desc, MissileId, UseAbsAngle, AbsAngle, AngleRange, CustomAngle, RandomAngle, StartDelay,
         UpdatePosition, UpdateShootDirection, MissilePerRandomAngle, MissilePerShot, ShotCount, MissilePerWidth,
         ShotDelay, CreateSE, MissilePerDelay, IsTeamNeutral, CameraShakeTime, MissilePerShotInverseOrder,
         CheckCharacterDie, CreateEffect, CameraShakePower, UseCustomPosition, CustomPositionX, CustomPositionY,
         CustomPositionZ)

  Ref<MissileScriptMaster> Clone() const { return New<MissileScriptMaster>(*this); }
};
