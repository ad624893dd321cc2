/*
 * Selections come from the scroller, a pressed cell, the buttons or code, and all end in the
 * context's `SetSelectedIndex`. Its handlers, set in `Initialize`, bring buttons and indicator up
 * to date and tell the typed class. Without them the index would change unheard, so `Initialize`
 * has to come before the first entries.
 */
#include "framework/carousel/CarouselBase.h"

#include "framework/util/MathUtility.h"

void CarouselBase::Initialize() {
  // A second pass would subscribe to the buttons again, and one press would go two steps.
  if (std::exchange(_isInitialized, true)) return;
  if (_prevCellButton) _prevCellButton->OnClick().Subscribe(this, [this] { SelectPrevCell(); });
  if (_nextCellButton) _nextCellButton->OnClick().Subscribe(this, [this] { SelectNextCell(); });
  _cellBase->SetActive(false);

  Scroller().SetOnMove([this](float position) { ShowAt(position); });
  // The scroller chose this index itself, so it goes straight to the context, without another
  // `ScrollTo`.
  Scroller().SetOnSelect([this](int32_t index) {
    if (Scroller().Count() == 0) return;
    SharedContext().SetSelectedIndex(MathUtility::Repeat(index, Scroller().Count()));
    Refresh();
  });
  Scroller().SetOnDragStart([this] { _subjectBeginDrag.Send(); });
  Scroller().SetOnDragEnd([this] { _subjectEndDrag.Send(); });
  SharedContext().OnPressedCell = [this](StripCell& cell) {
    Handle<StripCell> pressed(&cell);
    // Taken before `UpdateSelection`, which makes the pressed cell the selected one and so removes
    // the difference.
    const bool isAside = cell.Index() != SharedContext().SelectedIndex();
    UpdateSelection(cell.Index(), false);
    // Who heard of the selection may have taken other entries.
    if (pressed && !(isAside && _turnsFirst)) TellPressed(*pressed);
  };
  SharedContext().OnSelectedIndexChanged = [this](int32_t index) { ShowSelected(index); };
  SharedContext().OnSelectedIndexUnchanged = [this](int32_t index) { TellSelected(index); };
  OnInitilalize();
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
  const int32_t before = SharedContext().SelectedIndex();
  UpdateSelection(selectedIndex, immediate);
  // Buttons and dots for the new entries, also where an index beyond the ends has come to the same one.
  if (SharedContext().SelectedIndex() == before) ShowSelected(before);
}

void CarouselBase::UpdateSelection(int32_t index, bool immediate) {
  const int32_t count = Scroller().Count();
  if (count == 0) return;
  // Of five entries, index 5 becomes 4 here; with a loop it stays 5 and the next line brings it
  // round to 0.
  if (!IsLoop()) index = std::clamp(index, 0, count - 1);
  index = MathUtility::Repeat(index, count);
  Scroller().ScrollTo(index, immediate ? 0 : _scrollDuration, Easing::OutCubic);
  SharedContext().SetSelectedIndex(index);
  Refresh();
}

void CarouselBase::ShowSelected(int32_t index) {
  // Of five entries, the button back shows for 1 to 4 and the one forward for 0 to 3. A loop has
  // no ends, so the buttons are left alone.
  if (!IsLoop()) {
    if (_prevCellButton) _prevCellButton->GetNode().SetActive(index >= 1 && _isShowPrevButton);
    if (_nextCellButton) _nextCellButton->GetNode().SetActive(index < Scroller().Count() - 1 && _isShowNextButton);
  }
  if (_indicator) _indicator->SetSelectedIndex(index);
  TellSelected(index);
}
