#pragma once
#include "engine/ui/Element.h"

/// Sets its children in rows of equal cells, from the upper left or from the lower right.
class Grid : public Element {
public:
  float ContentSize(int axis) override;
  void Arrange(int axis) override;
  bool Arranges() const override { return true; }
  bool MakesNode() const override { return true; }
  /// Their size, and the gap between columns.
  void SetCells(Vec2 size, float gap);
  FIELDS(_cell, _spacing, _padding, _align, _columns, _centersLast, _fromLowerRight)

protected:
  void OnEnable() override { GetBox().MarkForLayout(); }

private:
  int32_t Count() const;
  int32_t Columns() const;
  float CellWidth() const;

  Vec2 _cell{100, 100};  // a width of 0: the columns share the grid's
  Vec2 _spacing{0, 0};
  Edges _padding;
  Spot _align{{0.5f, 1}};     // of all cells together
  int32_t _columns = 0;       // 0: as many as there is room for
  bool _centersLast = false;  // a last line that isn't full
  bool _fromLowerRight = false;
};
