/*
 * Splits the children into columns and rows of equal cells and places them one axis at a time. The
 * number of rows follows from the grid's own width, so that must be settled before the height is
 * measured or arranged.
 */
#include "engine/ui/layout/Grid.h"

#include <algorithm>

#include "engine/ui/layout/Layout.h"

void Grid::SetCells(Vec2 size, float gap) {
  _cell = size;
  _spacing.x = gap;
  GetBox().MarkForLayout();
}

int32_t Grid::Count() const {
  int32_t count = 0;
  Layout::ForEach(GetBox(), [&](Box&) { ++count; });
  return count;
}

int32_t Grid::Columns() const {
  if (_columns > 0) return _columns;
  float room = GetBox().Size().x - _padding.Both(0) + _spacing.x;
  // With cells of 100 and gaps of 10, a room of 320 gives 330 / 110 = 3 columns; the 0.01 keeps a
  // rounding error from costing one.
  return std::max(1, int32_t((room + 0.01f) / std::max(1.0f, _cell.x + _spacing.x)));
}

float Grid::CellWidth() const {
  if (_cell.x > 0) return _cell.x;
  float room = GetBox().Size().x - _padding.Both(0) + _spacing.x;
  return std::max(0.0f, room / float(Columns()) - _spacing.x);
}

float Grid::ContentSize(int axis) {
  int32_t count = Count(), columns = Columns();
  // Without fixed columns the width asked for is that of a single row, as the column count itself
  // depends on the width.
  int32_t cells = axis == 1 ? (count + columns - 1) / columns : _columns > 0 ? std::min(count, columns) : count;
  float cell = axis == 1 ? _cell.y : _cell.x;
  return _padding.Both(axis) + std::max(0.0f, float(cells) * (cell + _spacing[axis]) - _spacing[axis]);
}

void Grid::Arrange(int axis) {
  int32_t columns = Columns(), count = Count(), index = 0;
  int32_t cells = axis == 0 ? std::min(columns, count) : (count + columns - 1) / columns;
  float size = axis == 0 ? CellWidth() : _cell.y, step = size + _spacing[axis];
  float room = GetBox().Size()[axis] - _padding.Both(axis);
  float low = _padding.Widths[axis] + (room - (float(cells) * step - _spacing[axis])) * _align.At[axis];
  const int32_t lastLine = _centersLast && axis == 0 ? count / columns * columns : count;
  const float shift = float(columns - count % columns) * step / 2;
  Layout::ForEach(GetBox(), [&](Box& child) {
    int32_t cell = axis == 0 ? index % columns : index / columns;
    // Places count upwards from the lower left, so rows that begin at the top are turned round.
    if ((axis == 1) != _fromLowerRight) cell = cells - 1 - cell;
    Layout::Give(child, axis, low + float(cell) * step + (index >= lastLine && count > columns ? shift : 0), size);
    ++index;
  });
}
