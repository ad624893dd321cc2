#pragma once
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Toggle.h"
#include "framework/popup/PopupBase.h"

/// The options that both windows of settings offer. Each takes effect at once; they are saved when the window closes.
class OptionsPopup : public PopupBase {
protected:
  void BindOptions();
  /// Shows the window until the player closes it.
  Task<> RunAsync();
  /// With `isNegated` the switch is on while the option is false.
  void BindSwitch(const Handle<Toggle>& toggle, bool OptionSaveData::* option, bool isNegated = false);
  /// Stores and applies it.
  void ChooseProfile(PerformanceType profile);

  Maybe<Toggle> _batterySave;

private:
  void BindVolumes();
  void BindProfiles();
  void BindDash();
  void BindTouchMove();
  void ShowProfile();

  Handle<Slider> _sliderBGM, _sliderSE;
  std::vector<Handle<Toggle>> _performanceToggles, _dashToggles;
  Handle<Toggle> _touchMove, _autoMove, _damageHide, _damageFlash;
  FIELDS(_batterySave, _sliderBGM, _sliderSE, _performanceToggles, _dashToggles, _touchMove, _autoMove, _damageHide,
         _damageFlash)
};

/// The short settings of a halted battle.
class SettingIngamePopup : public OptionsPopup {
public:
  Task<> ShowAsync() override;
};
