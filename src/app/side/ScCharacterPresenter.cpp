/*
 * Shows one hero, found by uid, in two scenes. The first hands the hero's model to its view and
 * answers taps on equipment slots; the second plays the evolution view and waits for a touch to go
 * back.
 */
#include "app/side/ScCharacterPresenter.h"

#include "app/scene/SceneHeaderUseCase.h"
#include "app/scene/SceneMove.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "framework/scene/SceneManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/equipment/EquipDetailPopup.h"

Task<> ScCharacterPresenter::InitializeAsync(uint32_t characterUid) {
  _hero = New<UserCharacterUseCase>()->GetModel(characterUid);
  auto header = New<SceneHeaderUseCase>()->GetModel(*this);
  _user = header->User;
  co_await InitializeSceneHeaderView(header);
  co_await _view->InitializeAsync(_hero, _user);

  _view->OnClickUserEquip().Subscribe(
      this, [this](E_EquipSlot slot, const Ref<UserEquipModel>& equip) { return OpenSlotAsync(slot, !equip); });
  OnBack().Subscribe(this, [] { return SceneManager::BackAsync(); });
}

// An empty slot leaves for the equipment list; a filled one opens the popup, and the slot is drawn
// again after that has been awaited.
Task<> ScCharacterPresenter::OpenSlotAsync(E_EquipSlot slot, bool isEmpty) {
  if (isEmpty) co_return SceneMove::ToEquipList(_hero, slot);
  co_await New<EquipDetailPopupUseCase>()->ShowPopupAsync(_hero, slot);
  co_await _view->RefreshEquips(_hero, slot);
}

Task<> ScCharacterEvolutionAnimationPresenter::InitializeAsync(uint32_t uid) {
  return _view->InitializeAsync(New<UserCharacterUseCase>()->GetModel(uid)->DataCharacter());
}

Task<> ScCharacterEvolutionAnimationPresenter::FinishOpenAsync() {
  // The touch is listened for after the base has finished opening, so an earlier one doesn't lead
  // back.
  co_await ScenePresenterBase::FinishOpenAsync();
  ButtonClickEventHelper::OnClickEvent(_touchButton).Subscribe(this, [this] {
    // Keeps a second touch from asking to go back again.
    _touchButton->SetInteractable(false);
    return SceneManager::BackAsync();
  });
}
