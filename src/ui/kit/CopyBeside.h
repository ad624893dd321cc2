#pragma once
#include "engine/scene/Component.h"

/// A copy of a model, which shows as the last of its siblings. The model is hidden.
template <class T>
Handle<T> CopyBeside(const Handle<T>& model) {
  model->GetNode().SetActive(false);
  auto copy = model->GetNode().CopyTo(*model->GetNode().Parent());
  copy->SetActive(true);
  return copy->template Get<T>();
}
