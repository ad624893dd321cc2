#pragma once
#include <string_view>
#include <vector>

#include "engine/core/Color.h"
#include "engine/ui/text/TextLayout.h"

/// The glyphs of a text in one row, before it is known how wide lines may be. Breaking is then mere addition, so that
/// trying several font sizes or widths costs little.
class LineBreaker {
public:
  static constexpr float Legible = 26;  ///< At arm's length: no text of the game shrinks below it.

  /// Whether a line may end somewhere, and how well it reads. A `Stop` is the end of a sentence before a space, which
  /// counts as a phrase's where not told otherwise.
  enum class LineEnd : uint8_t { No, InWord, InPhrase, Phrase, Stop, Sentence };
  struct Piece {
    Fonts::Glyph Glyph;  ///< Its X is the distance from its own pen position.
    float Size, Factor;  ///< As in RichSpan.
    int Tint;
    bool Blank, NewLine;
    LineEnd EndBefore;  ///< Of a line that ends before it.

    float SizeAt(float size) const { return Size > 0 ? Size : size * Factor; }
  };
  struct Line {
    size_t First, End;
    float Width;  ///< Without the blanks at its end.
    float Size;   ///< The largest in it.
  };
  struct Lines {
    std::vector<Line> Each;
    Vec2 Size{0, 0};
    bool CutsWords = false;
    int Cuts = 0;  ///< More for ends within words than for those within phrases.
  };

  LineBreaker(Fonts& fonts, std::string_view text, const TextStyle& style);

  /// Lines no wider than `width`; 0 for no limit.
  Lines Break(float size, float width, bool atStops = false) const;
  /// The same in the largest letters up to this size that keep all words whole, if legible ones do. What a player types
  /// stays as large as it is.
  Lines BreakBetweenWords(float& size, float width) const;
  /// Whether no line ends within a sentence.
  bool KeepsSentences(const Lines& lines) const;
  /// The largest whole size at which all fits the box, between the style's two.
  float SizeToFit(Vec2 box) const;

  const std::vector<Piece>& Pieces() const { return _pieces; }
  std::vector<Color> Tints;

private:
  void Add(Fonts& fonts, std::string_view text, size_t first, size_t end, Piece look);
  /// Of these pieces, below the lines that are there.
  void AddLine(Lines& lines, float size, size_t first, size_t end) const;

  TextStyle _style;
  std::vector<Piece> _pieces;
  char32_t _last = 0, _lastInk = 0, _wordStart = 0;  // of the last word, which a blank may follow
  bool _isWordOneSign = false;
};
