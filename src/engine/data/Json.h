#pragma once
#include <concepts>
#include <string>
#include <string_view>

#include "engine/core/Fields.h"

/// Turns records, lists, maps and plain values into JSON text and back, by their field lists.
///
/// Fields stand under their own names in the order of their declaration, enums as numbers. Reading makes a new record
/// and fills what the text holds: missing keys keep the record's defaults, unknown ones are passed over, null is a null
/// record or list. A value that doesn't fit its field is reported and the field keeps its default, so that one odd
/// number never costs a player the whole save. Text that isn't JSON throws a `DataError` with line and column.
///
///   std::string text = Json::Write(save);
///   auto save = Json::Read<Ref<SaveRecord>>(text);
namespace Json {
enum class Style { Compact, Indented };

std::string Write(const Object& record, Style style = Style::Compact);
/// Fills a record that is there already.
void Fill(Object& record, std::string_view text);

std::string WriteValue(const void* value, const FieldType& type, Style style);
void ReadValue(void* value, const FieldType& type, std::string_view text);

template <class T>
  requires(!std::derived_from<T, Object>)
std::string Write(const T& value, Style style = Style::Compact) {
  return WriteValue(&value, TypeOf<T>(), style);
}

template <class T>
T Read(std::string_view text) {
  T value{};
  ReadValue(&value, TypeOf<T>(), text);
  return value;
}
}  // namespace Json
