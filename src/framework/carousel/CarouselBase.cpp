#include "framework/carousel/CarouselBase.h"

#include "framework/util/MathUtility.h"

void CarouselBase::Initialize() {
  if (std::exchange(_isInitialized, true)) return;
  if (_prevCellButton) _prevCellButton->OnClick().Subscribe(this, [this] { SelectPrevCell(); });
  if (_nextCellButton) _nextCellButton->OnClick().Subscribe(this, [this] { SelectNextCell(); });
  _cellBase->SetActive(false);

  Scroller().SetOnMove([this](float position) { ShowAt(position); });
  Scroller().SetOnSelect([this](int32_t index) {
    if (Scroller().Count() == 0) return;
    SetSelectedIndex(MathUtility::Repeat(index, Scroller().Count()));
    Refresh();
  });
  Scroller().SetOnDragStart([this] { _subjectBeginDrag.Send(); });
  Scroller().SetOnDragEnd([this] { _subjectEndDrag.Send(); });
  SharedContext().OnPressedCell = [this](StripCell& cell) {
    Handle<StripCell> pressed(&cell);
    UpdateSelection(cell.Index(), false);
    if (pressed) TellPressed(*pressed);  // who heard of the selection may have taken other entries
  };
  OnInitialize();
}

void CarouselBase::UpdateEntries(int32_t count, int32_t selectedIndex, bool immediate) {
  Scroller().SetCount(count);
  if (_indicator) _indicator->Initialize(count);
  if (_emptyMessage) _emptyMessage->SetActive(count == 0);
  if (count == 0) {
    for (auto& button : {_prevCellButton, _nextCellButton}) {
      if (button) button->GetNode().SetActive(false);
    }
    return;
  }
  const bool isSame = selectedIndex == SharedContext().SelectedIndex;
  UpdateSelection(selectedIndex, immediate);
  if (isSame) ShowSelected(SharedContext().SelectedIndex);  // for the new entries
}

void CarouselBase::UpdateSelection(int32_t index, bool immediate) {
  const int32_t count = Scroller().Count();
  if (count == 0) return;
  if (!IsLoop()) index = std::clamp(index, 0, count - 1);
  index = MathUtility::Repeat(index, count);
  Scroller().ScrollTo(index, immediate ? 0 : _scrollDuration, Easing::OutCubic);
  SetSelectedIndex(index);
  Refresh();
}

void CarouselBase::SetSelectedIndex(int32_t index) {
  if (std::exchange(SharedContext().SelectedIndex, index) == index) return TellSelected(index);
  ShowSelected(index);
}

void CarouselBase::ShowSelected(int32_t index) {
  if (!IsLoop()) {
    if (_prevCellButton) _prevCellButton->GetNode().SetActive(index >= 1 && _isShowPrevButton);
    if (_nextCellButton) _nextCellButton->GetNode().SetActive(index < Scroller().Count() - 1 && _isShowNextButton);
  }
  if (_indicator) _indicator->SetSelectedIndex(index);
  TellSelected(index);
}
