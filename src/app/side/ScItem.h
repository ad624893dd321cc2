#pragma once
#include "app/scene/ScenePresenterBase.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/ui/TabButtonController.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/icons/ItemIconView.h"

class UserEquipModel;
class UserEquipUseCase;
class UserItemModel;

/// What the player held when the scene opened.
class ScItemModel : public Object {
public:
  enum class ViewType : int32_t { All, Equip, Item };
  using EquipList = List<Ref<UserEquipModel>>;
  using ItemList = List<Ref<UserItemModel>>;

  ScItemModel(const EquipList& equips, const ItemList& items) : _equips(equips.Copy()), _items(items.Copy()) {}
  const EquipList& Equips() const { return _equips; }
  const ItemList& Items() const { return _items; }
  /// Sends what that tab lists; nothing for an unknown one.
  void SetViewType(ViewType type);
  Observable<EquipList, ItemList>& OnUpdateView() { return _subjectUpdateView; }

private:
  EquipList _equips;
  ItemList _items;
  Subject<EquipList, ItemList> _subjectUpdateView;
};

class ScItemUseCase : public Object {
public:
  Ref<ScItemModel> GetModel() const;
};

/// Either an item or a piece.
struct ItemViewData {
  Ref<UserItemModel> ItemData;
  Ref<UserEquipModel> EquipData;
  bool IsEquiped = false;
};

struct ScItemListViewContext : Object {
  Subject<Ref<UserEquipModel>> SubjectClickEquip;
  Subject<Ref<UserItemModel>> SubjectClickItem;
};

class ScItemListViewItem : public ListItemViewAnimation<ItemViewData, ScItemListViewContext> {
  ItemViewData _entry;
  Handle<ItemIconView> _itemView;
  Handle<EquipIconView> _equipView;
  Handle<Node> _equiped;
  FIELDS(_itemView, _equipView, _equiped)

public:
  void OnCreated(const ItemViewData& data, int32_t index) override;
  void UpdateData(const ItemViewData& data) override;
};

/// Pieces, then items, in a grid. Its piece is `BelongingsList`.
class ScItemListView : public VerticalListView<ScItemListViewItem> {
public:
  /// It has ended when it returns.
  Task<> InitializeAsync(ScItemModel::EquipList equips, ScItemModel::ItemList items, List<uint32_t> equipedList);
  /// It takes the place of the listed piece of its uid.
  void UpdateView(const Ref<UserEquipModel>& equip);
  Observable<Ref<UserEquipModel>>& OnClickEquip() { return _shared->SubjectClickEquip; }
  Observable<Ref<UserItemModel>>& OnClickItem() { return _shared->SubjectClickItem; }

private:
  Ref<ScItemListViewContext> _shared = New<ScItemListViewContext>();
};

class ScItemView : public Component {
  Handle<ScItemListView> _listView;
  Handle<Button> _fusionButton;
  Handle<Node> _fusionNewMarker;
  Handle<TabButtonController> _tab;
  FIELDS(_listView, _fusionButton, _fusionNewMarker, _tab)

public:
  ScItemListView& ListView() const { return *_listView; }
  TabButtonController& Tab() const { return *_tab; }
  Observable<>& OnClickFusion() { return _fusionButton->OnClick(); }
  void ShowFusionNewMarker(bool shows) { _fusionNewMarker->SetActive(shows); }
};

/// The scene of all that the player holds. It has no way back.
class ScItemPresenter : public ScenePresenterBase {
public:
  Task<> InitializeAsync() override;
  /// Whether some piece has two more of its id that nobody wears.
  static bool IsFusionAvailable(UserEquipUseCase& equips, const List<uint32_t>& equipedList);

private:
  Task<> ShowEquipAsync(Ref<UserEquipModel> equip);

  Ref<ScItemModel> _model;
  Handle<ScItemView> _view;
  FIELDS(_view)
};
