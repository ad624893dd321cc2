/*
 * Lets the player pick pieces of one grade and runs a fusion with them, either a single group or
 * several at once. The mode decides where the picks live: in _fusionSelectIcons or in _multiPicks.
 * Picked, Capacity and Toggle hide that difference from the rest. The two tab rows drive the panel
 * through the handlers set in Listen, and a change of either empties the picks. The fusion button
 * leads through FusionAsync, which blocks the input, to RunAsync, which asks, fuses, saves and
 * shows the rewards.
 */
#include "ui/equipment/fusion/EquipFusionPanel.h"

#include <algorithm>

#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "base/time/ProjectUtilTime.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/ports/IScenes.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Format.h"
#include "engine/data/Preferences.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AppEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/item/EquipMaster.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/equipment/fusion/EquipFusion.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/main/BattleUI.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/CommonMenuButtonView.h"

namespace {
const std::string fusionModeKey = "EquipFusionMode", multiMarkShownKey = "FirstEquipFusion";

Handle<CommonMenuButtonView> MenuBelowFusion() {
  return BattleUI::Instance() ? BattleUI::Instance()->CommonMenu() : nullptr;
}
}  // namespace

Task<> EquipFusionPanel::ShowAsync(Ref<UserEquipModel> selectEquip) {
  GetNode().SetActive(true);
  // Once only, and before the tabs are toggled, since their handlers set the mode and fill the
  // inventory.
  if (!IsInitialized()) Listen();
  SetIsInitialized(true);

  // The mode goes before the grade, because filling the inventory also checks the mark for multi
  // fusion, which depends on the mode.
  _tabSelectCount->Toggle(SaveDataManager::Store().GetInt(fusionModeKey) == 1 ? 1 : 0);
  UpdateNew();
  const int32_t grade = selectEquip ? selectEquip->DataEquip()->Grade() : 1;
  // Grades count from 1 and tabs from 0. With 5 tabs, a piece of grade 7 opens the last one, index
  // 4.
  _tabSelectGrade->Toggle(std::min(grade, int32_t(_tabSelectGrade->Buttons().size())) - 1);
  // Has to follow the grade tab, whose handler empties the picks. A worn piece isn't among the
  // candidates, so it has no entry and isn't picked.
  if (selectEquip && !selectEquip->IsLock()) {
    if (auto entry = _inventoryListView->Select(selectEquip)) Select(entry->Data());
  }

  co_await BattlePanelBase::ShowAsync();
  if (BattleManager::IsExist()) BattleManager::Instance()->SetBattleScreenMode(false);
}

Task<> EquipFusionPanel::OnHideAsync() {
  if (auto menu = MenuBelowFusion()) menu->SetNewMark(E_CommonMenu::Fusion, false);
  return BattlePanelBase::OnHideAsync();
}

void EquipFusionPanel::Listen() {
  _singleGuide->SetText(Format(Localize::Get("FusionGuideFormat"), EquipFusion::FusionCount()));
  // Looks the piece up by index when a cell is drawn, so _multiPicks must be changed before the
  // cells are filled again.
  _multiRoot->SetCells(
      [this](int32_t index, Node& cell) { cell.Get<EquipIconView>()->Initialize(_multiPicks[index]->DataEquip()); });
  _tabSelectCount->OnTab().Subscribe(this, [this](int32_t index) { SetMode(index == 1); });
  _tabSelectGrade->OnTab().Subscribe(this, [this](int32_t index) {
    _inventoryListView->ScrollTo(0);
    InitializeInventory(index + 1);
    ResetView();
  });
  _inventoryListView->OnClick().Subscribe(this, [this](Handle<EquipListViewItem> cell) {
    const Ref<UserEquipModel> piece = cell->Entry()->Data();
    // Select answers whether the piece is picked now. At full capacity a new piece is turned down,
    // and its cell stays unmarked.
    if (!piece->IsLock()) Select(piece) ? cell->Select() : cell->UnSelect();
  });
  _inventoryListView->OnHold().Subscribe(this, [](Handle<EquipListViewItem> cell) {
    return OpenWindow<EquipDetailPopup>(cell->Entry()->Data()->DataEquip(), false);
  });
  ButtonClickEventHelper::OnClickEvent(_btnAutoFill).Subscribe(this, [this] { AutoFill(); });
  ButtonClickEventHelper::OnClickEvent(_btnRemoveAll).Subscribe(this, [this] { ResetView(); });
  ButtonClickEventHelper::OnClickEvent(_btnFusion).Subscribe(this, [this] { return FusionAsync(); });

  // As a tab it is taken down by the menu; the panel manager's copy goes by itself.
  _back->OnClick().Subscribe(this, [this] {
    if (_isRunning || PanelManager::Instance()->Find<EquipFusionPanel>().get() != this) return;
    if (BattleManager::IsExist()) BattleManager::Instance()->SetBattleScreenMode(true);
    HideAsync().Forget();
  });
}

void EquipFusionPanel::SetMode(bool isMulti) {
  _isMultiMode = isMulti;
  SaveDataManager::Store().SetInt(fusionModeKey, isMulti ? 1 : 0);
  if (isMulti && _newMulti) _newMulti->SetActive(false);
  // The modes keep their picks in different places, so none are carried over.
  ResetView();
}

void EquipFusionPanel::InitializeInventory(int32_t grade) {
  _inventoryItems = EquipFusion::Candidates(grade);
  _inventoryListView->Show(_inventoryItems, App::NewFlag());
  MultiFusionCheckNew();
}

// ---- Picking

EquipActions::Pieces EquipFusionPanel::Picked() const {
  // A copy, so that AutoFill can add to its own list beside Toggle without entering a piece twice.
  return _isMultiMode ? _multiPicks.Copy() : _fusionSelectIcons->Pieces();
}

int32_t EquipFusionPanel::Capacity() const {
  return _isMultiMode ? EquipFusion::MultiMaxCount() : EquipFusion::FusionCount();
}

bool EquipFusionPanel::IsFusionable() const { return Picked().Count() >= EquipFusion::FusionCount(); }

bool EquipFusionPanel::Toggle(const Ref<UserEquipModel>& item) {
  if (!_isMultiMode) return _fusionSelectIcons->Toggle(item);
  // A second tap takes the piece out again. Uids are compared, so another object for the same
  // piece counts as the same.
  if (_multiPicks.RemoveIf([&](auto& pick) { return pick->Uid() == item->Uid(); }) > 0) return false;
  if (_multiPicks.Count() >= Capacity()) return false;
  _multiPicks.Add(item);
  return true;
}

bool EquipFusionPanel::Select(const Ref<UserEquipModel>& item) {
  const bool isPicked = Toggle(item);
  ShowPicks();
  // The buttons change places only at the ends. With a capacity of 3, one or two picks leave them
  // as they are, so after a full set the player can still remove all.
  if (const int32_t count = Picked().Count(); count == 0 || count == Capacity()) ShowRemoveAll(count > 0);
  return isPicked;
}

/// The weakest go first. Pieces of a loadout are for the player to give away: it would be gone with any of them.
void EquipFusionPanel::AutoFill() {
  if (_inventoryItems.empty()) return;
  const auto picked = Picked();
  const auto pieces = _inventoryItems.Select([](auto& entry) { return entry->Data(); });
  const auto toWear = EquipActions::ToWear(pieces);
  // Select has made a new list, so the order of the shown inventory doesn't change.
  pieces.SortBy([](auto& piece) { return piece->TotalLevel(); });
  for (auto& piece : pieces) {
    // Earlier picks of the player count towards the capacity and are kept.
    if (picked.Count() >= Capacity()) break;
    if (piece->IsLock() || EquipActions::IsInPreset(piece->Uid()) || toWear.contains(piece->Uid())) continue;
    if (!picked.Contains(piece) && Toggle(piece)) picked.Add(piece);
  }
  _inventoryListView->Select(picked);
  ShowPicks();
  ShowRemoveAll(true);
  // Tells why enough pieces gave no full group. With groups of 3 and 4 candidates, two of them in
  // a loadout, only 2 are picked and the message appears.
  if (!IsFusionable() && _inventoryItems.Count() >= EquipFusion::FusionCount())
    PopupExtension::ShowOkText(App::Popup(), Localize::Get("FusionAutoSpares")).Forget();
}

void EquipFusionPanel::ResetView() {
  // RunAsync calls this after waiting, when the panel may be gone.
  if (IsDestroyed()) return;
  _multiPicks.Clear();
  _fusionSelectIcons->Reset(EquipFusion::FusionCount());
  ShowPicks();
  ShowRemoveAll(false);
  _inventoryListView->ClearSelect();
  _singleAnimation->Stop();
}

void EquipFusionPanel::ShowPicks() {
  _multiRoot->Fill(_multiPicks.Count());
  if (!_multiPicks.empty()) _multiRoot->ScrollTo(_multiPicks.Count() - 1);
  _textCurrentMultiTargetCount->SetText(Format("{0}/{1}", _multiPicks.Count(), EquipFusion::MultiMaxCount()));
  // Also asks for _isRunning, so that redrawing the picks during a run can't enable the button.
  _btnFusion->SetInteractable(!_isRunning && IsFusionable());
}

void EquipFusionPanel::ShowRemoveAll(bool inPlaceOfAutoFill) {
  _btnRemoveAll->GetNode().SetActive(inPlaceOfAutoFill);
  _btnAutoFill->GetNode().SetActive(!inPlaceOfAutoFill);
}

// ---- Marks

void EquipFusionPanel::UpdateNew() {
  std::vector<int32_t> spare(_newMark.size());
  for (auto& piece : App::Repository()->Equip()->GetAll()) {
    const auto row = EquipMaster::Get(piece->EquipId);
    if (!row || piece->IsLock != 0 || EquipActions::IsWorn(piece->Uid)) continue;
    // Grade 1 counts at index 0. A grade of 0 becomes a huge index through the cast and is left
    // out, like one beyond the marks.
    if (size_t(row->Grade - 1) < spare.size()) ++spare[size_t(row->Grade - 1)];
  }
  // Locked pieces don't count here though they are listed as candidates, so a mark means a full
  // group that can really be used.
  for (size_t i = 0; i < spare.size(); ++i) _newMark[i]->SetActive(spare[i] >= EquipFusion::FusionCount());
}

void EquipFusionPanel::MultiFusionCheckNew() {
  if (!_newMulti) return;
  // The mark is for players who have fused before and aren't in multi mode, and until the stored
  // key says it was shown.
  if (PlaySession::CurrentUser()->FusionCount() < 1 || _isMultiMode ||
      SaveDataManager::Store().GetInt(multiMarkShownKey) != 0) {
    return _newMulti->SetActive(false);
  }
  // Two full groups are the least that multi mode is good for: 6 pieces in groups of 3.
  if (_inventoryItems.Count() < 2 * EquipFusion::FusionCount()) return;
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::FirstEquipFusion) == 1)
    SaveDataManager::Store().SetInt(multiMarkShownKey, 1);
  _newMulti->SetActive(true);
}

// ---- The run

void EquipFusionPanel::SetRunning(bool isRunning) {
  // Set before the test for a destroyed panel, so the flag is right even when no widget may be
  // touched any more.
  _isRunning = isRunning;
  if (IsDestroyed()) return;
  if (auto menu = MenuBelowFusion()) menu->SetButtonEnable(!isRunning);
  _blocker->SetActive(isRunning);
  _btnFusion->SetInteractable(!isRunning && IsFusionable());
  _back->SetInteractable(!isRunning);
}

Task<> EquipFusionPanel::FusionAsync() {
  // The flag is tested and set without waiting in between, so a second tap can't start another
  // run.
  if (_isRunning || !IsFusionable()) co_return;
  if (!ProjectUtil::IsNetworkable()) co_return EquipActions::Tell(E_Localize::NEED_NETWORK_FUNC);
  SetRunning(true);
  try {
    // Grade and picks are taken here, before the first question, and the run keeps its own copy of
    // them.
    co_await RunAsync(New<EquipFusion>(Grade(), Picked()));
  } catch (...) {
    // Without this an exception would leave the panel blocked and its buttons off. It still goes
    // on to the caller.
    SetRunning(false);
    throw;
  }
  SetRunning(false);
}

/// The next battle may begin behind the question, with a panel of its own. What was fused shows all the same.
Task<> EquipFusionPanel::RunAsync(Ref<EquipFusion> fusion) {
  // Kept for the log and the refill at the end, since the panel may be gone or changed after a
  // wait.
  const int32_t grade = Grade();
  if (const int64_t refund = fusion->ReturnRuby(); refund > 0) {
    const std::string question = Localize::GetWithArgs(E_Localize::AskEquipFusionExistRuby, refund);
    // A refusal here or below ends the run before anything is taken, and empties the picks.
    if (!co_await PopupExtension::ShowYesNoText(App::Popup(), question)) co_return ResetView();
  }
  if (!fusion->CanImprove()) {
    const std::string question =
        Format(Localize::Get("AskFusionOfBestGrade"), fusion->MaterialCount(), fusion->ResultCount());
    if (!co_await PopupExtension::ShowYesNoText(App::Popup(), question)) co_return ResetView();
  }
  // Comes after the questions, as a piece may have been locked, put on or used up meanwhile.
  // Nothing is awaited between this and Fuse.
  if (!fusion->Check()) co_return EquipActions::Tell(E_Localize::SYSTEM_ERROR_UNKNOWN);

  // Changes the data and saves on the device before the animation, so an interruption from here on
  // loses nothing.
  const auto rewards = fusion->Fuse();
  if (_singleAnimation && !_isMultiMode) co_await _singleAnimation->PlayOutAsync();
  if (IScenes::Current().IsTitleAhead()) co_return;  // the device has it
  ResetView();
  App::Sound()->PlaySe("se_fusion_complete");
  App::Firebase()->Event()->FusionEquip(grade, _isMultiMode);
  co_await fusion->SaveToCloudAsync();
  if (IScenes::Current().IsTitleAhead()) co_return;

  auto panels = PanelManager::Instance();
  // A single reward has its own panel. Both belong to PanelManager, so they show even if this
  // panel has been destroyed.
  co_await (rewards.Count() < 2 ? panels->ShowReward(rewards, "", false) : panels->ShowRewardMulti(rewards, "", false));
  if (IsDestroyed()) co_return;
  // The materials are gone and new pieces have come, so the marks and the list are built anew.
  UpdateNew();
  InitializeInventory(grade);
}
