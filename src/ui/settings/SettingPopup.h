#pragma once
#include "engine/core/Asset.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/paint/Sprite.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "engine/ui/widgets/Toggle.h"
#include "ui/settings/OptionsPopup.h"
#include "ui/settings/SettingActions.h"

class UserDataModel;

/// The settings of the title and the main screen: who plays, all options, and the buttons of `SettingActions`.
class SettingPopup : public OptionsPopup {
public:
  /// At the title there may be no player. Ends when the window has closed, and perhaps has set out for the title.
  Task<> ShowAsync(Ref<UserDataModel> userDataModel, bool isTitle);

private:
  void ShowAccount(const Ref<UserDataModel>& user);
  void BindOwnOptions();
  void BindActions(const Ref<SettingActions>& actions);

  Handle<ScrollView> _scroll;
  Handle<Text> _uid, _txtNick, _txtlink;
  Handle<Toggle> _autoSkillWaitBuff, _sleep, _raidNotify;
  Handle<Button> _copyUid, _save, _coupon, _changeNick, _changeLanguage, _link, _cacheClear, _restart, _dataReset;
  Asset<Sprite> _googleSprite;
  FIELDS(_scroll, _uid, _txtNick, _txtlink, _autoSkillWaitBuff, _sleep, _raidNotify, _copyUid, _save, _coupon,
         _changeNick, _changeLanguage, _link, _cacheClear, _restart, _dataReset, _googleSprite)
};
