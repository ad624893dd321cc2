#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/equipment/SelectListViews.h"

class DataMainSkill;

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
