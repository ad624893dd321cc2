/*
 * Lets the player choose materials for a main piece. A tap on a row goes through the list's shared
 * context to the presenter, whose AnswerTap changes the model. The model sends the whole selection
 * after a change, and the view answers by filling its slots and listing the pieces again. The
 * selection's order matters throughout: the main piece comes first, then the materials.
 */
#include "app/side/ScFusion.h"

#include <map>

#include "app/scene/SceneHeaderUseCase.h"
#include "base/App.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "framework/scene/SceneManager.h"
#include "master/PopupExtension.h"

namespace {
void RefuseFusion(std::string key) { PopupExtension::ShowOk(App::Popup(), std::move(key)).Forget(); }
}  // namespace

void ScFusionModel::SetMainEquip(Ref<UserEquipModel> equip) {
  if (!equip) return;
  _target = equip;
  _subjectSelect.Send({equip});
}

bool ScFusionModel::SetMaterial(Ref<UserEquipModel> equip) {
  if (!_target || _materials.Count() >= MAX_MATERIAL) return false;
  _materials.Add(std::move(equip));
  _subjectSelect.Send(GetSelectedEquips());
  return true;
}

void ScFusionModel::UnSetMaterial(const UserEquipModel& equip) {
  _materials.RemoveIf([&](auto& material) { return material->Uid() == equip.Uid(); });
  _subjectSelect.Send(GetSelectedEquips());
}

// Both are emptied before the send, so the listener gets an empty selection, for which the view
// lists all pieces again.
void ScFusionModel::Clear() {
  _materials.Clear();
  _target = nullptr;
  _subjectSelect.Send(GetSelectedEquips());
}

ScFusionModel::Pieces ScFusionModel::GetSelectedEquips() const {
  // Materials are not reported without a main piece, as the first entry is taken for the main one.
  if (!_target) return {};
  Pieces selected{_target};
  selected.AddRange(_materials);
  return selected;
}

Ref<ScFusionModel> ScFusionUseCase::GetModel(Ref<UserEquipModel> main) const {
  auto model = New<ScFusionModel>(New<UserEquipUseCase>()->GetAll());
  // Nobody can have subscribed to the new model yet, so the view gets its main piece through
  // InitializeAsync instead.
  model->SetMainEquip(std::move(main));
  return model;
}

void ScFusionListViewItem::OnCreated(const ScFusionListViewData& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  // Sends the row itself rather than its data, so the listener reads the entry that the row holds
  // at the time of the tap.
  _equipView->OnClick().Subscribe(this, [this] { Context()->SubjectClick.Send(this); });
}

void ScFusionListViewItem::UpdateData(const ScFusionListViewData& data) {
  _entry = data;
  Refresh();
}

void ScFusionListViewItem::Refresh() {
  _equipView->Initialize(_entry.Data->DataEquip(), true, _entry.Data->IsLock());
  _equiped->SetActive(_entry.IsEquiped);
  _selected->SetActive(_entry.IsSelected);
}

Task<> ScFusionListView::InitializeAsync(ScFusionModel::Pieces equips, List<uint32_t> equipedList,
                                         List<uint32_t> selected) {
  // The context is set on the first call only; later calls just replace the rows.
  if (!Context()) Initialize(_shared);
  SetList(equips.Select([&](auto& equip) {
    return ScFusionListViewData{equip, equipedList.Contains(equip->Uid()), selected.Contains(equip->Uid())};
  }));
  co_return;
}

void ScFusionListView::UpdateView(const List<uint32_t>& selected) {
  // Changes the marks in place and leaves the rows and their order alone.
  for (ScFusionListViewData& row : DataList()) row.IsSelected = selected.Contains(row.Data->Uid());
  UpdateViews();
}

Task<> ScFusionView::InitializeAsync(Ref<UserEquipModel> main, ScFusionModel::Pieces equips,
                                     List<uint32_t> equipedList) {
  _equipedList = equipedList;
  std::map<int32_t, int32_t> copies;
  for (auto& equip : equips) ++copies[equip->EquipId()];
  _sorted = equips.Copy();
  // The key is the negated number of copies, then ~uid, which falls as the uid rises. With uids 1,
  // 4 and 9 of one id and uid 12 of another, the order is 9, 4, 1, 12.
  _sorted.SortBy([&](const Ref<UserEquipModel>& equip) { return std::pair(-copies[equip->EquipId()], ~equip->Uid()); });
  return _listView->InitializeAsync(_sorted, equipedList,
                                    ShowInSlots(main ? ScFusionModel::Pieces{main} : ScFusionModel::Pieces()));
}

List<uint32_t> ScFusionView::ShowInSlots(const ScFusionModel::Pieces& selected) {
  // Slot 0 is the main piece and slot i the material view i - 1, hence the <=. With a main piece
  // and one material, slots 0 and 1 are filled and the rest emptied.
  for (size_t i = 0; i <= _materialViews.size(); ++i) {
    EquipIconView& slot = i == 0 ? *_mainEquipView : *_materialViews[i - 1];
    i < selected.size() ? slot.Initialize(selected[i]->DataEquip()) : slot.SetEmpty();
  }
  return selected.Select([](auto& equip) { return equip->Uid(); });
}

Task<> ScFusionView::UpdateFusionEquips(ScFusionModel::Pieces selected) {
  const auto uids = ShowInSlots(selected);
  // Filters _sorted rather than the listed rows, so pieces return when the selection shrinks.
  // Chosen pieces pass before the other tests: they must stay listed to be tapped off again, even
  // a main piece that is worn.
  const auto kept = _sorted.Where([&](auto& equip) {
    if (selected.empty() || uids.Contains(equip->Uid())) return true;
    return equip->IsFusionable() && equip->EquipId() == selected.First()->EquipId() &&
           !_equipedList.Contains(equip->Uid());
  });
  return _listView->InitializeAsync(kept, _equipedList, uids);
}

Task<> ScFusionPresenter::InitializeAsync(Ref<UserEquipModel> main) {
  _model = New<ScFusionUseCase>()->GetModel(main);
  co_await _view->InitializeAsync(main, _model->Equips(), New<UserCharacterUseCase>()->GetEquipedList());
  co_await InitializeSceneHeaderView(New<SceneHeaderUseCase>()->GetModel(*this));

  // Going back takes two steps while a main piece is shown: the first clears the selection, the
  // next leaves the scene.
  OnBack().Subscribe(
      this, [this] { _view->IsMainMaterialViewEmpty() ? SceneManager::BackAsync().Forget() : _model->Clear(); });
  _model->OnChangeSelectEquip().Subscribe(
      this, [this](ScFusionModel::Pieces selected) { return _view->UpdateFusionEquips(selected); });
  _view->OnClick().Subscribe(this, [this](Handle<ScFusionListViewItem> cell) { AnswerTap(cell->Entry()); });
  _fusionButton->OnClick().Subscribe(this, [this] {
    if (!_model->CanFusion()) RefuseFusion("융합조건이 맞지 않습니다");
  });
}

void ScFusionPresenter::AnswerTap(const ScFusionListViewData& row) {
  // The row is the cell's own entry, which the list may overwrite once the model sends a change;
  // this reference keeps the piece.
  const Ref<UserEquipModel> piece = row.Data;
  if (!_model->Target()) return;
  // Tested before IsEquiped, so that a worn main piece can be tapped off instead of being refused
  // as a material.
  if (piece->Uid() == _model->Target()->Uid()) return _model->Clear();
  if (row.IsEquiped) return RefuseFusion("장착중인 장비는 소재로 사용할 수 없습니다");
  if (row.IsSelected) return _model->UnSetMaterial(*piece);
  if (!_model->SetMaterial(piece)) RefuseFusion("같은 장비만. 같은 등급, 같은 각성");
}
