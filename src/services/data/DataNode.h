#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "services/data/DataPath.h"

class JsonValue;
class JsonWriter;

/// A part of the realtime database: a plain value, or children by their keys. Nothing empty is kept: a node without
/// value and children doesn't exist, and nulls and empty lists leave no trace.
///
/// A list is kept as children "0", "1", … and is read as a list again, gaps as null. An object with such keys stays an
/// object.
///
/// What is large is kept as its JSON until somebody asks for a child: players' saves are written and read as a whole,
/// and would take ten times the memory otherwise.
class DataNode {
public:
  using Value = std::variant<std::monostate, bool, int64_t, double, std::string>;

  /// Whole numbers of 32 bits first, by their value; then texts.
  struct KeyOrder {
    using is_transparent = void;
    bool operator()(std::string_view a, std::string_view b) const;
  };
  using ChildMap = std::map<std::string, DataNode, KeyOrder>;

  DataNode() = default;
  DataNode(const DataNode& other);
  DataNode(DataNode&&) = default;
  DataNode& operator=(DataNode&&) = default;
  /// Of values that the server makes itself; a client's JSON is checked by `Accepts` before.
  DataNode(const JsonValue& json);

  /// Packed where it is large. Of JSON that `ToJson` has made.
  static DataNode OfJson(std::string json);

  /// At least as many as a JSON text holds, without reading it.
  static int64_t CountValues(std::string_view json);
  /// Whether all keys are allowed and nothing lies too deep below a node of this depth.
  static bool Accepts(const JsonValue& json, size_t depth);

  bool IsEmpty() const { return _value.index() == 0 && !HasChildren(); }
  bool HasChildren() const { return _children || _packed; }
  /// Has children, and is no list.
  bool IsObject() const { return !Children().empty() && _listSize == 0; }
  const Value& Plain() const { return _value; }
  const ChildMap& Children() const;
  int64_t ToInteger(int64_t absent = 0) const;
  std::string ToText() const;  ///< Empty where it is no text.

  /// The bytes of memory that it may come to take, with all of it unpacked.
  int64_t Weight() const;
  /// The same for the nodes that lead to a place.
  static int64_t WeightOf(const DataPath& path);

  /// Null where there is nothing.
  const DataNode* Find(const DataPath& path) const;
  /// A child, or an empty node.
  const DataNode& operator[](std::string_view key) const;
  void Set(const DataPath& path, DataNode node) { Set(path, 0, std::move(node)); }

  void WriteTo(JsonWriter& writer) const;
  std::string ToJson() const;

private:
  void Set(const DataPath& path, size_t depth, DataNode&& node);
  void Unpack() const;

  Value _value;
  // Either of them, for a node with children. Who only reads may unpack.
  mutable std::unique_ptr<ChildMap> _children;
  mutable std::unique_ptr<const std::string> _packed;
  mutable uint32_t _listSize = 0;  // 0 for an object, and as long as it is packed
};
