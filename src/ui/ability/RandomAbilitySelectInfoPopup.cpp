/*
 * Lists the picks of a run, each with the abilities that were offered, beneath the abilities now
 * held. The hero's stored picks are turned into rows once, when the popup is shown. A tap on an
 * icon in a row goes through the list's shared context to a single subscription, which opens the
 * ability's info.
 */
#include "ui/ability/RandomAbilitySelectInfoPopup.h"

#include "base/screen/UIExtension.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "master/define/SkillEnums.h"
#include "master/text/Localize.h"
#include "ui/ability/AbilityInfoPopups.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/ShowUntilClosed.h"

namespace {

/// Abilities that the tables no longer have are left out.
List<RandomAbilitySelectInfoPopupListData> RowsOfPicks(const UserCharacterModel& character) {
  List<RandomAbilitySelectInfoPopupListData> rows;
  int32_t number = 0;
  for (auto& pick : character.SelectAbilitySkillsForDTO()) {
    RandomAbilitySelectInfoPopupListData row{
        .Level = pick->Group == int32_t(E_RandomAbilityTableType::Default) ? ++number : 0,
        .Select = DataCharacterAbility::Create(pick->Ability->SkillId)};
    // The number is already taken here. If the second of three default picks is left out, the
    // others still show as 1 and 3.
    if (!row.Select) continue;
    for (int32_t id : pick->List) {
      if (auto offered = DataCharacterAbility::Create(id)) row.List.Add(offered);
    }
    rows.Add(row);
  }
  return rows;
}

}  // namespace

void RandomAbilitySelectInfoPopupListViewItem::OnCreated(const Data& data, int32_t index) {
  for (auto& icon : _iconViews) {
    // The icon's data is read at the tap, so it fits the row that UpdateData filled in last.
    icon->OnClick().Subscribe(this, [this, icon] { Context()->SubjectClick.Send(icon->Data()); });
  }
  ListItemViewAnimation::OnCreated(data, index);
}

void RandomAbilitySelectInfoPopupListViewItem::UpdateData(const Data& data) {
  UIExtension::Set(_level, data.Level < 1 ? Localize::Get("AbilityBonusPick") : std::to_string(data.Level));
  UIExtension::Set(_desc, data.Select->Name());
  for (int32_t place = 0; auto& icon : _iconViews) {
    // With 2 offers and 3 icons the third gets null, and its box is hidden. Offers beyond the
    // number of icons don't show.
    const auto offered = place < data.List.Count() ? data.List[place++] : nullptr;
    icon->GetNode().Parent()->SetActive(bool(offered));
    if (offered) icon->InitiailzeAsync(offered, offered->EquipSkillId() == data.Select->EquipSkillId()).Forget();
  }
}

Task<> RandomAbilitySelectInfoPopupListView::InitializeAsync(List<RandomAbilitySelectInfoPopupListData> rows) {
  Initialize();
  SetList(rows);
  co_return;
}

Task<> RandomAbilitySelectInfoPopup::ShowAsync(Ref<UserCharacterModel> character) {
  co_await _randomAbilityView->InitiailzeAsync(character, true);
  RandomAbilityInfoPopup::OpenFrom(*_randomAbilityView, true);

  const auto rows = RowsOfPicks(*character);
  co_await _listView->InitializeAsync(rows);
  _listView->OnClick().Subscribe(
      this, [](Ref<DataCharacterAbility> ability) { return OpenWindow<RandomAbilityInfoPopup>(ability, false); });
  _empty->SetActive(rows.Count() == 0);
  // Awaited last, so that the lists are filled beforehand and ShowAsync ends with the popup.
  co_await ShowUntilClosed(this, _close);
}
