/*
 * Lets the player change between two heroes with two buttons. A press turns the current button
 * off, sends the pressed button's hero to the subscribers of OnClick and starts the swap
 * animation; during that the clip calls OnSwap, which makes the other button current. Whoever
 * drives the cool-down calls CoolTime, and presses are dropped until the animation ends.
 */
#include "ui/main/controls/HeroTagButtonsView.h"

#include "base/motion/WaitForAnimatorTransition.h"
#include "base/screen/UIExtension.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "ui/kit/UIExtensionIcons.h"

Task<> GoHeroTagButton::InitializeAsync(Handle<GoCharacterHero> hero) {
  _playerManager = BattleManager::Instance()->PlayerManager().get();
  _hero = hero;
  _data = hero->DataHero();
  _lock->SetActive(false);
  // A full cool-down: ready at once, unless the hero is dead or in control. It reads the hero and
  // the manager, so both are set above.
  CoolTime(1, 0);
  return UIExtension::LoadIconAsync(_icon, _data);
}

void GoHeroTagButton::CoolTime(float rate, float remainTime) {
  if (_hero->IsDie() || _hero == _playerManager->ControlHero() || _lock->IsSelfActive()) {
    if (!_isDisable) SetDisable();
    return;
  }
  _isDisable = false;
  // With a quarter run, rate 0.25, the image is filled to 0.75 and the button can't be pressed
  // yet.
  _image->SetFillAmount(1 - rate);
  _button->SetInteractable(rate >= 1);
  UIExtension::Set(_text, remainTime > 0 ? std::to_string(ToInt32(remainTime)) : "");
}

void GoHeroTagButton::SetDisable() {
  _isDisable = true;
  UIExtension::Set(_text, "");
  _image->SetFillAmount(1);
  _button->SetInteractable(false);
}

void GoHeroTagButton::SetLocked(bool locked) {
  _lock->SetActive(locked);
  _button->SetInteractable(!locked);
}

Task<> HeroTagButtonsView::InitializeAsync(Handle<GoCharacterHero> main, Handle<GoCharacterHero> sub) {
  _currentButton = _fore;
  co_await BindAsync(_fore, sub);
  co_await BindAsync(_back, main);
}

Task<> HeroTagButtonsView::BindAsync(Handle<GoHeroTagButton> button, Handle<GoCharacterHero> hero) {
  co_await button->InitializeAsync(hero);
  button->OnClick().Subscribe(this, [this, hero] {
    if (_isAnimationPlaying) return;
    // Off before the hero is sent, so subscribers find this button no longer ready.
    _currentButton->SetDisable();
    _subjectButton.Send(hero);
    PlaySwap().Forget();
  });
  hero->OnDie().Subscribe(this, [button](const Handle<GoCharacterBase>&) { button->SetDisable(); });
}

void HeroTagButtonsView::InvokeClick() {
  if (_currentButton->IsReady()) _currentButton->Button()->Click();
}

Task<> HeroTagButtonsView::PlaySwap() {
  _isAnimationPlaying = true;
  _animator->SetTrigger("Swap");
  co_await WaitForAnimatorTransition(_animator);
  _isAnimationPlaying = false;
}

void HeroTagButtonsView::OnSwap() {
  _currentButton = _currentButton == _fore ? _back : _fore;
  _currentButton->GetNode().SetAsLastSibling();
}

void HeroTagButtonsView::Lock() {
  _fore->Lock();
  _back->Lock();
}

void HeroTagButtonsView::Unlock() {
  _fore->Unlock();
  _back->Unlock();
}
