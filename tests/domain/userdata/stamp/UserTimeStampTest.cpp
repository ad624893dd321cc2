/*
 * Moves the clock past time stamps and checks when each becomes due. A use case joins the stored
 * stamp with its rule, which comes from the remote settings or else from the tables. Rules count
 * either elapsed seconds or resets at fixed hours of the day.
 */
#include <gtest/gtest.h>

#include "base/time/NTP.h"
#include "domain/OnlinePlayer.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/stamp/UserTimeStampRepository.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/Calendar.h"
#include "master/config/TimeStampMaster.h"
#include "master/define/E_TIMESTAMP.h"

TEST(TimeStamp, AnIntervalIsStretchedByItsRateAndAKeyWithoutARuleIsNeverDue) {
  Player player;
  TimeStampMaster::Get("DATA_SAVE")->Time = 300;
  auto stamps = New<UserTimeStampUseCase>();
  EXPECT_FALSE(stamps->GetModel("NO_SUCH_RULE")->IsTimeAvailable());

  auto stamp = stamps->GetModel(E_TIMESTAMP::DATA_SAVE);
  stamp->Stamp();
  // Stamping changes just this model. The store still has the old state, so a newly fetched one is
  // due until Update.
  EXPECT_TRUE(stamps->GetModel(E_TIMESTAMP::DATA_SAVE)->IsTimeAvailable());
  stamps->Update(stamp);
  // The skips add up to 299, 300, 599 and 600 seconds. With an interval of 300 the plain stamp is
  // due from 300 on, and at rate 2 from 600 on.
  for (auto [seconds, plain, stretched] :
       {std::tuple{299, false, false}, {1, true, false}, {299, true, false}, {1, true, true}}) {
    Calendar::Skip(TimeSpan::FromSeconds(seconds));
    stamp = stamps->GetModel(E_TIMESTAMP::DATA_SAVE);
    EXPECT_EQ(std::pair(stamp->IsTimeAvailable(), stamp->IsTimeAvailable(2)), std::pair(plain, stretched));
  }
}

TEST(TimeStamp, TheRemoteRuleGoesBeforeTheTables) {
  OnlinePlayer player;
  player.ChangeSettings([](JsonValue& settings) {
    settings.Ensure("timestamp") =
        JsonValue::Read(R"({"List": [{"StampType": "LOGIN_BONUS", "Time": 5, "LogicType": "ElapsedSec"}]})");
  });
  // The settings give this key an interval of 5 elapsed seconds, so being due after 5 shows that
  // they won over the table's daily rule.
  auto stamp = New<UserTimeStampUseCase>()->GetModel(E_TIMESTAMP::LOGIN_BONUS);
  stamp->Stamp();
  EXPECT_FALSE(stamp->IsTimeAvailable());
  player.Skip(TimeSpan::FromSeconds(5));
  EXPECT_TRUE(stamp->IsTimeAvailable());
}

TEST(TimeStamp, ADailyRuleIsDueAtTheNextResetAndTheLeaguesTwiceAsOftenAtWeekends) {
  Player player;
  auto stamps = New<UserTimeStampUseCase>();
  auto at = [](int day, int hour) { return DateTime(2027, 2, day, hour, 0, 0, DateKind::Utc); };  // the 1st: a Monday
  struct Row {
    const char* Key;
    int32_t Hours;
    DateTime Stamped, Due;
  };
  // Resets are counted from midnight in steps of Hours, and a stamp made exactly at a reset waits
  // for the next. A step of 7 gives 0, 7, 14 and 21 o'clock, then midnight again, so a stamp at 22
  // is due at 0. At the weekend PVP_REFRESH halves its step in whole hours: 24 becomes 12, and 5
  // becomes 2. The rows are in order of time, so the clock only moves forward.
  for (auto row : {Row{"LOGIN_BONUS", 24, at(1, 10), at(2, 0)},
                   {"LOGIN_BONUS", 24, at(3, 0), at(4, 0)},
                   {"LOGIN_BONUS", 12, at(4, 11), at(4, 12)},
                   {"PVP_REFRESH", 24, at(5, 11), at(6, 0)},
                   {"PVP_REFRESH", 24, at(6, 11), at(6, 12)},
                   {"PVP_REFRESH", 24, at(6, 13), at(7, 0)},
                   {"PVP_REFRESH", 5, at(7, 1), at(7, 2)},
                   {"LOGIN_BONUS", 7, at(8, 22), at(9, 0)}}) {
    SCOPED_TRACE(row.Stamped.ToText());
    TimeStampMaster::Get(row.Key)->Time = row.Hours;
    auto entity = New<UserTimeStampEntity>();
    entity->Key = row.Key;
    entity->Tick = row.Stamped.Ticks();
    stamps->Set(entity);

    // Two seconds on either side of the reset pin the moment down.
    Calendar::SkipTo(row.Due.AddSeconds(-2));
    EXPECT_FALSE(stamps->GetModel(row.Key)->IsTimeAvailable());
    Calendar::SkipTo(row.Due.AddSeconds(2));
    EXPECT_TRUE(stamps->GetModel(row.Key)->IsTimeAvailable());
  }
  // The last stamp was made on the 8th at 22 o'clock, so comparing day and hour without the month
  // would call it not yet due.
  Calendar::SkipTo({2027, 3, 8, 9, 0, 0, DateKind::Utc});  // the stamp's day of the month again
  EXPECT_TRUE(stamps->GetModel("LOGIN_BONUS")->IsTimeAvailable());
}
