/*
 * Lays entries out as a grid of equal cells and shows them through a small pool of nodes. `_made`
 * holds the nodes and `_entries`, in the same order, the index that each one shows. `FillAt`
 * measures, scrolls, builds the pool and shows what is in view; later changes of the scroll view
 * reach `Follow`, which hands cells on to other entries. Callbacks may fill the list again, so
 * `AddCells` and `ShowVisible` watch `_fills` and stop.
 */
#include "engine/ui/lists/RecyclingList.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>

#include "engine/core/Errors.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/lists/RowMask.h"

void RecyclingList::OnFieldsSet() {
  if (!_scrollRect) _scrollRect = GetNode().GetAbove<ScrollView>().get();
  if (!_listItem && _scrollRect && !_scrollRect->Content().GetNode().Children().empty()) {
    _listItem = _scrollRect->Content().GetNode().Children().front().get();
  }
  if (_listItem) _listItem->SetActive(false);
  if (!_scrollRect) return;
  _scrollRect->SetHorizontal(_sideways);
  _scrollRect->SetVertical(!_sideways);
}

void RecyclingList::SetCells(CellCall show, CellCall create) {
  _show = std::move(show);
  _create = std::move(create);
}

void RecyclingList::SetTemplate(Handle<Node> cell) {
  cell->SetActive(false);
  _otherItem = cell.get();
}

// ---- Geometry

/// The window has its size before the list has cells, also where it was never shown.
void RecyclingList::Measure() {
  Box& cell = *Box::Of(Template());
  _window = _scrollRect->GetBox().Size();
  _size = cell.Size();
  int across = 1 - Axis();
  if (cell.GetAnchors().IsStretched(across)) _size[across] = _window[across] - _padding[across] * 2;
  // At least 1 on each axis, as lines and lanes are found by dividing by it.
  _pitch = glm::max(_size + _spacing, Vec2(1));
  // The last lane needs no spacing after it, so one is added to the window: 320 wide with cells of
  // 100 and spacing 10 gives 330 / 110 = 3 lanes.
  _lanes = std::max(1, int32_t((_window[across] + _spacing[across]) / _pitch[across]));

  // 10 entries in 3 lanes give 9 / 3 = 3, the fourth line.
  int32_t lastLine = std::max(0, _count - 1) / _lanes;
  if (_isCreateSpaceAtEnd) lastLine += VisibleLines() - 1;
  Vec2 cells;
  cells[Axis()] = float(lastLine);
  cells[across] = float(_lanes - 1);
  _scrollRect->Content().SetSize(_padding * 2.0f + _size + _pitch * cells);
}

int32_t RecyclingList::VisibleLines() const { return int32_t(std::ceil(_window[Axis()] / _pitch[Axis()])); }

/// From the upper left corner of the content, down and to the right. The lanes stand in the middle of the window.
Vec2 RecyclingList::PlaceOf(int32_t index) const {
  const int across = 1 - Axis();
  Vec2 cell, start = _padding;
  cell[Axis()] = float(index / _lanes);
  cell[across] = float(index % _lanes);
  const float lanes = _pitch[across] * float(_lanes) - _spacing[across];
  start[across] = std::max(0.0f, (_window[across] - lanes) / 2);
  return start + _pitch * cell;
}

// ---- Entries

void RecyclingList::Fill(int32_t count) { FillAt(Vec2(0), count); }

void RecyclingList::Refill(int32_t count) { FillAt(_scrollRect->Offset(), count); }

void RecyclingList::FillAt(Vec2 offset, int32_t count) {
  ++_fills;
  _count = std::max(0, count);
  if (_emptyMessage) _emptyMessage->SetActive(_count == 0);
  for (auto& cell : std::exchange(_made, {})) {
    if (cell) cell->Destroy();
  }
  _entries.clear();

  Layout::Settle(_scrollRect->GetBox());
  Layout::Now(*Box::Of(Template()));
  Measure();
  // On a later fill this can call `Follow` while the pool is empty; `ShowVisible` then has an
  // empty range and does nothing.
  _scrollRect->ScrollTo(offset);
  if (!_following.IsActive()) _following = _scrollRect->OnChange().Subscribe([this](Vec2) { Follow(); });
  AddCells();
  ShowVisible();
}

void RecyclingList::Append(int32_t count) {
  if (_count == 0) return Fill(count);
  _count += std::max(0, count);
  Measure();
  AddCells();
  ShowVisible();
}

void RecyclingList::AddCells() {
  // A window of 500 at a pitch of 110 is 5 lines, so 3 lanes get 21 cells, or one per entry if
  // those are fewer. The pool only grows here.
  size_t wanted = size_t(std::min(_count, _lanes * (VisibleLines() + 2)));
  if (_made.size() >= wanted) return;
  Node& content = _scrollRect->Content().GetNode();
  for (int32_t index = int32_t(_made.size()), fill = _fills; _made.size() < wanted; ++index) {
    Handle<Node> cell = Template().CopyTo(content);
    Box& box = *Box::Of(*cell);
    box.SetAnchors({{0, 1}, {0, 1}});
    box.SetPivot({0, 1});
    box.SetSize(_size);
    _made.push_back(cell.get());
    _entries.push_back(-1);
    cell->SetActive(true);
    if (_create) Guard([&] { _create(index, *cell); });
    if (fill != _fills) return;
  }
}

/// Gives every entry in view a cell, taking those of entries that have left it.
void RecyclingList::ShowVisible() {
  int axis = Axis(), cells = int32_t(_made.size());
  // The 0.01 keeps rounding from losing a line that has just passed: offset 230, padding 10 and
  // pitch 110 give 220.01 / 110, so 2 lines and, with 3 lanes, entry 6 first.
  float passed = (_scrollRect->Offset()[axis] - _padding[axis] + 0.01f) / _pitch[axis];
  // Near the end the range stops at the last entry and all cells stay in use. The pool is never
  // larger than `_count`, which the clamp needs.
  int32_t first = std::clamp(int32_t(passed) * _lanes, 0, _count - cells), end = first + cells;
  auto isFree = [=](int32_t entry) { return entry < first || entry >= end; };
  for (int32_t index = first, fill = _fills; index < end && fill == _fills; ++index) {
    if (std::ranges::find(_entries, index) != _entries.end()) continue;
    // One is free: there are as many cells as entries in the range, and this entry has none.
    Show(size_t(std::ranges::find_if(_entries, isFree) - _entries.begin()), index);
  }
}

void RecyclingList::Show(size_t cell, int32_t index) {
  // Noted first, so that `CellOf` and `IndexOf` already answer inside `_show`.
  _entries[cell] = index;
  Guard([&, node = Handle<Node>(_made[cell])] {
    node->SetName(std::to_string(index));
    Place(*node, index);
    if (_show) _show(index, *node);
  });
}

void RecyclingList::Place(const Node& cell, int32_t index) const {
  Vec2 place = PlaceOf(index);
  Box::Of(cell)->SetPosition({place.x, -place.y});
}

void RecyclingList::Follow() {
  if (_count == 0) return;
  if (_scrollRect->GetBox().Size() != _window) {
    Measure();
    for (size_t i = 0; i < _made.size(); ++i) {
      if (!_made[i]) continue;
      Box::Of(*_made[i])->SetSize(_size);
      Place(*_made[i], _entries[i]);
    }
    AddCells();
  }
  ShowVisible();
}

std::vector<int32_t> RecyclingList::Entries() const {
  std::vector<int32_t> entries = _entries;
  std::erase(entries, -1);
  std::ranges::sort(entries);
  return entries;
}

void RecyclingList::Refresh() {
  for (int32_t index : Entries()) {
    Guard([&] {
      // Looked up anew each time, as `_show` may have filled the list meanwhile.
      if (auto cell = CellOf(index); cell && _show) _show(index, *cell);
    });
  }
}

Handle<Node> RecyclingList::CellOf(int32_t index) const {
  auto found = std::ranges::find(_entries, index);
  return found == _entries.end() ? nullptr : Handle<Node>(_made[size_t(found - _entries.begin())]);
}

int32_t RecyclingList::IndexOf(const Node& cell) const {
  auto found = std::ranges::find_if(_made, [&](auto& made) { return made == &cell; });
  return found == _made.end() ? -1 : _entries[size_t(found - _made.begin())];
}

bool RecyclingList::ScrollTo(int32_t index, ScrollSnapOptions options) {
  if (_count == 0) return false;
  const int axis = Axis();
  const float now = _scrollRect->Offset()[axis];
  Vec2 to(0);
  to[axis] = _pitch[axis] * float(std::clamp(index, 0, _count - 1) / _lanes);
  if (options.Mode == ScrollSnapMode::ClosestContentsRect && to[axis] >= now) {
    const float free = RowMask::FreeBelow(*_scrollRect);
    if (to[axis] + _padding[axis] < now + _window[axis] - free) return false;
    // The cell's end comes to stand one padding inside the window's: window 500, cell 100, padding
    // 10 and a line at 1100 give 1100 - 380 = 720.
    to[axis] -= std::max(0.0f, _window[axis] - _size[axis] - _padding[axis] * 2);
    // The mask opens fully only after the list has moved by `free`.
    if (free > 0) to[axis] = std::max(to[axis], now + free);
  }
  _scrollRect->ScrollTo(to, options.SnapDuration, options.EaseType);
  return true;
}
