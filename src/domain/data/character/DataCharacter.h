#pragma once
#include <cstdint>
#include <string>

#include "engine/core/Object.h"
#include "master/ProjectUtil.h"

enum class E_MoveType : int32_t;

/// The numbers that the battle reads from whoever fights: hero, enemy, pet or supporter. Chances and critical damage
/// are thousandths, speeds hundredths of attacks or units a second.
class DataCharacter : public Object {
public:
  virtual int64_t Hp() const = 0;
  virtual int64_t Atk() const = 0;
  virtual int32_t AtkSpeed() const = 0;
  virtual int32_t Critical() const = 0;
  virtual int32_t CriticalDamage() const = 0;  ///< On top of the plain damage.
  virtual int32_t MoveSpeed() const = 0;
  virtual int32_t Evasion() const = 0;
  virtual int64_t RecoveryHp() const = 0;
  virtual void SetLevel(int32_t level) = 0;  ///< The number only: no stat follows it.
  virtual int32_t Level() const = 0;
  virtual std::string Name() const = 0;
  virtual bool IsVehicle() const { return false; }
  virtual float Scale() const { return 1; }
  /// Units a second at which the running motion fits the ground.
  virtual float DefaultMoveSpeedForAnimation() const { return 3; }
  virtual E_MoveType MoveType() const { return {}; }  ///< On foot, if nothing else is said.

  /// The model's name, without its folder.
  const std::string& Prefab() const { return _prefab; }

  // The curve of `ProjectUtil::GetLevelDesign`.
  static int32_t GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, int32_t min, int32_t max,
                                float pow, float rate) {
    return ProjectUtil::GetLevelDesign(startLevel, level, levelmax, min, max, pow, rate);
  }
  static int64_t GetLevelDesign(int32_t startLevel, int32_t level, int32_t levelmax, int64_t min, int64_t max,
                                float pow, float rate) {
    return ProjectUtil::GetLevelDesign(startLevel, level, levelmax, min, max, pow, rate);
  }
  static int64_t GetLevelDesignLong(int32_t startLevel, int32_t level, int32_t levelmax, int64_t min, int64_t max,
                                    float pow, float rate) {
    return ProjectUtil::GetLevelDesign(startLevel, level, levelmax, min, max, pow, rate);
  }
  static float GetLevelDesignFloat(int32_t startLevel, int32_t level, int32_t levelmax, float min, float max, float pow,
                                   float rate) {
    return ProjectUtil::GetLevelDesignFloat(startLevel, level, levelmax, min, max, pow, rate);
  }

protected:
  // What the level alone gives.
  int64_t _hp = 0, _atk = 0, _atkSkill = 0;
  int32_t _def = 0, _atkSpeed = 0, _critical = 0, _criticalDamage = 0, _moveSpeed = 0;
  int64_t _recoveryHp = 0;
  std::string _prefab;
};
