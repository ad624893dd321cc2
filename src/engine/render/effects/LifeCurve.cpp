/*
 * Turns short texts into spans, curves and colour ramps and back, and reads the ramps at a time.
 * Both kinds of ramp are parsed by ParseKeys and looked up by Place, templates that differ just in
 * the key type and in how a value is read. Parsing gives nothing as soon as one part of the text
 * is wrong. At relies on keys sorted by time, which ParseKeys checks but which code that fills
 * Keys itself must see to.
 */
#include "engine/render/effects/LifeCurve.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Numbers.h"

namespace {

std::optional<float> ParseNumber(std::string_view text) {
  float value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The whole text must be the number: "1x" and an empty text are refused.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

/// Reads "time:value" or "value" between blanks; `parse` turns a value's text into one. Times must not fall.
template <class Key, class Parse>
bool ParseKeys(std::string_view text, std::vector<Key>& keys, Parse parse) {
  bool hasTimes = false;
  for (size_t at = text.find_first_not_of(' '); at != std::string_view::npos; at = text.find_first_not_of(' ', at)) {
    // The last word has no blank behind it; find then gives npos, and the minimum makes that the
    // text's end.
    const size_t end = std::min(text.find(' ', at), text.size());
    std::string_view word = text.substr(at, end - at);
    at = end;
    float time = 0;
    if (const size_t colon = word.find(':'); colon != std::string_view::npos) {
      const auto read = ParseNumber(word.substr(0, colon));
      if (!read) return false;
      time = *read;
      hasTimes = true;
      word.remove_prefix(colon + 1);
    }
    const auto value = parse(word);
    if (!value) return false;
    keys.push_back({time, *value});
  }
  // Without times the keys spread evenly over the life: "0 1 0" gets 0, 0.5 and 1. A single key
  // stays at 0, which also avoids dividing by zero.
  if (!hasTimes && keys.size() > 1)
    for (size_t i = 0; i < keys.size(); ++i) keys[i][0] = float(i) / float(keys.size() - 1);
  // Equal times pass and make a jump. An empty text passes too and leaves no keys.
  return std::ranges::is_sorted(keys, {}, [](const Key& key) { return key[0]; });
}

/// The key before a time and the share of the way to the next one.
template <class Key, class TimeOf>
std::pair<size_t, float> Place(const std::vector<Key>& keys, float time, TimeOf timeOf) {
  // Finds the first key later than the time, so of several keys at one time the last counts.
  size_t next = 0;
  while (next < keys.size() && timeOf(keys[next]) <= time) ++next;
  // Before the first key and after the last, the value stays that of the end key.
  if (next == 0) return {0, 0.f};
  if (next == keys.size()) return {next - 1, 0.f};
  const float from = timeOf(keys[next - 1]), to = timeOf(keys[next]);
  // The loop left from <= time < to, so the difference can't be zero. With keys at 0, 0.2 and 1,
  // the time 0.6 gives key 1 and the share 0.5.
  return {next - 1, (time - from) / (to - from)};
}

// Lets ParseKeys reach the time as [0], as it does with the Vec2 of a LifeCurve.
struct ColorKey {
  float Time;
  Color Tint;
  float& operator[](int) { return Time; }
  float operator[](int) const { return Time; }
};

}  // namespace

std::optional<ValueSpan> ValueSpan::Parse(std::string_view text) {
  const size_t dots = text.find("..");
  const auto min = ParseNumber(text.substr(0, dots));
  // A single number serves as both ends. With dots, an empty side fails: "1.." gives nothing.
  const auto max = dots == std::string_view::npos ? min : ParseNumber(text.substr(dots + 2));
  if (!min || !max) return {};
  return ValueSpan(*min, *max);
}

std::string ValueSpan::ToText() const {
  return Min == Max ? PrintNumber(Min) : PrintNumber(Min) + ".." + PrintNumber(Max);
}

std::optional<LifeCurve> LifeCurve::Parse(std::string_view text) {
  LifeCurve curve;
  if (!ParseKeys(text, curve.Keys, ParseNumber)) return {};
  return curve;
}

std::string LifeCurve::ToText() const {
  std::string text;
  // Times are always written, so that uneven keys come back in their places.
  for (Vec2 key : Keys) text += (text.empty() ? "" : " ") + PrintNumber(key.x) + ":" + PrintNumber(key.y);
  return text;
}

float LifeCurve::At(float time) const {
  if (Keys.empty()) return 1;
  const auto [key, share] = Place(Keys, time, [](Vec2 k) { return k.x; });
  // A share of 0 may mean the last key, behind which there is none to read.
  return share == 0 ? Keys[key].y : Lerp(Keys[key].y, Keys[key + 1].y, share);
}

std::optional<LifeColors> LifeColors::Parse(std::string_view text) {
  // Goes through ColorKey, because LifeColors::Key has no index operator.
  std::vector<ColorKey> keys;
  if (!ParseKeys(text, keys, Color::Parse)) return {};
  LifeColors colors;
  for (const ColorKey& key : keys) colors.Keys.push_back({key.Time, key.Tint});
  return colors;
}

std::string LifeColors::ToText() const {
  std::string text;
  for (const Key& key : Keys) text += (text.empty() ? "" : " ") + PrintNumber(key.Time) + ":" + key.Tint.ToText();
  return text;
}

Color LifeColors::At(float time) const {
  if (Keys.empty()) return {};
  const auto [key, share] = Place(Keys, time, [](const Key& k) { return k.Time; });
  return share == 0 ? Keys[key].Tint : Lerp(Keys[key].Tint, Keys[key + 1].Tint, share);
}
