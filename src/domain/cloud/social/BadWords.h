#pragma once
#include <string>

#include "engine/core/List.h"

/// Words that players may not use, not even inside others. Letter case and blanks count.
class BadWords {
public:
  BadWords() = default;
  /// Those that come with the app, and these, which stand between commas.
  explicit BadWords(std::string_view more);

  bool AreIn(std::string_view text) const;

private:
  List<std::string> _words;
};
