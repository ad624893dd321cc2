/*
 * Reports a height that grows with the screen and, around a list, suits its rows. The result is
 * kept in `_fitting` while the list is scrolled and worked out again once it is back at its start.
 */
#include "engine/ui/layout/TallBox.h"

#include <algorithm>

#include "engine/ui/Interface.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/lists/RowMask.h"

float TallBox::MoreHeight() {
  return float(Interface::ScreenSize().y) / Interface::ScreenScale() - Interface::Reference.y;
}

float TallBox::ContentSize(int axis) {
  // Leaves the width to others.
  if (axis == 0) return -1;
  const float most = _height + MoreHeight();
  if (!_list) return most;
  if (!IsMoved() || _fitting == 0) _fitting = Fitting(most);
  return std::min(_fitting, most);
}

/// Nothing jumps under the finger.
bool TallBox::IsMoved() const { return _list->Offset().y > 1; }

float TallBox::Fitting(float most) const {
  const float others = GetBox().Size().y - _list->GetBox().Size().y;  // what stands beside the list
  const float rows = Layout::Wanted(_list->Content(), 1);
  // Too many rows: the list gets only as many whole ones as fit.
  if (others + rows > most) return others + _list->GetNode().Get<RowMask>()->WholeRows(most - others);
  // With 200 beside the list, rows of 500 and a least of 800, this gives 800.
  if (_least > 0) return std::max(others + rows, std::min(_least, most));
  return _fitting > 0 ? _fitting : most;  // a tab with fewer rows keeps the window as it is
}

void TallBox::OnEnable() {
  GetBox().MarkForLayout();
  if (!_list && _least > 0) _list = GetNode().GetBelow<ScrollView>(true).get();
  if (!_list) return;
  _following = _list->OnChange().Subscribe([this](Vec2) {
    // Catches up on what was held back while the list was scrolled.
    if (!IsMoved()) GetBox().MarkForLayout();
  });
}
