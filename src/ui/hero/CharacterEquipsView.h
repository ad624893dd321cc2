#pragma once
#include <vector>

#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "master/define/EquipEnums.h"
#include "ui/kit/icons/EquipIconView.h"

class DataEquip;
class UserEquipModel;

/// One slot of equipment. It follows the levels of a piece that is the player's.
class CharacterEquipsViewItem : public Component {
public:
  // Null empties the cell.
  Task<> InitializeAsync(Ref<UserEquipModel> model, bool isNew);
  Task<> InitializeAsync(Ref<DataEquip> equip);
  void SetEmpty();
  void New(bool enable) { _new->SetActive(enable); }

  E_EquipSlot EquipSlot() const { return _equipSlot; }
  const Ref<UserEquipModel>& UserData() const { return _userData; }
  const Ref<DataEquip>& Data() const { return _data; }
  Observable<>& OnClick() { return _iconView->OnClick(); }

private:
  Ref<UserEquipModel> _userData;
  Ref<DataEquip> _data;
  Subscriptions _dispose;

  Handle<EquipIconView> _iconView;
  E_EquipSlot _equipSlot{};
  Handle<Node> _new;
  Maybe<Image> _vacant;  ///< Tells what an empty slot is for.
  FIELDS(_iconView, _equipSlot, _new, _vacant)
};

/// What a hero wears. Whoever changes that fills the view again.
class CharacterEquipsView : public Component {
public:
  /// By slot, with null for an empty one.
  Task<> InitializeAsync(List<Ref<UserEquipModel>> equips);
  /// Of a hero that is only looked at. Each piece goes to the slot of its kind.
  Task<> InitializeAsync(List<Ref<DataEquip>> equips);
  Task<> UpdateAsync(Ref<UserEquipModel> equip);

  // The piece is null for an empty slot.
  Observable<E_EquipSlot, Ref<UserEquipModel>>& OnClickUserEquip() { return _subjectClickUserEquip; }
  Observable<E_EquipSlot, Ref<DataEquip>>& OnClickDataEquip() { return _subjectClickDataEquip; }

private:
  void Reset(bool isPlayers);
  void Click(const CharacterEquipsViewItem& cell);
  void MarkNew(E_EquipSlot slot, bool isNew);

  bool _isPlayers = false, _hearsClicks = false;
  Subscriptions _disposable;
  Subject<E_EquipSlot, Ref<UserEquipModel>> _subjectClickUserEquip;
  Subject<E_EquipSlot, Ref<DataEquip>> _subjectClickDataEquip;

  std::vector<Handle<CharacterEquipsViewItem>> _equipViews;
  FIELDS(_equipViews)
};
