#pragma once
#include "framework/master/MasterBase.h"

/// What an attack fires: all rows of a script, in the order of the file, each a projectile with its pattern. Angles
/// are in degrees.
struct MissileScriptMaster : MasterBase<int32_t, MissileScriptMaster> {
  int32_t id = 0;
  std::string Key;  ///< The script.
  /// For designers: nothing reads it.
  std::string Desc;
  std::string MissileId;    ///< `MissileMaster` key.
  int32_t UseAbsAngle = 0;  ///< 1: `AbsAngle` counts, not where the shooter looks.
  /// In degrees about the upward axis.
  int32_t AbsAngle = 0;
  int32_t AngleRange = 0;             ///< Over which the projectiles of a shot fan out.
  int32_t CustomAngle = 0;            ///< Turns the shot.
  int32_t RandomAngle = 0;            ///< Turns it by up to half of this to either side.
  float StartDelay = 0;               ///< Seconds.
  int32_t UpdatePosition = 0;         ///< 1: each shot starts where the shooter is then.
  int32_t UpdateShootDirection = 0;   ///< Above 0: each shot aims anew.
  int32_t MissilePerRandomAngle = 0;  ///< As `RandomAngle`, for each projectile.
  /// Projectiles in a shot, and shots.
  int32_t MissilePerShot = 0, ShotCount = 0;
  int32_t MissilePerWidth = 0;  ///< Hundredths of a unit between projectiles side by side.
  float ShotDelay = 0;          ///< Seconds between shots.
  /// In "Se/", with each shot.
  std::string CreateSE;
  float MissilePerDelay = 0;  ///< Seconds between the projectiles of a shot.
  int32_t IsTeamNeutral = 0;  ///< 1: they belong to nobody's team.
  float CameraShakeTime = 0;  ///< Seconds; 0 for none.
  /// 1: those of a shot leave from the last to the first.
  int32_t MissilePerShotInverseOrder = 0;
  int32_t CheckCharacterDie = 0;  ///< 1: they vanish with the shooter.
  /// In "Effect/", with each shot.
  std::string CreateEffect;
  int32_t CameraShakePower = 0;   ///< Thousandths; 0 means 1000.
  int32_t UseCustomPosition = 0;  ///< 1: shots start at this offset from the shooter, in units.
  /// That offset.
  float CustomPositionX = 0, CustomPositionY = 0, CustomPositionZ = 0;
  FIELDS(id, Key, Desc, MissileId, UseAbsAngle, AbsAngle, AngleRange, CustomAngle, RandomAngle, StartDelay,
         UpdatePosition, UpdateShootDirection, MissilePerRandomAngle, MissilePerShot, ShotCount, MissilePerWidth,
         ShotDelay, CreateSE, MissilePerDelay, IsTeamNeutral, CameraShakeTime, MissilePerShotInverseOrder,
         CheckCharacterDie, CreateEffect, CameraShakePower, UseCustomPosition, CustomPositionX, CustomPositionY,
         CustomPositionZ)

  Ref<MissileScriptMaster> Clone() const { return New<MissileScriptMaster>(*this); }
};
