/*
 * Rewrites the colour tags of a text so that they can be read on the label's ground, and copies
 * the rest unchanged.
 */
#include "ui/kit/LegibleText.h"

#include "engine/core/Contrast.h"

std::string LegibleText::InLegibleColors(const std::string& text) const {
  constexpr std::string_view tag = "<color=";
  std::string drawn;
  size_t done = 0;
  for (size_t at = text.find(tag); at != text.npos; at = text.find(tag, done)) {
    // Without a closing bracket the name runs to the end of the text. A name that isn't a colour
    // is put back as it was.
    const size_t first = at + tag.size(), end = std::min(text.find('>', first), text.size());
    drawn.append(text, done, first - done);
    done = end;
    const std::string name = text.substr(first, end - first);
    const auto color = Color::Parse(name);
    drawn += !color ? name : *color == Palette::White ? _white.ToText() : LegibleOn(_ground, *color).ToText();
  }
  return drawn.append(text, done);
}
