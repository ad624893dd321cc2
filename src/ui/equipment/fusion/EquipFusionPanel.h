#pragma once
#include <vector>

#include "engine/animation/AnimationClipPlayer.h"
#include "engine/ui/lists/RecyclingList.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "engine/ui/widgets/Toggle.h"
#include "framework/ui/TabButtonController.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/EquipListView.h"
#include "ui/equipment/EquipViews.h"
#include "ui/kit/BattlePanelBase.h"

class EquipFusion;
class UserEquipModel;

/// The fusion tab: the player picks pieces of one grade, either one group into its places or many at once.
class EquipFusionPanel : public BattlePanelBase {
public:
  /// Ends when it shows. `selectEquip` may be null; otherwise it is picked, on the tab of its grade.
  Task<> ShowAsync(Ref<UserEquipModel> selectEquip);
  using BattlePanelBase::ShowAsync;

  bool IsFusionable() const;
  Task<> FusionAsync();
  /// Picks a piece or puts it back; tells whether it is picked now.
  bool Select(const Ref<UserEquipModel>& item);

protected:
  Task<> OnHideAsync() override;

private:
  void Listen();
  void SetMode(bool isMulti);
  void InitializeInventory(int32_t grade);
  int32_t Grade() const { return _tabSelectGrade->CurrentIndex() + 1; }
  EquipActions::Pieces Picked() const;
  int32_t Capacity() const;
  bool Toggle(const Ref<UserEquipModel>& item);
  void AutoFill();
  void ResetView();
  void ShowPicks();
  void ShowRemoveAll(bool inPlaceOfAutoFill);
  void UpdateNew();
  void MultiFusionCheckNew();
  void SetRunning(bool isRunning);
  Task<> RunAsync(Ref<EquipFusion> fusion);

  EquipListViewData::Entries _inventoryItems;
  EquipActions::Pieces _multiPicks;
  bool _isMultiMode = false, _isRunning = false;

  Handle<EquipListView> _inventoryListView;
  Handle<EquipMaterialSlots> _fusionSelectIcons;
  Handle<RecyclingList> _multiRoot;
  Handle<Text> _textCurrentMultiTargetCount, _singleGuide;
  Handle<TabButtonController> _tabSelectCount, _tabSelectGrade;
  Handle<Button> _btnAutoFill, _btnRemoveAll, _btnFusion;
  std::vector<Handle<Node>> _newMark;  // of the grades that fuse into a higher one
  Maybe<Node> _newMulti;
  Handle<Node> _blocker;  // against touches during a run
  Handle<AnimationClipPlayer> _singleAnimation;
  FIELDS(_inventoryListView, _fusionSelectIcons, _multiRoot, _textCurrentMultiTargetCount, _singleGuide,
         _tabSelectCount, _tabSelectGrade, _btnAutoFill, _btnRemoveAll, _btnFusion, _newMark, _newMulti, _blocker,
         _singleAnimation)
};
