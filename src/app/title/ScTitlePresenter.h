#pragma once
#include "app/scene/ScenePresenterBase.h"
#include "app/title/TitleAccount.h"
#include "app/title/TitleChecks.h"
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/animation/AnimationReceiver.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "ui/settings/account/ServerButton.h"

class ScTitleView;
struct CloudUser;

/// The title: it fetches the remote settings, lets the player sign in and choose a server, logs in and opens the
/// download. Whatever fails on that way is told, and leaves the player with buttons to try again.
class ScTitlePresenter : public ScenePresenterBase {
  Handle<ScTitleView> _view;
  Handle<Button> _touchButton, _guest, _gameCenter, _google, _setting;
  Handle<ServerButton> _serverButton;
  Handle<Node> _serverNew;
  Handle<CanvasGroup> _buttonRoot;
  Maybe<Text> _txtGuest;
  Handle<Text> _userid, _txtTap, _txtGameCenter, _txtGoogle;
  Handle<AnimationClipPlayer> _animation;
  FIELDS(_view, _touchButton, _guest, _gameCenter, _google, _setting, _serverButton, _serverNew, _buttonRoot, _txtGuest,
         _userid, _txtTap, _txtGameCenter, _txtGoogle, _animation)

public:
  Task<> InitializeAsync() override;
  Task<> FinishOpenAsync() override;
  bool IsStartAnimation() const { return _isStartAnimation; }

private:
  void Awake() override;
  void Start() override;
  void Update() override;

  Task<> StartUpAsync();
  void OfferStart();
  void OfferSignIn();
  /// Runs a step of the way in while no button can start another, and tells the player where it fails.
  Task<> AttemptAsync(std::function<Task<>()> step);
  Task<> SignInAsGuestAsync();
  Task<> SaveWithLogin(Task<Ref<CloudUser>> signingIn);
  Task<> StartByTouchAsync();
  Task<> LoginAsync();
  void SetButtonEnable(bool enable);
  void UpdateServerButton();

  Ref<TitleChecks> _checks = New<TitleChecks>();
  Ref<TitleAccount> _account = New<TitleAccount>();
  bool _isStartAnimation = false, _hasEntered = false;
  int32_t _screenshotIndex = 0;
};

/// The versions in the title's corner.
class ScTitleView : public Component {
  Handle<Text> _textVersion, _textResourceVersion;
  FIELDS(_textVersion, _textResourceVersion)

public:
  void Initialize(const std::string& versionText, uint32_t resource, uint32_t master);
};

/// Plays the sounds of the title's animation, once that has really begun.
class ScTitleAnimationEvent : public Component, public AnimationReceiver {
  Handle<ScTitlePresenter> _presenter;
  FIELDS(_presenter)
  CLIP_METHODS(OnAnimationEventSe)

  void OnAnimationEventSe(std::string sound);
};
