#pragma once
#include <string>

#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/reward/DataRewardItem.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/dialogs/AscendPopupItem.h"
#include "ui/reward/RewardListView.h"

class DataTreasure;

/// What is about to be bought, and the question: the upper part of the windows that ask. Its piece is `Purchase`.
class PurchaseView : public Component {
public:
  /// An empty place for a picture, and no words.
  void Reset();
  void ShowQuestion(std::string question);
  /// Without a `desc`, a single item tells what it is for.
  Task<> ShowRewardsAsync(List<Ref<DataRewardItem>> rewards, std::string desc = "");
  void ShowUpgrade(Ref<DataAscendUpgrade> upgrade);
  /// What so many levels of that upgrade add.
  void ShowGain(int32_t levels) { _ascendUpgrade->ShowGain(levels); }
  void ShowChest(const Ref<DataTreasure>& chest, std::string desc);

private:
  void SetDesc(std::string desc);

  Handle<Text> _desc;
  Handle<Node> _iconRoot, _chestRoot;
  Handle<Image> _icon;
  Handle<AscendPopupItem> _ascendUpgrade;
  Handle<RewardListView> _rewards;
  FIELDS(_desc, _iconRoot, _chestRoot, _icon, _ascendUpgrade, _rewards)
};
