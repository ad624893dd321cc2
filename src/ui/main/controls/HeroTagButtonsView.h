#pragma once
#include "engine/animation/AnimationReceiver.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"

class DataCharacterHero;
class GoCharacterHero;
class PlayerManager;

/// Calls a hero in, once its cool-down has run.
class GoHeroTagButton : public Component {
public:
  Task<> InitializeAsync(Handle<GoCharacterHero> hero);
  /// `rate` of the cool-down has run. A hero that is dead, in control or locked gets the disabled look instead.
  void CoolTime(float rate, float remainTime);
  void SetDisable();
  /// The look changes with the next `CoolTime`.
  void SetEnable() { _isDisable = false; }
  void Lock() { SetLocked(true); }
  void Unlock() { SetLocked(false); }
  bool IsReady() const { return _button->IsInteractable() && !_lock->IsSelfActive(); }

  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }
  const Handle<::Button>& Button() const { return _button; }
  const Ref<DataCharacterHero>& Data() const { return _data; }
  const Handle<GoCharacterHero>& Hero() const { return _hero; }

private:
  void SetLocked(bool locked);

  Ref<DataCharacterHero> _data;
  Handle<GoCharacterHero> _hero;
  Handle<PlayerManager> _playerManager;
  bool _isDisable = false;

  Handle<Image> _image, _icon;
  Handle<::Button> _button;
  Handle<Text> _text;
  Handle<Node> _lock;
  FIELDS(_image, _icon, _button, _text, _lock)
};

/// Two heroes' buttons that change places when the front one is pressed. What that does on the field, and how long
/// they cool down, is up to whoever drives them. Its prefab is UI/HeroTagButtons.
class HeroTagButtonsView : public Component, public AnimationReceiver {
public:
  Task<> InitializeAsync(Handle<GoCharacterHero> main, Handle<GoCharacterHero> sub);
  Observable<Handle<GoCharacterHero>>& OnClick() { return _subjectButton; }
  const Handle<GoHeroTagButton>& CurrentButton() const { return _currentButton; }
  void InvokeClick();
  Task<> ForceSwap() { return PlaySwap(); }
  /// The clip calls it at its turning point.
  void OnSwap();
  void Lock();
  void Unlock();

private:
  Task<> BindAsync(Handle<GoHeroTagButton> button, Handle<GoCharacterHero> hero);
  Task<> PlaySwap();

  Handle<GoHeroTagButton> _currentButton;
  bool _isAnimationPlaying = false;
  Subject<Handle<GoCharacterHero>> _subjectButton;

  Handle<GoHeroTagButton> _fore, _back;
  Handle<Animator> _animator;
  FIELDS(_fore, _back, _animator)
  CLIP_METHODS(OnSwap)
};
