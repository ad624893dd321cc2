#pragma once
#include <functional>
#include <string>

#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataRewardItem.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/icons/CharacterIconView.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/icons/PetIconView.h"
#include "ui/kit/icons/SkillIconView.h"

class DataCharacterHero;
class DataMainSkill;

/// How a reward shows at first.
struct RewardLook {
  bool AsChest = false;        ///< A closed chest in place of what it holds.
  bool IsFaceDown = false;     ///< Until `GambleOpen`.
  bool TellsOdds = false;      ///< Of a closed chest, to who touches it.
  bool AlwaysCounted = false;  ///< A count of 1 shows too.
};

/// One reward of any kind, perhaps still in its chest or face down. A touch opens its details, unless the owner listens
/// to `OnClick`. Its piece is `RewardCell`.
class RewardIconView : public Component {
public:
  Task<> InitializeAsync(Ref<DataRewardItem> data, RewardLook look = {});
  // The picture alone: a touch opens nothing.
  Task<> InitializeAsync(Ref<DataCharacterHero> hero);
  Task<> InitializeAsync(Ref<DataMainSkill> skill);
  Task<> InitializeAsync(Ref<DataEquip> equip);
  Task<> CommonRewardIconAsync(Ref<DataRewardItem> data, bool showTreasure, bool forceShowCount);
  /// Hides every face.
  void Reset();

  /// Of the thing itself, also where it comes out of a chest; empty for what the tables no longer have.
  static std::string NameOf(const DataRewardItem& reward);

  const Ref<DataRewardItem>& DataReward() const { return _dataReward; }
  bool IsLoading() const { return _isLoading; }
  void ShowRewardCount() { _countText->GetNode().SetActive(true); }
  void HideRewardCount() { _countText->GetNode().SetActive(false); }
  void SetTreasureCount(int64_t count);

  /// Whether it lies under the cover of a rare thing.
  bool IsRare() const;
  /// Whether there is a chest or a cover to open.
  bool IsOpenAnimaion() const;
  void TreasureOpen();
  /// It has ended when it returns; the cover goes on fading.
  Task<> GambleOpen();

  /// From the first call on, a touch is the caller's alone.
  Observable<>& OnClick();
  /// Every touch, without taking it from the cell.
  Observable<>& OnTouch() { return _button->OnClick(); }
  void InvokeButton() { _button->Click(); }
  /// Asked at each touch, in place of the rule of `OnClick`: true keeps the details shut.
  void SetInjectButtonEvent(std::function<bool()> takesTouch) { _injectClick = std::move(takesTouch); }
  bool IsAutoButtonEvent() const { return _injectClick ? !_injectClick() : !_isEventRegist; }
  /// Whether a touch may open something. Pets and heroes have nothing to tell.
  bool HasDetails() const { return _dispose.IsActive(); }
  /// Keeps the details of equipment and the odds of chests shut.
  void SetDisableButtonDetail(bool disable) { _disableButtonDetail = disable; }
  Task<> ShowTreasureInfo(Ref<DataRewardItem> data);

protected:
  void Awake() override;

private:
  using Action = Task<> (RewardIconView::*)();

  Task<> ShowFaceAsync(Ref<DataRewardItem> data, bool forceShowCount);
  Task<> ShowEquipAsync(Ref<DataRewardItem> data);
  Task<> ShowSkillAsync(Ref<DataRewardItem> data);
  Task<> ShowPetAsync(Ref<DataRewardItem> data);
  void Cover(int32_t grade);
  void HideFace();
  void ShowName(bool shows) { _name->GetNode().SetActive(_isNamed && shows); }
  void ShowChest();
  bool ShowsChest() const { return _treasureRoot->IsSelfActive(); }
  void Lift(const Handle<CanvasGroup>& cover, std::vector<Handle<Node>> hiddenAfterwards);

  void SetAction(Action action);
  Ref<DataEquip> EquipToExplain() const;
  Task<> ExplainEquip();
  Task<> ExplainSkill();
  Task<> ExplainItem();
  Task<> ExplainOdds();
  Task<> ExplainChest() { return ShowTreasureInfo(_dataReward); }

  Ref<DataRewardItem> _dataReward;
  Subscription _dispose;  // the cell's own answer to a touch
  std::function<bool()> _injectClick;
  Handle<Node> _hiddenFace;  // in a chest or below a cover
  int32_t _gradeForGamble = 0;
  bool _isNamed = false;  // below the cell, as soon as the thing itself shows
  bool _isEventRegist = false, _isLoading = false, _isGamble = false, _disableButtonDetail = false;

  Handle<Button> _button;
  Handle<Node> _rewardRoot, _skillIconRoot, _petIconRoot, _treasureRoot;
  Handle<Image> _icon, _frame, _treasureIcon;
  Handle<Text> _countText, _skillCount, _petCount, _treasureCount, _name;
  Handle<EquipIconView> _equipView;
  Handle<SkillIconView> _skillIconView;
  Handle<PetIconView> _petIconView;
  Handle<CharacterIconView> _characterIconView;
  Handle<CanvasGroup> _treasureCanvasGroup, _gachaAnimationRoot;
  Handle<Node> _normalCover, _rareCover;  // of equipment, skills and pets alike
  Handle<Node> _rareOpenEffect, _epicOpenEffect;
  Maybe<Node> _rotationEffectForEpic;
  FIELDS(_button, _rewardRoot, _skillIconRoot, _petIconRoot, _treasureRoot, _icon, _frame, _treasureIcon, _countText,
         _skillCount, _petCount, _treasureCount, _equipView, _skillIconView, _petIconView, _characterIconView,
         _treasureCanvasGroup, _gachaAnimationRoot, _normalCover, _rareCover, _rareOpenEffect, _epicOpenEffect,
         _rotationEffectForEpic, _name, _isNamed)
};
