/*
 * Follows one pet from its first cards to its top level through UserPetUseCase, checking after
 * each step the cards left and the abilities it opens for all heroes. A model is fetched, levelled
 * and handed to Update before the next look.
 */
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/pet/UserPetRepository.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "master/growth/VarkelUpgradeMaster.h"
#include "master/hero/HeroAbilityMaster.h"

TEST(Pets, LevelsCostCardsAndOpenAbilitiesForEveryHero) {
  Player player;
  auto row = PetMaster::GetList().First();
  SetConfig("MaxPetLevel", 2);
  int32_t skill = VarkelUpgradeMaster::Get(1)->EquipSkill;
  // Two of these rows can ever count. The second is for the pet's own hero only, and the third
  // names a skill that doesn't exist.
  ReplaceRows<HeroAbilityMaster>(Format(R"([
      {{"GroupKey": {0}, "Level": 0, "ApplyType": "All", "EquipSkillId": {1}}},
      {{"GroupKey": {0}, "Level": 1, "ApplyType": "Self", "EquipSkillId": {1}}},
      {{"GroupKey": {0}, "Level": 1, "ApplyType": "All", "EquipSkillId": 987654}},
      {{"GroupKey": {0}, "Level": 2, "ApplyType": "All", "EquipSkillId": {1}}}])",
                                        row->HeroAbilityKey, skill));
  auto pets = New<UserPetUseCase>();
  EXPECT_FALSE(pets->GetModel(row->id));
  pets->Add(row->id, 400);
  pets->Add(row->id, 600);
  EXPECT_TRUE(pets->GetAllCharacterAbilities().empty());

  int32_t cards = 1000;
  // The third round tries to level beyond the maximum of 2, which must change nothing and cost no
  // cards.
  for (auto [level, abilities] : {std::pair{1, 1}, {2, 2}, {2, 2}}) {
    auto pet = pets->GetModel(row->id);
    // The price has to be read before LevelUp, since afterwards the model stands at the next
    // level.
    if (!pet->IsMaxLevel()) cards -= pet->NeedCount();
    pet->LevelUp();
    pets->Update(pet);
    EXPECT_EQ(pet->Data()->Level(), level);
    EXPECT_EQ(pets->GetModel(row->id)->CardCount(), cards);
    EXPECT_EQ(pets->GetAllCharacterAbilities().Count(), abilities);
  }
  EXPECT_LT(cards, 1000);
  EXPECT_EQ(pets->GetAll().Count(), PetMaster::GetList().Count());
}
