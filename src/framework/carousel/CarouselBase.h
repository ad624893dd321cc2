#pragma once
#include "engine/ui/widgets/Button.h"
#include "framework/carousel/CarouselContext.h"
#include "framework/carousel/IndicatorBase.h"

/// A strip of cells of which one is selected: by dragging, by pressing a cell, by the buttons for the one before and
/// the next, or by code. With a looping scroller it goes on from the other end, otherwise the buttons hide at the ends.
class CarouselBase : public CellStrip {
public:
  /// Once, before the first entries.
  void Initialize();
  /// All cells show their entries again.
  void ForceRefresh() { Refresh(); }

  void SelectNextCell() { UpdateSelection(SharedContext().SelectedIndex() + 1, false); }
  void SelectPrevCell() { UpdateSelection(SharedContext().SelectedIndex() - 1, false); }
  /// An index beyond the ends counts as the nearest one, with a loop as the one it comes round to.
  void Select(int32_t index) { UpdateSelection(index, false); }

  /// Allowed to show at all; for the next selection.
  bool IsShowPrevButton() const { return _isShowPrevButton; }
  bool IsShowNextButton() const { return _isShowNextButton; }
  void SetIsShowPrevButton(bool show) { _isShowPrevButton = show; }
  void SetIsShowNextButton(bool show) { _isShowNextButton = show; }

  Observable<>& OnBeginDrag() { return _subjectBeginDrag; }
  Observable<>& OnEndDrag() { return _subjectEndDrag; }
  FIELDS(_cellBase, _scrollDuration, _prevCellButton, _nextCellButton, _indicator, _emptyMessage, _turnsFirst)

protected:
  virtual void OnInitilalize() {}
  virtual CarouselContext& SharedContext() const = 0;
  /// An entry has been selected, or once more the same.
  virtual void TellSelected(int32_t index) = 0;
  /// A cell was pressed, and is selected now.
  virtual void TellPressed(StripCell& cell) = 0;

  /// The work of the typed class when it has taken other entries.
  void UpdateEntries(int32_t count, int32_t selectedIndex, bool immediate);
  Handle<Node> CellTemplate() const override { return _cellBase; }

private:
  void UpdateSelection(int32_t index, bool immediate);
  void ShowSelected(int32_t index);

  Handle<Node> _cellBase;
  float _scrollDuration = 0.4f;
  bool _turnsFirst = false;  // a press on a cell that stands aside only selects it
  Maybe<Button> _prevCellButton, _nextCellButton;
  Maybe<IndicatorBase> _indicator;
  Maybe<Node> _emptyMessage;  // shows while there are no entries

  bool _isShowPrevButton = true, _isShowNextButton = true, _isInitialized = false;
  Subject<> _subjectBeginDrag, _subjectEndDrag;
};
