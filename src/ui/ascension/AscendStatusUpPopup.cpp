#include "ui/ascension/AscendStatusUpPopup.h"

#include <algorithm>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "framework/popup/PopupManager.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "ui/ascension/Ascension.h"
#include "ui/ascension/ExchangePopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"

namespace {
constexpr auto statusStepKey = "AscendStatusUpPopupTab";
}

void AscendStatusUpPopupItem::Initialize(Ref<DataAscendStatus> data) {
  _data = std::move(data);
  UIExtension::LoadIcon(_icon, _data);
  Show(_data, Ascension::StatusPointItem());
}

Task<> AscendStatusUpPopup::ShowAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> character) {
  _userModel = user;
  _charcterModel = character;
  _useCase = New<UserAscendUpgradeUseCase>();
  _userUpgrades = _useCase->GetAllStatus();
  _userUpgrades.SortBy([](auto& status) { return status->Data()->Order(); });
  ShowHeldPoints();

  _tab->ToggleWithoutSendEvent(SaveDataManager::Store().GetInt(statusStepKey));
  _tab->OnTab().Subscribe(this, [this](int32_t index) {
    UpdateView();
    SaveDataManager::Store().SetInt(statusStepKey, index);
  });
  _tabX100->SetActive(GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusX100, 0) == 1);
  InitializeShop();

  ButtonClickEventHelper::OnClickEvent(_exchange).Subscribe(this, [this] { return ExchangeAsync(); });
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close).First(), -1);
  SetOutsideToucheClose(false);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  CurrencyView::Instance()->HideAsync().Forget();
  co_await HideAsync();
}

int32_t AscendStatusUpPopup::GetCurrentAddLevel() const {
  switch (_tab->CurrentIndex()) {
    case 1: return 10;
    case 2: return GlobalConfigMaster::GetInt(E_GlobalConfig::AscendStatusX100Count, 100);
    default: return 1;
  }
}

Ref<UserItemModel> AscendStatusUpPopup::HeldPoints() const {
  return New<UserItemUseCase>()->GetModel(Ascension::StatusPointItem());
}

void AscendStatusUpPopup::ShowHeldPoints() {
  auto points = HeldPoints();
  UIExtension::LoadIcon(_pointIcon, points->Data());
  UIExtension::Set(_pointCount, points->Count());
  CurrencyView::Instance()->ShowAsync(points->Data(), true).Forget();
}

void AscendStatusUpPopup::InitializeShop() {
  auto offered = _userUpgrades.Where([](auto& status) { return bool(status->Data()->Ability()); });
  const size_t wired = _caches.Shown().size();
  auto rows = _caches.Resize(_template, offered.size());
  for (size_t i = 0; i < rows.size(); ++i) {
    offered[i]->Data()->UpdateLevel(offered[i]->Level(), GetCurrentAddLevel());
    rows[i]->Initialize(offered[i]->Data());
    if (i >= wired) rows[i]->OnClick().Subscribe(this, [this, row = rows[i]] { return Upgrade(row); });
  }
}

void AscendStatusUpPopup::UpdateView() {
  for (auto& row : _caches.Shown()) {
    row->Data()->UpdateLevel(row->Data()->Level(), GetCurrentAddLevel());
    row->UpdateView();
  }
}

Task<> AscendStatusUpPopup::Upgrade(Handle<AscendStatusUpPopupItem> row) {
  const Ref<DataAscendStatus> data = row->Data();
  if (data->IsMaxLevel()) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::MaxAscendStatus).Forget();
  const int32_t step = std::min(GetCurrentAddLevel(), data->MaxLevel() - data->Level());
  const int64_t price = data->PriceOfStep(step);
  auto points = HeldPoints();
  if (points->Count() < price) co_return PopupExtension::ShowOk(App::Popup(), E_Localize::NotEnoughMaterial).Forget();

  points->Remove(price);
  New<UserItemUseCase>()->Update(points);
  UIExtension::Set(_pointCount, points->Count());
  CurrencyView::Instance()->UpdateCustomItemCount(points);
  auto status = _userUpgrades.Find([&](auto& model) { return model->Id() == data->Id(); });
  status->Upgrade(step, 0);
  _useCase->Update(status);
  _charcterModel->UpdateAscendUpgrade(_useCase->GetAll(), _userUpgrades);

  row->UpgradeEffect();
  App::Sound()->PlaySe("se_upgrade");
  if (auto& battle = BattleManager::Instance()) battle->SendAscendStatus(data->Id());
  New<UserLogUseCase>()->UseItemStack(E_LogEvent::UseAscendStatus, price, points,
                                      int64_t{data->Id()} * 1000 + GetCurrentAddLevel(), {data->Id(), status->Level()});
  UpdateView();
  co_await IBattleProgress::Current().SaveInPassing();
}

Task<> AscendStatusUpPopup::ExchangeAsync() {
  co_await OpenWindow<ExchangePopup>(_userModel, Ascension::StatusPointItem(),
                                     ConstExtension::ConvertItemId(E_ItemType::AscendPoint),
                                     GlobalConfigMaster::GetInt(E_GlobalConfig::AscendExchangeNeedCount, 5),
                                     GlobalConfigMaster::GetInt(E_GlobalConfig::AscendExchangeBlockCount, 10));
  if (IsDestroyed()) co_return;
  ShowHeldPoints();
  UpdateView();
}
