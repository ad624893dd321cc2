#pragma once
#include "engine/data/MessagePack.h"

/// Values and records as bytes. The bytes don't name their type: whoever reads them does.
namespace BinaryEncoder {
template <class T>
std::string SerializeObject(const T& value) {
  return MessagePack::Write(value);
}
/// Throws `DataError` where the bytes hold no `T`.
template <class T>
T DeserializeObject(std::string_view data) {
  return MessagePack::Read<T>(data);
}
}  // namespace BinaryEncoder
