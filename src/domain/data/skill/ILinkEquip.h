#pragma once
#include <string>

#include "engine/core/Ref.h"

class DataCharacterAbility;
class DataEquip;

/// A skill or timed effect that can tell where it comes from, for buff icons and the damage meter. It is the `Object`
/// base of its kinds, so that a `Ref` can hold either.
class ILinkEquip : public Object {
public:
  /// Equal for those that count as one.
  virtual std::string GetKey() const = 0;
  virtual Ref<DataEquip> LinkedEquip() const = 0;
  virtual Ref<DataCharacterAbility> LinkedAbility() const = 0;
  /// Below 1 where no main skill grants it.
  virtual int32_t LinkMainSkillId() const = 0;
};
