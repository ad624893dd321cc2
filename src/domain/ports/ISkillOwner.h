#pragma once
#include <string>

#include "engine/core/Handle.h"
#include "master/define/CharacterEnums.h"

class DataCharacterHero;

/// A hero on the field, as its skills see it; they hold it by `Handle`. Bonuses are in thousandths, and include what
/// lasts only for this battle.
class ISkillOwner {
public:
  virtual Ref<DataCharacterHero> DataHero() const = 0;
  virtual E_Team MyTeam() const = 0;

  // By the name of a skill property.
  virtual int32_t GetSkillPropertyUp(const std::string& name) const = 0;
  virtual int32_t GetSamePropertyUp(const std::string& name) const = 0;  ///< For each main skill that has it.
  virtual int32_t GetSkillPropertyCooltimeReduce(const std::string& name) const = 0;

  // By the group of a random ability.
  virtual int32_t GetRandomSkillPowerUp(int32_t group) const = 0;
  virtual int32_t GetRandomSkillCooltimeReduce(int32_t group) const = 0;

protected:
  virtual ~ISkillOwner() = default;
};
