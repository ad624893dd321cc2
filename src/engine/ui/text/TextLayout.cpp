/*
 * Places each glyph of a text in its box. LineBreaker shapes the text, finds the size and breaks
 * the lines; the constructor then goes through them from top to bottom, giving each a baseline and
 * each glyph a position. CaretAt and ByteAt only search that result, one from byte to place and
 * the other from place to byte. Lines keep the breaker's piece indices as glyph indices, which
 * relies on lines that follow each other without gaps from the first piece.
 */
#include "engine/ui/text/TextLayout.h"

#include <cmath>

#include "engine/ui/text/LineBreaker.h"

namespace {
/// Makes the lines as narrow as they can be without becoming more or worse.
LineBreaker::Lines Balance(LineBreaker& breaker, float size, LineBreaker::Lines lines, float width) {
  constexpr float exactEnough = 8;
  if (lines.Each.size() < 2) return lines;
  auto sentences = breaker.Break(size, width, true);
  if (sentences.Each.size() == lines.Each.size() && breaker.KeepsSentences(sentences)) return sentences;
  // Halves the range between half the width and all of it. At 400 it tries 300, then 250 if that
  // did no harm or 350 if it did, until 8 units or fewer remain.
  for (float low = width / 2; width - low > exactEnough;) {
    float middle = (low + width) / 2;
    auto narrow = breaker.Break(size, middle);
    if (narrow.Each.size() > lines.Each.size() || narrow.Cuts > lines.Cuts) {
      low = middle;
    } else {
      width = middle;
      lines = std::move(narrow);
    }
  }
  return lines;
}
}  // namespace

Vec2 TextLayout::Measure(Fonts& fonts, std::string_view text, const TextStyle& style, float width) {
  // A copy, because BreakBetweenWords may lower the size it is given.
  float size = style.Size;
  return LineBreaker(fonts, text, style).BreakBetweenWords(size, style.Wrap ? width : 0).Size;
}

TextLayout::TextLayout(Fonts& fonts, std::string_view text, const TextStyle& style, Vec2 box)
    : _bytes(uint32_t(text.size())) {
  LineBreaker breaker(fonts, text, style);
  _size = breaker.SizeToFit(box);
  LineBreaker::Lines lines = breaker.BreakBetweenWords(_size, style.Wrap ? box.x : 0);
  if (style.Balanced && style.Wrap) lines = Balance(breaker, _size, std::move(lines), box.x);
  _tints = std::move(breaker.Tints);
  // The spare room is shared out by `Align`: lines of 120 by 40 in a box of 200 by 100, aligned
  // (0.5, 1), stand at (40, 60).
  _area = {(box - lines.Size) * style.Align, lines.Size};

  auto& pieces = breaker.Pieces();
  _glyphs.reserve(pieces.size());
  _lines.reserve(lines.Each.size());
  float baseline = _area.Max().y;
  for (auto& line : lines.Each) {
    float above = Fonts::Ascent * line.Size;
    // From the second line on, the step is the descent of the line above plus this one's ascent,
    // times the spacing. The first line's ascent isn't stretched, so it touches the top of the
    // area.
    if (!_lines.empty()) above = (above + Fonts::Descent * _lines.back().Size) * style.LineSpacing;
    baseline -= above;

    float pen = (box.x - line.Width) * style.Align.x;
    // An empty line at the very end has no piece to ask, so it begins at the text's length.
    uint32_t byte = line.First < pieces.size() ? pieces[line.First].Glyph.Byte : _bytes;
    _lines.push_back({line.First, line.End, pen, pen + line.Width, baseline, line.Size, byte});
    for (size_t i = line.First; i < line.End; ++i) {
      auto& piece = pieces[i];
      float size = piece.SizeAt(_size);
      _glyphs.push_back({piece.Glyph.Id,
                         {pen + piece.Glyph.X * size, baseline + piece.Glyph.Y * size},
                         size,
                         piece.Glyph.Advance * size,
                         piece.Glyph.Byte,
                         piece.Tint,
                         piece.Blank});
      pen += piece.Glyph.Advance * size;
    }
  }
}

Rect TextLayout::CaretAt(size_t byte) const {
  if (_lines.empty()) return {};
  // Searched from the end, so that a byte at which a line begins puts the caret there and not
  // behind the line before.
  size_t line = _lines.size() - 1;
  while (line > 0 && _lines[line].Byte > byte) --line;
  auto& [first, end, left, right, baseline, size, start] = _lines[line];

  float x = left;
  for (size_t i = first; i < end && _glyphs[i].Byte < byte; ++i) x = _glyphs[i].Position.x + _glyphs[i].Advance;
  return {{x, baseline - Fonts::Descent * size}, {0, (Fonts::Ascent + Fonts::Descent) * size}};
}

size_t TextLayout::ByteAt(Vec2 point) const {
  if (_lines.empty()) return 0;
  size_t line = 0;
  while (line + 1 < _lines.size() && point.y < _lines[line].Baseline - Fonts::Descent * _lines[line].Size) ++line;
  for (size_t i = _lines[line].First; i < _lines[line].End; ++i) {
    // A blank without advance stands for a line break. The caret stays before it, as behind it
    // would already be the next line.
    bool lineBreak = _glyphs[i].Advance == 0 && _glyphs[i].Blank;
    // The left half of a glyph puts the caret before it, the right half before the next one.
    if (lineBreak || point.x < _glyphs[i].Position.x + _glyphs[i].Advance / 2) return _glyphs[i].Byte;
  }
  return line + 1 < _lines.size() ? _lines[line + 1].Byte : _bytes;
}
