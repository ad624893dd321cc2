#pragma once
#include <map>
#include <string>
#include <variant>

#include "engine/core/Numbers.h"
#include "engine/scene/Component.h"
#include "engine/scene/LayerMask.h"

/// What the behaviour tree of a node and the code around it tell each other: variables by name. The tree's runner adds
/// a blackboard where the node has none.
class Blackboard : public Component {
public:
  using Value = std::variant<bool, int32_t, float, std::string, LayerMask, Handle<Node>>;

  bool Has(std::string_view name) const { return _values.contains(name); }
  /// Sets a variable, or adds it.
  void Set(std::string_view name, Value value) { Slot(name) = std::move(value); }
  /// `absent` where there is no such variable, or it is of another type.
  template <class T>
  T Get(std::string_view name, T absent = {}) const {
    auto found = _values.find(name);
    return found == _values.end() ? absent : Read(found->second, absent);
  }

  /// The variable itself, new where it wasn't there. It stays at its place as long as the blackboard lives.
  Value& Slot(std::string_view name);

  /// Numbers are read as either kind of number.
  template <class T>
  static T Read(const Value& value, const T& absent) {
    if (auto exact = std::get_if<T>(&value)) return *exact;
    if constexpr (std::is_same_v<T, float>) {
      if (auto number = std::get_if<int32_t>(&value)) return float(*number);
    }
    if constexpr (std::is_same_v<T, int32_t>) {
      if (auto number = std::get_if<float>(&value)) return ToInt32(*number);
    }
    return absent;
  }
  static std::string ToText(const Value& value);

private:
  /// Names of variables for nodes that are there from the start, though empty.
  std::vector<std::string> _nodes;
  FIELDS(_nodes)

private:
  void OnFieldsSet() override {
    for (auto& name : _nodes) Set(name, Handle<Node>());
  }

  std::map<std::string, Value, std::less<>> _values;
};
