#pragma once
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "services/data/DataNode.h"

/// Which children of a node are wanted, in which order: by their keys, their own values, or a value below each.
/// Children that lack the value come first, then false, true, numbers, texts and objects; equal ones go by their keys.
/// The answer always ascends, also for the last ones.
class DataQuery {
public:
  using Parameters = std::map<std::string, std::string, std::less<>>;
  using Result = std::vector<std::pair<std::string_view, const DataNode*>>;

  /// From "orderBy", "startAt", "startAfter", "endAt", "endBefore", "equalTo", "limitToFirst" and "limitToLast", each a
  /// JSON text. Throws a `DataError` that tells what is wrong.
  static DataQuery Of(const Parameters& parameters);

  /// Without order and limits: the whole node.
  bool IsWhole() const { return !_order; }
  /// Only the last few, by their keys or by this child. So games ask, and there are few such queries: the answer to
  /// each has to be kept up to date for as long as somebody listens.
  bool IsForLast(std::string_view child) const;
  /// Points into the node.
  Result Of(const DataNode& node) const;
  /// Whether the answer has the same children as before, now that one has changed: true only where that is quick to
  /// see.
  bool Keeps(const std::vector<std::string>& answer, const DataNode& node, const std::string& changed) const;
  /// Takes a child that now belongs to the full answer, and gives the one that goes for it; nothing where that isn't
  /// quick to see.
  std::optional<std::string> Exchange(std::vector<std::string>& answer, const DataNode& node,
                                      const std::string& changed) const;
  /// Equal queries have equal texts.
  const std::string& Text() const { return _text; }

private:
  struct Bound {
    DataNode::Value value;
    bool isIncluded;
  };
  enum class Order { Key, Value, Child };

  using Child = DataNode::ChildMap::value_type;
  /// By which a child is sorted, unless that is its key.
  const DataNode& ValueOf(const DataNode& child) const;
  bool Contains(std::string_view key, const DataNode& sorted) const;
  bool IsBefore(const Child& a, const Child& b) const;
  Result ByKey(const DataNode::ChildMap& children) const;
  Result ByValue(const DataNode::ChildMap& children) const;

  std::optional<Order> _order;
  DataPath _child;
  std::optional<Bound> _from, _to;
  size_t _first = 0, _last = 0;  // 0 is no limit
  std::string _text;
};
