#pragma once
#include <optional>

#include "engine/core/Ref.h"
#include "engine/core/Vector.h"

enum class E_DotDamageType : int32_t;
enum class E_Team : int32_t;
class CharacterStatus;
class DamageTypeSet;
class DataCharacterEnemy;
class Node;
struct ConditionPropertyUp;
struct SupporterMaster;

/// A character as the damage formula sees it: all that a hit asks about its victim and the field around it.
class IDamageTarget {
public:
  virtual E_Team MyTeam() const = 0;
  virtual const Ref<CharacterStatus>& Status() const = 0;
  virtual Vec3 Position() const = 0;
  /// The share that it takes off hits of these kinds, before the limit.
  virtual float GetDamageReduce(const DamageTypeSet& damageTypes) const = 0;

  // Its timed effects.
  virtual bool IsFreeze() const = 0;
  virtual bool IsStun() const = 0;
  virtual bool IsCCState() const = 0;
  virtual bool IsExistDotDamage(E_DotDamageType type) const = 0;

  /// Whether the attacker's streak of hits is on this character.
  virtual bool CanOverlapAttack(const Node& executor) const = 0;
  /// Where the player's hero stands; nothing while there is none.
  virtual std::optional<Vec3> ControlHeroPosition() const = 0;
  /// A hit has tested a condition that has a callback: calls its `Successed` or `Failed` with this character.
  virtual void OnConditionJudged(const ConditionPropertyUp& condition, bool holds) = 0;

  /// Null for all but enemies.
  virtual const DataCharacterEnemy* EnemyData() const { return nullptr; }
  /// It has a shield, and nothing is left of it.
  virtual bool IsShieldDown() const { return false; }
  /// Null for all but supporters.
  virtual const SupporterMaster* SupporterRow() const { return nullptr; }

protected:
  virtual ~IDamageTarget() = default;
};
