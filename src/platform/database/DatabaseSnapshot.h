#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/JsonValue.h"

/// How the children of an answer stand: by key or by one of their own children, always ascending, and how many of them,
/// counted from the first or the last.
struct DatabaseOrder {
  std::string Child;  ///< Children without it come first. Empty: by key.
  int32_t First = 0, Last = 0;

  bool IsLimited() const { return First > 0 || Last > 0; }
  auto operator<=>(const DatabaseOrder&) const = default;
};

/// What stood at a place of the database at one moment.
class DatabaseSnapshot {
public:
  DatabaseSnapshot() = default;
  DatabaseSnapshot(std::string key, JsonValue value, const DatabaseOrder& order = {});

  bool Exists() const { return !_value.IsNull(); }
  const std::string& Key() const { return _key; }
  const JsonValue& Value() const { return _value; }
  /// For `Json::Read`. Of a missing place it is "null", which reads as no record.
  std::string Json() const { return _value.Write(); }

  DatabaseSnapshot Child(std::string_view path) const;
  size_t ChildCount() const;
  /// In the order that was asked for.
  std::vector<DatabaseSnapshot> Children() const;
  /// The children's values by key, in the same order; a map also where the keys are numbers.
  JsonValue::Members ToMap() const;

private:
  std::string _key;
  JsonValue _value;
};
