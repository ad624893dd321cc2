#pragma once
#include <string_view>
#include <vector>

#include "engine/core/Color.h"
#include "engine/core/Vector.h"
#include "engine/ui/text/Fonts.h"

struct TextStyle {
  Font Face;
  float Size = 38;
  float SmallestSize = 0;  ///< Above 0: the text shrinks from `Size` down to this until it fits the box.
  float LineSpacing = 1;   ///< Factor on the distance between lines.
  Vec2 Align{0, 1};        ///< Where it stands in the box: 0 left and below, 0.5 middle, 1 right and above.
  bool Wrap = true;        ///< Lines end at the box's width, not only at "\n".
  bool Balanced = false;   ///< Lines of like length, instead of full ones and a short last one.
  bool Tags = true;        ///< Rich text; off for what a player types.
  bool operator==(const TextStyle&) const = default;
};

/// A text set in lines within a box: what the painter draws and an input field puts its caret into. Points are units
/// from the box's lower left corner. It is a value; make it anew when text, style or box change (some microseconds,
/// since words stay shaped). Colours and outlines don't matter here: they are the painter's.
///
/// Lines break at spaces, and before and after Han and kana but for the signs that may not begin or end a line; most
/// likely where a phrase ends, unless that leaves much of the line empty. A word wider than the box is cut.
class TextLayout {
public:
  struct Glyph {
    uint32_t Id;
    Vec2 Position;  ///< Of its origin on the baseline.
    float Size, Advance;
    uint32_t Byte;  ///< Of the source text.
    int Tint;       ///< Index into `Tints`, -1 for the text's own colour.
    bool Blank;
  };
  struct Line {
    size_t First, End;  ///< Glyphs.
    float Left, Right, Baseline, Size;
    uint32_t Byte;  ///< Where it begins in the source text.
  };

  TextLayout() = default;
  TextLayout(Fonts& fonts, std::string_view text, const TextStyle& style, Vec2 box);
  /// The room that the text takes when its lines may be `width` wide; 0 for no limit. Tells layouts its preferred size.
  static Vec2 Measure(Fonts& fonts, std::string_view text, const TextStyle& style, float width = 0);

  const std::vector<Glyph>& Glyphs() const { return _glyphs; }
  const std::vector<Line>& Lines() const { return _lines; }  ///< At least one, also for an empty text.
  const std::vector<Color>& Tints() const { return _tints; }
  /// What it covers, from the first line's top to the last one's bottom.
  Rect Area() const { return _area; }
  float Size() const { return _size; }  ///< After shrinking.

  /// The caret before a byte of the source text: a line of no width.
  Rect CaretAt(size_t byte) const;
  /// The caret's byte nearest to a point: for touches in an input field.
  size_t ByteAt(Vec2 point) const;

private:
  std::vector<Glyph> _glyphs;
  std::vector<Line> _lines;
  std::vector<Color> _tints;
  Rect _area;
  float _size = 0;
  uint32_t _bytes = 0;
};
