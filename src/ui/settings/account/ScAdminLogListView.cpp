/*
 * Lists log entries and reports which one was pressed. `InitializeAsync` turns entries into rows,
 * the items draw them, and a press travels through the subject in the shared context to whoever
 * listens to the list's `OnClick`.
 */
#include "ui/settings/account/ScAdminLogListView.h"

#include "base/screen/UIExtension.h"
#include "engine/core/Waits.h"
#include "framework/ui/ButtonClickEventHelper.h"

void ScAdminLogListViewItem::OnCreated(const Data& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  if (!_button) return;
  // Reads `_data` at the press, so an item that has been given another row since sends the entry
  // it shows now.
  ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this,
                                                          [this] { Context()->SubjectClick.Send(Ref(_data.Data)); });
}

void ScAdminLogListViewItem::UpdateData(const Data& data) {
  _data = data;
  _mark->SetActive(data.Selected);
  UIExtension::Set(_time, data.Data->GetTime());
  UIExtension::Set(_desc, data.Data->GetHeader());
}

Task<> ScAdminLogListView::InitializeAsync(List<Ref<LogEntityBase>> logs, int32_t index) {
  if (!Context()) Initialize();
  List<ScAdminLogListData> rows;
  // The count before adding is the new row's own index; with -1 no row is marked.
  for (auto& log : logs) rows.Add({log, rows.Count() == index});
  SetList(rows);
  if (index < 0) co_return;
  co_await DelayMs(100, Clock::Real);
  // The list may have been destroyed during the wait.
  if (!IsDestroyed()) ScrollTo(index);
}
