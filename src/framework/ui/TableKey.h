#pragma once
#include <string>

#include "engine/core/Color.h"
#include "engine/core/Enum.h"
#include "engine/core/FieldType.h"

class SpriteAtlas;

/// How the files of colour and sprite tables name a key: enum members by name, numbers in digits.
template <class K>
std::string TableKey(K key) {
  if constexpr (NamedEnum<K>) {
    return ToText(key);
  } else {
    return std::to_string(key);
  }
}

/// Null, with a report, where the file is missing or can't be read.
namespace TableFiles {
Map<std::string, Color> ReadColors(std::string_view table);
Ref<SpriteAtlas> ReadSprites(std::string_view table);
}  // namespace TableFiles
