#pragma once
#include <memory>
#include <vector>

#include "engine/core/FrameLoop.h"
#include "engine/core/Vector.h"

class Canvas;
class Fonts;
class Painter;
struct DisplayEvent;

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

  /// Passes on what the player did: touches, keys, a new window size.
  static void Take(const DisplayEvent& event);

  /// Those that show, in the order of drawing.
  static std::vector<Canvas*> Canvases();

  /// Opened when a text first needs them.
  static Fonts& Letters();

  /// Makes the component classes of this library known to prefabs.
  static void RegisterTypes();

private:
  void Draw();

  std::unique_ptr<Painter> _painter;  // from the first picture on
};
