#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/list/AnimatedListItem.h"
#include "framework/list/ListViewBase.h"
#include "framework/popup/PopupBase.h"
#include "ui/kit/icons/SkillIconView.h"

class DataMainSkill;

struct SelectSkillListViewData : Object {
  explicit SelectSkillListViewData(Ref<DataMainSkill> data) : Data(std::move(data)) {}
  Ref<DataMainSkill> Data;
  bool IsSelected = false;
};

struct SelectSkillListViewContext : Object {
  Subject<Ref<SelectSkillListViewData>> SubjectClick;
};

class SelectSkillListViewItem : public ListItemViewAnimation<Ref<SelectSkillListViewData>, SelectSkillListViewContext> {
public:
  void OnCreated(const Data& data, int32_t index) override;
  void UpdateData(const Data& data) override;

private:
  Data _data;
  Handle<SkillIconView> _skillView;
  Handle<Node> _selected;
  FIELDS(_skillView, _selected)
};

/// Skills to pick from. The mark belongs to the entry, not to its cell, so it survives scrolling.
class SelectSkillListView : public VerticalListView<SelectSkillListViewItem> {
public:
  Task<> InitializeAsync(List<Ref<DataMainSkill>> skills);
  Observable<Ref<SelectSkillListViewData>>& OnClick() { return Context()->SubjectClick; }
  /// Takes the mark from all others.
  void Select(const Ref<SelectSkillListViewData>& entry);
};

/// Lets the player take one of several skills, after a look at them and a question.
class SelectSkillListPopup : public PopupBase {
public:
  /// The caller grants the answer. It is null where the window was closed.
  Task<Ref<DataMainSkill>> ShowAsync(List<Ref<DataMainSkill>> skills, std::string title, std::string tip);

private:
  void Choose(const Ref<SelectSkillListViewData>& entry);
  Task<> AskAsync();

  Ref<DataMainSkill> _selected;
  Subject<> _subjectConfirmed;

  Handle<Text> _title, _desc;
  Handle<SelectSkillListView> _listview;
  Handle<Button> _close, _info, _confirm;
  FIELDS(_title, _desc, _listview, _close, _info, _confirm)
};
