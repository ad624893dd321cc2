#pragma once
#include <string>
#include <string_view>

#include "engine/core/Color.h"
#include "engine/core/Map.h"

class Sprite;

/// The files of colour and sprite tables. Null, with a report, where one is missing or can't be read.
namespace TableFiles {
Map<std::string, Color> ReadColors(std::string_view table);
Map<std::string, Ref<Sprite>> ReadSprites(std::string_view table);
}  // namespace TableFiles
