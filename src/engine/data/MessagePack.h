#pragma once
#include <string>
#include <string_view>

#include "engine/core/Fields.h"

/// Turns tables and lists into MessagePack bytes and back, by their field lists. A record is an array of its fields in
/// the order of their declaration; names don't travel. Integers take their shortest form.
///
/// Reading is strict, because a table that is half wrong breaks the rules in ways that nobody finds: a value of another
/// kind, an integer that its field can't hold, a key given twice or a cut file throws a `DataError` with the place.
/// Allowed are integers of any width, reals from either precision and from integers, nil for texts, lists, maps and
/// records, records with more elements than fields, and bytes behind the end. Fields that a record doesn't reach read
/// as 0, empty or null, whatever their default.
///
///   auto rows = MessagePack::Read<Map<int32_t, Ref<HeroMaster>>>(bytes);
namespace MessagePack {
std::string WriteValue(const void* value, const FieldType& type);
void ReadValue(void* value, const FieldType& type, std::string_view bytes);

template <class T>
std::string Write(const T& value) {
  return WriteValue(&value, TypeOf<T>());
}

template <class T>
T Read(std::string_view bytes) {
  T value{};
  ReadValue(&value, TypeOf<T>(), bytes);
  return value;
}
}  // namespace MessagePack
