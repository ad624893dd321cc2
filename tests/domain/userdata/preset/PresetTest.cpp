/*
 * Saves a loadout of hero and user in a numbered preset, changes or damages one side, and loads it
 * again. Set takes the current state, and Load puts it back into the same hero and user and tells
 * whether it could. The tests settle what a preset may lack and still load, and that stored
 * presets are marked for the cloud.
 */
#include "base/App.h"
#include "domain/Player.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/preset/UserPresetRepository.h"
#include "domain/userdata/preset/UserPresetUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/data/Json.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/SkillEnums.h"
#include "master/text/Localize.h"

TEST(Presets, BringTheWholeLoadoutBack) {
  Player player{{.sample = E_SamplePlayer::Late}};
  auto user = player.User();
  auto hero = player.Hero();
  auto presets = New<UserPresetUseCase>();
  // Takes the hero as JSON text, so that later changes to the hero can't reach the saved value.
  // Attack and health are included because they are derived and would stay wrong if loading
  // restored the slots alone.
  auto loadout = [&] {
    return std::tuple(Json::Write(hero->ToEntity()), user->EquipSkills().Items(), user->CurrentAbilitySlot(),
                      user->CurrentCharacterUid(), hero->DataCharacter()->Atk(), hero->DataCharacter()->Hp());
  };
  auto saved = loadout();
  presets->Set(2, hero, user);

  hero->ChangeHero(App::Repository()->Character()->Get(3), nullptr);
  user->ChangeCharacter(3);
  hero->SetEquip(E_EquipSlot::Weapon, New<UserEquipUseCase>()->GetModel(1));
  hero->UnEquipPet(1);
  hero->UnEquipRune(0);
  hero->UpdateVarkelAbility({});
  user->SetAbilitySlot(2);
  user->SetEquipMainSkills(E_MainSkillSlot::Support, {});

  EXPECT_TRUE(player.Run(presets->Load(2, hero, user)));
  EXPECT_EQ(loadout(), saved);
}

TEST(Presets, EmptySlotsAndLostCompanionsLoadButASoldPieceDoesNot) {
  Player player;
  auto user = player.User();
  auto hero = player.Hero();
  auto presets = New<UserPresetUseCase>();
  EXPECT_FALSE(player.Run(presets->Load(1, hero, user)));

  presets->Set(1, hero, user);
  // A list of one must still fill three pet slots, and the unknown pet becomes an empty one.
  presets->Get(1)->Pets = {404};  // saved when there was one slot
  presets->Get(1)->Skills = {0, 404, -1};
  EXPECT_FALSE(presets->HasLostRunes(1));
  // 0 is an empty rune slot and not a loss; 404 is one. The preset loads all the same.
  presets->Get(1)->Runes = {0, 404};
  EXPECT_TRUE(presets->HasLostRunes(1));
  EXPECT_TRUE(player.Run(presets->Load(1, hero, user)));
  EXPECT_THAT(hero->PetIds().Items(), testing::ElementsAre(0, 0, 0));
  EXPECT_EQ(hero->Equips().Count(), 6);

  // A missing piece of equipment refuses the whole preset, and nothing of it may be applied before
  // that is known: the ability slot keeps its value.
  presets->Get(1)->Equips[1] = 404;
  presets->Get(1)->AbilitySlot = 3;
  EXPECT_FALSE(player.Run(presets->Load(1, hero, user)));
  EXPECT_NE(user->CurrentAbilitySlot(), 3);

  EXPECT_FALSE(presets->CheckValid(1, true));
  // The message isn't there when CheckValid returns, so frames are played until it shows.
  player.PlayUntil([&] { return !player.Dialogs.empty(); });
  EXPECT_THAT(player.Dialogs,
              testing::ElementsAre(testing::HasSubstr(Localize::Get(E_Localize::PresetLoadErrorByEquip))));
}

TEST(Presets, ASlotThatWasEmptyTakesWhatWasFoundSince) {
  Player player;
  auto user = player.User();
  auto hero = player.Hero();
  auto presets = New<UserPresetUseCase>();
  ASSERT_TRUE(hero->IsSlotEmpty(E_EquipType::Ring));
  presets->Set(1, hero, user);
  New<RewardUseCase>(user, hero)->Apply(New<DataRewardItem>(E_ItemType::Equip, 15101, 1));
  // The preset was saved with no ring, yet loading it must not leave that slot bare now that a
  // ring is owned.
  EXPECT_TRUE(player.Run(presets->Load(1, hero, user)));
  EXPECT_FALSE(hero->IsSlotEmpty(E_EquipType::Ring));
}

TEST(Presets, EveryChangeReachesTheCloudWhole) {
  Player player;
  auto store = App::Repository()->Preset();
  auto presets = New<UserPresetUseCase>();
  auto user = player.User();
  user->SetAbilitySlot(2);
  // Saving 2 again replaces the preset instead of adding another, and the list is ordered by
  // index, not by the time of saving.
  for (int32_t index : {2, 1, 2}) presets->Set(index, player.Hero(), user);
  EXPECT_THAT(store->GetAll().Select([](auto& preset) { return preset->Index; }).Items(), testing::ElementsAre(1, 2));
  EXPECT_EQ(presets->Get(2)->ToDic()["AbilitySlot"], JsonValue(2));

  store->ClearUpdateDB();
  presets->Remove(1);
  EXPECT_TRUE(store->NeedUpdateDB());
}
