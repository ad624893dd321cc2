/*
 * Shows a user's currencies, name, rank, energy and team. InitializeAsync writes the present
 * values and gathers its subscriptions in _dispose, which a second call empties first, so that no
 * handler is left from the former model. A team passed to ChangeTeam travels through the model's
 * subject to UpdateTeam, which replaces the one that the icons and the hero buttons use.
 */
#include "ui/main/side/SceneHeaderView.h"

#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/team/UserTeamModel.h"
#include "engine/core/Format.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/main/IScreenMoves.h"
#include "ui/mission/RecoveryPopups.h"

namespace {
void ShowTeamMember(const Handle<Image>& icon, const Ref<UserCharacterModel>& hero) {
  // A slot of the team may be empty: a null hero hides the icon here, and VisitTeamMember ignores
  // the click.
  hero ? UIExtension::LoadIcon(icon, hero->DataCharacter()) : icon->GetNode().SetActive(false);
}

void VisitTeamMember(const Ref<UserCharacterModel>& hero) {
  if (hero) IScreenMoves::Current().ToCharacter(hero->Uid()).Forget();
}
}  // namespace

SceneHeaderViewModel::SceneHeaderViewModel(Ref<UserDataModel> user, Ref<UserRecoveryModel> recovery,
                                           Ref<UserTeamModel> team)
    : User(std::move(user)), Recovery(std::move(recovery)), Team(std::move(team)) {}

// Defined here because the header only declares the user, recovery and team classes, while this
// file includes them in full.
SceneHeaderViewModel::~SceneHeaderViewModel() = default;

// Only tells the listeners. Team is const and stays the one from construction, so a header that is
// initialized from this model later starts with that.
void SceneHeaderViewModel::ChangeTeam(Ref<UserTeamModel> team) { _subjectChangeTeam.Send(std::move(team)); }

Task<> SceneHeaderView::InitializeAsync(Ref<SceneHeaderViewModel> model) {
  _dispose.Dispose();
  UserDataModel& user = *model->User;
  auto follow = [this](const Handle<Text>& text, auto now, auto& changes) {
    // Written by hand, so the text is right before the first change arrives.
    UIExtension::Set(text, now);
    _dispose.Add(changes.Subscribe(this, [text](auto value) { UIExtension::Set(text, value); }));
  };
  follow(_coinText, user.Coin(), user.OnUpdateCoin());
  follow(_gemText, user.Gem(), user.OnUpdateGem());
  follow(_userNameText, user.NickName(), user.OnChangeUserName());
  _levelText->SetText(Format("RANK {0}", user.Level()));
  _recoveryView->Initialize(model->Recovery);
  _userInfoRoot->SetActive(false);

  UpdateTeam(model->Team);
  _dispose.Add(model->OnChangeTeam().Subscribe(this, [this](Ref<UserTeamModel> team) { UpdateTeam(team); }));
  // The team is read at the click, not when subscribing, so after a change of team the button
  // leads to the new hero.
  _dispose.Add(_mainButton->OnClick().Subscribe(this, [this] { VisitTeamMember(_currentTeam->Main()); }));
  _dispose.Add(_subButton->OnClick().Subscribe(this, [this] { VisitTeamMember(_currentTeam->Sub()); }));
  _dispose.Add(
      _recoveryChargeButton->OnClick().Subscribe(this, [model] { OpenWindow<RecoveryChargePopup>(model).Forget(); }));
  co_return;
}

void SceneHeaderView::UpdateTeam(Ref<UserTeamModel> team) {
  _currentTeam = std::move(team);
  ShowTeamMember(_mainCharacterIcon, _currentTeam->Main());
  ShowTeamMember(_subCharacterIcon, _currentTeam->Sub());
}

Task<> SceneHeaderView::ActivateUserInfoPanel(Ref<SceneHeaderViewModel>) {
  _userInfoRoot->SetActive(true);
  co_return;
}
