#pragma once
#include <cstdint>

#include "domain/data/skill/SkillPropertyId.h"
#include "engine/core/Handle.h"

enum class E_Team : int32_t;
class DataCharacterHero;

/// A hero on the field, as its skills see it; they hold it by `Handle`. Bonuses are in thousandths, and include what
/// lasts only for this battle.
class ISkillOwner {
public:
  virtual Ref<DataCharacterHero> DataHero() const = 0;
  virtual E_Team MyTeam() const = 0;

  // By skill property.
  virtual int32_t GetSkillPropertyUp(SkillPropertyId property) const = 0;
  virtual int32_t GetSamePropertyUp(SkillPropertyId property) const = 0;  ///< For each main skill that has it.
  virtual int32_t GetSkillPropertyCooltimeReduce(SkillPropertyId property) const = 0;

  // By the group of a random ability.
  virtual int32_t GetRandomSkillPowerUp(int32_t group) const = 0;
  virtual int32_t GetRandomSkillCooltimeReduce(int32_t group) const = 0;

protected:
  virtual ~ISkillOwner() = default;
};
