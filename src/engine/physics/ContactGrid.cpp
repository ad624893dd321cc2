/*
 * Keeps colliders in linked lists, one for each cell, with a count for each level that lets
 * searches skip empty ones. `Put` changes lists when the cell is another one, and otherwise just
 * renews the entry.
 */
#include "engine/physics/ContactGrid.h"

#include <utility>

void ContactGrid::Put(int32_t id, const Entry& entry) {
  int level = 0;
  // Extents of 1.5 make a width of 3: too wide for cells of 1, so it goes to those of 4. Above 64
  // it lands in the `widest` list.
  float width = 2 * std::max(entry.Extents.x, entry.Extents.y);
  while (!(width * cellsAUnit[level] <= 1) && level < levels) ++level;
  float perUnit = cellsAUnit[level];
  int32_t cell =
      level == levels ? widest : Index(level, Cell(entry.Center.x * perUnit), Cell(entry.Center.y * perUnit));
  if (id >= static_cast<int32_t>(_links.size())) _links.resize(id + 1);
  if (_links[id].Cell != cell) {
    Take(id);
    int32_t next = std::exchange(_heads[cell], id);
    if (next >= 0) _links[next].Before = id;
    _links[id] = {{}, next, -1, cell};
    ++_counts[level];
  }
  _links[id].At = entry;
}

void ContactGrid::Take(int32_t id) {
  if (id >= static_cast<int32_t>(_links.size()) || _links[id].Cell < 0) return;
  Link link = std::exchange(_links[id], {});
  (link.Before >= 0 ? _links[link.Before].Next : _heads[link.Cell]) = link.Next;
  if (link.Next >= 0) _links[link.Next].Before = link.Before;
  --_counts[link.Cell / (side * side)];
}
