#pragma once
#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/core/Color.h"
#include "engine/core/Vector.h"
#include "engine/ui/paint/Frame.h"
#include "engine/ui/paint/Matrix2D.h"

class Fonts;
class PaintBatches;
class Sprite;
class TextLayout;
class Texture;

/// Keeps what was drawn between Begin() and End(), so that it can be drawn again as it is. Its textures must live as
/// long.
class PaintSheet {
public:
  PaintSheet();
  ~PaintSheet();
  PaintSheet(PaintSheet&&) noexcept;
  PaintSheet& operator=(PaintSheet&&) noexcept;

private:
  friend class Painter;
  std::unique_ptr<PaintBatches> _batches;
  uint32_t _pages = 0;  // of the atlas
  int _age = 0;
};

/// Draws the interface: frames, icons, texts and pictures, each over those before it. It knows no nodes; a canvas calls
/// it each frame between Begin() and End(), which does the drawing into the current target. Lengths are units, y up.
///
/// Transform, alpha, part and effect are absolute: they hold for what is drawn next, until they are set again. Clips
/// nest. Textures must live until End().
class Painter {
public:
  explicit Painter(Fonts& fonts);
  ~Painter();

  /// `scale` is how many pixels a unit has; everything is drawn sharp at any.
  void Begin(Int2 pixels, float scale);
  void Begin(Int2 pixels, float scale, PaintSheet& sheet);
  void End();
  /// Draws what the sheet holds once more, at next to no cost. False, and nothing is drawn, where it must be made anew.
  [[nodiscard]] bool Repeat(PaintSheet& sheet);

  void SetTransform(const Matrix2D& transform);
  Matrix2D Transform() const;
  void SetAlpha(float alpha);           ///< Of groups; beyond 0 … 1 it counts as the nearer end.
  void SetPart(const PaintPart& part);  ///< Of each thing that is drawn, by its own rectangle.
  void SetEffect(const PaintEffect& effect);

  /// Only what lies inside a rounded rectangle shows until PopClip(). Rectangles without round corners cost nothing; of
  /// round ones and holes up to four can lie in each other, further ones clip by their rectangle or not at all.
  void PushClip(Rect area, Vec4 radii = Vec4(0));
  /// Only what lies outside shows.
  void PushHole(Rect area, Vec4 radii = Vec4(0));
  void PopClip();

  void DrawFrame(Rect area, const Frame& frame);
  /// An icon by its name in the icon set, in the middle of the area; nothing where there is none.
  void DrawIcon(Rect area, std::string_view icon, const Ink& ink);
  /// A text, its box's lower left corner at `corner`.
  void DrawText(Vec2 corner, const TextLayout& text, const Ink& ink);
  /// A sprite fills the area; one with a border keeps the size of its edges.
  void DrawSprite(Rect area, const Sprite& sprite, Color tint = {});
  /// Any texture: photographs, 3D views. Pictures of render targets are premultiplied.
  void DrawPicture(Rect area, const Texture& picture, Color tint = {}, bool premultiplied = false,
                   Rect uv = {{0, 0}, {1, 1}});

  struct Counts {
    int Calls = 0, Quads = 0;
  };
  Counts LastFrame() const;

private:
  struct State;
  std::unique_ptr<State> _state;
};
