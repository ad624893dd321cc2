#include "engine/ui/lists/CellStrip.h"

#include <cmath>

#include "engine/core/Errors.h"
#include "engine/ui/layout/Layout.h"

namespace {
int32_t Wrap(int32_t index, int32_t count) { return (index % count + count) % count; }
}  // namespace

void StripCell::UpdatePosition(float position) {
  if (Box* box = Box::Of(GetNode())) box->SetPosition({(position - 0.5f) * _strip->Way(), 0});
}

void CellStrip::OnFieldsSet() {
  if (!_scroller) _scroller = Get<CellScroller>().get();
}

float CellStrip::Way() const {
  auto cell = CellTemplate();
  Box* box = cell ? Box::Of(*cell) : nullptr;
  return GetBox().Size().x + (box ? box->Size().x : 0);
}

void CellStrip::SetEntries(int32_t count) {
  for (auto& cell : std::exchange(_cells, {})) {
    if (cell) cell->GetNode().Destroy();
  }
  _count = count;
  Layout::Settle(GetBox());
  LayOut(true);
}

void CellStrip::ShowAt(float position) {
  _position = position;
  LayOut(false);
}

void CellStrip::Refresh() { LayOut(true); }

/// Entry i has the cell i % their number, so that a cell keeps its entry as long as it shows.
void CellStrip::LayOut(bool showAgain) {
  if (_count <= 0) return;
  float step = _scroller->Pitch() / Way();  // from cell to cell, as a part of the way
  float start = _position - 0.5f / step;    // the place that is just outside on the left
  auto first = int32_t(std::ceil(start)), wanted = int32_t(std::ceil(1 / step)) + 1;
  while (int32_t(_cells.size()) < wanted) {
    AddCell();
    showAgain = true;  // they all get other entries
  }

  int32_t cells = int32_t(_cells.size());
  for (int32_t i = first; i < first + cells && cells == int32_t(_cells.size()); ++i) {
    Handle<StripCell> cell = _cells[size_t(Wrap(i, cells))];
    if (!cell) continue;
    float position = (float(i) - start) * step;
    int32_t index = IsLoop() ? Wrap(i, _count) : i;
    if (index < 0 || index >= _count || position > 1) {
      if (cell->IsVisible()) cell->SetVisible(false);
      continue;
    }
    Guard([&] {
      if (showAgain || cell->_index != index || !cell->IsVisible()) {
        cell->_index = index;
        cell->SetVisible(true);
        Show(*cell, index);
      }
      cell->UpdatePosition(position);
    });
  }
}

void CellStrip::AddCell() {
  auto cell = CellTemplate()->CopyTo(GetNode())->Get<StripCell>();
  if (!cell) throw std::logic_error("the template of a strip has no StripCell: " + CellTemplate()->Name());
  _cells.push_back(cell.get());
  cell->_strip = this;
  SetUp(*cell);
}
