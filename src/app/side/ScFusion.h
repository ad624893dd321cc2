#pragma once
#include <vector>

#include "app/scene/ScenePresenterBase.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "ui/kit/icons/EquipIconView.h"

class ScFusionListViewItem;
class UserEquipModel;

/// A main piece and the materials that are chosen for it.
class ScFusionModel : public Object {
public:
  using Pieces = List<Ref<UserEquipModel>>;
  static constexpr int32_t MAX_MATERIAL = 2;

  explicit ScFusionModel(const Pieces& equips) : _equips(equips.Copy()) {}
  const Pieces& Equips() const { return _equips; }
  void UpdateEquips(const Pieces& equips) { _equips = equips.Copy(); }

  const Ref<UserEquipModel>& Target() const { return _target; }
  /// Null changes nothing.
  void SetMainEquip(Ref<UserEquipModel> equip);
  /// False without a main piece, or with all materials chosen.
  bool SetMaterial(Ref<UserEquipModel> equip);
  void UnSetMaterial(const UserEquipModel& equip);
  void Clear();
  /// The main piece first; none without it.
  Pieces GetSelectedEquips() const;
  bool CanFusion() const { return _target && _materials.Count() >= MAX_MATERIAL; }
  Observable<Pieces>& OnChangeSelectEquip() { return _subjectSelect; }

private:
  Pieces _equips, _materials;
  Ref<UserEquipModel> _target;
  Subject<Pieces> _subjectSelect;
};

class ScFusionUseCase : public Object {
public:
  Ref<ScFusionModel> GetModel(Ref<UserEquipModel> main) const;
};

struct ScFusionListViewData {
  Ref<UserEquipModel> Data;
  bool IsEquiped = false, IsSelected = false;
};

struct ScFusionListViewContext : Object {
  Subject<Handle<ScFusionListViewItem>> SubjectClick;
};

class ScFusionListViewItem : public ListItemViewAnimation<ScFusionListViewData, ScFusionListViewContext> {
  ScFusionListViewData _entry;
  Handle<EquipIconView> _equipView;
  Handle<Node> _equiped, _selected;
  FIELDS(_equipView, _equiped, _selected)

public:
  void OnCreated(const ScFusionListViewData& data, int32_t index) override;
  void UpdateData(const ScFusionListViewData& data) override;
  void Refresh();
  const ScFusionListViewData& Entry() const { return _entry; }
};

class ScFusionListView : public VerticalListView<ScFusionListViewItem> {
public:
  /// It has ended when it returns.
  Task<> InitializeAsync(ScFusionModel::Pieces equips, List<uint32_t> equipedList, List<uint32_t> selected);
  void UpdateView(const List<uint32_t>& selected);
  Observable<Handle<ScFusionListViewItem>>& OnClick() { return _shared->SubjectClick; }

private:
  Ref<ScFusionListViewContext> _shared = New<ScFusionListViewContext>();
};

class ScFusionView : public Component {
public:
  /// Lists those pieces first of which there are most. `main` may be null.
  Task<> InitializeAsync(Ref<UserEquipModel> main, ScFusionModel::Pieces equips, List<uint32_t> equipedList);
  /// With a main piece the list narrows to what may be its material.
  Task<> UpdateFusionEquips(ScFusionModel::Pieces selected);
  bool IsMainMaterialViewEmpty() const { return _mainEquipView->IsEmpty(); }
  Observable<Handle<ScFusionListViewItem>>& OnClick() { return _listView->OnClick(); }

private:
  /// Answers their uids.
  List<uint32_t> ShowInSlots(const ScFusionModel::Pieces& selected);

  List<uint32_t> _equipedList;
  ScFusionModel::Pieces _sorted;
  Handle<ScFusionListView> _listView;
  Handle<EquipIconView> _mainEquipView;
  std::vector<Handle<EquipIconView>> _materialViews;
  FIELDS(_listView, _mainEquipView, _materialViews)
};

/// The scene in which two materials are chosen for a main piece. It only chooses: pieces are fused in
/// `EquipFusionPanel`.
class ScFusionPresenter : public ScenePresenterBase {
public:
  using ScenePresenterBase::InitializeAsync;
  /// `main` may be null.
  Task<> InitializeAsync(Ref<UserEquipModel> main);

private:
  void AnswerTap(const ScFusionListViewData& row);

  Ref<ScFusionModel> _model;
  Handle<ScFusionView> _view;
  Handle<Button> _fusionButton;
  FIELDS(_view, _fusionButton)
};
