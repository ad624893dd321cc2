/*
 * Ties a scene camera to RenderWorld, which lists it from OnEnable to OnDisable and draws it; View
 * gathers the node's place and the fields into one value.
 */
#include "engine/render/components/Camera.h"

#include "engine/render/components/RenderWorld.h"
#include "engine/scene/Node.h"

// The tag wins wherever it stands in the list, even on a camera with a target. With neither kind
// the handle is empty.
Handle<Camera> Camera::Main() {
  Handle<Camera> first;
  for (Camera* camera : RenderWorld::Cameras()) {
    if (camera->GetNode().HasTag("MainCamera")) return camera;
    if (!first && !camera->_target) first = camera;
  }
  return first;
}

void Camera::OnEnable() { RenderWorld::Add(*this); }
void Camera::OnDisable() { RenderWorld::Remove(*this); }
void Camera::Render() { RenderWorld::DrawNow(*this); }

Int2 Camera::Pixels() const { return _target ? _target->Size() : RenderWorld::ScreenSize(); }

CameraView Camera::View() const {
  const Node& node = GetNode();
  return {.Position = node.Position(),
          .Rotation = node.Rotation(),
          .Orthographic = Orthographic,
          .Size = Size,
          .Angle = Angle,
          .Near = Near,
          .Far = Far,
          .Lean = Lean,
          .Area = {{Viewport.x, Viewport.y}, {Viewport.z, Viewport.w}},
          .Layers = Layers.Bits,
          .Background = Overlay ? std::nullopt : std::optional(Background)};
}
