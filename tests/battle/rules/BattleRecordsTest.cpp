/*
 * Tests three rules of a battle's bookkeeping by setting up state by hand and reading back counts,
 * validity and text.
 */
#include "battle/rules/BattleBreakSaveData.h"
#include "battle/rules/BattleChores.h"
#include "battle/rules/BattleLogData.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "master/shop/DailyItemRefillMaster.h"

TEST(BattleChores, ItemsAreRefilledOnceADayUpToTheirLimit) {
  Player player{{.session = true}};
  ReplaceRows<DailyItemRefillMaster>(&DailyItemRefillMaster::ItemId,
                                     R"([{"ItemId":101,"RefillCount":4,"LimitCount":10}])");
  auto items = New<UserItemUseCase>();
  // Adding the negated count empties the stock, so the counts below start from zero.
  items->Add(101, -items->GetModel(101)->Count());
  // Days to skip, the onlyFirst argument and the count expected. A day later onlyFirst gives
  // nothing but uses nothing up, so the plain call of the same day still lifts 4 to 8; then 8 + 4
  // is cut to 10.
  for (auto [daysLater, onlyFirst, count] :
       {std::tuple{0, true, 4}, {0, false, 4}, {1, true, 4}, {0, false, 8}, {1, false, 10}, {1, false, 10}}) {
    player.SkipDays(daysLater);
    player.Run(BattleChores::CheckRefillItemAsync(onlyFirst, false));
    EXPECT_EQ(items->GetModel(101)->Count(), count);
  }
}

TEST(BattleBreak, IsValidWhileAnythingIsLeftToFight) {
  Player player;
  auto record = New<BattleBreakSaveData>();
  record->World = record->Index = 1;
  EXPECT_FALSE(record->IsValid());
  record->HeroStatus = New<StatusRawData>();
  EXPECT_TRUE(record->IsValid());
  record->Time = 9012.5f;
  EXPECT_FALSE(record->IsValid());

  record->RemainWave.Add(New<WaveInfo>());
  record->RemainWave[0]->id = 77;
  record->ContinueTime = 7.9f;
  record->Save();
  EXPECT_TRUE(BattleBreakSaveData::Load()->IsValid());
  // Fractions are dropped, so 9012.5 becomes 9012 and 7.9 becomes 7; the wave's id closes the
  // list.
  EXPECT_EQ(BattleBreakSaveData::Load()->GetLogEx().Items(), (std::vector{1, 1, 0, 9012, 0, 0, 0, 7, 77}));
}

TEST(BattleLog, KeepsItsLatestLines) {
  BattleLogData log;
  EXPECT_EQ(log.ToCsv(), "<BattleLog MapInfoLogs>\n\n\n<CSV Log>\nTimeTick, LogType, Log, TargetId, LogValue\n");
  for (int64_t i = 0; i < 1500; ++i) log.Add({DateTime(2027, 1, 6).Ticks(), BattleLogType::Die, "Die Ann", 3, i});
  // Of 1500 lines the values 500 to 1499 remain: beyond 1000 the oldest give way.
  EXPECT_EQ(log.Logs.front().LogValue, 500);
  EXPECT_TRUE(log.ToString().ends_with(" : Die > Die Ann. TargetId 3, LogValue 1499"));
}
