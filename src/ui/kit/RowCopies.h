#pragma once
#include <span>
#include <vector>

#include "engine/scene/Node.h"

/// The rows of a short list: copies of a hidden model, which stand beside it and are kept for the next filling. Long
/// lists take a `ScrollList`.
template <class T>
class RowCopies {
public:
  /// So many rows show from now on.
  std::span<const Handle<T>> Resize(const Handle<T>& model, size_t count) {
    model->GetNode().SetActive(false);
    while (_rows.size() < count) {
      _rows.push_back(model->GetNode().CopyTo(*model->GetNode().Parent())->template Get<T>());
    }
    for (size_t i = 0; i < _rows.size(); ++i) _rows[i]->GetNode().SetActive(i < count);
    _count = count;
    return Shown();
  }
  std::span<const Handle<T>> Shown() const { return {_rows.data(), _count}; }

private:
  std::vector<Handle<T>> _rows;
  size_t _count = 0;
};
