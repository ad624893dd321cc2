/*
 * Turns a text or a key into laid out lines. Change looks up the key, derives _drawn from _text,
 * marks the lines as old and asks for layout and redraw. Lines builds the layout only when it is
 * next asked for, in the box's size of that moment, and may then put a shorter form into _drawn.
 * So _text keeps the full wording and _drawn what the player sees. Language and dictionary are
 * shared by all texts.
 */
#include "engine/ui/widgets/Text.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/Scenes.h"
#include "engine/ui/Interface.h"
#include "engine/ui/paint/Painter.h"
#include "engine/ui/text/Figures.h"
#include "engine/ui/text/LineBreaker.h"

namespace {
std::string language = "Eng";
std::function<std::string(const std::string&)> textDictionary;

/// A byte of UTF-8 that begins no letter.
bool IsInsideLetter(char byte) { return (uint8_t(byte) & 0xC0) == 0x80; }
}  // namespace

void Text::SetLanguage(const std::string& font) {
  language = font;
  if (!Scenes::Exist()) return;
  for (auto& text : Scenes::FindAll<Text>()) text->Change();  // also on canvases that are switched off
}

void Text::SetDictionary(std::function<std::string(const std::string&)> dictionary) {
  textDictionary = std::move(dictionary);
}

void Text::Change() {
  if (!_key.empty()) _text = textDictionary ? textDictionary(_key) : "[" + _key + "]";
  _drawn = DrawnFor(_text, false);
  _isOld = true;
  Redraw();
  GetBox().MarkForLayout();
}

std::string Text::DrawnFor(const std::string& text, bool isTooSmall) const {
  return isTooSmall ? WithNumbersShort(text) : WithThousandsApart(text);
}

std::string ShortNumber::DrawnFor(const std::string& text, bool) const { return WithNumbersShort(text); }

void Text::SetText(std::string text) {
  // Cleared even if the text is the same, or the next Change would look the key up again and
  // overwrite it.
  _key.clear();
  if (text == _text) return;
  _text = std::move(text);
  Change();
}

void Text::SetKey(std::string key) {
  _key = std::move(key);
  Change();
}

void Text::SetFontSize(float size) {
  _fontSize = size;
  Change();
}

void Text::SetFont(std::string name) {
  _font = std::move(name);
  Change();
}

TextStyle Text::Style() const {
  auto face = Font::Find(_font, _bold);
  // A font that isn't found gives way to that of the language, and failing this to a bare Font
  // that only carries the weight.
  if (!face) face = Font::Find(language, _bold);
  return {.Face = face.value_or(Font{.Bold = _bold}),
          .Size = _fontSize,
          .SmallestSize = _smallestSize > 0 ? std::max(_smallestSize, LineBreaker::Legible) : 0,
          .LineSpacing = _lineSpacing,
          .Align = _align.At,
          .Wrap = _wrap,
          .Balanced = _balanced || _align.At.x == 0.5f,
          .Tags = HasTags()};
}

/// Whole units, so that rounding never breaks a line that fits.
float Text::ContentSize(int axis) {
  // Only the height of a wrapped text depends on the box's width, so the width must be settled
  // before the height is asked for.
  float width = axis == 1 && _wrap ? GetBox().Size().x : 0;
  return std::ceil(TextLayout::Measure(Interface::Letters(), _drawn, Style(), width)[axis]);
}

const TextLayout& Text::Lines() {
  if (!std::exchange(_isOld, false)) return _lines;
  // Half a unit of tolerance, so that rounding doesn't make a fitting text count as too large.
  const Vec2 room = GetBox().Size() + 0.5f;
  auto fits = [&](std::string drawn) {
    _drawn = std::move(drawn);
    _lines = TextLayout(Interface::Letters(), _drawn, Style(), GetBox().Size());
    const Vec2 taken = _lines.Area().Size;
    return _smallestSize <= 0 || (taken.x <= room.x && taken.y <= room.y);
  };
  // Without a smallest size the first try always fits. Texts with tags are never shortened, as a
  // cut could split a tag.
  if (fits(DrawnFor(_text, false)) || fits(DrawnFor(_text, true)) || HasTags()) return _lines;
  // Starts from the short form tried last and drops one letter per round, its continuation bytes
  // first and then the byte that begins it, so that no broken UTF-8 is laid out.
  for (std::string rest = _drawn; !rest.empty() && !fits(rest + "…");) {
    while (IsInsideLetter(rest.back())) rest.pop_back();
    rest.pop_back();
  }
  return _lines;
}

void Text::Draw(Painter& painter, const Inherited&) {
  if (_drawn.empty()) return;
  // The outline fades with the text: 0.8 at a text alpha of 0.5 gives 0.4.
  Color outline = _outlineColor.WithAlpha(_outlineColor.A * _color.A);
  painter.DrawText(GetBox().Area().Min, Lines(),
                   {.Fill = _color, .Outline = _outline, .OutlineColor = outline, .Drop = _drop, .Shadow = outline});
}
