/*
 * Decides what a touch on a reward icon leads to. `OnClick` hands the raw touches to the caller,
 * while `SetAction` binds one of the view's own coroutines to them, such as the Explain methods
 * here. Those for equipment, skills and items turn to `ExplainChest` while the icon shows a chest,
 * and otherwise open the detail window of their kind. All of them read `_dataReward`, so the view
 * needs its reward before a touch is answered.
 */
#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/define/EquipEnums.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/items/ItemDetailPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/reward/RewardIconView.h"
#include "ui/reward/odds/TreasureProbDetailPopup.h"
#include "ui/skill/SkillDetailPopup.h"

void RewardIconView::Awake() { ButtonClickEventHelper::SetClickSound(_button); }

Observable<>& RewardIconView::OnClick() {
  // Set as soon as someone asks for the touches, whether or not they then subscribe.
  _isEventRegist = true;
  return OnTouch();
}

void RewardIconView::SetAction(Action action) {
  _dispose = OnTouch().Subscribe(this, [this, action] {
    // Asked at each touch, not once at binding, so a condition that changes later still counts.
    if (IsAutoButtonEvent()) (this->*action)().Forget();
  });
}

Task<> RewardIconView::ExplainEquip() {
  if (_disableButtonDetail) co_return;
  if (ShowsChest()) co_return co_await ExplainChest();
  // A piece that is gone gives null, and then no window opens.
  if (auto equip = EquipToExplain()) co_await OpenWindow<EquipDetailPopup>(equip, false);
}

/// The piece as the player has it, or will have it: a chest's seed decides its abilities. Null for one that is gone.
Ref<DataEquip> RewardIconView::EquipToExplain() const {
  // A uid other than 0 means that the piece has been handed out, so the player's own copy is
  // looked up.
  if (const uint32_t uid = _dataReward->UidForRewarded(); uid != 0) {
    // Runes are looked up through a use case of their own, so a piece made from the item id alone
    // first tells the kind.
    const bool isRune = DataEquip::Create(_dataReward->ItemId())->EquipType() == E_EquipType::Rune;
    auto owned = isRune ? New<UserEquipRuneUseCase>()->GetModel(uid) : New<UserEquipUseCase>()->GetModel(uid);
    return owned ? owned->DataEquip() : nullptr;
  }
  if (!_dataReward->TreasureData() || _dataReward->IsShowTreasure()) return DataEquip::Create(_dataReward->ItemId());
  // The model is made only to turn the generated entity into a `DataEquip`; nothing here keeps it.
  return New<UserEquipModel>(EquipGenerateSystem::Generate(0, _dataReward->ItemId(), _dataReward->Seed()), 0)
      ->DataEquip();
}

Task<> RewardIconView::ExplainSkill() {
  if (ShowsChest()) co_return co_await ExplainChest();
  co_await OpenWindow<SkillDetailPopup>(New<DataMainSkill>(_dataReward->ItemId(), 0, 0));
}

Task<> RewardIconView::ExplainItem() {
  if (ShowsChest()) co_return co_await ExplainChest();
  co_await OpenWindow<ItemDetailPopup>(_dataReward->ConvertDataItem());
}

Task<> RewardIconView::ExplainOdds() {
  if (_disableButtonDetail) co_return;
  // Needs a reward with treasure data, as the id is read without a check.
  co_await OpenWindow<TreasureProbDetailPopup>(_dataReward->Name(), _dataReward->TreasureData()->TreasureId);
}

Task<> RewardIconView::ShowTreasureInfo(Ref<DataRewardItem> data) {
  if (!IsAutoButtonEvent()) co_return;
  // "None" stands for a missing text, so a chest without a description opens nothing. Treasure 12
  // looks for "TreasureDesc_12".
  const std::string desc = Localize::Get(Format("TreasureDesc_{0}", data->TreasureData()->TreasureId), "None");
  if (desc != "None") co_await PopupExtension::ShowOkText(App::Popup(), desc);
}
