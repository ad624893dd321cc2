#pragma once
#include <vector>

#include "domain/data/skill/SkillPropertyId.h"
#include "engine/core/Handle.h"
#include "engine/core/List.h"

class DataCharacterHero;
class ISkillOwner;
struct SkillPropertyMaster;

/// What a skill gains by its properties, in thousandths. The hero on the field counts while there is one, else the
/// hero's data, else nobody.
class SkillBonuses {
public:
  Handle<ISkillOwner> Owner;
  Handle<DataCharacterHero> HeroData;

  void SetProperties(const List<Ref<SkillPropertyMaster>>& rows);
  /// The data of whoever counts; null for nobody.
  Ref<DataCharacterHero> Hero() const;

  int32_t PowerUp() const;
  /// With `further`, and no more than the limit.
  int32_t CooltimeReduce(int32_t further = 0) const;
  /// No more than the limit.
  int32_t ManaReduce() const;
  /// The value with a bonus. For those who fight against the player the row's `balanceRate` scales it, where it has
  /// one.
  int32_t Raise(int32_t value, int32_t bonus, int32_t balanceRate) const;
  bool IsBalanced(int32_t balanceRate) const;

private:
  int32_t SamePropertyUp(SkillPropertyId property) const;

  std::vector<SkillPropertyId> _properties;
};
