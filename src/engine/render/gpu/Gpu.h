#pragma once
#include <optional>

#include "engine/core/Color.h"
#include "engine/core/Vector.h"
#include "engine/render/gpu/Bitmap.h"

class RenderTarget;

/// How drawn pixels meet those already there.
enum class Blend { None, Alpha, Premultiplied, Add, Multiply };
enum class Cull { None, Back, Front };

struct DrawState {
  Blend Mix = Blend::None;
  Cull Faces = Cull::Back;
  bool DepthTest = true, DepthWrite = true;
  bool ColorWrite = true;
  bool Once = false;  ///< Each pixel only once since the last clear, however many triangles cover it: for shadows.
  bool operator==(const DrawState&) const = default;
};

/// The state of the GPU context that Display opened. Without one, every call returns at once.
class Gpu {
public:
  static bool IsOpen();

  /// Where the next draws go: the whole of a target, or the screen for none. Sets the viewport, lifts the clipping.
  static void Draw(const RenderTarget* target);
  /// In pixels of the current target, from its lower left.
  static void SetViewport(Rect pixels);
  static void SetClip(std::optional<Rect> pixels);
  static void Clear(std::optional<Color> color, bool depth = true);
  /// Only changes reach the driver, so call it before every draw.
  static void Set(const DrawState& state);

  static Int2 ScreenSize();
  /// The current target's pixels; call it on the screen before the picture is presented.
  static Bitmap Capture();
  /// Waits until everything is drawn: for measuring.
  static void Finish();

private:
  friend class Display;
  friend class GpuName;
  static void Opened(Int2 size);
  static void Closed();
  static void SetScreenSize(Int2 size);
};

/// The number of a texture, buffer or program, with the context it belongs to: objects may outlive the display.
class GpuName {
public:
  GpuName() = default;
  explicit GpuName(unsigned id);
  GpuName(GpuName&& other) noexcept;
  GpuName& operator=(GpuName&& other) noexcept;
  /// The number, or 0 once its context has gone.
  unsigned Id() const;
  explicit operator bool() const { return Id() != 0; }

private:
  unsigned _id = 0, _context = 0;
};
