#include "engine/ui/layout/TallBox.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/Interface.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/lists/ScrollView.h"

float TallBox::MoreHeight() {
  return float(Interface::ScreenSize().y) / Interface::ScreenScale() - Interface::Reference.y;
}

float TallBox::Height() const {
  const float most = _height + MoreHeight();
  if (!_list) return most;
  const float others = GetBox().Size().y - _list->GetBox().Size().y;  // what stands beside the list
  return std::clamp(others + Layout::Wanted(_list->Content(), 1), std::min(_least, most), most);
}

void TallBox::OnEnable() {
  GetBox().MarkForLayout();
  if (_least <= 0) return;
  _list = GetNode().GetBelow<ScrollView>(true);
  _following = _list->OnChange().Subscribe([this](Vec2) {
    if (std::abs(Height() - GetBox().Size().y) > 0.5f) GetBox().MarkForLayout();
  });
}
