/*
 * Runs one offer from deal to pick. A derived panel calls `Open`, then `Deal`, which starts the
 * reveal, and waits in `WaitForPickAsync`; new cards come from another `Deal` on the open panel.
 * `Mark` and `Confirm` answer the taps, and the confirm subject wakes the waiting task. The flags
 * behind `IsBusy` and the deal number keep these overlapping steps apart.
 */
#include "ui/ability/AbilityOfferPanel.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "ui/kit/UIExtensionIcons.h"

void AbilityCard::Fill(Ref<DataCharacterAbility> shown, Ref<UserEquipSkill> drawn) {
  _displayData = std::move(shown);
  _originalData = std::move(drawn);
  _canvasGroup->SetAlpha(0);
  UIExtension::LoadIcon(_icon, _displayData);
  UIExtension::Set(_name, _displayData->Name());
  Focus(false);
}

void AbilityOfferPanel::Awake() {
  ButtonClickEventHelper::OnClickEvent(_confirm, "se_select").Subscribe(this, [this] { Confirm(); });
}

void AbilityOfferPanel::Open() {
  _canvasRoot->SetAlpha(0);
  GetNode().SetActive(true);
  GetNode().SetAsLastSibling();
  BackKey::Swallow(&GetNode());  // the offer has to be answered
  _showPanel = _isPaying = _isPicked = false;
}

void AbilityOfferPanel::Deal(const Drawn& drawn) {
  for (auto& card : std::exchange(_caches, {})) card->GetNode().Destroy();
  for (auto& skill : drawn) _caches.push_back(MakeCard(skill));
  _confirm->SetInteractable(false);

  // Only the first deal after `Open` fades the panel in. A later one finds the flag set and just
  // swaps the cards.
  if (!std::exchange(_showPanel, true)) {
    FadeTo(_canvasRoot, 1, 0.1f).On(Clock::Real);
    _animation->SetNormalizedTime(0);
    Tween(this, 0.2f, [this](float time) { _animation->SetNormalizedTime(time); }).On(Clock::Real);
  }
  RevealAsync().Forget();
}

Task<> AbilityOfferPanel::RevealAsync() {
  const Handle<AbilityOfferPanel> self = this;
  const int32_t deal = ++_dealNumber;
  _isRevealing = true;
  ShowRerolls();
  // A copy, since a new `Deal` may empty `_caches` while this loop waits. With three cards the
  // reveal takes 3 × 250 + 500 = 1250 ms, but each card can be marked as soon as its turn has
  // come.
  for (Handle<AbilityCard> card : std::vector(_caches)) {
    card->OnClick().Subscribe(this, [this, card] { Mark(card); });
    card->PlayAsync().Forget();
    co_await DelayMs(250, Clock::Real);
    // The panel may be gone or dealt anew after the wait. The handle is tested before the member
    // is read, and an outdated reveal leaves the flags alone.
    if (!self || deal != _dealNumber) co_return;
  }
  co_await DelayMs(500, Clock::Real);
  if (!self || deal != _dealNumber) co_return;
  _isRevealing = false;
  OnRevealed();
  ShowRerolls();
}

void AbilityOfferPanel::SetPaying(bool isPaying) {
  _isPaying = isPaying;
  ShowRerolls();
}

void AbilityOfferPanel::Mark(Handle<AbilityCard> card) {
  if (_isPicked) return;
  for (auto& other : _caches) other->Focus(other == card);
  _currentSelect = card;
  OnMarked(*card);
  _confirm->SetInteractable(true);
}

void AbilityOfferPanel::Confirm() {
  // The flag is set last, so a tap without a marked card or during payment doesn't use up the
  // pick. A second tap finds it set.
  if (!_currentSelect || _isPaying || std::exchange(_isPicked, true)) return;
  _confirm->SetInteractable(false);
  App::Firebase()->Event()->SelectRandomAbility(_currentSelect->DisplayData());
  _subjectConfirmed.Send();
}

Task<Ref<UserCharacterRandomAbility>> AbilityOfferPanel::WaitForPickAsync() {
  co_await _subjectConfirmed.First();
  auto pick = New<UserCharacterRandomAbility>();
  pick->Ability = _currentSelect->OriginalData();
  pick->List = List<int32_t>();
  // The record keeps all cards of the offer, not just the picked one. The group is left to
  // `ShowOneRandomOffer`.
  for (auto& card : _caches) pick->List.Add(card->OriginalData()->SkillId);
  co_await HideAsync();
  co_return pick;
}

Task<> AbilityOfferPanel::HideAsync() {
  // Ends a reveal that is still under way, as a pick can come before the last card has turned up.
  ++_dealNumber;
  co_await FadeTo(_canvasRoot, 0, 0.2f).On(Clock::Real);
  GetNode().SetActive(false);
  _showPanel = false;
}
