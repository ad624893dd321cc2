#pragma once
#include <algorithm>
#include <array>
#include <initializer_list>
#include <span>

#include "master/define/AttackEnums.h"

/// The kinds of damage of one attack, each once, in the order in which they were added; the first is the main kind.
/// A plain value, so that hits can pass it on without allocating.
class DamageTypeSet {
public:
  DamageTypeSet() = default;
  DamageTypeSet(std::initializer_list<E_DamageType> types) {
    for (E_DamageType type : types) Add(type);
  }

  void Add(E_DamageType type) {
    if (Contains(type)) return;
    _types.at(_count++) = type;
    _bits |= 1u << uint32_t(type);
  }
  void Remove(E_DamageType type) {
    _count = uint32_t(std::remove(_types.begin(), _types.begin() + _count, type) - _types.begin());
    _bits &= ~(1u << uint32_t(type));
  }
  bool Contains(E_DamageType type) const { return _bits >> uint32_t(type) & 1; }
  std::span<const E_DamageType> Items() const { return {_types.data(), _count}; }

private:
  std::array<E_DamageType, size_t(E_DamageType::WeaponAttack) + 1> _types{};
  uint32_t _count = 0, _bits = 0;
};
