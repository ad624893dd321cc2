/*
 * Recognizes the parameters among a node's fields and ties them to blackboard variables.
 */
#include "engine/trees/Parameter.h"

namespace {
template <class T>
AnyParameter* FindAs(const FieldPlace& field) {
  return field.Type == &TypeOf<Parameter<T>>() ? static_cast<Parameter<T>*>(field.Value) : nullptr;
}

// The unnamed pointer is never read: it only hands over the variant's types, for each of which
// `FindAs` is tried.
template <class... T>
AnyParameter* FindAmong(const FieldPlace& field, const std::variant<T...>*) {
  AnyParameter* found = nullptr;
  ((found = found ? found : FindAs<T>(field)), ...);
  return found;
}
}  // namespace

AnyParameter* AnyParameter::Find(const FieldPlace& field) {
  return FindAmong(field, static_cast<const Blackboard::Value*>(nullptr));
}

// A value other than a node that the variable held before is overwritten.
void AnyParameter::Bind(Blackboard& board) {
  if (_variable.empty()) return;
  _board = Ref(&board);
  _slot = &board.Slot(_variable);
  // The game may have set a node before it loaded the tree.
  if (!std::holds_alternative<Handle<Node>>(*_slot)) *_slot = OwnValue();
}
