#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/recovery/RecoveryTimerView.h"

class UserDataModel;
class UserRecoveryModel;
class UserTeamModel;

/// What the header of a side scene shows.
class SceneHeaderViewModel : public Object {
public:
  SceneHeaderViewModel(Ref<UserDataModel> user, Ref<UserRecoveryModel> recovery, Ref<UserTeamModel> team);
  ~SceneHeaderViewModel() override;

  Observable<Ref<UserTeamModel>>& OnChangeTeam() { return _subjectChangeTeam; }
  void ChangeTeam(Ref<UserTeamModel> team);

  const Ref<UserDataModel> User;
  const Ref<UserRecoveryModel> Recovery;
  const Ref<UserTeamModel> Team;

private:
  Subject<Ref<UserTeamModel>> _subjectChangeTeam;
};

/// The header of the side scenes: currencies, rank, energy, and the team's two heroes, each a way to its scene. Its
/// piece is `SceneHeader`.
class SceneHeaderView : public Component {
public:
  Task<> InitializeAsync(Ref<SceneHeaderViewModel> model);
  void UpdateTeam(Ref<UserTeamModel> team);
  Task<> ActivateUserInfoPanel(Ref<SceneHeaderViewModel> model);

private:
  Ref<UserTeamModel> _currentTeam;
  Subscriptions _dispose;

  Handle<FillAmountRecoveryTimerView> _recoveryView;
  Handle<Text> _coinText, _gemText, _levelText, _userNameText;
  Handle<Image> _mainCharacterIcon, _subCharacterIcon;
  Handle<Button> _mainButton, _subButton, _recoveryChargeButton;
  Handle<Node> _userInfoRoot;
  FIELDS(_recoveryView, _coinText, _gemText, _levelText, _userNameText, _mainCharacterIcon, _subCharacterIcon,
         _mainButton, _subButton, _recoveryChargeButton, _userInfoRoot)
};
