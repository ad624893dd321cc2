#pragma once
#include <vector>

#include "engine/ui/Element.h"
#include "engine/ui/lists/CellScroller.h"

class CellStrip;

/// One of the few cells of a strip. What it shows changes as the strip moves.
class StripCell : public Component {
public:
  /// The entry that it shows.
  int32_t Index() const { return _index; }
  virtual bool IsVisible() const { return GetNode().IsSelfActive(); }
  virtual void SetVisible(bool visible) { GetNode().SetActive(visible); }
  /// Where it stands, at each move: 0 just outside the strip on the left, 0.5 in the middle, 1 just outside on the
  /// right. By itself it moves evenly; others pose an animation.
  virtual void UpdatePosition(float position);

private:
  friend class CellStrip;
  int32_t _index = -1;
  Handle<CellStrip> _strip;
};

/// Lays a few cells out along the place of a scroller, that of its node unless it names another, with the entry at that
/// place in the middle. `ItemStrip` adds the items.
class CellStrip : public Element {
public:
  /// Lays the cells out for this place: the work of the scroller's move handler.
  void ShowAt(float position);
  /// Every cell shows its entry again.
  void Refresh();

  CellScroller& Scroller() const { return *_scroller; }
  bool IsLoop() const { return _scroller->IsLoop(); }
  /// From a cell just outside on the left to the same on the right, in units.
  float Way() const;
  FIELDS(_scroller, _cells)

protected:
  /// Begins anew with other entries. The cells are made again.
  void SetEntries(int32_t count);
  const std::vector<Maybe<StripCell>>& Cells() const { return _cells; }

  virtual Handle<Node> CellTemplate() const = 0;
  /// A cell has been made.
  virtual void SetUp(StripCell& cell) {}
  virtual void Show(StripCell& cell, int32_t index) = 0;

  void OnFieldsSet() override;
  void OnResized() override { LayOut(false); }

private:
  void LayOut(bool showAgain);
  void AddCell();

  Maybe<CellScroller> _scroller;
  std::vector<Maybe<StripCell>> _cells;  // a field, so that a copy knows the copied cells as its own
  int32_t _count = 0;
  float _position = 0;
};
