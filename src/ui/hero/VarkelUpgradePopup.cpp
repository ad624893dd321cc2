#include "ui/hero/VarkelUpgradePopup.h"

#include <algorithm>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/growth/DataVarkelUpgrade.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/varkel/UserVarkelAbilityUseCase.h"
#include "domain/userdata/varkel/UserVarkelUpgradeModel.h"
#include "domain/userdata/varkel/UserVarkelUpgradeUseCase.h"
#include "engine/core/Format.h"
#include "framework/popup/PopupManager.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/growth/VarkelUpgradeLevelMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"

namespace {
constexpr auto trainingStepKey = "VarkelUpgradePopupTab";

int32_t HeroPointItem() { return GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelUpgradeRuneId, 7); }
int32_t TrainingResetPrice() { return GlobalConfigMaster::GetInt(E_GlobalConfig::VarkelUpgradeResetPoint, 1500); }
}  // namespace

void VarkelUpgradePopupItem::Initialize(Ref<DataVarkelUpgrade> data, int32_t payItemId) {
  _data = std::move(data);
  UIExtension::LoadIcon(_icon, _data);
  Show(_data, payItemId);
}

Task<> VarkelUpgradePopup::ShowAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> character) {
  _userModel = user;
  _charcterModel = character;
  _useCase = New<UserVarkelUpgradeUseCase>();
  _userUpgrades = _useCase->GetAll();
  _userUpgrades.SortBy([](auto& upgrade) { return upgrade->Data()->Order(); });

  UIExtension::Set(_txtResetPrice, TrainingResetPrice());
  WireTabs();
  UpdateAddLevelView();
  auto points = HeldPoints();
  UIExtension::LoadIcon(_runeImg, points->Data());
  UIExtension::Set(_runeCount, points->Count());
  CurrencyView::Instance()->ShowAsync(points->Data(), true).Forget();
  InitializeShop();

  ButtonClickEventHelper::OnClickEvent(_reset).Subscribe(this, [this] { return AskResetAsync(); });
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close).First(), -1);
  SetOutsideToucheClose(false);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  CurrencyView::Instance()->HideAsync().Forget();
  co_await HideAsync();
}

void VarkelUpgradePopup::WireTabs() {
  _tabLevel->ToggleWithoutSendEvent(SaveDataManager::Store().GetInt(trainingStepKey));
  _tabLevel->OnTab().Subscribe(this, [this](int32_t index) {
    UpdateRows();
    SaveDataManager::Store().SetInt(trainingStepKey, index);
  });

  UIExtension::SetActive(_tab, PlaySession::IsUnlock(E_Contents::VarkelAbilty));
  _tab->OnTab().Subscribe(this, [this](int32_t index) { ShowTab(index); });
  _tab->Toggle(0);
}

void VarkelUpgradePopup::ShowTab(int32_t index) {
  _upgradeRoot->SetActive(index == 0);
  UIExtension::SetActive(_abilityView, index == 1);
  if (index == 1) _abilityView->InitializeAsync(_userModel->CurrentAbilitySlot(), _userModel, _charcterModel).Forget();
}

int32_t VarkelUpgradePopup::GetCurrentAddLevel() const {
  switch (_tabLevel->CurrentIndex()) {
    case 1: return 10;
    case 2: return 100;
    default: return 1;
  }
}

void VarkelUpgradePopup::InitializeShop() {
  auto offered = _userUpgrades.Where([](auto& upgrade) { return bool(upgrade->Data()->Ability()); });
  const size_t wired = _caches.Shown().size();
  auto rows = _caches.Resize(_template, offered.size());
  for (size_t i = 0; i < rows.size(); ++i) {
    offered[i]->Data()->UpdateLevel(offered[i]->Level(), GetCurrentAddLevel());
    rows[i]->Initialize(offered[i]->Data(), HeroPointItem());
    if (i >= wired) rows[i]->OnClick().Subscribe(this, [this, row = rows[i]] { return Upgrade(row); });
  }
}

void VarkelUpgradePopup::UpdateView() {
  const int32_t addMaxLevel = _useCase->GetAddMaxLevel();
  for (auto& row : _caches.Shown()) row->Data()->UpdateAddMaxLevel(addMaxLevel);
  UpdateRows();
  UpdateAddLevelView();
}

void VarkelUpgradePopup::UpdateRows() {
  for (auto& row : _caches.Shown()) {
    row->Data()->UpdateLevel(row->Data()->Level(), GetCurrentAddLevel());
    row->UpdateView();
  }
}

void VarkelUpgradePopup::UpdateAddLevelView() {
  const int32_t total = _useCase->GetTotalLevel();
  auto steps = VarkelUpgradeLevelMaster::GetList();
  auto next = steps.Find([&](auto& step) { return step->NeedLevel > total; });
  if (!next) {
    int32_t highest = 0;
    for (auto& step : steps) highest = std::max(highest, step->Index);
    UIExtension::Set(_level, E_Localize::VarkelAbilityLevelFormat, highest);
    UIExtension::Set(_totalLevel, "MAX");
    return _level_slider->SetValue(1);
  }
  const int32_t reached = next->Index == 1 ? 0 : VarkelUpgradeLevelMaster::Get(next->Index - 1)->NeedLevel;
  UIExtension::Set(_level, E_Localize::VarkelAbilityLevelFormat, next->Index);
  UIExtension::Set(_totalLevel, Format("{0}/{1}", total, next->NeedLevel));
  _level_slider->SetValue(float(total - reached) / float(next->NeedLevel - reached));
}

Ref<UserItemModel> VarkelUpgradePopup::HeldPoints() const { return New<UserItemUseCase>()->GetModel(HeroPointItem()); }

void VarkelUpgradePopup::StorePoints(const Ref<UserItemModel>& points) {
  New<UserItemUseCase>()->Update(points);
  UIExtension::Set(_runeCount, points->Count());
  CurrencyView::Instance()->UpdateCustomItemCount(points);
}

void VarkelUpgradePopup::UpdateHero() {
  _charcterModel->UpdateVarkelUpgrade(_userUpgrades);
  auto traits = New<UserVarkelAbilityUseCase>();
  _charcterModel->UpdateVarkelAbility(traits->GetOpenAbilities(_userModel->CurrentAbilitySlot()));
}

Task<> VarkelUpgradePopup::Upgrade(Handle<VarkelUpgradePopupItem> row) {
  const Ref<DataVarkelUpgrade> data = row->Data();
  if (data->IsMaxLevel()) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::MaxVarkelUpgrade).Forget();
  const int32_t step = std::min(GetCurrentAddLevel(), data->MaxLevel() - data->Level());
  const int64_t price = data->PriceOfStep(step);
  if (price <= 0) co_return;
  auto points = HeldPoints();
  if (points->Count() < price) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::NotEnoughMaterial).Forget();

  points->Remove(price);
  StorePoints(points);
  auto upgrade = _userUpgrades.Find([&](auto& model) { return model->Id() == data->Id(); });
  upgrade->Upgrade(step);
  _useCase->Update(upgrade);
  if (auto& battle = BattleManager::Instance()) battle->SendVarkelUpgrade(data->Id());
  UpdateHero();

  row->UpgradeEffect();
  App::Sound()->PlaySe("se_upgrade");
  New<UserLogUseCase>()->UseItemStack(E_LogEvent::UseVarkelPoint, price, points, data->Id(),
                                      {data->Id(), upgrade->Level()});
  UpdateView();
  co_await IBattleProgress::Current().SaveInPassing();
}

Task<> VarkelUpgradePopup::AskResetAsync() {
  const int64_t refund = _useCase->GetReturnVarkelPoint();
  if (refund < 1 || _isResetting) co_return;
  const FlagScope resetting(_isResetting);
  const int32_t price = TrainingResetPrice();
  if (co_await PopupExtension::ShowYesNoText(App::Popup(),
                                             Localize::GetWithArgs(E_Localize::AskVarkelUpgradeReset, refund)) &&
      co_await New<PayUseCase>(_userModel, false)->PayAsync(E_PayType::Gem, price)) {
    co_await ResetAsync(price);
  }
}

Task<> VarkelUpgradePopup::ResetAsync(int32_t price) {
  const int64_t refund = _useCase->GetReturnVarkelPoint();
  auto points = HeldPoints();
  points->Add(refund);
  for (auto& upgrade : _userUpgrades) {
    upgrade->Reset();
    _useCase->Update(upgrade);
  }
  StorePoints(points);
  UpdateHero();
  New<UserCharacterUseCase>()->Update(_charcterModel);
  New<UserDataUseCase>()->Update(_userModel);
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseVarkelPointReset, E_ItemType::Gem, price, _userModel->Gem(), {refund});
  UpdateView();

  co_await IBattleProgress::Current().SaveToCloud();
  co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(),
                                                New<DataRewardItem>(E_ItemType::Item, HeroPointItem(), refund), "");
}
