/*
 * Shows a player's log, narrows it by filters and opens single entries. `ShowAsync` keeps the
 * given entries in `_logs`, and the filters pick from these and hand the result to the list view,
 * so `_logs` itself stays whole. `_isFilterMode` tells whether a filter was applied last, and
 * decides whether a confirmed entry leads back to the full list or into a filter. Entries from the
 * cloud go straight to the list and touch neither of the two.
 */
#include "ui/settings/account/LogPopup.h"

#include "base/App.h"
#include "domain/cloud/report/DB_LogUseCase.h"
#include "domain/userdata/log/RepositoryLogStore.h"
#include "engine/core/Log.h"
#include "engine/core/Utf16.h"
#include "engine/data/Preferences.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "platform/PlatformError.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/DescPopup.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"
#include "ui/skill/DamageMeterPopup.h"

namespace {

// Holds the position in the list of `E_LogEvent` members, not the event's value. Inserting a
// member before it makes a stored choice point to another event.
constexpr const char* latestFilterKey = "AdmonFilterLatest";
// So `Ex[11]` is the first key, `Ex[12]` its damage, `Ex[13]` the next key.
constexpr size_t firstDamageExtra = 11;  // of a best stage; keys and damages follow in turn

using LogTest = std::function<bool(const Ref<LogEntityBase>&)>;

// The kind is tested first, since `Ev` holds a shop item type only in entries of a draw; elsewhere
// the same number means something else.
LogTest IsDrawOf(std::vector<E_ShopItemType> packs) {
  return [packs](auto& log) {
    return log->DataType() == E_LogDataType::Gacha && std::ranges::count(packs, E_ShopItemType(log->Ev)) > 0;
  };
}

LogTest HasEvent(E_LogEvent event) {
  return [event](auto& log) { return log->Ev == int32_t(event); };
}

Task<> ShowLoggedDamageAsync(Ref<LogEntityBase> log) {
  auto* record = dynamic_cast<LogEntityBaseEx*>(log.get());
  if (!record || !record->Ex || record->Ex.size() <= firstDamageExtra) co_return;
  DamageMeterPopup::Damages damages;
  // Steps by pairs and drops a last key that has no damage: of 14 extras only 11 and 12 are read,
  // of 15 also 13 and 14.
  for (size_t i = firstDamageExtra; i + 1 < record->Ex.size(); i += 2)
    damages.emplace_back(int32_t(record->Ex[i]), record->Ex[i + 1]);
  auto meter = co_await App::Popup()->CreateAsync<DamageMeterPopup>();
  co_await meter->ShowDebugAsync(damages, log->GetMessage());
}

}  // namespace

Task<> LogPopup::ShowAsync(std::string uid, Logs logs, int32_t position) {
  _logs = logs;
  SetOutsideToucheClose(false);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close, "se_close").First(), -1);
  // The list is filled before the window appears.
  co_await ShowAll(position);
  BindFilters();
  // Despite the button's name nothing is cleared: it loads the player's entries from the cloud
  // into the list.
  ButtonClickEventHelper::OnClickEvent(_btnClearLog).Subscribe(this, [=, this] {
    return ShowCloudLogsAsync(uid, position);
  });
  _listView->OnClick().Subscribe(this, [this](const Ref<LogEntityBase>& log) { return OpenEntryAsync(log); });
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

void LogPopup::BindFilters() {
  auto bind = [this](const Handle<Button>& button, LogTest test) {
    // The test runs at the press, over all of `_logs`, so filters replace one another and don't
    // add up.
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, [this, test] {
      _isFilterMode = true;
      return _listView->InitializeAsync(_logs.Where(test), -1);
    });
  };
  using Pack = E_ShopItemType;
  bind(_btnFilterGacha, IsDrawOf({Pack::EquipPack, Pack::PayEquipPack}));
  bind(_btnFilterGachaSkill, IsDrawOf({Pack::SkillPack, Pack::PickupSkillPack, Pack::PaySkillPack}));
  bind(_btnFilterRuby, HasEvent(E_LogEvent::UseEquipRubyUpgrade));
  bind(_btnFilterBest, HasEvent(E_LogEvent::BestStageStatus));
  ButtonClickEventHelper::OnClickEvent(_btnFilterAll).Subscribe(this, [this] { return ShowAll(-1); });
  ButtonClickEventHelper::OnClickEvent(_btnFilterPopup).Subscribe(this, [this] { return ChooseFilterAsync(); });
  ButtonClickEventHelper::OnClickEvent(_btnFilterItem).Subscribe(this, [this] { return RepeatFilterAsync(); });
}

Task<> LogPopup::ShowAll(int32_t position) {
  _isFilterMode = false;
  return _listView->InitializeAsync(_logs, position);
}

Task<> LogPopup::ChooseFilterAsync() {
  List<std::string> names;
  for (auto& event : MembersOf(E_LogEvent{}).All()) names.Add(Localize::Get("Log" + event.Name));
  const int32_t index = co_await OpenWindow<SelectButtonListPopup>(std::string("Select"), names, -1);
  // A closed window gives a negative index and leaves the stored choice as it was.
  if (index < 0) co_return;
  SaveDataManager::Store().SetInt(latestFilterKey, index);
  co_await RepeatFilterAsync();
}

Task<> LogPopup::RepeatFilterAsync() {
  const auto& events = MembersOf(E_LogEvent{}).All();
  const int32_t index = SaveDataManager::Store().GetInt(latestFilterKey, -1);
  // Catches both the case that nothing was chosen yet, which reads as -1, and a stored position
  // past the end of the present events.
  if (index < 0 || size_t(index) >= events.size())
    return PopupExtension::ShowOkText(App::Popup(), "필터를 먼저 선택하세요.");
  return Filter(E_LogEvent(events[size_t(index)].Value), _logs);
}

// Fusion and Gacha are matched by the entry's kind alone. Every other event needs an equal `Ev`
// and a simple or item entry, because `Ev` is no event in each kind.
Task<> LogPopup::Filter(E_LogEvent e, Logs logs) {
  const bool isWholeKind = e == E_LogEvent::Fusion || e == E_LogEvent::Gacha;
  auto matches = logs.Where([&](auto& log) {
    const E_LogDataType kind = log->DataType();
    if (isWholeKind) return kind == (e == E_LogEvent::Fusion ? E_LogDataType::Fusion : E_LogDataType::Gacha);
    return (kind == E_LogDataType::Simple || kind == E_LogDataType::Item) && log->Ev == int32_t(e);
  });
  // For the two whole kinds an empty result is shown as an empty list. Otherwise the message opens
  // without being waited for, and list and mode stay as they are.
  if (matches.empty() && !isWholeKind)
    co_return PopupExtension::ShowOkText(App::Popup(), "필터 대상이 없습니다").Forget();
  _isFilterMode = true;
  co_await _listView->InitializeAsync(matches, -1);
}

// A press shows the entry and then asks whether to change the view. Yes leads from a filtered list
// to the entry's place among all, and from the full list to a filter by its event. An entry
// without a message does nothing.
Task<> LogPopup::OpenEntryAsync(Ref<LogEntityBase> log) {
  std::string question = log->GetMessage();
  if (question.empty()) co_return;
  if (log->Ev == int32_t(E_LogEvent::BestStageStatus)) {
    co_await ShowLoggedDamageAsync(log);
  } else if (Utf16::Length(question) > 200 || std::ranges::count(question, '\n') >= 11) {
    co_await OpenWindow<DescPopup>(Localize::Get(E_Localize::SYSTEM_POPUP_TITLE_DEFAULT), question, 900);
    question = _isFilterMode ? "필터해제하고 로그 위치 이동히겠습니까?" : "필터하시겠습니까?";
  }
  if (!co_await PopupExtension::ShowYesNoText(App::Popup(), question)) co_return;
  co_await (_isFilterMode ? ShowAll(_logs.IndexOf(log)) : Filter(E_LogEvent(log->Ev), _logs));
}

Task<> LogPopup::ShowCloudLogsAsync(std::string uid, int32_t position) {
  Logs logs;
  try {
    // Lives only within the `try`, so it ends before the list is built, and also when the reading
    // fails.
    Connecting connecting;
    auto batches = co_await New<DB_LogUseCase>()->GetAsync(uid);
    for (auto& [_, batch] : batches) logs.AddRange(batch->GetAll());
  } catch (const PlatformError& error) {
    // The list goes on showing what it had; the failure is only logged.
    co_return LogWarning(std::string("The logs in the cloud can't be read: ") + error.what());
  }
  // The negated time puts the newest first, across all batches: 200 sorts as -200, before 100 as
  // -100.
  logs.SortBy([](auto& log) { return -log->Ts; });
  // The window may have closed during the loading, and its list with it.
  if (_listView) co_await _listView->InitializeAsync(logs, position);
}
