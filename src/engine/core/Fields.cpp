/*
 * Finds fields of an object by visiting them all and writes values into them from text. The
 * finders are visitors that note each address with its type, and such a pair can go straight into
 * `SetFromText`. That function chooses by kind, and lists call it again for every item. The
 * addresses point into the object, so they hold only as long as it lives.
 */
#include "engine/core/Fields.h"

#include <charconv>
#include <cmath>

namespace {
struct Finder : FieldVisitor {
  std::string_view name;
  FieldPlace found;

  void Visit(const char* field, void* value, const FieldType& type) override {
    // The visit goes on after a match, so a later field of the same name replaces an earlier one.
    if (name == field) found = {value, &type};
  }
};

struct Collector : FieldVisitor {
  std::vector<FieldPlace> all;
  void Visit(const char*, void* value, const FieldType& type) override { all.push_back({value, &type}); }
};

// One leading underscore of the field is dropped and the case of the first letter ignored (`| 32`
// makes it small). The rest must match exactly: `_maxHp` answers to "MaxHp", but not to "maxhp".
bool Answers(std::string_view field, std::string_view name) {
  if (field == name) return true;
  if (field.starts_with('_')) field.remove_prefix(1);
  return !field.empty() && !name.empty() && (field[0] | 32) == (name[0] | 32) && field.substr(1) == name.substr(1);
}

struct NameFinder : FieldVisitor {
  std::string_view name;
  std::vector<FieldPlace> found;
  void Visit(const char* field, void* value, const FieldType& type) override {
    if (Answers(field, name)) found.push_back({value, &type});
  }
};

std::string_view SkipBlanks(std::string_view text) {
  // Commas count as blanks, so "1, 2, 3" reads like "1 2 3".
  size_t start = text.find_first_not_of(" \t\n,");
  return start == std::string_view::npos ? std::string_view() : text.substr(start);
}

template <class T>
bool ReadNumber(std::string_view& text, T& value) {
  text = SkipBlanks(text);
  // `from_chars` doesn't take a plus sign by itself.
  if (text.starts_with('+')) text.remove_prefix(1);
  T read{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
  if (error != std::errc()) return false;
  if constexpr (std::is_floating_point_v<T>) {
    // `from_chars` accepts "inf" and "nan", which are not wanted as values.
    if (!std::isfinite(read)) return false;
  }
  text.remove_prefix(end - text.data());
  value = read;
  return true;
}

template <class T>
bool SetNumber(void* value, std::string_view text) {
  T read{};
  // Nothing but blanks may follow: "1.5" for a whole number reads 1, leaves ".5" and is refused.
  if (!ReadNumber(text, read) || !SkipBlanks(text).empty()) return false;
  *static_cast<T*>(value) = read;
  return true;
}

/// One number stands for all parts: "2" is "2 2 2".
bool SetVector(float* value, int count, std::string_view text) {
  float parts[4];
  int read = 0;
  while (read < count && ReadNumber(text, parts[read])) ++read;
  // For three parts, "1 2" is refused as too few and "1 2 3 4" because the 4 is left over. The
  // parts are collected aside, so the value is untouched until here.
  if (!SkipBlanks(text).empty() || (read != count && read != 1)) return false;
  for (int i = 0; i < count; ++i) value[i] = parts[read == 1 ? 0 : i];
  return true;
}

bool SetEnum(void* value, const EnumMembers& members, std::string_view text) {
  auto member = members.Find(text);
  if (member) *static_cast<int32_t*>(value) = *member;
  return member.has_value();
}

bool SetList(void* value, const ListType& type, std::string_view text) {
  auto kind = type.Item.GetKind();
  // With bars, blanks beside them stay in the items; numbers and vectors skip them, texts keep
  // them.
  std::string_view separators = kind <= FieldType::Kind::Double || kind == FieldType::Kind::Enum ? " ,\n" : "|";
  type.Renew(value);
  for (size_t at = text.find_first_not_of(separators); at != std::string_view::npos;) {
    size_t end = std::min(text.find_first_of(separators, at), text.size());
    // Each item is filled right after `Add`, while its address still holds. Runs of separators are
    // skipped, so "1,,2" has two items.
    if (!SetFromText(type.Add(value), type.Item, text.substr(at, end - at))) {
      type.Renew(value);
      return false;
    }
    at = text.find_first_not_of(separators, end);
  }
  return true;
}
}  // namespace

std::vector<FieldPlace> FieldsOf(Object& object) {
  Collector collector;
  collector.all.reserve(32);
  object.VisitFields(collector);
  // A member isn't moved out by a plain `return`, so it is asked for here.
  return std::move(collector.all);
}

FieldPlace FindField(Object& object, std::string_view name) {
  Finder finder;
  finder.name = name;
  object.VisitFields(finder);
  return finder.found;
}

std::vector<FieldPlace> FieldsNamed(Object& object, std::string_view name) {
  NameFinder finder;
  finder.name = name;
  object.VisitFields(finder);
  return finder.found;
}

bool SetFromText(void* value, const FieldType& type, std::string_view text) {
  using Kind = FieldType::Kind;
  switch (type.GetKind()) {
    case Kind::Bool:
      if (text != "true" && text != "false") return false;
      *static_cast<bool*>(value) = text == "true";
      return true;
    case Kind::Int32: return SetNumber<int32_t>(value, text);
    case Kind::UInt32: return SetNumber<uint32_t>(value, text);
    case Kind::Int64: return SetNumber<int64_t>(value, text);
    case Kind::UInt64: return SetNumber<uint64_t>(value, text);
    case Kind::Float: return SetNumber<float>(value, text);
    case Kind::Double: return SetNumber<double>(value, text);
    // Taken whole, with any blanks around it.
    case Kind::Text: *static_cast<std::string*>(value) = text; return true;
    case Kind::Enum: return SetEnum(value, static_cast<const EnumType&>(type).Members, text);
    case Kind::Vector: return SetVector(static_cast<float*>(value), static_cast<const VectorType&>(type).Count, text);
    case Kind::Parsed: return static_cast<const ParsedType&>(type).Parse(value, text);
    case Kind::List: return SetList(value, static_cast<const ListType&>(type), text);
    case Kind::Map:
    case Kind::Record:
    case Kind::Handle: return false;
  }
  return false;
}
