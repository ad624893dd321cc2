#pragma once
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/icons/EquipIconView.h"

class UserEquipModel;

struct EquipListPopupData {
  Ref<UserEquipModel> Data;
  bool IsEquiped = false;
};

struct EquipListPopupContext : Object {
  Subject<Ref<UserEquipModel>> SubjectClick;
};

class EquipListPopupListViewItem : public ListItemViewAnimation<EquipListPopupData, EquipListPopupContext> {
  EquipListPopupData _entry;
  Handle<EquipIconView> _equipView;
  Handle<Node> _equiped;
  FIELDS(_equipView, _equiped)

public:
  void OnCreated(const EquipListPopupData& data, int32_t index) override;
  void UpdateData(const EquipListPopupData& data) override;
};

class EquipListPopupListView : public VerticalListView<EquipListPopupListViewItem> {
public:
  /// It has ended when it returns; those who listened before hear no more.
  Task<> InitializeAsync(List<Ref<UserEquipModel>> models, List<uint32_t> equipedList);
  Observable<Ref<UserEquipModel>>& OnClick() { return Context()->SubjectClick; }
};

/// Lets the player pick one of the given pieces that isn't worn. Answers it, or null where the window was closed.
class EquipListPopup : public PopupBase {
  Handle<EquipListPopupListView> _listView;
  FIELDS(_listView)

public:
  Task<Ref<UserEquipModel>> ShowAsync(List<Ref<UserEquipModel>> models, List<uint32_t> equipedList);
};
