#pragma once
#include "app/scene/ScenePresenterBase.h"
#include "app/side/ScItem.h"
#include "engine/scene/Component.h"
#include "framework/ui/TabButtonController.h"
#include "master/define/EquipEnums.h"
#include "ui/equipment/EquipListView.h"

class UserCharacterModel;
class UserEquipModel;
class UserItemModel;

/// The pieces on offer, and whose slot they are for, if anybody's.
class ScEquipListModel : public Object {
public:
  explicit ScEquipListModel(const List<Ref<UserEquipModel>>& equips) : _equips(equips.Copy()) {}
  const List<Ref<UserEquipModel>>& Equips() const { return _equips; }
  /// False without a hero, and where it doesn't fit the slot.
  bool ChangeEquip(Ref<UserEquipModel> equip) const;

  Ref<UserCharacterModel> CurrentCharacter;
  Ref<UserEquipModel> CurrentEquip;
  E_EquipSlot CurrentSlot = E_EquipSlot::Weapon;

private:
  List<Ref<UserEquipModel>> _equips;
};

class ScEquipListUseCase : public Object {
public:
  Ref<ScEquipListModel> GetModel() const;
  Ref<ScEquipListModel> GetModel(const Ref<UserCharacterModel>& hero, E_EquipSlot slot) const;
};

class ScEquipListView : public Component {
  Handle<EquipListView> _equipListView;
  Handle<ScItemListView> _itemListView;
  Handle<TabButtonController> _tab;
  FIELDS(_equipListView, _itemListView, _tab)

public:
  // Each shows its list in place of the other.
  Task<> InitializeAsync(List<Ref<UserEquipModel>> equips);
  Task<> InitializeAsync(List<Ref<UserItemModel>> items);
  Observable<Handle<EquipListViewItem>>& OnClickEquip() { return _equipListView->OnClick(); }
  Observable<Ref<UserItemModel>>& OnClickItem() { return _itemListView->OnClickItem(); }
  TabButtonController& Tab() const { return *_tab; }
};

/// The scene of the player's pieces, with the items on a second tab.
class ScEquipListPresenter : public ScenePresenterBase {
public:
  Task<> InitializeAsync() override;
  /// All pieces, to be looked at.
  Task<> InitializeEquipListAsync();
  /// Those that fit a slot. A tap on one that nobody wears puts it on and leaves the scene.
  Task<> InitializeEquipListAsync(Ref<UserCharacterModel> hero, E_EquipSlot slot);

private:
  void InitializeListView(const List<Ref<UserEquipModel>>& equips);
  void Wear(const ScEquipListModel& model, const Ref<UserEquipModel>& piece);

  Subscription _taps;
  Handle<ScEquipListView> _view;
  FIELDS(_view)
};
