/*
 * Lists the player's equipment, either to look at or to choose from for a hero's slot. The use
 * case builds a model of the pieces, InitializeListView ties them to the tabs, and the presenter
 * then subscribes to taps in one of two ways: open the detail popup, or wear the piece and leave.
 * The subscription is kept in _taps so that it can be ended before the scene is.
 */
#include "app/side/ScEquipList.h"

#include "app/scene/SceneHeaderUseCase.h"
#include "base/App.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "framework/scene/SceneManager.h"
#include "master/PopupExtension.h"
#include "master/define/ConstExtension.h"
#include "master/define/EquipEnums.h"
#include "ui/equipment/EquipDetailPopup.h"

// Without a hero the second half isn't evaluated, so a model from the plain GetModel() answers
// false.
bool ScEquipListModel::ChangeEquip(Ref<UserEquipModel> equip) const {
  return CurrentCharacter && CurrentCharacter->SetEquip(CurrentSlot, std::move(equip));
}

Ref<ScEquipListModel> ScEquipListUseCase::GetModel() const {
  return New<ScEquipListModel>(New<UserEquipUseCase>()->GetAll());
}

Ref<ScEquipListModel> ScEquipListUseCase::GetModel(const Ref<UserCharacterModel>& hero, E_EquipSlot slot) const {
  auto model = New<ScEquipListModel>(New<UserEquipUseCase>()->GetAll(ConstExtension::ConvertEquipType(slot)));
  model->CurrentCharacter = hero;
  model->CurrentSlot = slot;
  // A slot from MaxSlot on has no piece to ask the hero for, and CurrentEquip stays null.
  if (slot < E_EquipSlot::MaxSlot) model->CurrentEquip = hero->GetEquip(slot);
  return model;
}

Task<> ScEquipListView::InitializeAsync(List<Ref<UserEquipModel>> equips) {
  _itemListView->GetNode().SetActive(false);
  _equipListView->GetNode().SetActive(true);
  return _equipListView->InitializeAsync(equips, App::NewFlag());
}

Task<> ScEquipListView::InitializeAsync(List<Ref<UserItemModel>> items) {
  _equipListView->GetNode().SetActive(false);
  _itemListView->GetNode().SetActive(true);
  return _itemListView->InitializeAsync({}, items, {});
}

Task<> ScEquipListPresenter::InitializeAsync() {
  return InitializeSceneHeaderView(New<SceneHeaderUseCase>()->GetModel(*this));
}

void ScEquipListPresenter::InitializeListView(const List<Ref<UserEquipModel>>& equips) {
  // The pieces are captured once, whereas the items are fetched anew whenever their tab is chosen.
  _view->Tab().OnTab().Subscribe(this, [this, equips](int32_t tab) {
    return tab == 0 ? _view->InitializeAsync(equips) : _view->InitializeAsync(New<UserItemUseCase>()->GetAll());
  });
  // Comes after the subscription, since the first list is filled through OnTab and nowhere else
  // here.
  _view->Tab().Toggle(0);
  OnBack().Subscribe(this, [] { return SceneManager::BackAsync(); });
}

Task<> ScEquipListPresenter::InitializeEquipListAsync() {
  InitializeListView(New<ScEquipListUseCase>()->GetModel()->Equips());
  _taps = _view->OnClickEquip().Subscribe([](Handle<EquipListViewItem> cell) {
    return New<EquipDetailPopupUseCase>()->ShowPopupAsync(cell->Entry()->Data());
  });
  co_return;
}

Task<> ScEquipListPresenter::InitializeEquipListAsync(Ref<UserCharacterModel> hero, E_EquipSlot slot) {
  auto model = New<ScEquipListUseCase>()->GetModel(hero, slot);
  InitializeListView(model->Equips());
  _taps = _view->OnClickEquip().Subscribe(
      [this, model](Handle<EquipListViewItem> cell) { Wear(*model, cell->Entry()->Data()); });
  co_return;
}

void ScEquipListPresenter::Wear(const ScEquipListModel& model, const Ref<UserEquipModel>& piece) {
  auto heroes = New<UserCharacterUseCase>();
  // The list covers worn pieces by uid, so a piece has to be free before it can be put on; after a
  // refusal the scene stays open and taps still count.
  if (heroes->GetEquipedList().Contains(piece->Uid()))
    return PopupExtension::ShowOk(App::Popup(), "SYSTEM_ERROR_EQUIP_CHANGE_CASE_1").Forget();
  // Ended before the change, so that another tap while the scene is closing can't put on a second
  // piece.
  _taps.Dispose();
  // The hero is passed to Update only if the slot took the piece; the scene is left in both cases.
  if (model.ChangeEquip(piece)) heroes->Update(model.CurrentCharacter);
  SceneManager::BackAsync().Forget();
}
