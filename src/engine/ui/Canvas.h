#pragma once
#include "engine/ui/Element.h"
#include "engine/ui/paint/Painter.h"

/// The top of an interface tree: fills the screen and scales the reference size to it. Below it, the world position of
/// a node is its pixel on the screen; depth means nothing.
///
/// Canvases are drawn in ascending order, equal ones as they were made. One inside another only adds a switch of its
/// own. Disabling the component hides all that is on it and lets touches through, while the nodes stay active.
class Canvas : public Element {
public:
  Canvas();
  ~Canvas() override;

  int32_t Order() const { return _order; }
  void SetOrder(int32_t order) { _order = order; }
  bool IsInsideAnother() const;

  bool MakesNode() const override { return true; }
  bool IsSwitch() const override { return true; }
  FIELDS(_order)

protected:
  void OnAdded() override;
  void OnFieldsSet() override { FitScreen(); }
  void OnNodeChanged(NodeChange change) override {
    if (change == NodeChange::Parent) FitScreen();
  }

private:
  friend class Interface;
  static const std::vector<Canvas*>& All();
  void FitScreen();
  void DrawAll(Painter& painter);

  int32_t _order = 0;
  PaintSheet _picture;  // as it was drawn last
};
