#pragma once
#include "engine/render/gpu/RenderTarget.h"
#include "engine/render/world/CameraView.h"
#include "engine/render/world/Material.h"
#include "engine/scene/Component.h"
#include "engine/scene/LayerMask.h"

/// Shows the world from its node's place, along the node's forward axis, while it is active. Points on the screen count
/// in pixels from the lower left corner, viewport points run from (0, 0) to (1, 1); their z is the distance ahead.
class Camera : public Component {
public:
  bool Orthographic = true;
  float Size = 5;    ///< Half the height that an orthographic camera sees, in world units.
  float Angle = 60;  ///< The whole vertical angle of a perspective camera, in degrees.
  float Near = 0.1f, Far = 200;
  float Lean = 0;  ///< How far upright things lean away from it, so that their faces show from above; see CameraView.
  LayerMask Layers;
  int32_t Order = 0;          ///< Higher ones draw later, over the others.
  Vec4 Viewport{0, 0, 1, 1};  ///< Left, lower, width and height, as shares of the target.
  bool Overlay = false;       ///< Keeps the picture that is there, and adds to it.
  Color Background{0, 0, 0, 0};
  FIELDS(Orthographic, Size, Angle, Near, Far, Lean, Layers, Order, Viewport, Overlay, Background)

  /// The active camera with the tag "MainCamera", else the first that draws onto the screen.
  static Handle<Camera> Main();

  /// Where it draws; the screen for none.
  const Ref<RenderTarget>& Target() const { return _target; }
  void SetTarget(Ref<RenderTarget> target) { _target = std::move(target); }
  /// An image material that all its pictures pass through; null for none.
  void SetImageMaterial(Ref<Material> material) { _imageMaterial = std::move(material); }
  const Ref<Material>& ImageMaterial() const { return _imageMaterial; }

  /// Draws at once, active or not, and with it the active overlay cameras of the same target.
  void Render();

  Vec3 WorldToScreen(Vec3 world) const { return View().WorldToScreen(world, Pixels()); }
  Vec3 ScreenToWorld(Vec3 pixel) const { return View().ScreenToWorld(pixel, Pixels()); }
  Vec3 WorldToViewport(Vec3 world) const { return View().WorldToViewport(world, Pixels()); }
  Vec3 ViewportToWorld(Vec3 viewport) const { return View().ViewportToWorld(viewport, Pixels()); }
  CameraView::Ray ScreenRay(Vec2 pixel) const { return View().ScreenRay(pixel, Pixels()); }

  CameraView View() const;
  Int2 Pixels() const;  ///< The size of its target.

protected:
  void OnEnable() override;
  void OnDisable() override;

private:
  Ref<RenderTarget> _target;
  Ref<Material> _imageMaterial;
};
