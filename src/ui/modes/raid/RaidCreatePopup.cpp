/*
 * Lets the player set up a raid and takes the point for it before the answer goes back. ShowAsync
 * fills the level and condition choices, then waits for one of two close tasks: _paid, which
 * ConfirmAsync sets once the point is taken, or the close button. Only the first yields a Result.
 * _condition is an index into _conditions throughout, so the list has to be built before the index
 * is used.
 */
#include "ui/modes/raid/RaidCreatePopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "engine/core/Waits.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/mode/RaidMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"

namespace {
// What is stored under this key is the index of the chosen condition, not an equipment level.
constexpr const char* lastRaidCondition = "LatestRaidEntryEquipLevel";
}

std::string RaidCreatePopup::EntryConditionText(int32_t equipLevel) {
  return equipLevel < 1 ? Localize::Get(E_Localize::RaidEntryAnyone)
                        : Localize::GetWithArgs(E_Localize::RaidEntryEquipLevelFormat, equipLevel);
}

Task<std::optional<RaidCreatePopup::Result>> RaidCreatePopup::ShowAsync(Ref<UserDataModel> user) {
  _recoveryView->Initialize(New<UserRecoveryUseCase>()->GetModel(E_RecoveryType::RaidCreate));
  _public->Set(true, false);
  OfferLevels(user->LastRaid());
  OfferConditions();
  ButtonClickEventHelper::OnClickEvent(_entryConditionButton).Subscribe(this, [this] {
    return ChooseConditionAsync();
  });
  ButtonClickEventHelper::OnClickEvent(_battleStart).Subscribe(this, [this] { return ConfirmAsync(); });
  // GetPointByTimeElapsed can change while the form is open, so the grey state is refreshed every
  // second.
  Interval(1, Clock::Real, true).Subscribe(this, [this](int64_t) {
    _battleStart->SetGrey(_recoveryView->Data()->GetPointByTimeElapsed() < 1);  // a tap tells why
  });
  AddCloseTask(_paid.Wait(), 1);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);

  co_await PopupBase::ShowAsync();
  const bool creates = co_await WaitInputAsync() == 1;
  // The choices are read after the answer and before the window hides, so they are what the form
  // held at its end.
  const Result result{_public->IsOn(), _levels->Level(), _conditions[_condition]};
  _paid.Set();  // from here on no press takes a point
  co_await HideAsync();
  co_return creates ? std::optional(result) : std::nullopt;
}

void RaidCreatePopup::OfferLevels(int32_t lastCleared) {
  int32_t last = 1;
  for (auto& row : RaidMaster::GetList()) last = std::max(last, row->Key);
  // The limit is the level after the last cleared one, but at least the configured start and at
  // most the highest key. With keys up to 50 and a start of 10, 3 cleared gives 10, 12 gives 13,
  // and 50 stays at 50.
  const int32_t highest =
      std::min(last, std::max(lastCleared + 1, GlobalConfigMaster::GetInt(E_GlobalConfig::RaidStartMaxLevel)));
  const bool startsHigh = GlobalConfigMaster::GetInt(E_GlobalConfig::RaidStartLevelMode) == 1;
  _levels->Open("LastSelectRaid", highest, startsHigh ? highest : lastCleared + 1);
}

void RaidCreatePopup::OfferConditions() {
  const int32_t end = GlobalConfigMaster::GetInt(E_GlobalConfig::RaidEntryLevelEnd);
  // A step below 1 would keep the loop below from ending. A start of 100, an end of 350 and a step
  // of 100 give 0, 100, 200, 300.
  const int32_t step = std::max(1, GlobalConfigMaster::GetInt(E_GlobalConfig::RaidEntryLevelArea));
  _conditions = {0};
  for (int32_t level = GlobalConfigMaster::GetInt(E_GlobalConfig::RaidEntryLevelStart); level <= end; level += step)
    _conditions.Add(level);

  _condition = SaveDataManager::Store().GetInt(lastRaidCondition);
  // The configured list may have become shorter since the index was stored; one that no longer
  // fits falls back to 0, which lets anyone in.
  if (_condition < 0 || _condition >= _conditions.Count()) _condition = 0;
  UIExtension::Set(_entryConditionText, EntryConditionText(_conditions[_condition]));
}

Task<> RaidCreatePopup::ChooseConditionAsync() {
  // The labels go in the order of _conditions, so the answer can be used as an index into that
  // list.
  _condition = co_await OpenWindow<SelectButtonPopup>(Localize::Get(E_Localize::RaidEntrySelectPopupTitle),
                                                      _conditions.Select(EntryConditionText), _condition);
  SaveDataManager::Store().SetInt(lastRaidCondition, _condition);
  UIExtension::Set(_entryConditionText, EntryConditionText(_conditions[_condition]));
}

Task<> RaidCreatePopup::ConfirmAsync() {
  if (_paid.IsDone()) co_return;
  auto points = _recoveryView->Data();
  if (points->GetPointByTimeElapsed() < 1)
    co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NotEnoughEntryTicket);
  // The note is written before the point goes, so that a point already taken has its record even
  // if the game stops there. It is dropped again when no point was taken.
  OpenClaim::Note(OpenClaim::RaidCreation, "paid");
  if (co_await New<UserRecoveryUseCase>()->UseAsync(points, 1)) co_return _paid.Set();
  OpenClaim::Drop(OpenClaim::RaidCreation);
}
