#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

class JsonReader;
class JsonWriter;

/// Any JSON value, for places that know no record: nodes of the cloud database, answers of foreign servers. A copy is a
/// copy of the whole tree. Objects keep the order of their members, whole numbers are exact in 64 bits.
class JsonValue {
public:
  using List = std::vector<JsonValue>;
  using Members = std::vector<std::pair<std::string, JsonValue>>;

  JsonValue() = default;
  JsonValue(std::same_as<bool> auto value) : _value(value) {}
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  JsonValue(T value) : _value(int64_t(value)) {}
  JsonValue(std::floating_point auto value) : _value(double(value)) {}
  JsonValue(std::string value) : _value(std::move(value)) {}
  JsonValue(const char* value) : _value(std::string(value)) {}
  JsonValue(List value) : _value(std::move(value)) {}
  JsonValue(Members value) : _value(std::move(value)) {}

  /// Throws a `DataError` that names the place.
  static JsonValue Read(std::string_view text);
  /// The value that comes next.
  static JsonValue ReadFrom(JsonReader& reader);
  std::string Write(bool isIndented = false) const;

  bool IsNull() const { return std::holds_alternative<std::monostate>(_value); }

  /// The content, or null where the value is of another kind.
  template <class T>
  const T* As() const {
    return std::get_if<T>(&_value);
  }
  template <class T>
  T* As() {
    return std::get_if<T>(&_value);
  }
  /// Also of a real number, without its fraction.
  int64_t ToInteger(int64_t absent = 0) const;
  double ToReal(double absent = 0) const;
  std::string ToString(std::string_view absent = {}) const;

  /// A member of an object, an item of a list; a null value where there is none.
  const JsonValue& operator[](std::string_view name) const;
  const JsonValue& operator[](size_t index) const;

  /// The member of this name, which is added where it is missing. Whatever else the value was, it becomes an object.
  JsonValue& Ensure(std::string_view name);
  bool Remove(std::string_view name);

  bool operator==(const JsonValue&) const = default;

private:
  void WriteTo(JsonWriter& writer) const;

  std::variant<std::monostate, bool, int64_t, double, std::string, List, Members> _value;
};
