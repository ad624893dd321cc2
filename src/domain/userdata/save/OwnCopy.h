#pragma once
#include "engine/core/Fields.h"
#include "engine/core/List.h"

/// Gives a copied record lists of its own, and empty ones where a save held none. Their records stay shared.
void DetachLists(Record& record);

/// What a model works on, and what it gives to be stored: all fields, also those that the model doesn't know.
template <class Entity>
Ref<Entity> OwnCopy(const Ref<Entity>& record) {
  auto copy = New<Entity>(*record);
  DetachLists(*copy);
  return copy;
}

/// For the lists of a damaged save.
template <class... T>
void DropHoles(const List<Ref<T>>&... lists) {
  (lists.RemoveIf([](const Ref<T>& record) { return !record; }), ...);
}
