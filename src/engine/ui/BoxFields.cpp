/*
 * Parses the words and numbers that prefabs use for spots, anchors, sizes, edges and corner radii,
 * and prints them back. The parsers split the text at spaces and try the forms they know one after
 * the other; text that fits none gives an empty optional, not a half-filled value. ToText writes a
 * form that the matching Parse reads again, with numbers in place of names for spots and anchors.
 */
#include "engine/ui/BoxFields.h"

#include <array>
#include <charconv>
#include <vector>

#include "engine/core/Numbers.h"

namespace {
std::vector<std::string_view> Words(std::string_view text) {
  std::vector<std::string_view> words;
  // Leading, trailing and repeated spaces yield no empty words. The words point into `text`, which
  // must outlive them.
  for (size_t at = text.find_first_not_of(' '); at != text.npos; at = text.find_first_not_of(' ', at)) {
    size_t end = std::min(text.find(' ', at), text.size());
    words.push_back(text.substr(at, end - at));
    at = end;
  }
  return words;
}

std::optional<float> Number(std::string_view word) {
  float value = 0;
  auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
  // The whole word must be used up: "12px" yields 12 but leaves "px" over and is refused.
  if (error != std::errc() || end != word.data() + word.size()) return {};
  return value;
}

/// All words as numbers; nothing where one is none or there are more or fewer.
template <size_t Count>
std::optional<std::array<float, Count>> Numbers(const std::vector<std::string_view>& words) {
  std::array<float, Count> values;
  if (words.size() != Count) return {};
  for (size_t i = 0; i < Count; ++i) {
    auto value = Number(words[i]);
    if (!value) return {};
    values[i] = *value;
  }
  return values;
}

std::string Print(std::initializer_list<float> values) {
  std::string text;
  for (float value : values) text += (text.empty() ? "" : " ") + PrintNumber(value);
  return text;
}
}  // namespace

std::optional<Spot> Spot::Parse(std::string_view text) {
  if (auto values = Numbers<2>(Words(text))) return Spot{{(*values)[0], (*values)[1]}};
  if (text == "Center") return Spot{};
  Spot spot;
  // Each word is cut off the front if it stands there, so the order counts: "TopLeft" gives 0 and
  // 1, while "LeftTop" leaves "Top" over and fails.
  auto take = [&](std::string_view word, int axis, float value) {
    if (!text.starts_with(word)) return;
    spot.At[axis] = value;
    text.remove_prefix(word.size());
  };
  take("Top", 1, 1);
  take("Bottom", 1, 0);
  take("Left", 0, 0);
  take("Right", 0, 1);
  // A spot still in the middle means that no word was taken, as with empty text; the middle itself
  // is written "Center" or as two numbers.
  if (!text.empty() || spot.At == Vec2(0.5f)) return {};
  return spot;
}

std::string Spot::ToText() const { return Print({At.x, At.y}); }

std::optional<Anchors> Anchors::Parse(std::string_view text) {
  if (text == "Fill") return Anchors{{0, 0}, {1, 1}};
  if (auto values = Numbers<4>(Words(text))) {
    return Anchors{{(*values)[0], (*values)[1]}, {(*values)[2], (*values)[3]}};
  }
  auto spot = Spot::Parse(text);
  if (!spot) return {};
  return Anchors{spot->At, spot->At};
}

std::string Anchors::ToText() const { return Print({Min.x, Min.y, Max.x, Max.y}); }

std::optional<BoxSize> BoxSize::Parse(std::string_view text) {
  auto words = Words(text);
  // A single word such as "auto" holds for both axes, while a single number is refused.
  if (words.size() == 1 && !Number(words[0])) words.push_back(words[0]);
  if (words.size() != 2) return {};
  BoxSize size;
  for (int axis : {0, 1}) {
    std::string_view word = words[size_t(axis)];
    size.Auto[axis] = word == "auto";
    size.Fill[axis] = word == "fill";
    if (size.Auto[axis] || size.Fill[axis]) continue;
    auto value = Number(word);
    if (!value) return {};
    size.Value[axis] = *value;
  }
  return size;
}

std::string BoxSize::ToText() const {
  std::string text;
  for (int axis : {0, 1}) {
    if (axis) text += ' ';
    text += Auto[axis] ? "auto" : Fill[axis] ? "fill" : Print({Value[axis]});
  }
  return text;
}

std::optional<Edges> Edges::Parse(std::string_view text) {
  auto words = Words(text);
  if (auto all = Numbers<1>(words)) return Edges{Vec4((*all)[0])};
  // "10 4" becomes 10 left, 4 below, 10 right and 4 above.
  if (auto two = Numbers<2>(words)) return Edges{{(*two)[0], (*two)[1], (*two)[0], (*two)[1]}};
  auto each = Numbers<4>(words);
  if (!each) return {};
  return Edges{{(*each)[0], (*each)[1], (*each)[2], (*each)[3]}};
}

std::string Edges::ToText() const { return Print({Widths.x, Widths.y, Widths.z, Widths.w}); }

std::optional<Corners> Corners::Parse(std::string_view text) {
  auto words = Words(text);
  if (auto all = Numbers<1>(words)) return Corners{Vec4((*all)[0])};
  // "8 0" rounds the two upper corners by 8 and leaves the lower ones at 0.
  if (auto two = Numbers<2>(words)) return Corners{{(*two)[0], (*two)[0], (*two)[1], (*two)[1]}};
  auto each = Numbers<4>(words);
  if (!each) return {};
  return Corners{{(*each)[0], (*each)[1], (*each)[2], (*each)[3]}};
}

std::string Corners::ToText() const { return Print({Radii.x, Radii.y, Radii.z, Radii.w}); }
