/*
 * Gives the hero one attack and two support abilities, fills the ability board from its prefab and
 * taps every cell to learn what each one shows and reports.
 */
#include <gmock/gmock.h>

#include "TestGame.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/widgets/Button.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/define/SkillEnums.h"
#include "ui/ability/RandomAbilityInventoryView.h"
#include "ui/ability/RandomAbilityView.h"
#include "ui/main/PanelManager.h"

TEST(AbilityBoard, ShowsEachSupportAbilityAtItsLevelAndTellsOfTaps) {
  TestGame game;
  auto firstOf = [](E_RandomAbilitySlot kind) {
    return EquipSkillMaster::By<&EquipSkillMaster::RandomAbilityType>(int32_t(kind)).First()->id;
  };
  const int32_t support = firstOf(E_RandomAbilitySlot::Support);
  auto hero = PlaySession::CurrentHero();
  // The ids support and support + 1 are two levels of one ability, so they should share a single
  // cell at level 2. The attack is there to prove that the board leaves it out.
  for (int32_t id : {firstOf(E_RandomAbilitySlot::Attack), support, support + 1}) {
    auto pick = New<UserCharacterRandomAbility>();
    pick->Ability = DataCharacterAbility::Create(id)->ToUserEquipSkill();
    hero->AddSelectRandomAbility(pick);
  }
  auto board = Prefab::Load("Prefab/Piece/AbilityBoard")
                   ->CopyTo(PanelManager::Instance()->GetNode())
                   ->Get<RandomAbilityInventoryView>();
  std::vector<std::pair<int32_t, int32_t>> tapped;
  auto listening = board->OnClick().Subscribe(
      [&](auto ability, int32_t level) { tapped.emplace_back(ability->EquipSkillId(), level); });
  // Filling the board a second time must not add cells: the count below is still 5.
  for (bool showLevel : {false, true}) game.Await(board->InitiailzeAsync(hero, showLevel));

  auto cells = board->GetNode().GetAllBelow<RandomAbilityView>();
  EXPECT_EQ(cells.size(), 5u);
  // Taps the empty cells too; they must report nothing, so only one entry is expected.
  for (auto& cell : cells) cell->Get<Button>()->Click();
  EXPECT_THAT(tapped, testing::ElementsAre(std::pair(support + 1, 2)));
}
