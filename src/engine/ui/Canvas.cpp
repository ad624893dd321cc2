/*
 * Keeps a list of all canvases, fits outermost ones to the screen or to their camera, and draws a
 * canvas anew only when it or its view has changed or its picture cannot be repeated. Fit sets
 * size, scale and place according to `_place`; View gives the mapping to pixels that DrawAll hands
 * to the painter and that Box uses to locate a pixel. OnAdded and OnDestroy tie the canvas to its
 * box and raise the stamp by which boxes look up their top canvas.
 */
#include "engine/ui/Canvas.h"

#include "engine/render/components/Camera.h"
#include "engine/ui/Interface.h"
#include "engine/ui/TreePainter.h"

namespace {
std::vector<Canvas*> all;
}

const std::vector<Canvas*>& Canvas::All() { return all; }

Canvas::Canvas() { all.push_back(this); }
Canvas::~Canvas() {
  std::erase(all, this);
  ++Box::canvasStamp;
}

bool Canvas::IsInsideAnother() const {
  Handle<Node> parent = GetNode().Parent();
  return parent && parent->GetAbove<Canvas>();
}

bool Canvas::IsShown() const {
  if (!IsActive() || IsInsideAnother()) return false;
  if (_place == CanvasPlace::Screen) return true;
  auto camera = GetCamera();
  return camera && camera->IsActive();
}

// ---- Place

Handle<Camera> Canvas::GetCamera() const {
  // Only a canvas in the world falls back to the main camera; one tied to a camera has none until
  // `_camera` is set.
  return _place == CanvasPlace::World && !_camera ? Camera::Main() : Handle<Camera>(_camera);
}

/// What a camera sees is flat enough over the size of a canvas: of its view, the place and the directions at the canvas
/// are taken.
CanvasView Canvas::View() const {
  if (_place == CanvasPlace::Screen) return {};
  auto camera = GetCamera();
  if (!camera) return {};
  Vec3 origin = GetNode().Position();
  Vec2 middle(camera->WorldToScreen(origin));
  auto step = [&](Vec3 way) { return Vec2(camera->WorldToScreen(origin + way)) - middle; };
  CanvasView view{step(Right), step(Up), step(Forward)};
  view.Move = middle - view.Direction(origin);
  return view;
}

void Canvas::Fit() {
  if (IsDestroyed() || _place == CanvasPlace::World || IsInsideAnother()) return;
  if (_place == CanvasPlace::Camera) {
    if (_camera) FitCamera(*_camera);
    return;
  }
  Vec2 pixels(Interface::ScreenSize());
  float scale = Interface::ScreenScale();
  GetNode().SetLocalScale(scale);
  // With 1920 pixels and a scale of 2 the box is 960 units wide, while its position, 960, is
  // counted in pixels.
  GetBox().SetSize(pixels / scale);
  GetBox().SetPosition(pixels * 0.5f);
}

void Canvas::FitCamera(const Camera& camera) {
  Vec2 pixels(camera.Pixels());
  float scale = std::min(pixels.x / Interface::Reference.x, pixels.y / Interface::Reference.y);
  Vec3 middle = camera.ScreenToWorld({pixels * 0.5f, _distance});
  // The distance from the middle to the right edge, over half the width in pixels, is the size of
  // one pixel in the world at `_distance`.
  float pixel = Distance(camera.ScreenToWorld({pixels.x, pixels.y * 0.5f, _distance}), middle) / (pixels.x * 0.5f);
  GetBox().SetSize(pixels / scale);
  GetNode().SetLocalScale(scale * pixel);
  GetNode().SetRotation(camera.GetNode().Rotation());
  GetNode().SetPosition(middle);
}

void Canvas::FollowCameras() {
  for (Canvas* canvas : std::vector(all)) {
    if (canvas->_place == CanvasPlace::Camera && canvas->IsActive()) canvas->Fit();
  }
}

// ---- Drawing

void Canvas::DrawAll(Painter& painter) {
  CanvasView view = View();
  bool isOld = std::exchange(_isOld, false) || view != std::exchange(_view, view);
  if (!isOld && painter.Repeat(_picture)) return;
  painter.Begin(Interface::ScreenSize(), 1, _picture);
  TreePainter(painter, view).Draw(GetBox(), {});
  painter.End();
}

// ---- Hooks

void Canvas::VisitFields(FieldVisitor& visitor) {
  Element::VisitFields(visitor);
  visitor.Field("_place", _place);
  visitor.Field("_order", _order);
  visitor.Field("_camera", _camera);
  visitor.Field("_distance", _distance);
}

void Canvas::OnAdded() {
  WatchNode();
  Element::OnAdded();
  // The box learns of its canvas before the stamp rises, so the next lookup finds it.
  GetBox()._canvas = this;
  ++Box::canvasStamp;
  Fit();
}

void Canvas::OnDestroy() {
  GetBox()._canvas = nullptr;
  ++Box::canvasStamp;
  Element::OnDestroy();
}
