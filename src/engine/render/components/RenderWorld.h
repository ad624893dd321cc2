#pragma once
#include <memory>
#include <vector>

#include "engine/core/FrameLoop.h"
#include "engine/render/gpu/Bitmap.h"
#include "engine/render/gpu/RenderTarget.h"
#include "engine/scene/Node.h"

class Camera;
class HeightFog;
class Light;
class Material;
class Renderer;
class VirtualCamera;
class Volume;

/// How much work goes into the picture; a player's choice.
struct PictureQuality {
  float Scale = 1;     ///< Share of the screen's pixels that the world is drawn with, along each side.
  bool Smooth = true;  ///< Softens the steps at edges.
};

/// Draws all scenes at the end of each frame: first the cameras with a target of their own, then those that draw onto
/// the screen. There is one for each frame loop; its functions speak of the present one, and do nothing without any.
/// Without a display it keeps the screen's size, and draws nothing.
class RenderWorld {
public:
  explicit RenderWorld(FrameLoop& loop);
  ~RenderWorld();
  RenderWorld(const RenderWorld&) = delete;

  /// Makes the components of this library known to prefabs.
  static void RegisterTypes();

  static Int2 ScreenSize();
  static void SetScreenSize(Int2 pixels);  ///< Only counts without a display.
  static void SetQuality(PictureQuality quality);

  /// What stands on the screen: at the end of a frame all of it, in between what has been drawn so far. Empty without a
  /// display. The second form stays on the GPU.
  static Bitmap Capture();
  static Ref<RenderTarget> CaptureTarget(float scale = 1);
  /// Copies a picture into a target, through an image material if there is one.
  static void Copy(const Texture& from, const RenderTarget& to, const Material* through = nullptr);

  /// The active ones, in their order of drawing.
  static std::vector<Camera*> Cameras();
  /// The active virtual camera of the highest priority; of equals the one that was switched on last.
  static VirtualCamera* LiveCamera();

private:
  friend class Camera;
  friend class HeightFog;
  friend class Light;
  friend class Renderer;
  friend class VirtualCamera;
  friend class Volume;
  template <class T>
  static void Add(T& component);
  template <class T>
  static void Remove(T& component);
  static void DrawNow(Camera& camera);

  struct Parts;
  std::unique_ptr<Parts> _parts;
  static RenderWorld* _present;
};
