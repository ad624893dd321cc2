/*
 * Lets the player pick one ability out of those that both the deck and a table contain.
 * `ShowAsync` builds the offers, lays out a cell for each and then waits on the confirm button.
 * Meanwhile a click on a cell runs `Choose`, which keeps the cell in `_current` and fills in the
 * details. `_current` is the one link between the two: the waiting loop reads it at each confirm.
 */
#include "ui/ability/SelectRandomAbilityPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/rules/ability/DeckRandomAbililtyUseCase.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/SkillEnums.h"
#include "ui/ability/AbilityWords.h"
#include "ui/kit/CopyBeside.h"

namespace {

/// By their kinds, and within those as the deck has them.
AbilityList AllowedAbilities(const List<int32_t>& deck, int32_t table) {
  // A row whose `Prob` is 0 or less doesn't allow its target, even though it stands in the table.
  List<int32_t> targets;
  for (auto& row : EquipSkillTableMaster::By<&EquipSkillTableMaster::GroupKey>(table)) {
    if (row->Prob > 0) targets.Add(row->TargetId);
  }
  AbilityList offers;
  for (int32_t id : deck) {
    // An id that the table lacks, or for which `Create` gives null, is passed over, so the list
    // holds no nulls.
    if (auto ability = targets.Contains(id) ? DataCharacterAbility::Create(id) : nullptr) offers.Add(ability);
  }
  offers.SortBy([](auto& ability) { return ability->Master()->RandomAbilityType; });
  return offers;
}

}  // namespace

Task<> SelectRandomAbilityPopupItem::InitializeAsync(Ref<DataCharacterAbility> ability) {
  Focus(false);
  return _selectRandomAbView->InitializeAsync(ability, 1, false);
}

Task<Ref<UserEquipSkill>> SelectRandomAbilityPopup::ShowAsync(int32_t equipSkillTable, Ref<UserDataModel> userDataModel,
                                                              Ref<UserCharacterModel> characterModel) {
  auto deck = New<DeckRandomAbililtyUseCase>(userDataModel, characterModel)->GetDeck(E_RandomAbilityTableType::Default);
  const auto offers = AllowedAbilities(deck, equipSkillTable);
  const bool preloads = GlobalConfigMaster::GetInt(E_GlobalConfig::RandomAbilityPopupPreLoad) == 1;

  SetOutsideToucheClose(false);
  // The setting decides whether the cells are made before the window opens or once it has opened;
  // either way they are made once.
  if (preloads) InitializeView(offers);
  co_await PopupBase::ShowAsync();
  if (!preloads) InitializeView(offers);

  ButtonClickEventHelper::SetClickSound(_confirm);
  Ref<UserEquipSkill> skill;
  // Without offers the loop is skipped: the window closes again at once and the answer stays null.
  // A confirm with nothing chosen shows a message and waits for the next click.
  while (!skill && offers.Count() > 0) {
    co_await _confirm->OnClick().First();
    if (!_current) {
      PopupExtension::ShowOk(App::Popup(), E_Localize::SelectRandomAbilityPopupError1).Forget();
      continue;
    }
    skill = New<UserEquipSkill>();
    skill->SkillId = _current->Data()->EquipSkillId();
  }
  co_await HideAsync();
  co_return skill;
}

void SelectRandomAbilityPopup::InitializeView(const AbilityList& offers) {
  for (auto& ability : offers) {
    auto cell = CopyBeside(_template);
    cell->InitializeAsync(ability).Forget();
    cell->OnClick().Subscribe(this, [this, cell] { Choose(cell); });
  }
}

void SelectRandomAbilityPopup::Choose(Handle<SelectRandomAbilityPopupItem> cell) {
  // The old focus must go before the new one comes. If the same cell is clicked twice, the reverse
  // order would leave it chosen but without its focus.
  if (_current) _current->Focus(false);
  _current = cell;
  cell->Focus(true);
  UpdateDesc(cell->Data());
}

void SelectRandomAbilityPopup::UpdateDesc(const Ref<DataCharacterAbility>& ability) {
  _infoRoot->SetActive(true);
  _emptyRoot->SetActive(false);
  UIExtension::Set(_desc, WithAbilityValue(ability->DescDetailForRandomAbility(), *ability));
  UIExtension::Set(_skillName, ability->Name());
  UIExtension::SetOrHide(_skillProperty, ability->TextProperties());
  _selectRandomAbView->InitializeAsync(ability, 1, false).Forget();
}
