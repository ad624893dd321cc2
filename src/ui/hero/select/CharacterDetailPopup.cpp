#include "ui/hero/select/CharacterDetailPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "battle/root/BattleManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Waits.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "ui/kit/price/CurrencyView.h"

namespace {
/// Null where the hero has no prices.
Ref<DataPay> NextGrowPrice(const UserCharacterModel& hero) {
  return New<DataPayGroup>(hero.DataCharacter()->Master()->GrowPayGroupId)->GetLevel(hero.GrowLevel() + 1);
}

/// The one hero level at which all growth is compared.
int32_t ComparedLevel() { return GlobalConfigMaster::GetInt(E_GlobalConfig::DisplayLevelForCharacterGrowLevel, 60); }

Ref<DataCharacterHero> HeroAtGrowLevel(const UserCharacterModel& model, int32_t growLevel) {
  auto hero = DataCharacterHero::Create(model.DataCharacter()->Master(), {}, ComparedLevel(), growLevel);
  hero->ResetAbilityForDisplay();
  return hero;
}
}  // namespace

bool CharacterDetailPopup::CanGrow(const Ref<UserDataModel>& user, const UserCharacterModel& hero) {
  auto price = NextGrowPrice(hero);
  return !hero.IsMaxGrowLevel() && price && price->CanPay(user);
}

Task<bool> CharacterDetailPopup::ShowAsync(Ref<UserDataModel> userModel, Ref<UserCharacterModel> characterModel) {
  _user = userModel;
  _hero = characterModel;
  UIExtension::Set(_title, _hero->DataCharacter()->Name());
  UIExtension::Set(_levelTip, E_Localize::GrowLevelTip, ComparedLevel());
  co_await _picture->ShowAsync(_hero->DataCharacter());
  co_await UpdateView(_user, _hero, NextGrowPrice(*_hero));

  ButtonClickEventHelper::OnClickEvent(_btn_info).Subscribe(
      this, [] { return PopupExtension::ShowOk(App::Popup(), E_Localize::GrowLevelInfoPopup); });
  ButtonClickEventHelper::OnClickEvent(_btn_levelup).Subscribe(this, [this] { return LevelUpAsync(); });
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close, "se_close").First(), -1);

  SetOutsideToucheClose(false);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  _isClosing = true;
  CurrencyView::Instance()->HideAsync().Forget();
  co_await HideAsync();
  co_return _isLevelUp;
}

Task<> CharacterDetailPopup::UpdateView(Ref<UserDataModel> userModel, Ref<UserCharacterModel> characterModel,
                                        Ref<DataPay> pay) {
  const int32_t growLevel = characterModel->GrowLevel();
  auto present = HeroAtGrowLevel(*characterModel, growLevel);
  UIExtension::Set(_currentLevel, E_Localize::GrowLevelWithMaxFormat, growLevel,
                   GlobalConfigMaster::GetInt(E_GlobalConfig::MaxGrowLevel, 60));
  _statusView->Initialize(present, HeroAtGrowLevel(*characterModel, growLevel + 1), !characterModel->IsMaxGrowLevel());
  co_await _abilityView->InitializeAsync(present->CharacterLevelAbilities());
  if (pay) {
    CurrencyView::Instance()->ShowAsync(pay).Forget();
    co_await _payView->InitializeAsync(userModel, pay);
  }
  _btn_levelup->SetInteractable(pay && !characterModel->IsMaxGrowLevel());
}

Task<> CharacterDetailPopup::LevelUpAsync() {
  auto price = NextGrowPrice(*_hero);
  auto pay = New<PayUseCase>(_user, false);
  if (!pay->CheckHasCount(price))
    co_return PopupExtension::ShowOk(App::Popup(), E_Localize::NotEnoughMaterial).Forget();
  _btn_levelup->SetInteractable(false);
  if (!co_await pay->PayAsync(price)) co_return _btn_levelup->SetInteractable(true);

  _hero->GrowLevelUp();
  New<UserCharacterUseCase>()->Update(_hero);
  _isLevelUp = true;
  if (auto& battle = BattleManager::Instance()) battle->SendUpgradeCharacterGrowLevel(_hero->GrowLevel());
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseCharacterGrowLevel, price, {_hero->GrowLevel(), _hero->HeroId()});
  const bool toCloud = GlobalConfigMaster::GetInt(E_GlobalConfig::GrowLevelSave, 0) == 1;
  co_await (toCloud ? IBattleProgress::Current().SaveToCloud() : IBattleProgress::Current().SaveInPassing());

  co_await _statusView->PlayLevelUpAnimation(true);
  co_await DelayMs(GlobalConfigMaster::GetInt(E_GlobalConfig::CharacterGrowLevelAnimationDelay, 300));
  if (!_isClosing) co_await UpdateView(_user, _hero, NextGrowPrice(*_hero));
}
