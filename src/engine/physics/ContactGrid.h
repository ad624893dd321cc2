#pragma once
#include <array>
#include <cmath>
#include <cstdint>
#include <vector>

#include "engine/core/Vector.h"

/// Finds colliders by layer and by their place on the ground. Each lies in the one cell that holds its centre, on the
/// first level whose cells are as wide as itself; so a move costs next to nothing, and a search looks half a cell
/// further than its area. The grid repeats itself every 32 cells and thereby has no border.
class ContactGrid {
public:
  struct Entry {
    Vec2 Center{0}, Extents{0};  ///< The rectangle it covers on the ground, x and z.
    uint32_t Layer = 0;          ///< One bit.
  };

  ContactGrid() { _heads.fill(-1); }

  /// Enters a collider or moves it.
  void Put(int32_t id, const Entry& entry);
  void Take(int32_t id);

  /// Calls `visit(id)` once for each collider of the layers whose rectangle meets the given one.
  template <class Visit>
  void Each(Vec2 center, Vec2 extents, uint32_t mask, Visit&& visit) const {
    auto look = [&](int32_t head) {
      for (int32_t id = head; id >= 0;) {
        const Link& link = _links[id];
        const Entry& at = link.At;
        // One question for both axes: the processor foresees the answer more often than that to either.
        const float gapX = std::abs(at.Center.x - center.x) - (at.Extents.x + extents.x);
        const float gapY = std::abs(at.Center.y - center.y) - (at.Extents.y + extents.y);
        if (std::max(gapX, gapY) <= 0 && (at.Layer & mask)) visit(id);
        id = link.Next;
      }
    };
    for (int level = 0; level < levels; ++level) {
      if (_counts[level] == 0) continue;
      float perUnit = cellsAUnit[level];
      Vec2 middle = center * perUnit, reach = extents * perUnit + 0.5f;
      int32_t left = Cell(middle.x - reach.x), right = std::min(Cell(middle.x + reach.x), left + side - 1);
      int32_t near = Cell(middle.y - reach.y), far = std::min(Cell(middle.y + reach.y), near + side - 1);
      for (int32_t z = near; z <= far; ++z) {
        for (int32_t x = left; x <= right; ++x) look(_heads[Index(level, x, z)]);
      }
    }
    look(_heads[widest]);
  }

private:
  static constexpr int32_t side = 32, levels = 4, widest = levels * side * side;
  static constexpr std::array<float, levels + 1> cellsAUnit{1, 1 / 4.0f, 1 / 16.0f, 1 / 64.0f, 0};
  struct Link {
    Entry At;
    int32_t Next = -1, Before = -1, Cell = -1;
  };

  static int32_t Index(int level, int32_t x, int32_t z) {
    return (level * side + (z & (side - 1))) * side + (x & (side - 1));
  }
  static int32_t Cell(float place) {
    place = std::max(-1e9f, std::min(1e9f, place));  // in this order a place that is no number has a cell as well
    auto cell = static_cast<int32_t>(place);
    return cell - (place < static_cast<float>(cell));
  }

  std::array<int32_t, widest + 1> _heads;
  std::array<int32_t, levels + 1> _counts{};
  std::vector<Link> _links;
};
