/*
 * Provides the templates for a list whose cells can be marked as picked, and makes two lists of
 * them. InitializeAsync wraps each thing in a SelectListData, which carries the mark, so a cell
 * can be given another entry and draw it rightly. All cells of a list share one SelectListContext,
 * through which their taps reach whoever subscribed to the list. Marking adds to what is marked,
 * so a caller who wants a single choice has to call ClearSelect first.
 */
#pragma once
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/icons/SkillIconView.h"

class DataEquip;
class DataMainSkill;
class SelectEquipListViewItem;
class SelectSkillListViewItem;
class UserEquipModel;

// Two lists from which the player picks one: of pieces, and of main skills. The choice is kept in their entries.

template <class Cell>
struct SelectListContext : Object {
  // Skill cells send only clicks, so the hold subject of a skill list stays silent.
  Subject<Handle<Cell>> SubjectClick, SubjectHold;
};

template <class Thing>
struct SelectListData : Object {
  explicit SelectListData(Ref<Thing> data) : Data(std::move(data)) {}
  Ref<Thing> Data;
  bool IsSelected = false;
};

using SelectEquipListViewContext = SelectListContext<SelectEquipListViewItem>;
using SelectEquipListViewData = SelectListData<DataEquip>;
using SelectSkillListViewContext = SelectListContext<SelectSkillListViewItem>;
using SelectSkillListViewData = SelectListData<DataMainSkill>;

template <class Cell, class Thing>
class SelectListItem : public ListItemViewAnimation<Ref<SelectListData<Thing>>, SelectListContext<Cell>> {
public:
  void UpdateData(const Ref<SelectListData<Thing>>& data) override {
    // Set before UpdateView, since the cells' overrides read the piece or skill through Entry().
    _entry = data;
    UpdateView();
    _selected->SetActive(data->IsSelected);
  }
  const Ref<SelectListData<Thing>>& Entry() const { return _entry; }
  /// Draws the icon again.
  virtual void UpdateView() = 0;

  // One assignment sets the entry and the node, so that the mark survives the next UpdateData.
  virtual void Select() { _selected->SetActive(_entry->IsSelected = true); }
  void UnSelect() { _selected->SetActive(_entry->IsSelected = false); }
  // Reads the node and not the entry: a mark set on the entry alone shows here only after a
  // redraw.
  bool IsSelected() const { return _selected->IsSelfActive(); }

protected:
  Handle<Node> _selected;

private:
  Ref<SelectListData<Thing>> _entry;
};

class SelectEquipListViewItem : public SelectListItem<SelectEquipListViewItem, DataEquip> {
  Handle<EquipIconView> _equipView;
  // _selected belongs to the template base, which has no FIELDS of its own, so each cell class
  // lists it.
  FIELDS(_equipView, _selected)

public:
  void OnCreated(const Ref<SelectEquipListViewData>& data, int32_t index) override;
  void UpdateView() override;
  void Select() override;
};

class SelectSkillListViewItem : public SelectListItem<SelectSkillListViewItem, DataMainSkill> {
  Handle<SkillIconView> _skillView;
  FIELDS(_skillView, _selected)

public:
  void OnCreated(const Ref<SelectSkillListViewData>& data, int32_t index) override;
  void UpdateView() override;
};

template <class Cell, class Thing>
class SelectListView : public VerticalListView<Cell> {
public:
  using Entry = Ref<SelectListData<Thing>>;

  /// It has ended when it returns.
  Task<> InitializeAsync(List<Ref<Thing>> things) {
    // The context is handed over at the first call only; later calls just replace the list, and
    // subscribers to OnClick stay connected to the same subjects.
    if (!std::exchange(_isInitialized, true)) this->Initialize(_shared);
    // The entries are new each time, so no mark outlasts a second call.
    this->SetList(things.Select([](auto& thing) { return New<SelectListData<Thing>>(thing); }));
    co_return;
  }
  bool IsInitialized() const { return _isInitialized; }
  Observable<Handle<Cell>>& OnClick() { return _shared->SubjectClick; }
  Observable<Handle<Cell>>& OnHold() { return _shared->SubjectHold; }

  /// Null is passed over.
  Entry Select(Entry entry) {
    if (!entry) return nullptr;
    entry->IsSelected = true;
    this->UpdateViews();
    return entry;
  }
  void ClearSelect() {
    // Clears the entries, not just the cells in view, so that no old mark returns on scrolling.
    for (auto& entry : this->DataList()) entry->IsSelected = false;
    this->UpdateViews();
  }

private:
  Ref<SelectListContext<Cell>> _shared = New<SelectListContext<Cell>>();
  bool _isInitialized = false;
};

/// Its piece is `SelectEquipList`.
class SelectEquipListView : public SelectListView<SelectEquipListViewItem, DataEquip> {
public:
  using SelectListView::Select;
  // By uid; null where it isn't listed.
  Entry Select(const Ref<UserEquipModel>& equip);
  Entry Select(const Ref<DataEquip>& equip);
  void Select(const List<Ref<UserEquipModel>>& equips);

private:
  // Null where no entry has the uid; the Select overloads rely on that.
  Entry EntryOf(uint32_t uid) const;
};

class SelectSkillListView : public SelectListView<SelectSkillListViewItem, DataMainSkill> {
public:
  /// By id; null where it isn't listed.
  Entry Select(const Ref<DataMainSkill>& skill);
};
