/*
 * Runs the lists from which one option's value is picked. A subclass turns enum values into
 * entries and names the option field and the function that applies it; `ChooseAsync` joins them. A
 * click travels from the item through the shared `SubjectClick` to the popup, which stores,
 * applies and marks the value, and then has the views updated from the same entries.
 */
#include "ui/settings/OptionListPopups.h"

#include "base/screen/UIExtension.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

namespace {

template <class E>
List<Ref<OptionListViewData>> OptionEntriesOf(const List<E>& values) {
  return values.Select([](E value) {
    auto entry = New<OptionListViewData>();
    entry->Value = int32_t(value);
    entry->Name = ToText(value);
    return entry;
  });
}

}  // namespace

void OptionListViewItem::OnCreated(const Data& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  if (Context()->HasClickSound) ButtonClickEventHelper::SetClickSound(_button);
  // Reads `_data` at the click, not now: the one subscription goes on serving when `UpdateData`
  // gives the item another entry.
  _button->OnClick().Subscribe(this, [this] { Context()->SubjectClick.Send(Ref(_data)); });
}

void OptionListViewItem::UpdateData(const Data& data) {
  _data = data;
  std::string key = "SYSTEM_SETTING_" + data->Name;
  // LowQuality becomes SYSTEM_SETTING_LOWQUALITY. The letters go in as unsigned, since `toupper`
  // is undefined for most negative values.
  std::ranges::transform(key, key.begin(), [](unsigned char letter) { return char(std::toupper(letter)); });
  UIExtension::Set(_text, Localize::Get(key));
  _selected->SetActive(data->IsSelected);
}

Task<> OptionListPopup::ChooseAsync(List<Ref<OptionListViewData>> entries, int32_t OptionSaveData::* option,
                                    std::function<void(int32_t)> apply, bool hasClickSound) {
  auto mark = [entries, option] {
    for (auto& entry : entries) entry->IsSelected = entry->Value == *OptionSaveData::Instance().*option;
  };
  mark();
  auto context = New<OptionListViewContext>();
  context->HasClickSound = hasClickSound;
  context->SubjectClick.Subscribe(this, [=, this](const Ref<OptionListViewData>& entry) {
    *OptionSaveData::Instance().*option = entry->Value;
    apply(entry->Value);
    // Reads the option back, so it must come after the new value is stored, or the old entry would
    // stay marked.
    mark();
    _listView->UpdateViews();
  });
  // The items ask for `Context()` when they are created, so it is handed over before the entries.
  _listView->Initialize(context);
  _listView->SetList(entries);
  co_await AddBottomCloseButtonAsync();
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  OptionSaveData::Instance()->Save();
  co_await HideAsync();
}

Task<> GraphicsListPopup::ShowAsync(List<PerformanceType> values) {
  SetTitle(Localize::Get(E_Localize::SYSTEM_SETTING_GRAPHICS));
  auto apply = [](int32_t value) { PerformanceController::UpdatePerformance(PerformanceType(value)); };
  return ChooseAsync(OptionEntriesOf(values), &OptionSaveData::PerformanceTypeIndex, apply, true);
}

Task<> ResolutionListPopup::ShowAsync(List<ResolutionType> values) {
  SetTitle(Localize::Get(E_Localize::SYSTEM_SETTING_RESOLUTION));
  auto apply = [](int32_t value) { ScreenResolutionController::UpdateResolution(ResolutionType(value)); };
  return ChooseAsync(OptionEntriesOf(values), &OptionSaveData::ResolutionTypeIndex, apply, false);
}
