#include "base/App.h"
#include "domain/OwnRows.h"
#include "domain/Player.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/pet/UserPetRepository.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/save/IRepository.h"

TEST(Pets, LevelsCostCardsAndOpenAbilitiesForEveryHero) {
  Player player;
  auto row = PetMaster::GetList().First();
  std::string group = std::to_string(row->HeroAbilityKey),
              skill = std::to_string(VarkelUpgradeMaster::Get(1)->EquipSkill);
  UseSetting("MaxPetLevel", 2);
  UseRows<&HeroAbilityMaster::id>({"id", "GroupKey", "Level", "ApplyType", "EquipSkillId"},
                                  {{"1", group.c_str(), "0", "All", skill.c_str()},
                                   {"2", group.c_str(), "1", "Self", skill.c_str()},
                                   {"3", group.c_str(), "1", "All", "987654"},
                                   {"4", group.c_str(), "2", "All", skill.c_str()}});
  auto pets = New<UserPetUseCase>(App::Repository()->Pet());
  EXPECT_FALSE(pets->GetModel(row->id));
  pets->Add(row->id, 400);
  pets->Add(row->id, 600);
  EXPECT_TRUE(pets->GetAllCharacterAbilities().empty());

  int32_t cards = 1000;
  for (auto [level, abilities] : {std::pair{1, 1}, {2, 2}, {2, 2}}) {
    auto pet = pets->GetModel(row->id);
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
