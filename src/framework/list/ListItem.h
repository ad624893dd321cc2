#pragma once
#include "engine/ui/Box.h"

/// The row or cell of a list view.
class ListItem : public Component {
public:
  /// The entry that it shows; another one after the list has scrolled.
  int32_t ID() const { return _id; }
  void SetID(int32_t id) { _id = id; }

  Box& RectTransform() const { return *Get<Box>(); }

private:
  int32_t _id = -1;
};
