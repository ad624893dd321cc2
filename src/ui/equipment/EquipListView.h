#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "ui/equipment/EquipListViewData.h"
#include "ui/kit/icons/EquipIconView.h"

class DataEquip;
class EquipListViewItem;
class GearTrial;
class UserEquipModel;
struct NewFlagSaveData;

/// What a piece is worn for, below its cell. It hides where there is none. Its piece is `EquipStat`.
class EquipStatLine : public Component {
  Handle<Image> _statusIcon;
  Handle<Text> _status;
  FIELDS(_statusIcon, _status)

public:
  /// Null for no piece.
  void Show(const Ref<DataEquip>& piece);
  /// By how many percent the hero would be stronger, or weaker, in its place.
  void ShowGain(int32_t percent);
};

struct EquipListViewContext : Object {
  Ref<NewFlagSaveData> NewFlag;
  Ref<GearTrial> Trial;
  Subject<Handle<EquipListViewItem>> SubjectClick, SubjectHold;
};

/// A cell of the list. Scrolling gives it other entries: whoever remembers a choice keeps the `Entry`, never the cell.
class EquipListViewItem : public ListItemViewAnimation<Ref<EquipListViewData>, EquipListViewContext> {
public:
  void OnCreated(const Ref<EquipListViewData>& data, int32_t index) override;
  void UpdateData(const Ref<EquipListViewData>& data) override;
  const Ref<EquipListViewData>& Entry() const { return _entry; }
  /// After its piece has changed.
  void UpdateView();

  // Selecting and checking take the "new" mark off the cell, not off the record.
  void Select();
  void UnSelect();
  void Check();
  void UnCheck();
  bool IsSelected() const { return _selected->IsSelfActive(); }
  bool IsChecked() const { return _checked && _checked->IsSelfActive(); }

private:
  void ShowNew(bool isNew);

  Ref<EquipListViewData> _entry;
  Handle<EquipIconView> _equipView;
  Handle<EquipStatLine> _statusRoot;
  Handle<Node> _isNew, _selected, _worn, _isGain;
  Maybe<Node> _checked;
  bool _tellsHold = false;  // otherwise a long press is a tap
  FIELDS(_equipView, _statusRoot, _isNew, _selected, _worn, _isGain, _checked, _tellsHold)
};

/// The player's pieces or runes in a grid. It tells of touches; their meaning is its owner's. Its piece is `EquipList`.
class EquipListView : public VerticalListView<EquipListViewItem> {
public:
  /// It has ended when it returns. The record of the first call stays.
  Task<> InitializeAsync(List<Ref<UserEquipModel>> equips, Ref<NewFlagSaveData> newFlag);
  /// Who has scrolled stays there.
  void Show(const EquipListViewData::Entries& entries, const Ref<NewFlagSaveData>& newFlag);
  bool IsInitialized() const { return bool(_shared->NewFlag); }
  /// From the next `Show` or `UpdateViews` on it marks the pieces that this finds to be a gain. Null marks none.
  void MarkGains(const Ref<GearTrial>& trial) { _shared->Trial = trial; }

  /// Null where it isn't listed.
  Ref<EquipListViewData> Select(const Ref<UserEquipModel>& equip);
  void Select(const List<Ref<UserEquipModel>>& equips);
  void ClearSelect();
  /// Null while it has no cell.
  Handle<EquipListViewItem> GetItem(const Ref<UserEquipModel>& equip) const;

  Observable<Handle<EquipListViewItem>>& OnClick() { return _shared->SubjectClick; }
  Observable<Handle<EquipListViewItem>>& OnHold() { return _shared->SubjectHold; }

private:
  Ref<EquipListViewData> EntryOf(const UserEquipModel& equip) const;

  Ref<EquipListViewContext> _shared = New<EquipListViewContext>();
};
