/*
 * Opens the settings window and ties its widgets to one `SettingActions` made for that showing.
 * `ShowAsync` fills in the account, decides which buttons are offered, connects options and
 * actions, and then waits until the window ends. The actions report back through two signals: an
 * account change redraws the account lines, and a close request ends the window. Everything must
 * be bound before the wait begins, and the actions hear of the closing only after it.
 */
#include "ui/settings/SettingPopup.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "base/screen/UIExtension.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/userdata/account/UserDataModel.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "platform/Platform.h"
#include "platform/account/DeviceAccount.h"
#include "platform/device/Device.h"
#include "ui/kit/UIExtensionIcons.h"

namespace {

// Both settings from the config master must agree, and the remote value can still hide the button
// from some version on. With 0 it hides nothing; with 120, version 119 still shows the button and
// 120 no longer does.
bool AreCouponsOffered(const UserDataModel& user) {
  const int32_t hiddenFrom = App::Firebase()->Remote()->GlobalInt()->HideCouponAND;
  return GlobalConfigMaster::GetInt(E_GlobalConfig::CouponGoogle) == 1 &&
         user.BestRecordStageTotal() >= GlobalConfigMaster::GetInt(E_GlobalConfig::ShowCouponStage) &&
         (hiddenFrom < 1 || App::AppVersion() < hiddenFrom);
}

}  // namespace

// `userDataModel` may be null. Then the copy button can't be pressed, which is what keeps its
// handler from reaching through the null reference.
Task<> SettingPopup::ShowAsync(Ref<UserDataModel> userDataModel, bool isTitle) {
  const auto actions = New<SettingActions>(userDataModel);
  ShowAccount(userDataModel);
  actions->OnAccountChange().Subscribe(this, [this, userDataModel] { ShowAccount(userDataModel); });
  _copyUid->SetInteractable(bool(userDataModel));
  ButtonClickEventHelper::OnClickEvent(_copyUid).Subscribe(this, [userDataModel] {
    Device::Copy(userDataModel->OpenId());
    return PopupExtension::ShowOk(App::Popup(), "UidCopied");
  });
  // The test for null has to come before `AreCouponsOffered`, which takes the player by reference
  // and reads the best stage.
  UIExtension::SetActive(_coupon, !isTitle && userDataModel && AreCouponsOffered(*userDataModel));
  UIExtension::SetActive(_dataReset, !isTitle && App::Firebase()->Remote()->IsShowDataReset());
  for (auto& button : {_coupon, _save, _restart}) button->SetInteractable(!isTitle);
  BindOptions();
  BindOwnOptions();
  BindActions(actions);
  UIExtension::FitHeight(*_scroll, 1440);

  // Bound before the window runs, so that an action that asks for the closing, even at the first
  // press, ends the wait below.
  AddCloseTask(actions->OnClose().First(), -1);
  co_await RunAsync();
  // An action on its way to the title holds back until the window has closed, so this call must
  // follow the wait and can't be left out.
  actions->WindowHasClosed();
}

// Runs once at the opening and again after each account change, so it must set every widget anew,
// whatever stood there before.
void SettingPopup::ShowAccount(const Ref<UserDataModel>& user) {
  UIExtension::SetWithAutoFont(_txtNick, user ? user->NickName() : "-");
  UIExtension::Set(_uid, user ? user->OpenId() : "-");
  const bool isLinked = App::Firebase()->Auth()->IsPlatformLink();
  UIExtension::SetActive(_link, user && App::Platform().DeviceAccount->OpensElsewhere());
  UIExtension::Set(_txtlink, user && isLinked ? E_Localize::GooglePlayLink : E_Localize::LinkAccount);
  // A linked account keeps its button as a label that says so, but it can't be pressed again.
  _link->SetInteractable(!isLinked);
}

void SettingPopup::BindOwnOptions() {
  BindSwitch(_autoSkillWaitBuff, &OptionSaveData::AutoSkillWaitBuff);
  BindSwitch(_sleep, &OptionSaveData::IsIgnoreSleep, true);
  BindSwitch(_raidNotify, &OptionSaveData::IsNotifyRaidCreate);
  ButtonClickEventHelper::SetClickSound(_batterySave);
  // One switch sets two things in opposite directions: on picks the battery profile and turns the
  // glow off, off picks the default profile and turns the glow on.
  _batterySave->OnChange().Subscribe(this, [this](bool saves) {
    ChooseProfile(saves ? PerformanceType::BatterySave : PerformanceType::Default);
    PerformanceController::SetGlow(!saves);
  });
}

void SettingPopup::BindActions(const Ref<SettingActions>& actions) {
  auto bind = [&](const Handle<Button>& button, Task<> (SettingActions::*action)()) {
    // Copies the reference to the actions into each handler, so they live as long as the
    // subscription, even after `ShowAsync` has returned.
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, [=] { return (*actions.*action)(); });
  };
  bind(_save, &SettingActions::SaveAsync);
  bind(_coupon, &SettingActions::RedeemCouponAsync);
  bind(_changeNick, &SettingActions::ChangeNickAsync);
  bind(_changeLanguage, &SettingActions::ChangeLanguageAsync);
  bind(_cacheClear, &SettingActions::ClearCacheAsync);
  bind(_restart, &SettingActions::RestartAsync);
  bind(_dataReset, &SettingActions::ResetDataAsync);
  // Bound apart from the others because `LinkAsync` takes an argument, which `bind` can't pass.
  // The sprite is read at the press.
  ButtonClickEventHelper::OnClickEvent(_link).Subscribe(this,
                                                        [this, actions] { return actions->LinkAsync(_googleSprite); });
}
