#pragma once
#include "engine/core/Enum.h"
#include "engine/ui/CanvasView.h"
#include "engine/ui/Element.h"
#include "engine/ui/paint/Painter.h"

class Camera;

/// `Screen`: over all else. `Camera`: fills the view of its camera, at a distance from it. `World`: stands in the world
/// as its node does, a unit of the interface as long as a unit of the world.
ENUM(CanvasPlace, Screen, Camera, World)

/// The top of an interface tree. On the screen it scales the reference size to it, and the world position of a node
/// below is its pixel; depth means nothing there.
///
/// Canvases are drawn in ascending order, those of cameras first, equal ones as they were made. One inside another only
/// adds a switch of its own. Disabling the component hides all that is on it and lets touches through, while the nodes
/// stay active.
class Canvas : public Element {
public:
  Canvas();
  ~Canvas() override;

  int32_t Order() const { return _order; }
  void SetOrder(int32_t order) { _order = order; }
  bool IsInsideAnother() const;

  /// Null on the screen. Nothing shows while it is switched off. In the world the main camera stands in for none.
  Handle<Camera> GetCamera() const;
  CanvasView View() const;

  bool MakesNode() const override { return true; }
  bool IsSwitch() const override { return true; }
  void VisitFields(FieldVisitor& visitor) override;

protected:
  void OnAdded() override;
  void OnDestroy() override;
  void OnFieldsSet() override { Fit(); }
  void OnNodeChanged(NodeChange change) override {
    if (change == NodeChange::Parent) Fit();
  }

private:
  friend class Box;
  friend class Interface;
  static const std::vector<Canvas*>& All();
  static void FollowCameras();
  bool IsShown() const;
  void Fit();
  void FitCamera(const Camera& camera);
  void DrawAll(Painter& painter);

  CanvasPlace _place = CanvasPlace::Screen;
  int32_t _order = 0;
  Maybe<Camera> _camera;
  float _distance = 10;

  PaintSheet _picture;  // as it was drawn last, with this view
  CanvasView _view;
  bool _isOld = true;  // something has changed since
};
