/*
 * Runs a choice in two steps: a touch on a cell sets `_selected`, and the confirm button asks
 * before the choice becomes final. The close button ends the wait with -1 and a confirmed question
 * ends it with 1. The selection is handed back for 1 alone, so closing after a touch still answers
 * null.
 */
#include "ui/skill/SelectSkillListPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/data/skill/DataMainSkill.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/skill/SkillDetailPopup.h"

Task<Ref<DataMainSkill>> SelectSkillListPopup::ShowAsync(List<Ref<DataMainSkill>> skills, std::string title,
                                                         std::string tip) {
  UIExtension::Set(_title, title);
  UIExtension::Set(_desc, tip);
  co_await _listview->InitializeAsync(skills);
  // Both buttons work on `_selected`, which is null until Choose has run, so they stay off until
  // then.
  _info->SetInteractable(false);
  _confirm->SetInteractable(false);
  _listview->OnClick().Subscribe(this, [this](Handle<SelectSkillListViewItem> cell) { Choose(cell->Entry()); });
  ButtonClickEventHelper::OnClickEvent(_info).Subscribe(this,
                                                        [this] { return OpenWindow<SkillDetailPopup>(_selected); });
  ButtonClickEventHelper::OnClickEvent(_confirm).Subscribe(this, [this] { return AskAsync(); });

  SetOutsideToucheClose(false);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  AddCloseTask(_subjectConfirmed.First(), 1);
  co_await PopupBase::ShowAsync();
  const bool takes = co_await WaitInputAsync() == 1;
  auto taken = takes ? _selected : nullptr;
  co_await HideAsync();
  co_return taken;
}

void SelectSkillListPopup::Choose(const Ref<SelectSkillListViewData>& entry) {
  _listview->ClearSelect();
  _listview->Select(entry->Data);
  _selected = entry->Data;
  _info->SetInteractable(true);
  _confirm->SetInteractable(true);
}

// A yes goes through `_subjectConfirmed`, the close task that ends ShowAsync. After a no the
// window stays open with its selection, and the player can choose again.
Task<> SelectSkillListPopup::AskAsync() {
  const Handle<SelectSkillListPopup> self = this;
  if (co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::SelectSkillConfirm)) self->_subjectConfirmed.Send();
}
