#pragma once
#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/Color.h"

/// A stretch of a text that looks the same throughout. `First` and `End` are bytes of the source text; tags lie between
/// stretches.
struct RichSpan {
  size_t First = 0, End = 0;
  std::optional<Color> Tint;
  float Size = 0;  ///< Units; 0: the text's own size times `Factor`.
  float Factor = 1;
};

/// Splits a text at the tags `<color=name|#RRGGBB|#RRGGBBAA>`, `<size=n|n%>` and their closing forms. Tags nest.
/// Everything else in angle brackets is text, also a known tag with a value that makes no sense.
std::vector<RichSpan> ParseRichText(std::string_view text);
