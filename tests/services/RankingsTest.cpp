/*
 * Checks how scores and saves become ranked lists, how seasons are read from the tables, and how a
 * week's league is drawn. Each test that ranks builds a database and a settings file in a folder
 * of its own, sets raw records, calls Update by hand and reads the places that it has written. The
 * settings are written before RemoteSettings is built on them. Update is called again after a
 * change, to show that old rows are replaced.
 */
#include "services/Rankings.h"

#include <gtest/gtest.h>

#include <ctime>
#include <filesystem>

#include "Folder.h"
#include "engine/data/Files.h"
#include "engine/data/JsonValue.h"
#include "master/config/GlobalConfigMaster.h"
#include "services/LeagueDraws.h"

TEST(Rankings, FollowTheScoresOfTheSeason) {
  Folder folder;
  DatabaseHost database(folder / "players.db", [](auto) {});
  ASSERT_TRUE(Files::Write(folder / "settings.json",
                           R"({"ServerLive":{"Servers":[{"ServerIndex":1,"Season":2},{"ServerIndex":2}]}})"));
  RemoteSettings settings(database, folder / "settings.json", "");
  Rankings rankings(database, settings);

  auto set = [&](const DataPath& path, const char* json) { database.Set(path, JsonValue::Read(json)); };
  // Joins key and rank in the order of the keys, so "a3 " is player a in third place and "a_14 "
  // is player a of server 1 in fourth.
  auto ranks = [&](const DataPath& path) {
    std::string text;
    for (auto& [key, row] : database[path].Children()) text += key + std::to_string(row["Rank"].ToInteger()) + " ";
    return text;
  };
  set("1/user_stage_score",
      R"({"a":{"Score":100,"Season":2,"Ts":5},"b":{"Score":300,"Season":2},"c":{"Score":900,"Season":1},
                                "d":{"Score":100,"Season":2,"Ts":4}})");
  set("2/user_stage_score", R"({"e":{"Score":200,"Nick":"The Operator","HeroId":11}})");
  set("account/e/2", R"("Eve")");
  set("union/user_nodieboss_score", R"({"a_1":{"Score":1,"Server":1},"a_2":{"Score":2,"Server":2}})");
  // The league is ranked for the present week, so the test takes it from the real clock.
  std::string week = LeagueDraws::WeekOf(std::time(nullptr)).ToText();
  set("1/pvp_score/" + week, R"({"a":{"score":5,"name":"Ann"},"b":{"score":6}})");
  set("1/pvp_score/year_9999", R"({"week_001":{"c":{"score":1}},"week_002":{"c":{"score":1}}})");
  rankings.Update();
  // b leads with 300. a and d both have 100, and d is ahead because its time, 4, is earlier than
  // 5. c has the most points but from season 1, while the server is in season 2.
  EXPECT_EQ(ranks("1/ranked_stage"), "a3 b1 d2 ");
  EXPECT_EQ(ranks("union/ranked_stage"), "a_14 b_11 d_13 e_22 ");
  EXPECT_EQ(ranks("union/ranked_nodieboss"), "a_12 a_21 ");
  EXPECT_EQ(ranks("1/ranked_pvp/" + week), "a2 b1 ");
  // The name comes from the account and replaces the one that the score brought along.
  EXPECT_EQ(database["union/ranked_stage/e_2"].ToJson(),
            R"({"HeroId":11,"Nick":"Eve","Rank":2,"Score":200,"Server":2,"Uid":"e"})");

  set("1/user_stage_score/b", "null");
  // The row of b goes with its score, and the others move up.
  rankings.Update();
  EXPECT_EQ(ranks("1/ranked_stage"), "a2 d1 ");
}

TEST(Rankings, ForgetTheScoresOfTheModesWithTheirSeason) {
  Folder folder;
  DatabaseHost database(folder / "players.db", [](auto) {});
  ASSERT_TRUE(Files::Write(folder / "settings.json", R"({"ServerLive":{"Servers":[{"ServerIndex":1}]}})"));
  RemoteSettings settings(database, folder / "settings.json", "");
  // One score has no season, one has season 2 and one has season 3.
  for (const char* place : {"1/user_defence_score", "1/user_nodieboss_score", "union/user_nodieboss_score"})
    database.Set(
        place, JsonValue::Read(R"({"a_1":{"Score":900},"b_1":{"Score":800,"Season":2},"c_1":{"Score":7,"Season":3}})"));
  // Season 0 ranks all three. 2 and 3 each leave the one score with that number, and 4 leaves
  // none, so a score without a season counts only while none is set.
  for (auto [season, ranked] : {std::pair{0, 3u}, {2, 1u}, {3, 1u}, {4, 0u}}) {
    // The database is kept from round to round, so rows of the season before must be removed and
    // not just left unwritten.
    Rankings(database, settings, {.Defence = season, .NoDieBoss = season}).Update();
    for (const char* place :
         {"1/ranked_defence", "union/ranked_defence", "1/ranked_nodieboss", "union/ranked_nodieboss"})
      EXPECT_EQ(database[place].Children().size(), ranked) << place << " " << season;
  }
}

TEST(Rankings, FindTheSeasonsInTheTables) {
  Folder folder;
  auto setting = New<GlobalConfigMaster>();
  setting->ValueInt = 3;
  const std::string file = std::filesystem::path(MasterLoader::PathOf("GlobalConfigMaster")).filename();
  std::filesystem::create_directories(folder / "Master");
  // The table holds a single row, for the defence mode. The other season is not found and reads as
  // 0.
  ASSERT_TRUE(Files::Write(folder / "Master/" + file,
                           MessagePack::Write(Map<std::string, Ref<GlobalConfigMaster>>{{"DefenceSeason", setting}})));
  const Seasons seasons = Seasons::Read(Files::PackageFolder(), folder / "");
  EXPECT_EQ(std::pair(seasons.Defence, seasons.NoDieBoss), std::pair(int64_t(3), int64_t(0)));
}

TEST(Rankings, TakeTheHardStagesFromTheSaves) {
  Folder folder;
  DatabaseHost database(folder / "players.db", [](auto) {});
  ASSERT_TRUE(Files::Write(folder / "settings.json", R"({"ServerLive":{"Servers":[{"ServerIndex":1}]}})"));
  RemoteSettings settings(database, folder / "settings.json", "");
  Rankings rankings(database, settings);
  // The hero shown is the one of AppearanceCharacterUid, 21, and not the current one, 11. The
  // entries are found by Key and not by position: the ranking for 1 uses the second.
  auto save = JsonValue::Read(R"({"Character":[{"Uid":1,"HeroId":11},{"Uid":2,"HeroId":21}],
    "UserData":{"Nickname":"Bo","CurrentCharacterUid":1,"AppearanceCharacterUid":2,"Difficult":[
      {"Key":2,"BestWorld":9},{"Key":1,"BestWorld":3,"BestStageIndex":12,"IsClear":1,"Kill":345}]}})");
  auto& hard = "1/ranked_stage_difficulty/1";

  database.Set("1/userinfo/b", save);
  database.Set("1/userinfo/c", JsonValue::Read(R"({"UserData":{"Nickname":"Never on hard"}})"));
  rankings.Update();
  // 3 worlds count 300,000,000, stage 12 adds 12,000,000, the clear 100,000 and the kills 345. The
  // save without an entry for hard stages gets no row.
  EXPECT_EQ(database[hard].ToJson(),
            R"({"b":{"HeroId":21,"Nick":"Bo","Rank":1,"Score":312100345,"Server":1,"Uid":"b"}})");

  database.Set("1/userinfo/a", save);
  rankings.Update();
  EXPECT_EQ(database[hard]["a"]["Rank"].ToInteger(), 2);  // came later to the same score

  // An empty value removes the save, and with the next update its row goes and a moves up.
  database.Set("1/userinfo/b", {});
  rankings.Update();
  EXPECT_EQ(database[hard]["a"]["Rank"].ToInteger(), 1);
  EXPECT_TRUE(database[hard]["b"].IsEmpty());
}

TEST(LeagueDraws, HoldTheTeamsOfTheWeekByStrength) {
  // A week belongs to the year in which its Monday lies, and the first week begins with the first
  // Monday. The first two times are the first and last second of one week in UTC, which reaches
  // into 2025 and still counts as 2024. The last two are neighbouring seconds on either side of a
  // Monday's midnight.
  for (auto& [time, week] : {std::pair{1735516800, "year_2024/week_053"},  // Monday, 30 December 2024
                             {1736121599, "year_2024/week_053"},
                             {1767571199, "year_2025/week_052"},
                             {1767571200, "year_2026/week_001"}}) {
    EXPECT_EQ(LeagueDraws::WeekOf(time).ToText(), week);
  }

  Folder folder;
  DatabaseHost database(folder / "players.db", [](auto) {});
  ASSERT_TRUE(Files::Write(folder / "settings.json", R"({"ServerLive":{"Servers":[{"ServerIndex":1}]}})"));
  RemoteSettings settings(database, folder / "settings.json", "");
  LeagueDraws league(database, settings);
  database.Set("1/pvp_user", JsonValue::Read(R"({"a":{"uid":"a","battle_rate":5},"b":{"uid":"b","battle_rate":9}})"));
  league.Update();
  // c joins when the week has already been drawn, and the next update must place it between the
  // two by its strength, 7, which gives "b1c2a3".
  database.Set("1/pvp_user/c", JsonValue::Read(R"({"uid":"c","battle_rate":7})"));
  league.Update();

  auto week = LeagueDraws::WeekOf(std::time(nullptr));
  auto draw = JsonValue::Read(database[DataPath("1/pvp_battle") / week / "draw"].ToJson());
  std::string teams;
  // Stops the test if there is no list, since the loop below follows the pointer.
  ASSERT_TRUE(draw["Users"].As<JsonValue::List>());
  for (auto& user : *draw["Users"].As<JsonValue::List>())
    teams += user["Data"]["uid"].ToString() + std::to_string(user["Rank"].ToInteger());
  EXPECT_EQ(teams, "b1c2a3");
}
