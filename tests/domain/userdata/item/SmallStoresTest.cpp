/*
 * Checks three small stores: items, treasure boxes and statistics. The use cases change records
 * and the repositories hold them, announce changes and write them out for the save, which the
 * tests read through ToDB.
 */
#include <gtest/gtest.h>

#include "domain/Player.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemRepository.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/save/RepositoryMain.h"
#include "domain/userdata/team/UserStatisticsModel.h"
#include "domain/userdata/team/UserStatisticsRepository.h"
#include "domain/userdata/team/UserStatisticsUseCase.h"
#include "domain/userdata/treasure/UserTreasureRepository.h"
#include "domain/userdata/treasure/UserTreasureUseCase.h"

namespace {
struct SmallStores : testing::Test {
  Player player;
  // A fresh repository replaces the one that came with the player, so that the stores start empty
  // and uids and written rows can be foretold.
  SmallStores() { App::Services().Repository = New<RepositoryMain>(); }
};
}  // namespace

TEST_F(SmallStores, ItemsChangeOnlyThroughTheStoreWhichTellsEachChange) {
  auto store = App::Repository()->Item();
  auto items = New<UserItemUseCase>();
  std::string events;
  store->OnAdd().Subscribe(store.get(), [&](auto item) { events += "add" + std::to_string(item->Count) + " "; });
  store->OnUpdate().Subscribe(store.get(), [&](auto item) { events += "set" + std::to_string(item->Count) + " "; });

  EXPECT_EQ(items->GetModel(20)->Count(), 0);
  EXPECT_TRUE(store->GetAll().empty());
  items->Add(20, 3);
  items->Add(20, 2);
  // Get hands out a copy, so the 99 never reaches the store and the count below is still 5.
  store->Get(20)->Count = 99;
  auto item = items->GetModel(20);
  EXPECT_EQ(item->Count(), 5);
  item->Remove(6);
  items->Update(item);

  // Add sends both events with the new total, not the amount added. Removing 6 from 5 stops at 0;
  // the row stays in the store, but GetAll leaves it out.
  EXPECT_EQ(events, "add3 set3 add5 set5 set0 ");
  EXPECT_TRUE(items->GetAll().empty());
  EXPECT_EQ(store->ToDB().Write(), R"([{"Count":0,"ItemId":20}])");
}

TEST_F(SmallStores, ABoxOpensOnce) {
  auto store = App::Repository()->Treasure();
  auto treasures = New<UserTreasureUseCase>();
  auto first = New<UserTreasureEntity>(), second = New<UserTreasureEntity>();
  EXPECT_EQ(treasures->Add(first), 1u);
  EXPECT_EQ(treasures->Add(second), 2u);
  store->ClearUpdateDB();

  EXPECT_TRUE(treasures->Use(first));
  EXPECT_FALSE(treasures->Use(first));
  EXPECT_TRUE(store->NeedUpdateDB());
  EXPECT_EQ(treasures->Add(New<UserTreasureEntity>()), 3u);
}

TEST_F(SmallStores, CountersOfOneRunStayOutOfTheStore) {
  auto store = App::Repository()->Statistics();
  auto statistics = New<UserStatisticsUseCase>();
  // The counter with the empty key is the one that is not stored. The rest are written in order of
  // their keys.
  for (auto key : {"kills", "", "dashes", "kills"}) {
    auto counter = statistics->Get(key);
    counter->Add();
    statistics->Update(counter);
  }
  EXPECT_EQ(store->ToDB().Write(), R"([{"Key":"dashes","Count":1},{"Key":"kills","Count":2}])");
}
