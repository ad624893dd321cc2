/*
 * Two windows that show skills and open SkillDetailPopup for the one touched. They pass it the
 * skill's data rather than the player's model, which selects its view without upgrade buttons.
 * Both subscribe to their views first and then stay in ShowUntilClosed until the close button ends
 * them.
 */
#include "ui/skill/MainSkillEquipInfoPopup.h"

#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/SkillEnums.h"
#include "ui/ability/AbilityInfoPopups.h"
#include "ui/ability/RandomAbilitySelectInfoPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/skill/SkillDetailPopup.h"

// Adds the button for the picks, then leaves the rest to the overload for plain hero data, which
// doesn't touch that button.
Task<> MainSkillEquipInfoPopup::ShowAsync(Ref<UserCharacterModel> character) {
  _randomSelectInfo->GetNode().SetActive(true);
  ButtonClickEventHelper::OnClickEvent(_randomSelectInfo).Subscribe(this, [character] {
    return OpenWindow<RandomAbilitySelectInfoPopup>(character);
  });
  return ShowAsync(character->DataCharacter());
}

Task<> MainSkillEquipInfoPopup::ShowAsync(Ref<DataCharacterHero> data) {
  co_await _randomAbilityView->InitiailzeAsync(data, true);
  RandomAbilityInfoPopup::OpenFrom(*_randomAbilityView, true);
  // Rows are matched to slot kinds by position, the first to the enum value 1. The order of
  // `_skills` must therefore follow the enum.
  for (int32_t number = 1; auto& row : _skills) {
    const auto kind = E_MainSkillSlot(number++);
    co_await row->InitializeAsync(
        data->DataMainSkills().Where([kind](auto& skill) { return skill->SlotType() == kind; }));
    row->OnClickData().Subscribe(this, [](Ref<DataMainSkill> skill) { return OpenWindow<SkillDetailPopup>(skill); });
  }
  co_await ShowUntilClosed(this, _close);
}

Task<> MainSkillListViewPopup::ShowAsync(List<Ref<UserMainSkillModel>> skills) {
  auto ordered = skills.Copy();
  // Negated values put high levels first, then high grades; the lower id settles a tie. Level 3 of
  // grade 2 comes before level 3 of grade 1. A copy is sorted, so the caller's list keeps its
  // order.
  ordered.SortBy([](auto& skill) { return std::tuple(-skill->Level(), -skill->Data()->Grade(), skill->Id()); });
  co_await _listView->InitializeAsync(ordered, List<int32_t>(), false);
  _listView->OnClick().Subscribe(
      this, [](Ref<UserMainSkillModel> skill) { return OpenWindow<SkillDetailPopup>(skill->Data()); });
  co_await ShowUntilClosed(this, _close);
}
