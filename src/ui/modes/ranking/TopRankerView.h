#pragma once
#include <vector>

#include "engine/core/Color.h"
#include "engine/core/List.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

class DataRank;

/// One of the best players: medal, hero and name.
class TopRankerViewItem : public Component {
  Handle<PlainText> _name;
  std::vector<Color> _topRanks;  ///< Of the medal, by rank; the last serves all further ranks.
  Handle<Image> _icon, _rank;
  FIELDS(_name, _topRanks, _icon, _rank)

public:
  Task<> InitializeAsync(Ref<DataRank> ranker);
};

/// The best players, for those who wait behind the cover.
class TopRankerView : public Component {
  std::vector<Handle<TopRankerViewItem>> _views;
  Handle<CanvasGroup> _canvas;
  FIELDS(_views, _canvas)

public:
  /// As many as it has places for; they fade in unless `directShow`.
  Task<> InitializeAsync(List<Ref<DataRank>> rankers, bool directShow);
  void HideSetting();
};
