#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"

/// A place in a ranking: a medal for the first three. Its piece is `RankPlace`.
class RankMark : public Component {
  Handle<Text> _rank;
  std::vector<Handle<Node>> _topRanks;
  FIELDS(_rank, _topRanks)

public:
  /// `words` show where the rank has no medal.
  void Show(int32_t rank, std::string words) {
    for (size_t i = 0; i < _topRanks.size(); ++i) _topRanks[i]->SetActive(int32_t(i) + 1 == rank);
    _rank->SetText(rank >= 1 && rank <= int32_t(_topRanks.size()) ? "" : std::move(words));
  }
};
