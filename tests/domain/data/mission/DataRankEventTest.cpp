/*
 * Checks who may enter a rank event: numbers 1 to 3 follow the order of the rows put in the table,
 * and the Defence event opens for the FirstWorld sample but not for the New one.
 */
#include "domain/data/mission/DataRankEvent.h"

#include "domain/Player.h"
#include "domain/TestRows.h"
#include "master/mission/RankEventMaster.h"

TEST(DataRankEvent, TakesThoseWhoHaveOpenedItsMode) {
  for (auto sample : {E_SamplePlayer::New, E_SamplePlayer::FirstWorld}) {
    Player player{{.session = true, .sample = sample}};
    ReplaceRows<RankEventMaster>(R"([{"Type": "Stage"}, {"Type": "Defence"}, {"Type": "StageHard"}])");
    EXPECT_TRUE(New<DataRankEvent>(1)->CanEntry());
    EXPECT_EQ(New<DataRankEvent>(2)->CanEntry(), sample == E_SamplePlayer::FirstWorld);
    EXPECT_FALSE(New<DataRankEvent>(2)->GetMessageNeedUnlock().empty());
    EXPECT_FALSE(New<DataRankEvent>(3)->CanEntry());
    EXPECT_FALSE(New<DataRankEvent>(404)->IsReady(0));
  }
}
