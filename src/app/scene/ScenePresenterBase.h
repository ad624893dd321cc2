#pragma once
#include <string>
#include <vector>
#include "ui/main/CommonUIRootView.h"
#include "ui/main/side/SceneHeaderView.h"

#include "engine/core/Subject.h"
#include "framework/scene/SceneBase.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/widgets/Button.h"

/// What every scene of the game does while it comes and goes. All that it binds is optional.
class ScenePresenterBase : public SceneBase {
public:
  Task<> OpenAsync() override;
  Task<> FinishOpenAsync() override;
  Task<> SceneOutStartAsync() override;
  /// Fills and shows the scene's header, if it has one.
  Task<> InitializeSceneHeaderView(Ref<SceneHeaderViewModel> model);
  /// The scene will go without its animation.
  void SetPassSceneOutAnimation() { _passSceneOutAnimation = true; }
  /// After every few changes of scene or stage, what they have freed goes back to the system.
  static Task<> CountMoveAsync();

  /// Shows the scene's back button and gives it the back key. Without such a button nothing ever comes.
  Observable<>& OnBack();
  Handle<Button> BackButton() const { return _backButton; }
  /// What isn't drawn while an advert plays.
  virtual std::vector<Handle<Canvas>> CanvasesBehindAdverts() const { return {}; }
  FIELDS(_mainCanvas, _enableBgm, _headerView, _commonRootView, _backButton)

protected:
  void Awake() override;
  /// Empty leaves the music as it is.
  virtual std::string Bgm() const { return ""; }

private:
  Maybe<Canvas> _mainCanvas;
  bool _enableBgm = true;
  Maybe<SceneHeaderView> _headerView;
  Maybe<CommonUIRootView> _commonRootView;
  Maybe<Button> _backButton;
  bool _isPlayedOutAnimation = false, _passSceneOutAnimation = false;
  Subject<> _never;
};
