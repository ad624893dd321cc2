/*
 * Takes main skills through adding cards, awakening, levelling and resetting, and checks which of
 * them the use case lists. A model is fetched, changed and handed back with Update. Caps and slot
 * counts come from config values that the tests set themselves, while rows and prices come from
 * the tables.
 */
#include <map>

#include "base/App.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/shop/DataPayGroup.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillModel.h"
#include "domain/userdata/skill/UserMainSkillRepository.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "master/define/SkillEnums.h"
#include "master/hero/MainSkillMaster.h"

TEST(MainSkills, CardsAwakenAndAwakeningsRaiseTheCap) {
  Player player;
  auto row = MainSkillMaster::GetList().First();
  SetConfig("SkillAwakeningMaxLevel", 3);
  SetConfig("AddLevelByAwakeLevel", 5);
  auto skills = New<UserMainSkillUseCase>();
  std::vector<int32_t> added;
  auto subscription =
      App::Repository()->Skill()->OnAdd().Subscribe([&](int32_t, int32_t count) { added.push_back(count); });

  skills->Add(row->Key, 0);
  auto skill = skills->GetModel(row->Key);
  // Without cards the awakening does nothing and the level stays 0.
  skill->Awakening();
  EXPECT_EQ(skill->Level(), 0);

  skills->Add(row->Key, 1000);
  skill = skills->GetModel(row->Key);
  // The first awakening lifts level 0 to 1 and adds nothing to the cap, the next two add 5 each,
  // and the fourth is past the limit of 3. That gives 0, 5, 10 and 10 again. The total of cards
  // stays 1000 throughout.
  for (int32_t extraLevels : {0, 5, 10, 10}) {
    skill->Awakening();
    EXPECT_EQ(skill->Level(), 1);
    EXPECT_EQ(skill->MaxLevel(), row->MaxLevel + extraLevels);
    EXPECT_EQ(skill->TotalCardCount(), 1000);
  }
  // Far more attempts than there are levels, so those beyond the cap must have no effect.
  for (int i = 0; i < 1000; ++i) skill->LevelUp();
  skills->Update(skill);

  EXPECT_EQ(skills->GetModel(row->Key)->Level(), row->MaxLevel + 10);
  EXPECT_LT(skills->GetModel(row->Key)->CardCount(), 1000);
  EXPECT_THAT(added, testing::ElementsAre(0, 1000));
}

TEST(MainSkills, AResetRefundsEveryLevelButTheFirst) {
  Player player;
  auto row = MainSkillMaster::GetList().First();
  auto entity = New<UserMainSkillEntity>();
  entity->Id = row->Key, entity->Level = 3, entity->ALevel = 1;
  auto skill = New<UserMainSkillModel>(entity);

  std::map<int32_t, int64_t> paid, refunded;
  // Level 1 is free, so a skill at level 3 has paid the prices of levels 2 and 3. Sums by item id
  // make the comparison independent of order and of how the refund is split.
  for (int32_t level : {2, 3}) {
    auto price = New<DataPayGroup>(row->LevelUpTable)->GetLevel(level);
    for (auto& item : price->PayItems()) paid[item->ItemId()] += item->Count();
  }
  for (auto& item : skill->GetUsedItem()) refunded[item->ItemId()] += item->ItemValue();
  // Two empty maps would be equal too, so there must be something paid.
  EXPECT_FALSE(paid.empty());
  EXPECT_EQ(refunded, paid);

  skill->ResetLevel();
  EXPECT_TRUE(skill->GetUsedItem().empty());
}

TEST(MainSkills, OnlyOpenSlotsCountAndListsGoById) {
  Player player;
  SetConfig("MainSkillSlotCountAttack", 2);
  auto skills = New<UserMainSkillUseCase>();
  auto idsOf = [](auto models) { return models.Select([](auto& skill) { return skill->Id(); }).Items(); };
  // 404 has no table row and shows up in no list. 102 is never added, yet it is equipped below.
  for (int32_t id : {103, 101, 404}) skills->Add(id, 1);
  auto user = player.User();
  user->SetEquipMainSkills(E_MainSkillSlot::Attack, {103, 102, 101});

  // Two slots are open, so 101 in the third doesn't count. The result is sorted by id, not by
  // slot.
  EXPECT_THAT(idsOf(skills->GetEquipSkills(user, player.Hero())), testing::ElementsAre(102, 103));
  // Without the flag, just the owned skills in the order they were added. With it, the other rows
  // join in and the list goes by id.
  EXPECT_THAT(idsOf(skills->GetAll()), testing::ElementsAre(103, 101));
  auto all = idsOf(skills->GetAll(true));
  EXPECT_EQ(all.size(), MainSkillMaster::By<&MainSkillMaster::Index>(0).size());
  EXPECT_TRUE(std::ranges::is_sorted(all));
}
