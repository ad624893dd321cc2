/*
 * Turns JSON text into a tree of values and back, and reads such a tree leniently. Reading
 * recurses through ReadFrom, where all levels take from the same reader; WriteTo walks the tree
 * the same way with one writer. Lookups that find nothing answer a shared null value, and the
 * conversions answer the caller's default when the kind doesn't match.
 */
#include "engine/data/JsonValue.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Numbers.h"
#include "engine/data/JsonReader.h"
#include "engine/data/JsonWriter.h"

namespace {
// Failed lookups refer to this one, so value["a"][3]["b"] needs no checks in between.
const JsonValue Nothing;

JsonValue ReadNumber(JsonReader& reader) {
  const std::string_view text = reader.Number();
  const char* end = text.data() + text.size();
  int64_t whole = 0;
  // Counts as whole only if the integer takes up all of the text. "12" stays exact, whereas "1.5"
  // stops at the dot and 12345678901234567890 is too large, so both are read as real numbers.
  if (auto [rest, error] = std::from_chars(text.data(), end, whole); error == std::errc() && rest == end) return whole;
  double real = 0;
  if (std::from_chars(text.data(), end, real).ec != std::errc()) reader.Fail("a number out of range");
  return real;
}
}  // namespace

JsonValue JsonValue::Read(std::string_view text) {
  JsonReader reader(text);
  JsonValue value = ReadFrom(reader);
  // ReadFrom stops behind its value, so only this call refuses a text like "1 2".
  reader.End();
  return value;
}

JsonValue JsonValue::ReadFrom(JsonReader& reader) {
  switch (reader.Peek()) {
    case JsonReader::Kind::Null: return reader.Null(), JsonValue();
    case JsonReader::Kind::Bool: return reader.Bool();
    case JsonReader::Kind::Number: return ReadNumber(reader);
    case JsonReader::Kind::Text: return std::string(reader.Text());
    case JsonReader::Kind::List: {
      List items;
      reader.BeginList();
      while (reader.NextItem()) items.push_back(ReadFrom(reader));
      return items;
    }
    case JsonReader::Kind::Object: {
      Members members;
      std::string_view name;
      reader.BeginObject();
      while (reader.NextMember(name)) {
        // The name is copied before the value is read, because reading the next text makes the
        // view invalid. A name given twice is stored twice, and lookups find the first.
        auto& member = members.emplace_back(name, JsonValue());
        member.second = ReadFrom(reader);
      }
      return members;
    }
  }
  return {};
}

std::string JsonValue::Write(bool isIndented) const {
  JsonWriter writer(isIndented);
  WriteTo(writer);
  return writer.Take();
}

void JsonValue::WriteTo(JsonWriter& writer) const {
  if (IsNull()) writer.Null();
  if (auto* value = As<bool>()) writer.Bool(*value);
  if (auto* value = As<int64_t>()) writer.Integer(*value);
  if (auto* value = As<double>()) writer.Double(*value);
  if (auto* value = As<std::string>()) writer.Text(*value);
  if (auto* items = As<List>()) {
    writer.BeginList();
    for (auto& item : *items) item.WriteTo(writer);
    writer.EndList();
  }
  if (auto* members = As<Members>()) {
    writer.BeginObject();
    for (auto& [name, value] : *members) {
      writer.Name(name);
      value.WriteTo(writer);
    }
    writer.EndObject();
  }
}

int64_t JsonValue::ToInteger(int64_t absent) const {
  if (auto* value = As<int64_t>()) return *value;
  if (auto* value = As<double>()) return ToInt64(*value);
  return absent;
}

double JsonValue::ToReal(double absent) const {
  if (auto* value = As<int64_t>()) return double(*value);
  if (auto* value = As<double>()) return *value;
  return absent;
}

std::string JsonValue::ToString(std::string_view absent) const {
  auto* value = As<std::string>();
  return value ? *value : std::string(absent);
}

const JsonValue& JsonValue::operator[](std::string_view name) const {
  if (auto* members = As<Members>()) {
    auto member = std::ranges::find(*members, name, &Members::value_type::first);
    if (member != members->end()) return member->second;
  }
  return Nothing;
}

const JsonValue& JsonValue::operator[](size_t index) const {
  auto* items = As<List>();
  return items && index < items->size() ? (*items)[index] : Nothing;
}

JsonValue& JsonValue::Ensure(std::string_view name) {
  // Null, a list or any other kind is dropped here with its content.
  if (!As<Members>()) _value = Members();
  Members& members = *As<Members>();
  auto member = std::ranges::find(members, name, &Members::value_type::first);
  // Adding another member may move them all, so the reference holds only until then.
  return member != members.end() ? member->second : members.emplace_back(name, JsonValue()).second;
}

bool JsonValue::Remove(std::string_view name) {
  auto* members = As<Members>();
  // Takes out all members of this name, not just the first.
  return members && std::erase_if(*members, [&](auto& member) { return member.first == name; }) > 0;
}
