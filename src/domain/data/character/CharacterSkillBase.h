/*
 * Holds no state and gives no defaults: each concrete skill supplies these reads and its own rule
 * for `Merge`, so that callers can treat skills of the hero and of equipment alike.
 */
#pragma once
#include <string>

#include "engine/core/Ref.h"

enum class E_CharacterSkillBaseType : int32_t;
enum class E_HeroSkillType : int32_t;

/// A character's skill, whether it comes with the hero or with its equipment.
class CharacterSkillBase : public Object {
public:
  virtual std::string SelfKey() const = 0;
  virtual int32_t Level() const = 0;
  virtual E_CharacterSkillBaseType BaseType() const = 0;
  virtual E_HeroSkillType SkillType() const = 0;
  virtual std::string SkillId() const = 0;
  virtual int32_t Param1() const = 0;
  virtual int32_t Param2() const = 0;
  virtual int32_t LimitActiveCount() const = 0;
  virtual std::string SkillId2() const = 0;
  virtual void Merge(const Ref<CharacterSkillBase>& target) = 0;
};
