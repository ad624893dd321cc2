/*
 * Lets the player pick one main skill of the target to give up and one of a material piece to take
 * its place. Taps fill _outAbility and _inAbility; MayBeginAsync and Move use both without a test,
 * so they count on IsReady having held. CurrentOffer passes Move on as its draw, and the function
 * that Move returns is what alters the target. ResetAsync is a separate path that takes no
 * material and clears the change.
 */
#include "ui/equipment/upgrade/EquipChangeSkillPopup.h"

#include <algorithm>

#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleEvents.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/FlagScope.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"

EquipWorkPopup::Offer EquipChangeSkillPopup::CurrentOffer() const {
  return {.Price = Runes(GlobalConfigMaster::GetInt(E_GlobalConfig::EquipChangeSkillRuneItemId),
                         GlobalConfigMaster::GetInt(E_GlobalConfig::EquipChangeSkillNeedRune)),
          .TooPoor = E_Localize::NotEnoughEquipChangeSkillRune,
          .Tip = E_Localize::EquipChangeSkillTipShort,
          .Caption = E_Localize::EquipChangeSkillButton,
          .Question = E_Localize::AskEquipChangeSkill,
          .QuestionWithRefund = E_Localize::AskEquipChangeSkillMaterialExistRuby,
          .Abilities = {.Main = true},
          .Draw = [this](const Pieces& materials) { return Move(materials); },
          .Report =
              [] {
                PlaySession::CurrentUser()->AddEquipChangeSkillCount();
                App::Sound()->PlaySe("se_upgrade");
                EquipActions::Events().SendChangeEquipSkill();
              },
          .IsLast = true};
}

void EquipChangeSkillPopup::Listen() {
  const auto& rows = _abilityView->ViewItems();
  // A target that already carries a moved skill starts with that row chosen. ChooseOut then
  // refuses any other, so a second move replaces the moved skill and not another one.
  const auto changed = std::ranges::find_if(rows, [](auto& row) { return row->Ability()->IsChangeSkill(); });
  if (changed != rows.end()) Choose(_outAbility, *changed);
  _reset->GetNode().SetActive(changed != rows.end());

  _abilityView->OnClickMainAbility().Subscribe(this, [this](AbilityView::Row row) { ChooseOut(row); });
  _materialAbilityView->OnClickMainAbility().Subscribe(this, [this](AbilityView::Row row) { Choose(_inAbility, row); });
  ButtonClickEventHelper::OnClickEvent(_reset).Subscribe(this, [this] { return ResetAsync(); });
}

void EquipChangeSkillPopup::Pick(EquipListViewItem& cell) {
  const Ref<UserEquipModel>& piece = cell.Entry()->Data();
  _equipListView->ClearSelect();
  cell.Select();
  _materials->Reset(1);
  _materials->Toggle(piece);
  // The row chosen before belongs to the former material, so the player has to choose again from
  // the new one.
  _inAbility = nullptr;
  _emptyRoot->SetActive(false);
  _materialRoot->SetActive(true);
  _materialAbilityView->InitializeAsync(piece->DataEquip(), {.Main = true}).Forget();
}

void EquipChangeSkillPopup::ChooseOut(const AbilityView::Row& row) {
  if (_outAbility && _outAbility->Ability()->IsChangeSkill()) {
    return EquipActions::Tell(E_Localize::EquipChangeSkillErrorOnlyOne);
  }
  Choose(_outAbility, row);
}

// Deselecting comes before selecting, so a second tap on the chosen row leaves it selected.
void EquipChangeSkillPopup::Choose(AbilityView::Row& choice, const AbilityView::Row& row) {
  if (choice) choice->Select(false);
  choice = row;
  row->Select(true);
  UpdateButton();
}

Task<bool> EquipChangeSkillPopup::MayBeginAsync() {
  const auto key = _inAbility->Ability()->Master()->OverlapKey;
  // A key of 0 never clashes. The outgoing skill is left out of the search because it goes away: a
  // skill with key 3 may replace another with key 3, but not join a third that has it.
  const bool overlaps =
      key != 0 && _currentEquipModel->DataEquip()->MainSkills().Find([&](const Ref<DataCharacterAbility>& kept) {
        return kept != _outAbility->Ability() && kept->Master()->OverlapKey == key;
      });
  if (overlaps) EquipActions::Tell(E_Localize::EquipChangeSkillErrorOverlap);
  co_return !overlaps;
}

// The place and the skill are copied when this is called, so the returned function doesn't depend
// on the rows or on later taps.
EquipWorkPopup::Change EquipChangeSkillPopup::Move(const Pieces& materials) const {
  return [materials, target = _currentEquipModel, place = _outAbility->Ability()->SkillIndex(),
          skill = _inAbility->Ability()->ToUserEquipSkill()] {
    target->ClearChangeSKill();
    target->SetChangeSkill(place, skill);
    if (EquipActions::RubyRefund(materials) > 0) return;
    // The piece is logged in any case.
    New<UserLogUseCase>()->GetItem(E_LogEvent::ReturnRuby, New<DataRewardItem>(E_ItemType::Ruby, 0),
                                   {materials.First()->Uid()});
  };
}

Task<> EquipChangeSkillPopup::ResetAsync() {
  if (_isProcess || !co_await EquipActions::Ask(E_Localize::AskEquipChangeSkillReset)) co_return;
  // A local of the coroutine, so it lasts through the wait for the result until the window is told
  // to close.
  const FlagScope process(_isProcess);
  UpdateButton();
  _currentEquipModel->ClearChangeSKill();
  Settle();
  co_await ShowResultAsync();
  if (_closeButton) _closeButton->Click();
}
