#include "ui/main/side/UserInfoView.h"

#include "base/screen/UIExtension.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"

void UserInfoView::Awake() {
  ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this, [this] { _subject.Send(); });
  _characterIconView->OnClick().Subscribe(this, [this] { _subject.Send(); });
}

Task<> UserInfoView::InitializeAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> hero) {
  _dispose.Dispose();
  auto showLevel = [this](int32_t level) { _level->SetText(Format("Lv.{0}", level)); };
  auto showName = [this, user = Handle(user)](auto...) { UIExtension::SetWithAutoFont(_nick, user->NickName()); };
  auto showExp = [this, user = Handle(user)](auto...) { _slider->SetValue(user->GetLevelInfo().Rate); };
  auto showHero = [this, hero = Handle(hero)] { return ShowHeroAsync(Ref(hero.get())); };
  showLevel(user->Level());
  showName();
  showExp();
  co_await showHero();

  _dispose.Add(user->OnLevelUp().Subscribe(this, showLevel));
  _dispose.Add(user->OnChangeUserName().Subscribe(this, showName));
  _dispose.Add(user->OnUpdateExp().Subscribe(this, showExp));
  _dispose.Add(hero->OnChangeHero().Subscribe(this, showHero));
  _dispose.Add(hero->OnGrowLevelUp().Subscribe(
      this, [this](int32_t, int32_t growLevel) { _characterIconView->UpdateGrowLevel(growLevel); }));
}

Task<> UserInfoView::ShowHeroAsync(Ref<UserCharacterModel> hero) {
  co_await _characterIconView->InitiailzeAsync(hero);
  _characterIconView->HideLevel();
}
