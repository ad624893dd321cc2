#pragma once
#include <functional>
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

class DataEquip;
class DataRewardItem;
class DataShop;
class RewardPanel;

/// The half of `PanelManager` that shows what has been granted. Each call ends when the player has closed the display,
/// and at once where there is nothing to show. Displays may overlap: the later one gets a panel of its own, on top.
/// None comes up beneath a window that is open.
class RewardDisplay : public Component {
public:
  using Rewards = List<Ref<DataRewardItem>>;

  Task<> ShowReward(Ref<DataRewardItem> item, std::string title);
  /// One after the other.
  Task<> ShowReward(Rewards items, std::string title, bool showTreasureAni);
  Task<> ShowReward(Ref<DataEquip> equip);
  /// All together.
  Task<> ShowRewardMulti(Rewards items, std::string title, bool showTreasureAni);
  /// Face down, with two offers to draw again. Answers the chosen one, or null.
  Task<Ref<DataShop>> ShowRewardMultiForGacha(Ref<DataShop> shop, Ref<DataShop> more2x, Rewards items,
                                              std::string title, bool showTreasureAni);

  /// The parent that windows name below, so that the display lies over them also while they close.
  static Handle<Node> AboveWindows();
  Task<> ShowReward(Handle<Node> parent, Ref<DataRewardItem> item, std::string title);
  Task<> ShowReward(Handle<Node> parent, Rewards items, std::string title, bool showTreasureAni);
  Task<> ShowReward(Handle<Node> parent, Ref<DataEquip> equip);
  Task<> ShowRewardMulti(Handle<Node> parent, Rewards items, std::string title, bool showTreasureAni);

  /// The shared one, made at the first call.
  Handle<::RewardPanel> RewardPanel();
  bool IsShowRewardPanel() const;

protected:
  /// A copy of the prefab "Panel/NAME".
  static Handle<Node> MakePanel(const std::string& name, Node& parent);

  Handle<Node> _root;
  FIELDS(_root)

private:
  using Showing = std::function<Task<>(Handle<::RewardPanel>)>;

  /// Without a parent in the shared panel, if that is free and no window lies over it.
  Task<> Display(Handle<Node> parent, Showing showing);
  Task<> DisplayInOwnPanel(Handle<Node> parent, Showing showing);

  Handle<::RewardPanel> _cacheRewardPanel;
  int32_t _ownPanels = 0;
};
