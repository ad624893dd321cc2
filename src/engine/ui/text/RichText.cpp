/*
 * Cuts a text into spans of one look in a single pass from left to right. The parser offers the
 * inside of each pair of brackets to two stacks, one for colours and one for sizes, which either
 * take it as a tag and change, or refuse it, and then it stays text. The spans hold byte positions
 * in the source, not characters.
 */
#include "engine/ui/text/RichText.h"

#include <algorithm>
#include <charconv>

namespace {
constexpr float largest = 500;  // players write tags too, in chats and names

struct Look {
  std::optional<Color> tint;
  float size = 0, factor = 1;
};

bool IsName(std::string_view text, std::string_view name) {
  return std::ranges::equal(text, name, {}, [](unsigned char c) { return c >= 'A' && c <= 'Z' ? c | 32 : c; });
}

// "40" gives size 40 and factor 1; "50%" gives size 0 and factor 0.5, as size 0 means that the
// factor counts. `!(number > 0)` also refuses NaN, which from_chars can read.
bool ReadSize(std::string_view value, Look& look) {
  bool percent = value.ends_with('%');
  if (percent) value.remove_suffix(1);
  float number = 0;
  auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
  if (error != std::errc() || end != value.data() + value.size() || !(number > 0)) return false;
  look.size = percent ? 0 : std::min(number, largest);
  look.factor = percent ? std::min(number / 100, largest / 10) : 1;
  return true;
}

/// The looks in force; the last one counts. Closing a tag that was never opened does nothing.
struct Looks {
  // The first entry of each is the plain look; it is never popped, so that back() stays valid.
  std::vector<Look> colors{{}}, sizes{{}};

  bool Apply(std::string_view tag) {
    for (auto [name, stack] : {std::pair("/color", &colors), std::pair("/size", &sizes)}) {
      if (!IsName(tag, name)) continue;
      if (stack->size() > 1) stack->pop_back();
      return true;
    }
    size_t equals = tag.find('=');
    if (equals == tag.npos) return false;
    std::string_view name = tag.substr(0, equals), value = tag.substr(equals + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);

    Look look;
    if (IsName(name, "color")) {
      look.tint = Color::Parse(value);
      if (look.tint) colors.push_back(look);
      return look.tint.has_value();
    }
    if (!IsName(name, "size") || !ReadSize(value, look)) return false;
    sizes.push_back(look);
    return true;
  }

  RichSpan Span(size_t first, size_t end) const {
    return {first, end, colors.back().tint, sizes.back().size, sizes.back().factor};
  }
};
}  // namespace

std::vector<RichSpan> ParseRichText(std::string_view text) {
  std::vector<RichSpan> spans;
  Looks looks;
  size_t first = 0, at = 0;
  while ((at = text.find('<', at)) != text.npos) {
    size_t close = text.find_first_of("<>", at + 1);
    if (close == text.npos) break;
    // Taken before Apply changes the stacks, since the text up to the tag still has the old look.
    RichSpan before = looks.Span(first, at);
    if (text[close] == '<' || !looks.Apply(text.substr(at + 1, close - at - 1))) {
      // Behind a ">" that closed no tag, but on a "<", which may open one itself: in "a < b
      // <size=20>" the second is tried anew.
      at = close + (text[close] == '>');
      continue;
    }
    if (before.First != before.End) spans.push_back(before);
    first = at = close + 1;
  }
  if (first < text.size()) spans.push_back(looks.Span(first, text.size()));
  return spans;
}
