/*
 * Compares two looks at touching pairs through a hash table over the earlier one. `Begin` makes
 * the last look the old one, `Add` fills the new one, and `Compare` then sets the phases in both.
 */
#include "engine/physics/ContactPairs.h"

#include <algorithm>
#include <bit>

void ContactPairs::Begin() {
  std::swap(_now, _before);
  _now.clear();
}

/// The pair's place in `_slots`, or the free one where it would be.
size_t ContactPairs::Slot(ColliderId a, ColliderId b) const {
  auto [low, high] = std::minmax(a, b);
  size_t slot = (uint64_t(low) << 32 | uint32_t(high)) * 0x9E3779B97F4A7C15u >> 32;
  for (;; ++slot) {
    slot &= _slots.size() - 1;
    if (_slots[slot] < 0) return slot;
    const Pair& pair = _before[_slots[slot]];
    if (std::min(pair.A, pair.B) == low && std::max(pair.A, pair.B) == high) return slot;
  }
}

void ContactPairs::Compare() {
  // A power of two, so that a mask can wrap the slot, and more than twice the pairs, so that a
  // search meets a free slot: 3 pairs get 8.
  _slots.assign(std::bit_ceil(_before.size() * 2 + 1), -1);
  for (size_t i = 0; i < _before.size(); ++i) {
    // Over, unless the new look finds it again below.
    _before[i].Phase = ContactPhase::Exit;
    _slots[Slot(_before[i].A, _before[i].B)] = static_cast<int32_t>(i);
  }
  for (Pair& pair : _now) {
    int32_t found = _slots[Slot(pair.A, pair.B)];
    if (found < 0) continue;
    Pair& last = _before[found];
    // The same pair may come with its sides swapped; the old one is turned so that stamps and
    // hearers match by side.
    bool isTurned = last.A != pair.A;
    if (isTurned)
      std::swap(last.A, last.B), std::swap(last.StampA, last.StampB), std::swap(last.IsHeardByA, last.IsHeardByB);
    // Such a pair stays an enter in the new look and an exit in the old one.
    if (last.StampA != pair.StampA || last.StampB != pair.StampB || !(last.IsHeardByA || last.IsHeardByB)) continue;
    pair.IsHeardByA = last.IsHeardByA, pair.IsHeardByB = last.IsHeardByB;
    pair.Phase = last.Phase = ContactPhase::Stay;
  }
}
