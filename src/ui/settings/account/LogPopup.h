#pragma once
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/LogEntities.h"
#include "engine/ui/widgets/Button.h"
#include "framework/popup/PopupBase.h"
#include "ui/settings/account/ScAdminLogListView.h"

/// The operators' viewer for one player's log; its prompts are Korean, as the entries are. Filters always work on the
/// entries that it was opened with, also while those of the cloud show. The server decides whose it may read there.
class LogPopup : public PopupBase {
public:
  using Logs = List<Ref<LogEntityBase>>;

  /// `position` is the entry to mark; -1 for none.
  Task<> ShowAsync(std::string uid, Logs logs, int32_t position);
  /// Where nothing matches, it says so and the list stays.
  Task<> Filter(E_LogEvent e, Logs logs);
  bool UseBasePopupFrame() const override { return false; }

private:
  void BindFilters();
  Task<> ShowAll(int32_t position);
  Task<> ChooseFilterAsync();
  Task<> RepeatFilterAsync();
  Task<> OpenEntryAsync(Ref<LogEntityBase> log);
  Task<> ShowCloudLogsAsync(std::string uid, int32_t position);

  Logs _logs;
  bool _isFilterMode = false;

  Handle<ScAdminLogListView> _listView;
  Handle<Button> _btn_close, _btnFilterItem, _btnFilterGachaSkill, _btnFilterGacha, _btnFilterRuby, _btnFilterAll,
      _btnFilterBest, _btnFilterPopup, _btnClearLog;
  FIELDS(_listView, _btn_close, _btnFilterItem, _btnFilterGachaSkill, _btnFilterGacha, _btnFilterRuby, _btnFilterAll,
         _btnFilterBest, _btnFilterPopup, _btnClearLog)
};
