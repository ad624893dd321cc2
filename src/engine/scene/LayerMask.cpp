/*
 * Translates between the text of a layer field and its 32 bits. Parse gives an empty optional as
 * soon as one name is unknown, while ToText writes names in the order of their numbers.
 */
#include "engine/scene/LayerMask.h"

#include <algorithm>
#include "engine/core/ContentName.h"

std::optional<LayerMask> LayerMask::Parse(std::string_view text) {
  if (text == "all") return LayerMask{};
  if (constexpr std::string_view allBut = "all but "; text.starts_with(allBut)) {
    // Flips all 32 bits: if the rest gives 1, the result is 0xFFFFFFFE, which includes layers not
    // named yet.
    return Parse(text.substr(allBut.size())).transform([](LayerMask left) { return LayerMask{~left.Bits}; });
  }
  LayerMask mask{0};
  if (text == "none") return mask;
  while (!text.empty()) {
    const size_t end = std::min(text.find(' '), text.size());
    if (!KnownNames::Has(NameKind::Layer, text.substr(0, end))) return {};
    if (end > 0) mask.Bits |= 1u << Layers::Index(text.substr(0, end));
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return mask;
}

std::string LayerMask::ToText() const {
  if (Bits == Layers::All) return "all";
  std::string text;
  for (int32_t layer = 0; layer < 32; ++layer)
    if (Has(layer)) text += (text.empty() ? "" : " ") + Layers::Name(layer);
  return text.empty() ? "none" : text;
}
