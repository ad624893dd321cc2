/*
 * Ties the widgets of the settings windows to `OptionSaveData`. `BindOptions` gives each widget
 * its stored value before it subscribes to changes; `RunAsync` then shows the window and saves
 * once when it closes. Changes go straight into the shared options, and volumes, quality and touch
 * steering are passed on to the running game as well.
 */
#include "ui/settings/OptionsPopup.h"

#include <array>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/main/BattleUI.h"

namespace {

// What the three buttons of each row stand for.
constexpr std::array offeredProfiles{PerformanceType::LowQuality, PerformanceType::Default,
                                     PerformanceType::HighQuality};
// A button's place in `_dashToggles` picks the entry here, so that list needs at least as many
// buttons, in this order. The profiles work the same way.
constexpr std::array offeredDashes{E_AutoDashType::Back, E_AutoDashType::Balance, E_AutoDashType::Foward};

void SteerInTheChosenWay() {
  // Without a hero there is nothing to steer yet, and the stored option is all that remains of the
  // choice.
  if (!BattleManager::PlayersHero()) return;
  BattleManager::Instance()->PlayerManager()->ControlOn();
  BattleUI::Instance()->UpdateTouchMode();
}

}  // namespace

void OptionsPopup::BindOptions() {
  SetTitle(Localize::Get(E_Localize::MenuSetting));
  BindVolumes();
  BindProfiles();
  BindDash();
  BindTouchMove();
  BindSwitch(_autoMove, &OptionSaveData::DisableAutoMove, true);
  BindSwitch(_damageHide, &OptionSaveData::HideDamage);
  BindSwitch(_damageFlash, &OptionSaveData::HideDamageFlash);
}

Task<> OptionsPopup::RunAsync() {
  co_await AddBottomCloseButtonAsync();
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  OptionSaveData::Instance()->Save();
  co_await HideAsync();
}

void OptionsPopup::BindSwitch(const Handle<Toggle>& toggle, bool OptionSaveData::* option, bool isNegated) {
  ButtonClickEventHelper::SetClickSound(toggle);
  // `!=` flips the value when `isNegated` is set: `DisableAutoMove` false gives false != true, so
  // the switch is on. Turning it off gives false != true again, and the option becomes true.
  toggle->Set(*OptionSaveData::Instance().*option != isNegated, false);
  toggle->OnChange().Subscribe(this, [=](bool on) { *OptionSaveData::Instance().*option = on != isNegated; });
}

void OptionsPopup::BindVolumes() {
  auto bind = [this](Slider& slider, float OptionSaveData::* option, void (SoundManager::*apply)(float)) {
    // Copies the field and the function, so it can outlive this call as the slider's handler. It
    // also runs once at the end of the binding, with the value that the slider has made of the
    // stored one.
    auto set = [=](float volume) {
      *OptionSaveData::Instance().*option = volume;
      (*App::Sound().*apply)(volume);
    };
    slider.SetValue(*OptionSaveData::Instance().*option, false);
    slider.OnChange().Subscribe(this, set);
    set(slider.Value());
  };
  bind(*_sliderBGM, &OptionSaveData::MusicVolume, &SoundManager::SetBgmVolume);
  bind(*_sliderSE, &OptionSaveData::SeVolume, &SoundManager::SetSeVolume);
}

void OptionsPopup::BindProfiles() {
  ShowProfile();
  for (size_t i = 0; i < offeredProfiles.size(); ++i) {
    ButtonClickEventHelper::SetClickSound(_performanceToggles[i]);
    _performanceToggles[i]->OnChange().Subscribe(this, [this, i](bool on) {
      if (on) ChooseProfile(offeredProfiles[i]);
    });
    // When the stored profile is none of the three, no button is on and nothing is applied here.
    if (_performanceToggles[i]->IsOn()) PerformanceController::UpdatePerformance(offeredProfiles[i]);
  }
}

void OptionsPopup::ChooseProfile(PerformanceType profile) {
  PerformanceController::UpdatePerformance(profile);
  OptionSaveData::Instance()->PerformanceTypeIndex = int32_t(profile);
  // Kept in step with the index: true for the battery profile, and false again for any other.
  OptionSaveData::Instance()->IsBatterSaveMode = profile == PerformanceType::BatterySave;
  ShowProfile();
}

void OptionsPopup::ShowProfile() {
  const auto chosen = PerformanceType(OptionSaveData::Instance()->PerformanceTypeIndex);
  for (size_t i = 0; i < offeredProfiles.size(); ++i) _performanceToggles[i]->Set(offeredProfiles[i] == chosen, false);
  if (_batterySave) _batterySave->Set(chosen == PerformanceType::BatterySave, false);
}

void OptionsPopup::BindDash() {
  for (size_t i = 0; i < offeredDashes.size(); ++i) {
    const auto kind = int32_t(offeredDashes[i]);
    ButtonClickEventHelper::SetClickSound(_dashToggles[i]);
    _dashToggles[i]->Set(OptionSaveData::Instance()->DashTypeIndex == kind, false);
    _dashToggles[i]->OnChange().Subscribe(this, [kind](bool on) {
      if (on) OptionSaveData::Instance()->DashTypeIndex = kind;
    });
  }
}

void OptionsPopup::BindTouchMove() {
  if (App::Firebase()->Remote()->GlobalInt()->DisableTouchMove != 0) {
    UIExtension::SetActive(_touchMove, false);
    // `exchange` gives the old value, so steering is renewed only where touch movement was on
    // until now.
    if (std::exchange(OptionSaveData::Instance()->TouchMove, false)) SteerInTheChosenWay();
  }
  BindSwitch(_touchMove, &OptionSaveData::TouchMove);
  // Subscribed after `BindSwitch`, whose handler stores the option, so that steering is renewed
  // with the new value.
  _touchMove->OnChange().Subscribe(this, [](bool) { SteerInTheChosenWay(); });
}

Task<> SettingIngamePopup::ShowAsync() {
  BindOptions();
  return RunAsync();
}
