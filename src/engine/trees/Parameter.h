#pragma once
#include "engine/trees/Blackboard.h"

/// What the makers of a tree need to know of its parameters.
class AnyParameter {
public:
  /// The parameter behind a field; null for fields of other kinds.
  static AnyParameter* Find(const FieldPlace& field);

  /// From now on it stands for this variable; its own value is what the variable starts with.
  void SetVariable(std::string name) { _variable = std::move(name); }
  /// Connects it with its variable, if it has one, and gives that its first value.
  void Bind(Blackboard& board);

protected:
  AnyParameter() = default;
  ~AnyParameter() = default;
  virtual Blackboard::Value OwnValue() const = 0;

  std::string _variable;
  Ref<Blackboard> _board;  // for the slot's sake
  Blackboard::Value* _slot = nullptr;
};

/// A field of a tree node that holds either a value or the name of a variable of the tree's blackboard: `Distance="3"`,
/// `Distance="$near"`. The variable is read at each use.
template <class T>
class Parameter final : public AnyParameter {
public:
  Parameter(T value = {}) : _value(std::move(value)) {}

  T Get() const { return _slot ? Blackboard::Read<T>(*_slot, _value) : _value; }
  operator T() const { return Get(); }
  /// Writes the variable, or the parameter's own value where it has none.
  void Set(T value) {
    if (_slot) {
      *_slot = std::move(value);
    } else {
      _value = std::move(value);
    }
  }

  static std::optional<Parameter> Parse(std::string_view text) {
    Parameter parameter;
    if (!SetFromText(&parameter._value, TypeOf<T>(), text)) return {};
    return parameter;
  }
  std::string ToText() const { return Blackboard::ToText(Get()); }

private:
  Blackboard::Value OwnValue() const override { return _value; }
  T _value;
};
