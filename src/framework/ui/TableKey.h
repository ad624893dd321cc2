#pragma once
#include <string>

#include "engine/core/Enum.h"

/// How the files of colour and sprite tables name a key: enum members by name, numbers in digits.
template <class K>
std::string TableKey(K key) {
  if constexpr (NamedEnum<K>) {
    return ToText(key);
  } else {
    return std::to_string(key);
  }
}
