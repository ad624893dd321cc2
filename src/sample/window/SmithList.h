#pragma once
#include <vector>

#include "engine/ui/lists/RecyclingList.h"

/// The works of ten thousand smiths. A touch on one likes it.
class SmithList : public Component {
  int32_t _count = 10000;
  FIELDS(_count)

protected:
  void Awake() override;

private:
  void Show(int32_t index, Node& row) const;
  void Like(const Node& row);

  std::vector<bool> _liked;
};
