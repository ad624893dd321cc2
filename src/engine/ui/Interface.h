#pragma once
#include <vector>

#include "engine/core/FrameLoop.h"
#include "engine/core/Vector.h"

class Canvas;

/// The interface of the game as a whole: its screen, its canvases, its place in the frame. There is one for each frame
/// loop; its functions speak of the present one. It needs no display: without one everything works and nothing is
/// drawn.
class Interface {
public:
  /// The size in which all prefabs are written.
  static constexpr Vec2 Reference{1080, 1920};

  explicit Interface(FrameLoop& loop);
  ~Interface();
  Interface(const Interface&) = delete;

  /// In pixels. It may change at any time; all canvases follow at once.
  static Int2 ScreenSize();
  static void SetScreenSize(Int2 pixels);
  /// Pixels for each unit of the reference: all of 1080 × 1920 shows on every screen, and more where there is room.
  static float ScreenScale();

  /// Those that show, in the order of drawing.
  static std::vector<Canvas*> Canvases();

  /// Makes the component classes of this library known to prefabs.
  static void RegisterTypes();
};
