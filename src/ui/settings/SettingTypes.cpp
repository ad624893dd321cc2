/*
 * Makes the settings' windows, lists and items known to the shared type registry, and connects the
 * two buttons of the battle screen that open settings. The side button leads to the full window
 * with the account, the pause view to the smaller one for use in a battle.
 */
#include "ui/settings/SettingTypes.h"

#include "engine/core/TypeRegistry.h"
#include "ui/kit/OpenWindow.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/BattlePauseView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/settings/LanguageSelectPopup.h"
#include "ui/settings/OptionListPopups.h"
#include "ui/settings/OptionsPopup.h"
#include "ui/settings/SettingPopup.h"
#include "ui/settings/account/CouponPopup.h"
#include "ui/settings/account/LogPopup.h"
#include "ui/settings/account/ScAdminLogListView.h"
#include "ui/settings/account/ServerButton.h"
#include "ui/settings/account/ServerSelectPopup.h"
#include "ui/settings/account/TermOfServicePopup.h"
#include "ui/settings/account/UserNameChangePopup.h"

void RegisterSettingTypes() {
  auto& types = TypeRegistry::Shared();
  // A new window, list or item of the settings needs its entry in one of these calls.
  types.Add<SettingPopup, SettingIngamePopup, CouponPopup, LanguageSelectPopup, LanguageSelectPopupItem>();
  types.Add<GraphicsListPopup, ResolutionListPopup, OptionListView, OptionListViewItem>();
  types.Add<LogPopup, ScAdminLogListView, ScAdminLogListViewItem, ScAdminUserStatusItem>();
  types.Add<UserNameChangePopup, TermOfServicePopup, ServerButton, ServerSelectPopup, ServerSelectPopupItem>();
}

void WireSettings(BattleUI& ui) {
  // The player is asked for at the press, not at the wiring; `false` says that this isn't the
  // title, so saving and restarting can be pressed.
  ui.Side("settings").Wire([&ui] { return OpenWindow<SettingPopup>(ui.User(), false); });
  ui.Pause()->WireSetting().Subscribe(&ui, [] { return OpenWindow<SettingIngamePopup>(); });
}
