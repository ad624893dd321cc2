/*
 * Shows a hero's growth and sells its next level, by a click or by holding the button.
 * LevelUpAsync pays, raises and stores the hero, passes the change on to the current hero and the
 * battle, and then redraws through UpdateView. Stats are compared on display heroes built for a
 * given growth and hero level, so the real one isn't touched. Several raises can overlap while the
 * button is held, which is why the late stat animation checks that its level is still the latest.
 */
#include "ui/hero/select/CharacterDetailPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "battle/root/BattleManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/hero/HeroMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/kit/price/CurrencyView.h"

namespace {
/// Null where the hero has no prices.
Ref<DataPay> NextGrowPrice(const UserCharacterModel& hero) {
  // The price is filed under the level it leads to: a hero at growth 3 pays the price of level 4.
  return New<DataPayGroup>(hero.DataCharacter()->Master()->GrowPayGroupId)->GetLevel(hero.GrowLevel() + 1);
}

/// The one hero level at which all growth is compared.
int32_t ComparedLevel() { return GlobalConfigMaster::GetInt(E_GlobalConfig::DisplayLevelForCharacterGrowLevel); }

Ref<DataCharacterHero> HeroAtGrowLevel(const UserCharacterModel& model, int32_t growLevel, int32_t level) {
  auto hero = DataCharacterHero::Create(model.DataCharacter()->Master(), {}, level, growLevel);
  hero->ResetAbilityForDisplay();
  return hero;
}
}  // namespace

bool CharacterDetailPopup::CanGrow(const UserCharacterModel& hero) {
  auto price = NextGrowPrice(hero);
  return !hero.IsMaxGrowLevel() && price && price->CanPay(PlaySession::CurrentUser());
}

Task<bool> CharacterDetailPopup::ShowAsync(Ref<UserCharacterModel> characterModel) {
  _hero = characterModel;
  UIExtension::Set(_title, _hero->DataCharacter()->Name());
  UIExtension::Set(_levelTip, E_Localize::GrowLevelTip, ComparedLevel());
  co_await _picture->ShowAsync(_hero->DataCharacter());
  co_await UpdateView(NextGrowPrice(*_hero));

  ButtonClickEventHelper::OnClickEvent(_btn_info).Subscribe(
      this, [] { return PopupExtension::ShowOk(App::Popup(), E_Localize::GrowLevelInfoPopup); });
  ButtonClickEventHelper::OnClickEvent(_btn_levelup).Subscribe(this, [this]() -> Task<> {
    // The price is used without a null check because UpdateView enables the button only where
    // there is one. A click during a repeating hold is passed over, as the hold has already raised
    // the level.
    if (!_hold.IsRepeating() && !Shortage::Stops(NextGrowPrice(*_hero)->PayItems())) co_await LevelUpAsync();
  });
  const float pause = GlobalConfigMaster::GetFloat(E_GlobalConfig::EquipLevelUpFastIntervalTime);
  _hold.Follow(*_levelupTouch, this, pause, [this] {
    // A hold ends quietly when the next level can't be paid, while a click goes through Shortage.
    // The check is made anew for each repeat, since the one before has spent something.
    if (_isClosing || !CanGrow(*_hero)) return false;
    LevelUpAsync().Forget();
    return true;
  });
  OnHideStart().Subscribe(this, [this] { _isClosing = true; });
  co_await ShowUntilClosed(this, _btn_close);
  co_return _isLevelUp;
}

Task<> CharacterDetailPopup::UpdateView(Ref<DataPay> pay) {
  const int32_t growLevel = _hero->GrowLevel();
  UIExtension::Set(_currentLevel, E_Localize::GrowLevelWithMaxFormat, growLevel,
                   GlobalConfigMaster::GetInt(E_GlobalConfig::MaxGrowLevel));
  auto present = ShowStats(growLevel);
  ShowGainNow();
  co_await _abilityView->InitializeAsync(present->CharacterLevelAbilities());
  if (pay) {
    CurrencyView::ShowAbove(*this, pay);
    co_await _payView->InitializeAsync(PlaySession::CurrentUser(), pay);
  }
  _btn_levelup->SetInteractable(pay && !_hero->IsMaxGrowLevel());
}

Ref<DataCharacterHero> CharacterDetailPopup::ShowStats(int32_t growLevel) {
  auto hero = HeroAtGrowLevel(*_hero, growLevel, ComparedLevel());
  // At the highest level the next hero is still built, but hasNext tells the view that there is
  // nothing to rise to.
  const bool hasNext = growLevel < GlobalConfigMaster::GetInt(E_GlobalConfig::MaxGrowLevel);
  _statusView->Initialize(hero, HeroAtGrowLevel(*_hero, growLevel + 1, ComparedLevel()), hasNext);
  return hero;
}

void CharacterDetailPopup::ShowGainNow() {
  const int32_t level = PlaySession::CurrentHero()->Level();  // which whoever is chosen takes over
  auto now = HeroAtGrowLevel(*_hero, _hero->GrowLevel(), level);
  auto next = HeroAtGrowLevel(*_hero, _hero->GrowLevel() + 1, level);
  std::string gains;
  for (auto [stat, gain] : {std::pair("Attack", next->Atk() - now->Atk()),
                            {"SkillDamage", next->AtkSkill() - now->AtkSkill()},
                            {"Hp", next->Hp() - now->Hp()}}) {
    // Stats that don't rise are left out, and the separator is set only between entries. Gains of
    // 1500, 0 and 200 give two entries, with +1,500 and +200.
    if (gain > 0) gains += Format("{0}{1} +{2:N0}", gains.empty() ? "" : " · ", Localize::Get(stat), gain);
  }
  UIExtension::Set(_now, Format(Localize::Get("GrowLevelNow"), level, gains));
  UIExtension::SetActive(_now, !gains.empty() && level < ComparedLevel() && !_hero->IsMaxGrowLevel());
}

Task<> CharacterDetailPopup::LevelUpAsync() {
  // Fetched before the level rises, as the log below needs the price that was paid and not the
  // next one. If the payment fails, nothing has changed yet.
  auto price = NextGrowPrice(*_hero);
  if (!co_await New<PayUseCase>(PlaySession::CurrentUser(), false)->PayAsync(price)) co_return;

  _hero->GrowLevelUp();
  const int32_t level = _hero->GrowLevel();
  const auto heroes = New<UserCharacterUseCase>();
  heroes->Update(_hero);
  PlaySession::CurrentHero()->UpdateAllCharacterAbility(heroes->GetAllCharacterAbilities());  // some serve all heroes
  _isLevelUp = true;
  if (auto& battle = BattleManager::Instance()) battle->SendUpgradeCharacterGrowLevel(level);
  New<UserLogUseCase>()->UseItem(E_LogEvent::UseCharacterGrowLevel, price, {level, _hero->HeroId()});

  // The next tap may follow at once, at the price that stands there. Only the stats take their time to rise.
  co_await UpdateView(NextGrowPrice(*_hero));
  // UpdateView has already drawn the new stats, so the old ones are put back for the animation to
  // start from. On a rise from 4 to 5, the view goes to 5, back to 4 here, and to 5 again at the
  // end of ShowRiseAsync.
  ShowStats(level - 1);
  ShowRiseAsync(level).Forget();
  const bool toCloud = GlobalConfigMaster::GetInt(E_GlobalConfig::GrowLevelSave) == 1;
  co_await (toCloud ? IBattleProgress::Current().SaveToCloud() : IBattleProgress::Current().SaveInPassing());
}

Task<> CharacterDetailPopup::ShowRiseAsync(int32_t level) {
  co_await _statusView->PlayLevelUpAnimation(true);
  co_await DelayMs(GlobalConfigMaster::GetInt(E_GlobalConfig::CharacterGrowLevelAnimationDelay), Clock::Real);
  // Another level may have been bought during the animation and the delay. If the hero is at 6 by
  // now, the call for 5 leaves the stats to the call for 6, or it would set them back. Once the
  // window is closing they are left alone too.
  if (!_isClosing && level == _hero->GrowLevel()) ShowStats(level);
}
