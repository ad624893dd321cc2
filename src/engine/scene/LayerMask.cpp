#include "engine/scene/LayerMask.h"

#include "engine/scene/Layers.h"

std::optional<LayerMask> LayerMask::Parse(std::string_view text) {
  if (text == "All") return LayerMask();
  LayerMask mask{0};
  constexpr std::string_view separators = " ,\n";
  for (size_t at = text.find_first_not_of(separators); at != std::string_view::npos;) {
    size_t end = std::min(text.find_first_of(separators, at), text.size());
    mask.Bits |= Layers::Mask({text.substr(at, end - at)});
    at = text.find_first_not_of(separators, end);
  }
  return mask;
}

std::string LayerMask::ToText() const {
  if (Bits == Layers::All) return "All";
  std::string text;
  for (int32_t layer = 0; layer < 32; ++layer) {
    if (Bits >> layer & 1) text += (text.empty() ? "" : " ") + Layers::Name(layer);
  }
  return text;
}
