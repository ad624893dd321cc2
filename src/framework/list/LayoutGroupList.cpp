/*
 * Copies a template row into a scroll view's content for each entry and watches which rows touch
 * the window. `MakeRows` sets up all rows before it shows the first, and `Follow` compares each
 * row with its last known state when the content moves. `_made` and `_isInView` share their
 * indices.
 */
#include "framework/list/LayoutGroupList.h"

#include "engine/core/Errors.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/Stack.h"

void LayoutGroupList::OnFieldsSet() {
  if (!_scrollRect) _scrollRect = GetNode().GetAbove<ScrollView>().get();
  if (!_listItem && _scrollRect && !_scrollRect->Content().GetNode().Children().empty()) {
    _listItem = _scrollRect->Content().GetNode().Children().front().get();
  }
  // The template may stand in the content itself, so it is hidden and only its copies are switched
  // on.
  if (_listItem) _listItem->SetActive(false);
}

void LayoutGroupList::MakeRows(int32_t count) {
  if (_emptyMessage) _emptyMessage->SetActive(count == 0);
  for (auto& row : std::exchange(_made, {})) {
    if (row) row->Destroy();
  }
  _isInView.assign(size_t(count), false);
  for (int32_t i = 0; i < count; ++i) {
    auto row = _listItem->CopyTo(_scrollRect->Content().GetNode());
    row->SetName(std::to_string(i));
    row->SetActive(true);
    // The row is stored before `SetUp` runs, so `Rows()` holds it by then.
    _made.push_back(row.get());
    Guard([&] { SetUp(*row, i); });
  }
  for (int32_t i = 0; i < count; ++i) Guard([&] { Show(*_made[size_t(i)], i); });
  // One subscription serves later calls too, since `Follow` reads the present rows.
  if (!_following.IsActive()) _following = _scrollRect->OnChange().Subscribe([this](Vec2) { Follow(); });
}

float LayoutGroupList::TopOf(const Box& row) const {
  // Local y grows upwards, so the row's edge is taken from the content's: edges at 0 and -120 give
  // 120.
  return _scrollRect->Content().Area().Max().y - row.GetNode().LocalPosition().y - row.Area().Max().y;
}

void LayoutGroupList::Follow() {
  const float top = _scrollRect->Offset().y, bottom = top + _scrollRect->GetBox().Size().y;
  for (size_t i = 0; i < _made.size(); ++i) {
    if (!_made[i]) continue;
    const Box& box = *Box::Of(*_made[i]);
    // In a window from 100 to 500, a row from 90 to 190 is in view, but one that ends at 100 is
    // not.
    const bool isInView = TopOf(box) + box.Size().y > top && TopOf(box) < bottom;
    if (isInView == _isInView[i]) continue;
    Guard([&] { Switch(*_made[i], isInView); });
    _isInView[i] = isInView;
  }
}

void LayoutGroupList::KeepInView(const Node& row) {
  Layout::Now(_scrollRect->Content());  // the row may have grown in this frame
  auto stack = _scrollRect->Content().GetNode().Get<Stack>();
  const float space = stack ? stack->Spacing() + stack->Padding().Widths[1] : 0;
  const Box& box = *Box::Of(row);
  const Vec2 offset = _scrollRect->Offset();
  // With a row that ends at 520, a space of 10 and a window that ends at 500, the content moves by
  // 30.
  const float below = TopOf(box) + box.Size().y + space - (offset.y + _scrollRect->GetBox().Size().y);
  if (below > 0) _scrollRect->ScrollTo({offset.x, offset.y + below});
}
