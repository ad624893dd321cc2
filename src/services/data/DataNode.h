#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

#include "services/data/DataPath.h"
#include "services/data/PackedJson.h"

class JsonValue;
class JsonWriter;

/// A part of the realtime database: a plain value, or children by their keys. Nothing empty is kept: a node without
/// value and children doesn't exist, and nulls and empty lists leave no trace.
///
/// A list is kept as children "0", "1", … and is read as a list again, gaps as null. An object with such keys stays an
/// object.
///
/// What is large is kept as its JSON until somebody asks for a child, since children take many times the memory. `Pack`
/// makes it a text again.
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
  /// Of values that the server makes itself; a client's JSON has gone through `ClientJson` before.
  DataNode(const JsonValue& json);

  /// Packed where it is large. Of JSON that `ToJson` has made, or of what `ToStore` gave.
  static DataNode OfJson(std::string json);
  /// The bytes by which it is kept on the disk: JSON, compressed where it is packed so.
  std::string ToStore() const { return _packed ? _packed->Bytes() : ToJson(); }

  /// At least as many as a JSON text holds, without reading it.
  static int64_t CountValues(std::string_view json);

  bool IsEmpty() const { return _value.index() == 0 && !HasChildren(); }
  bool HasChildren() const { return _children || _packed; }
  /// Has children, and is no list.
  bool IsObject() const { return !Children().empty() && _listSize == 0; }
  const Value& Plain() const { return _value; }
  const ChildMap& Children() const;
  int64_t ToInteger(int64_t absent = 0) const;
  std::string ToText() const;  ///< Empty where it is no text.

  /// About as many bytes as its JSON has.
  int64_t Size() const;
  /// Makes a text again of what is large. To compress it takes longer, and is for what nobody looks into for a while.
  void Pack(bool isCompressed);

  /// Null where there is nothing.
  const DataNode* Find(const DataPath& path) const;
  DataNode* Find(const DataPath& path) { return const_cast<DataNode*>(std::as_const(*this).Find(path)); }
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
  mutable std::unique_ptr<PackedJson> _packed;
  mutable uint32_t _listSize = 0;  // 0 for an object, and as long as it is packed
};
