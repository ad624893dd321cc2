/*
 * Finds or adds the variables of a blackboard and turns their values into text.
 */
#include "engine/trees/Blackboard.h"

#include "engine/core/Format.h"

Blackboard::Value& Blackboard::Slot(std::string_view name) {
  auto found = _values.find(name);
  // A new variable holds the variant's first type: it is a bool, false, until something else is
  // assigned.
  return found == _values.end() ? _values[std::string(name)] : found->second;
}

std::string Blackboard::ToText(const Value& value) {
  return std::visit(
      [](const auto& held) -> std::string {
        using T = std::decay_t<decltype(held)>;
        if constexpr (std::is_same_v<T, bool>)
          return held ? "true" : "false";
        else if constexpr (std::is_same_v<T, Handle<Node>>)
          return held ? held->Name() : "";
        else if constexpr (std::is_same_v<T, LayerMask>)
          return held.ToText();
        else
          return Format("{0}", held);
      },
      value);
}
