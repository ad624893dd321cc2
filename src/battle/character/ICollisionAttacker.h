#pragma once
#include <cstdint>
#include <string_view>

#include "engine/core/Ref.h"

class DamageParameter;
class GoCharacterBase;
class Node;

/// A component that hurts what its node's collider touches: a missile, a hit object, a charging body.
class ICollisionAttacker {
public:
  virtual bool IsTargetTag(std::string_view tag) const = 0;
  /// Null while it deals no damage.
  virtual Ref<DamageParameter> DamageParam() const = 0;
  virtual Node& AttackerNode() const = 0;
  virtual int32_t KnockBackPower() const = 0;
  /// Hits with one key reach a victim once a second; empty for none.
  virtual std::string_view KeyForDamageTimeCheck() const = 0;
  /// Who it is to a victim, and the least seconds between two of its hits on that victim.
  virtual int32_t HashCode() const = 0;
  virtual float IgnoreHitTimeByHashCode() const = 0;
  virtual bool IsCheckEvasion() const = 0;
  /// It hands itself to its victims, at a moment of its own choice: they don't pick it up from the contact.
  virtual bool DeliversItself() const { return false; }
  /// A hit has passed the victim's gates. The damage is 0 where that is invincible.
  virtual void OnHitConfirm(GoCharacterBase& character, int64_t damage) = 0;

protected:
  virtual ~ICollisionAttacker() = default;
};
