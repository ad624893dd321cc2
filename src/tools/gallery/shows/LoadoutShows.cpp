/*
 * Shows the side equipment box and the ability board together on one sheet. The state they display
 * is prepared first: a slot is flagged as new before the box is built, and abilities are added to
 * the current hero before the board is initialized with that hero.
 */
#include "base/App.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "engine/scene/Prefab.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/ability/RandomAbilityInventoryView.h"
#include "ui/equipment/SideEquipBoxView.h"
#include "ui/main/PanelManager.h"

namespace {
/// Three levels of the first support ability, and one of the second.
void PickSupportAbilities(UserCharacterModel& hero) {
  // Ids divisible by 100 are taken as first levels, and the next levels follow them. If the first
  // two matches were 300 and 400, the picks would be 300, 301, 302 and 400. The table needs two
  // such support rows, and the first needs two further levels.
  auto firstLevels = EquipSkillMaster::By<&EquipSkillMaster::RandomAbilityType>(int32_t(E_RandomAbilitySlot::Support))
                         .Where([](auto& row) { return row->id % 100 == 0; });
  for (int32_t id : {firstLevels[0]->id, firstLevels[0]->id + 1, firstLevels[0]->id + 2, firstLevels[1]->id}) {
    auto pick = New<UserCharacterRandomAbility>();
    pick->Ability = DataCharacterAbility::Create(id)->ToUserEquipSkill();
    hero.AddSelectRandomAbility(pick);
  }
}
}  // namespace

void AddLoadoutShows(Gallery& gallery) {
  gallery.Add("SideEquipBoxAndAbilities", [](Driver& game) {
    auto sheet = Prefab::Load("Prefab/Gallery/Loadout")->CopyTo(PanelManager::Instance()->GetNode());
    auto hero = PlaySession::CurrentHero();
    App::NewFlag()->AddNewSlot(E_EquipType::Boots);
    auto box = sheet->Find("box")->Get<SideEquipBoxView>();
    game.Await(box->InitializeAsync());
    game.Await(box->ShowAsync());
    PickSupportAbilities(*hero);
    game.Await(sheet->Find("board")->Get<RandomAbilityInventoryView>()->InitiailzeAsync(hero, true));
  });
}
