/*
 * Drives the panel of the player's hero: level line, equipment, pets, runes, presets and the
 * windows opened from them. InitializeAsync keeps the two models, fills the views and then wires
 * events and buttons; OnShowAsync brings all up to date when the panel is shown. The window
 * handlers are coroutines that wait for their window and then call UpdateAsync, which draws from
 * _character and _userModel again, so no handler has to pass on what changed. _isPopupOn keeps a
 * grow level-up from redrawing the panel while the hero selection is open.
 */
#include "ui/hero/CharacterPanel.h"

#include <algorithm>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "battle/root/BattleManager.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/PayUseCase.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/item/UserItemEntity.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/preset/UserPresetUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/core/Format.h"
#include "framework/popup/PopupManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/define/ShopEnums.h"
#include "master/text/Localize.h"
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/EquipDetailPopup.h"
#include "ui/equipment/rune/EquipRunePopup.h"
#include "ui/hero/CharacterPetViewItem.h"
#include "ui/hero/FightingHero.h"
#include "ui/hero/PetSelectPopup.h"
#include "ui/hero/PresetPopup.h"
#include "ui/hero/VarkelUpgradePopup.h"
#include "ui/hero/select/CharacterDetailPopup.h"
#include "ui/hero/select/CharacterSelectPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/DescPopup.h"
#include "ui/main/BattleUI.h"
#include "ui/skill/MainSkillEquipInfoPopup.h"

namespace {
// Given to Localize::Get as the fallback. When WireButtons gets it back, there is no text to show,
// and the info button stays hidden.
constexpr std::string_view noStatCaps = "None";

Task<> ShowStatCapsAsync() {
  using enum E_GlobalConfig;
  // The limits are kept in different units and brought to the one shown: an attack speed of 250 is
  // hundredths and gives 2.5, a critical of 500 is tenths and gives 50, and a damage reduction of
  // 0.3 is a fraction and gives 30. The order of the arguments has to match the places in the
  // text.
  auto whole = [](E_GlobalConfig key) { return float(GlobalConfigMaster::GetInt(key)); };
  auto percent = [](E_GlobalConfig key) { return GlobalConfigMaster::GetFloat(key) * 100; };

  const std::string statusDesc = Localize::Get(E_Localize::StatusTipDesc, noStatCaps);
  const std::string text =
      Localize::WithArgs(statusDesc, whole(LimitAttackSpeed) * 0.01f, whole(LimitCritical) * 0.1f,
                         whole(LimitCriticalSkill) * 0.1f, percent(LimitDamageReduce), percent(LimitReduceCooltimeRate),
                         percent(LimitDashCooltimeReduce), whole(LimitEvasion) * 0.1f);
  // Counts line breaks, not lines: 12 breaks make 13 lines and still go to the plain dialog, while
  // one more opens DescPopup. The count is taken before the numbers are filled in.
  if (std::ranges::count(statusDesc, '\n') < 13) return PopupExtension::ShowOkText(App::Popup(), text);
  return OpenWindow<DescPopup>(Localize::Get(E_Localize::SYSTEM_POPUP_TITLE_DEFAULT), text, 900);
}
}  // namespace

void CharacterPanelPresetViewItem::Initialize(int32_t presetIndex) {
  _index = presetIndex;
  UIExtension::Set(_txt, presetIndex);
}

Task<Handle<CharacterPanel>> CharacterPanel::GetCharacterPanel() {
  const Handle<BattleUI> ui = BattleUI::Instance();
  auto panel = ui->Tabs().Find<CharacterPanel>();
  // The panel may be asked for before it was ever opened, so it is initialized on demand. Without
  // a panel the answer is an empty handle.
  if (panel && !panel->IsInitialized()) co_await panel->InitializeAsync(ui->User(), ui->Hero());
  co_return panel;
}

Task<> CharacterPanel::InitializeAsync(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel> userCharacterModel) {
  _character = userCharacterModel;
  _userModel = userDataModel;
  // Set before the first co_await, because GetCharacterPanel goes by it: a second call during the
  // loading would otherwise initialize again and subscribe everything twice. That second caller
  // may thus get a panel whose views are still loading.
  SetIsInitialized(true);
  _root->SetAlpha(0);
  ShowLevel();
  for (auto& pointer : _tutorialBoxEquips) pointer->Hide();

  co_await _characterView->InitializeAsync(_character, _userModel);
  co_await _characterIconView->InitiailzeAsync(_character->DataCharacter());
  _characterIconView->HideLevel();

  CheckGrowLevelNew();
  FollowHero();
  WireButtons();
  WirePresets();
  WireRunes();
  OfferVarkelUpgrade();
  // Initializing can come from GetCharacterPanel without the panel being opened, so it is left
  // inactive.
  GetNode().SetActive(false);
}

void CharacterPanel::FollowHero() {
  App::Repository()->Item()->OnUpdate().Subscribe(this, [this](const Ref<UserItemEntity>& item) {
    const int32_t growItem = GlobalConfigMaster::GetInt(E_GlobalConfig::CharacterGrowLevelItemId);
    // Each item update arrives here; those of other items leave the mark as it is.
    if (item->ItemId == growItem && FightingHero::IsOnIdleStage()) CheckGrowLevelNew();
  });
  _character->OnChangeHero().Subscribe(this, [this] { return UpdateAsync(); });
  _character->OnLevelUp().Subscribe(this, [this](int32_t) { ShowLevel(); });
  _character->OnGrowLevelUp().Subscribe(this, [this](int32_t, int32_t) {
    // SelectHeroAsync sets the flag and updates by itself once its window has closed, so a redraw
    // in between would be done twice.
    if (!_isPopupOn) UpdateAsync().Forget();
  });
  _character->OnEquipChange().Subscribe(
      this, [this](const Ref<UserEquipModel>&, const Ref<UserEquipModel>&) { return UpdateAsync(); });
  // The instance may be null, and then there are no skill updates to follow.
  if (auto& battle = BattleManager::Instance())
    battle->OnSkillUpdate().Subscribe(this, [this] { return UpdateAsync(); });
}

void CharacterPanel::WireButtons() {
  _characterIconView->OnClick().Subscribe(this, [this] { return SelectHeroAsync(); });
  _btnCharacerUpgrade->OnClick().Subscribe(this, [this] { return GrowAsync(); });
  ButtonClickEventHelper::OnClickEvent(_btnvarkelUpgrade).Subscribe(this, [this] { return TrainAsync(); });
  ButtonClickEventHelper::OnClickEvent(_btnRandomAbility).Subscribe(this, [this] {
    return OpenWindow<MainSkillEquipInfoPopup>(_character);
  });
  UIExtension::SetActive(_btnStatusInfo, Localize::Get(E_Localize::StatusTipDesc, noStatCaps) != noStatCaps);
  ButtonClickEventHelper::OnClickEvent(_btnStatusInfo).Subscribe(this, [] { return ShowStatCapsAsync(); });

  _characterView->OnClickUserEquip().Subscribe(
      this, [this](E_EquipSlot slot, const Ref<UserEquipModel>& equip) { return OpenEquipAsync(slot, equip); });
  _characterView->OnClickUserPet().Subscribe(
      this, [this](int32_t slot, const Ref<UserPetModel>&) { return SelectPetAsync(slot); });
  _characterView->OnClickUnlockPetSlot().Subscribe(this, [this](int32_t) { return UnlockPetSlotAsync(); });
}

void CharacterPanel::WirePresets() {
  // A negative setting counts as no presets.
  const int32_t count = std::max(GlobalConfigMaster::GetInt(E_GlobalConfig::PresetSlotCount), 0);
  // The index is raised before it is used, so presets count from 1: a count of 3 gives 1, 2 and 3.
  // Each handler captures its own copy, taken after the increment.
  for (int32_t index = 0; auto& item : _presets.Resize(_template, count)) {
    item->Initialize(++index);
    item->OnClick().Subscribe(this, [this, index] { return UsePresetAsync(index); });
  }
  _presetRoot->SetActive(GlobalConfigMaster::GetInt(E_GlobalConfig::PresetSystem) == 1);
}

void CharacterPanel::WireRunes() {
  const bool hasRunes = GlobalConfigMaster::GetInt(E_GlobalConfig::EquipRuneSystem) == 1;
  UIExtension::SetActive(_btnRune, hasRunes);
  // Without the rune system neither clicks nor new runes are listened to.
  if (!hasRunes) return;
  _runeNew->SetActive(App::NewFlag()->IsNewSlot(E_EquipType::Rune));
  ButtonClickEventHelper::OnClickEvent(_btnRune).Subscribe(this, [this] { return OpenRunesAsync(); });
  App::Repository()->Rune()->OnAdd().Subscribe(this,
                                               [this](const Ref<UserEquipEntity>&) { _runeNew->SetActive(true); });
}

// The side box and the player's badge change equipment and look while the panel is away: it draws all anew.
Task<> CharacterPanel::OnShowAsync() {
  // The contents may have been unlocked since InitializeAsync asked.
  OfferVarkelUpgrade();
  // Not awaited, so the panel appears without waiting for its icons.
  UpdateAsync().Forget();
  _characterView->UpdateLevelInfo(_character);
  return BattlePanelBase::OnShowAsync();
}

Task<> CharacterPanel::UpdateAsync() {
  // The text and the mark need no loading and come first, so they are right while the awaited
  // views still fill.
  ShowLevel();
  CheckGrowLevelNew();
  co_await _characterView->UpdateByUserCharacterAsync(_character, _userModel);
  co_await _characterIconView->InitiailzeAsync(_character->DataCharacter(), false);
}

void CharacterPanel::ShowLevel() {
  UIExtension::Set(
      _level, Format("{0} · {1}", _character->DataCharacter()->Name(), CharacterSelectPopup::LevelLine(*_character)));
}

void CharacterPanel::OfferVarkelUpgrade() {
  UIExtension::SetActive(_btnvarkelUpgrade, PlaySession::IsUnlock(E_Contents::VarkelUpgrade));
}

void CharacterPanel::CheckGrowLevelNew() { _growLevelNew->SetActive(CharacterDetailPopup::CanGrow(*_character)); }

void CharacterPanel::PlayEquipTutorial(int32_t slot) {
  // The cast turns a negative slot into a huge number, so one comparison refuses both ends: -1 is
  // not below the size either.
  if (size_t(slot) < _tutorialBoxEquips.size()) _tutorialBoxEquips[slot]->Play(PointerSeconds).Forget();
}

// ---- The windows

Task<> CharacterPanel::SelectHeroAsync() {
  // The flag lives in the coroutine's frame and so stays set across the await, until the window
  // has closed.
  const FlagScope open(_isPopupOn);
  co_await OpenWindow<CharacterSelectPopup>();
  UpdateAsync().Forget();
}

Task<> CharacterPanel::GrowAsync() {
  // The window's answer decides: where it is false, nothing is redrawn.
  if (co_await OpenWindow<CharacterDetailPopup>(_character)) co_await UpdateAsync();
}

Task<> CharacterPanel::TrainAsync() {
  co_await OpenWindow<VarkelUpgradePopup>();
  co_await UpdateAsync();
}

Task<> CharacterPanel::OpenRunesAsync() {
  // Cleared before the check for runes, so the mark goes away even if the player has none and just
  // gets the notice.
  _runeNew->SetActive(false);
  EquipActions::Events().SendCheckedEquipSlot(E_EquipSlot::Rune);
  if (New<UserEquipRuneUseCase>()->GetAll().empty()) {
    co_return PopupExtension::ShowOk(App::Popup(), E_Localize::NeedRuneExist).Forget();
  }
  co_await OpenWindow<EquipRunePopup>(EquipRunePopup::SlotForTheNext());
  co_await UpdateAsync();
}

Task<> CharacterPanel::OpenEquipAsync(E_EquipSlot slot, Ref<UserEquipModel> equip) {
  // The view sends null for an empty slot, and there is nothing to show details of.
  if (!equip) co_return;
  co_await OpenWindow<EquipDetailPopup>(slot);
  co_await UpdateAsync();
  // The pointer that PlayEquipTutorial started on this slot goes once the player has been through
  // the window. Slots beyond the pointers have none to hide.
  if (size_t(slot) < _tutorialBoxEquips.size()) _tutorialBoxEquips[size_t(slot)]->Hide();
}

Task<> CharacterPanel::SelectPetAsync(int32_t slot) {
  // With an unlock count of 2, slot 2 passes and slot 3 is refused.
  if (_userModel->PetUnlockCount() < slot) co_return;
  co_await OpenWindow<PetSelectPopup>(slot);
  co_await UpdateAsync();
}

Task<> CharacterPanel::UnlockPetSlotAsync() {
  // The gems are checked before the question, so the player isn't asked about something that can't
  // be paid for. Each early return up to the payment leaves the number of slots unchanged.
  if (Shortage::StopsGems(CharacterPetViewItem::UnlockPrice())) co_return;
  if (!co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskPetSlotUnlock)) co_return;
  PlaySession::NoteAction("Unlock Pet Slot");
  auto pay = New<PayUseCase>(_userModel, false);
  if (!co_await pay->PayAsync(E_PayType::Gem, CharacterPetViewItem::UnlockPrice())) co_return;

  // The slot is added and stored right after the payment, with no await in between, so the save
  // below holds both the price and the slot.
  _userModel->AddPetSlot();
  New<UserDataUseCase>()->Update(_userModel);
  UpdateAsync().Forget();  // before the save, or the slot is on offer once more while that lasts
  co_await IBattleProgress::Current().SaveInPassing();
}

Task<> CharacterPanel::UsePresetAsync(int32_t index) {
  // Asked before the window opens, so it bars saving a preset as well as loading one.
  if (FightingHero::RefusesChange(E_Localize::CantPresetByBossStage, E_Localize::CantPresetByAutoBattle)) co_return;
  auto presets = New<UserPresetUseCase>();
  const int32_t choice = co_await OpenWindow<PresetPopup>(index, presets);

  std::string outcome;
  if (choice == PresetPopup::Save) {
    if (!co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskPresetSave)) co_return;
    presets->Set(index, _character, _userModel);
    outcome = "PresetSaveComplete";
  } else if (choice == PresetPopup::Load) {
    // A preset that is no longer valid is removed instead of loaded, and the method ends there,
    // without the message and the save below.
    if (!presets->CheckValid(index, true)) co_return presets->Remove(index);
    // A load that doesn't go through ends here too, so the message below is shown for finished
    // ones only.
    if (!co_await presets->Load(index, _character, _userModel)) co_return;
    UpdateAsync().Forget();  // skills and traits have come in after the hero
    // Missing runes don't undo the load; they only change the message.
    outcome = presets->HasLostRunes(index) ? "PresetLoadWithoutRune" : "PresetLoadComplete";
  } else {
    // Any other choice counts as cancelled: nothing is noted, saved or shown.
    co_return;
  }
  PlaySession::NoteAction("Preset Click");
  IBattleProgress::Current().SaveInPassing().Forget();  // before the player reads that it is done
  co_await PopupExtension::ShowOk(App::Popup(), outcome);
}
