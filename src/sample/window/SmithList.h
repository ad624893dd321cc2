#pragma once
#include <vector>

#include "engine/ui/lists/RecyclingList.h"

/// Fills the list around it with the works of ten thousand smiths. A touch on one's heart likes it.
class SmithList : public Component {
  int32_t _count = 10000;
  FIELDS(_count)

protected:
  void Awake() override;

private:
  void Show(int32_t index, Node& row) const;
  void Like(const Node& row);

  Handle<RecyclingList> _list;
  std::vector<bool> _liked;
};
