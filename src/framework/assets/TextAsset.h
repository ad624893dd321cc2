#pragma once
#include <string>

#include "engine/core/Object.h"

/// The content of a file as it is, text or bytes.
struct TextAsset : Object {
  explicit TextAsset(std::string text) : Text(std::move(text)) {}
  std::string Text;
};
