/*
 * Declares the lobby's menu, its hero views and the presenter that joins them. The views hand out
 * click events and switch their markers, but decide nothing: what a click leads to is up to
 * whoever subscribes.
 */
#pragma once
#include <vector>

#include "app/scene/ScenePresenterBase.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "ui/main/side/SceneHeaderView.h"

class UserCharacterModel;

class ScLobbyMenuView : public Component {
  Handle<Button> _worldButton, _missionButton, _coopButton;
  Handle<Node> _missionNewMarker;
  FIELDS(_worldButton, _missionButton, _coopButton, _missionNewMarker)

public:
  Observable<>& OnClickWorld() { return _worldButton->OnClick(); }
  Observable<>& OnClickMission() { return _missionButton->OnClick(); }
  Observable<>& OnClickCoop() { return _coopButton->OnClick(); }
  void ShowMissionNewMarker(bool shows) { _missionNewMarker->SetActive(shows); }
};

class ScLobbyCharacterView : public Component {
  Handle<Button> _infoButton;
  Handle<Image> _characterImage;
  Handle<Node> _newMarker;
  FIELDS(_infoButton, _characterImage, _newMarker)

public:
  Task<> InitializeAsync(Ref<UserCharacterModel> hero);
  Observable<>& OnClickInfo() { return _infoButton->OnClick(); }
  void ShowNewMarker(bool shows) { _newMarker->SetActive(shows); }
};

/// A hub that shows the team, and leads into the battle.
class ScLobbyPresenter : public ScenePresenterBase {
  Handle<ScLobbyMenuView> _mainMenuView;
  // The order is a rule: InitializeAsync gives the main hero to index 0 and the sub hero to index
  // 1, whatever the views are called in the scene.
  std::vector<Handle<ScLobbyCharacterView>> _characterViews;  // main, sub
  Handle<SceneHeaderView> _header;
  FIELDS(_mainMenuView, _characterViews, _header)

public:
  // Static, as it needs nothing of the lobby: the click handler captures no presenter.
  static Task<> StartBattleAsync();
  Task<> InitializeAsync() override;
};
