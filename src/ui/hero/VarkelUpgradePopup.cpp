/*
 * Ties the hero's upgrades to the shared upgrade window: it supplies the point item and the list,
 * and stores what Raise is told to add. Each change is stored first and then handed to the hero by
 * UpdateTraining, which reads everything back from the store. The total level also drives the bar
 * and the trait slots of the second tab. A reset goes from the question through the payment to
 * ResetAsync, which gives back the points and clears all levels.
 */
#include "ui/hero/VarkelUpgradePopup.h"

#include <algorithm>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "battle/root/BattleManager.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "engine/core/Format.h"
#include "framework/popup/PopupManager.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/growth/VarkelUpgradeLevelMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/price/MarkPrice.h"
#include "ui/main/PanelManager.h"

namespace {
int32_t TrainingResetPrice() { return GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelUpgradeResetPoint); }

/// Hands the hero what is stored. The traits change too, as the total level opens their slots.
void UpdateTraining() {
  auto hero = PlaySession::CurrentHero();
  hero->UpdateVarkelUpgrade(New<UserVarkelUpgradeUseCase>()->GetAll());
  const int32_t traitSet = PlaySession::CurrentUser()->CurrentAbilitySlot();
  hero->UpdateVarkelAbility(New<UserVarkelAbilityUseCase>()->GetOpenAbilities(traitSet));
}
}  // namespace

VarkelUpgradePopup::VarkelUpgradePopup() : AbilityUpgradePopup("VarkelUpgradePopupTab", E_Localize::MaxVarkelUpgrade) {}

Task<> VarkelUpgradePopup::ShowAsync() {
  UIExtension::Set(_txtResetPrice, TrainingResetPrice());
  ButtonClickEventHelper::OnClickEvent(_reset).Subscribe(this, [this] { return AskResetAsync(); });

  UIExtension::SetActive(_tab, PlaySession::IsUnlock(E_Contents::VarkelAbilty));
  _tab->OnTab().Subscribe(this, [this](int32_t index) {
    // The traits are read anew whenever the second tab is chosen, since levels bought on the first
    // may have opened slots. The window itself starts on index 0, without an event.
    if (index != 1) return;
    PlaySession::LookAt(E_Contents::VarkelAbilty);
    _abilityView->InitializeAsync(PlaySession::CurrentUser()->CurrentAbilitySlot()).Forget();
  });
  _tab->ToggleWithoutSendEvent(0);
  return AbilityUpgradePopup::ShowAsync();
}

int32_t VarkelUpgradePopup::PointItem() const {
  return GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelUpgradeRuneId);
}

List<Ref<DataAbilityUpgrade>> VarkelUpgradePopup::Upgrades() const {
  return New<UserVarkelUpgradeUseCase>()->GetAll().Select(
      [](auto& upgrade) -> Ref<DataAbilityUpgrade> { return upgrade->Data(); });
}

void VarkelUpgradePopup::UpdateView() {
  AbilityUpgradePopup::UpdateView();
  MarkPrice(*_txtResetPrice, Const::ITEM_ID_GEM, TrainingResetPrice());
  _reset->SetInteractable(New<UserVarkelUpgradeUseCase>()->GetReturnVarkelPoint() > 0);
  UpdateAddLevelView();
}

void VarkelUpgradePopup::UpdateAddLevelView() {
  const int32_t total = New<UserVarkelUpgradeUseCase>()->GetTotalLevel();
  auto steps = VarkelUpgradeLevelMaster::GetList();
  // Takes the first step above the total, so the list has to be in rising order of NeedLevel.
  auto next = steps.Find([&](auto& step) { return step->NeedLevel > total; });
  if (!next) {
    int32_t highest = 0;
    for (auto& step : steps) highest = std::max(highest, step->Index);
    UIExtension::Set(_level, E_Localize::VarkelAbilityLevelFormat, highest);
    UIExtension::Set(_totalLevel, "MAX");
    return _level_slider->SetValue(1);
  }
  // The bar runs from the last step reached to the next one. If steps 1 and 2 need 10 and 30, a
  // total of 15 shows "15/30" and fills (15 - 10) / (30 - 10) = 0.25. Step 1 has none before it
  // and counts from 0; for the others, the step with the index just below must exist.
  const int32_t reached = next->Index == 1 ? 0 : VarkelUpgradeLevelMaster::Get(next->Index - 1)->NeedLevel;
  UIExtension::Set(_level, E_Localize::VarkelAbilityLevelFormat, next->Index);
  UIExtension::Set(_totalLevel, Format("{0}/{1}", total, next->NeedLevel));
  _level_slider->SetValue(float(total - reached) / float(next->NeedLevel - reached));
}

// The price and the points serve only the log here; no points are taken in this method.
void VarkelUpgradePopup::Raise(int32_t id, int32_t levels, int64_t price, const Ref<UserItemModel>& points) {
  auto upgrades = New<UserVarkelUpgradeUseCase>();
  auto upgrade = upgrades->GetModel(id);
  upgrade->Upgrade(levels);
  upgrades->Update(upgrade);
  // Has to follow the update above, as it reads the stored levels and not this model.
  UpdateTraining();
  if (auto& battle = BattleManager::Instance()) battle->SendVarkelUpgrade(id);
  New<UserLogUseCase>()->UseItemStack(E_LogEvent::UseVarkelPoint, price, points, id, {id, upgrade->Level()});
}

Task<> VarkelUpgradePopup::AskResetAsync() {
  const int64_t refund = New<UserVarkelUpgradeUseCase>()->GetReturnVarkelPoint();
  if (refund < 1 || _isResetting) co_return;
  // The question and the payment both wait, so the flag keeps a second click from starting another
  // reset in the meantime.
  const FlagScope resetting(_isResetting);
  const int32_t price = TrainingResetPrice();
  // Asked before the question, so that a player short of gems doesn't agree to a reset that can't
  // be paid.
  if (Shortage::StopsGems(price)) co_return;
  if (co_await PopupExtension::ShowYesNoText(App::Popup(),
                                             Localize::GetWithArgs(E_Localize::AskVarkelUpgradeReset, refund)) &&
      co_await New<PayUseCase>(PlaySession::CurrentUser(), false)->PayAsync(E_PayType::Gem, price)) {
    co_await ResetAsync(price);
  }
}

Task<> VarkelUpgradePopup::ResetAsync(int32_t price) {
  auto upgrades = New<UserVarkelUpgradeUseCase>();
  // The refund is worked out from the levels, so it must be read before the loop clears them. It
  // is read again here rather than passed on, because the levels may have changed during the
  // question and the payment.
  const int64_t refund = upgrades->GetReturnVarkelPoint();
  New<UserItemUseCase>()->Add(PointItem(), refund);
  for (auto& upgrade : upgrades->GetAll()) {
    upgrade->Reset();
    upgrades->Update(upgrade);
  }
  UpdateTraining();
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseVarkelPointReset, E_ItemType::Gem, price,
                                 PlaySession::CurrentUser()->Gem(), {refund});
  UpdateView();

  // The reset is saved before the reward window opens, so the save doesn't wait for the player to
  // close it. The points themselves were added above.
  co_await IBattleProgress::Current().SaveToCloud();
  co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(),
                                                New<DataRewardItem>(E_ItemType::Item, PointItem(), refund), "");
}
