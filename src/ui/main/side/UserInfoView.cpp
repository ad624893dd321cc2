/*
 * Fills the corner view from the user once, then keeps it current through the user's events.
 * Presses on the button and on the hero's icon both end in one subject.
 */
#include "ui/main/side/UserInfoView.h"

#include "base/screen/UIExtension.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"

void UserInfoView::Awake() {
  ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this, [this] { _subject.Send(); });
  _characterIconView->OnClick().Subscribe(this, [this] { _subject.Send(); });
}

Task<> UserInfoView::InitializeAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> hero) {
  // Lets go of the user from an earlier call.
  _dispose.Dispose();
  auto showLevel = [this](int32_t level) { _level->SetText(Format("Lv.{0}", level)); };
  // The open parameter list lets one lambda serve the direct call below and the event, whatever
  // that passes.
  auto showName = [this, user = Handle(user)](auto...) { UIExtension::SetWithAutoFont(_nick, user->NickName()); };
  auto showExp = [this, user = Handle(user)](auto...) { _slider->SetValue(user->GetLevelInfo().Rate); };
  showLevel(user->Level());
  showName();
  showExp();
  co_await _characterIconView->FollowAsync(hero);

  _dispose.Add(user->OnLevelUp().Subscribe(this, showLevel));
  _dispose.Add(user->OnChangeUserName().Subscribe(this, showName));
  _dispose.Add(user->OnUpdateExp().Subscribe(this, showExp));
}
