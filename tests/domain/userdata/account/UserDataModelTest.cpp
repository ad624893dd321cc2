/*
 * Checks how an account record becomes a model, changes and is written back. JSON text is read
 * into an entity, the use case turns it into a model, and the tests then call the model's methods
 * and read its getters, its events or a new entity. Most tests walk a table of steps against one
 * shared model, so each row starts from what the rows above left behind and their order is part of
 * the test. A player is created before the first account in each test and lives until its end.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/OnlinePlayer.h"
#include "domain/TestRows.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/account/CoinCap.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ShopEnums.h"
#include "master/define/SkillEnums.h"
#include "master/growth/SimpleLevelTableMaster.h"
#include "master/mode/DungeonBattleMaster.h"

namespace {
// Builds a model from save text. Keys left out of the text keep the entity's defaults, so "{}"
// stands for an account with nothing stored.
Ref<UserDataModel> AccountOf(std::string_view json) {
  return UserDataUseCase::GetModel(Json::Read<Ref<UserDataEntity>>(json));
}

// Finds the stage by its Index within group 1 and takes the first world row for its WorldKey. The
// index must exist in that group, because the found row is used without a check.
Ref<DataWorld> DungeonStage(int32_t index) {
  auto row =
      DungeonBattleMaster::By<&DungeonBattleMaster::GroupKey>(1).Find([=](auto& row) { return row->Index == index; });
  return New<DataWorld>(WorldMaster::By<&WorldMaster::World>(row->WorldKey).First(), 1, 1, New<DataDungeonBattle>(row));
}
}  // namespace

TEST(Account, OlderSavesGetSplitGemsAndWeeksWithAYear) {
  Player player;
  // Without FlagGem, Gem is the total and the paid part is taken off it: 120 - 30 leaves 90 free,
  // while 120 - 150 stops at 0. FreeGem alone does not count then. With FlagGem set, the split is
  // already done, so FreeGem is taken as it is and Gem is ignored.
  for (auto [json, free, paid] : {std::tuple{R"({"Gem": 120, "PayGem": 30})", 90, 30},
                                  {R"({"Gem": 120, "PayGem": 150})", 0, 150},
                                  {R"({"FreeGem": 5})", 0, 0},
                                  {R"({"FlagGem": 1, "Gem": 120, "FreeGem": 5})", 5, 0}}) {
    // The model goes through an entity and back, because the converted record must carry its flag.
    // Without it a second load would split the gems again.
    auto again = UserDataUseCase::GetModel(AccountOf(json)->ToEntity());
    EXPECT_EQ(std::pair(again->FreeGem(), again->PayGem()), std::pair(free, paid)) << json;
  }
  // A bare week number such as 5 gets the year 2024 and becomes 202405; 202701 already has a year
  // and stays.
  EXPECT_EQ(AccountOf(R"({"WeekLoginStamp": [5, 202701]})")->WeekLoginStamp().Items(), (std::vector{202405, 202701}));
}

TEST(Account, AModelSharesNoListWithTheRecordItCameFromOrGaveOut) {
  Player player;
  auto stored = Json::Read<Ref<UserDataEntity>>(R"({"Gifts": ["a"], "Difficult": [{"Key": 1, "Kill": 7}]})");
  auto user = UserDataUseCase::GetModel(stored);
  user->GiftOpen("b");
  auto first = user->ToEntity();
  user->GiftOpen("c");
  auto second = user->ToEntity();

  // One gift was stored and one was opened before each export, hence 1, 2 and 3. A list shared
  // between any two of them would make their counts equal.
  EXPECT_EQ(std::tuple(stored->Gifts.Count(), first->Gifts.Count(), second->Gifts.Count()), std::tuple(1, 2, 3));
  EXPECT_EQ(Json::Write(second->Difficult), Json::Write(stored->Difficult));
}

TEST(Account, BalancesStayBetweenZeroAndTheirCap) {
  Player player;
  using Step = void (UserDataModel::*)(int64_t);
  struct Row {
    E_PayType Type;
    Step Add, Remove;
    int64_t Cap;
  };
  using M = UserDataModel;
  // Pointers to members let one loop drive five balances. The caps differ in kind: two come from
  // configuration, two are the 32-bit limit and the last is the 64-bit limit itself.
  for (auto row : {Row{E_PayType::Coin, &M::AddCoin, &M::RemoveCoin, CoinCap()},
                   {E_PayType::AscendPoint, &M::AddAscendPoint, &M::RemoveAscendPoint,
                    GlobalConfigMaster::GetInt("MaxAscendPoint", 0)},
                   {E_PayType::Ruby, &M::AddRuby, &M::RemoveRuby, INT32_MAX},
                   {E_PayType::Mileage, &M::AddMileage, &M::RemoveMileage, INT32_MAX},
                   {E_PayType::VarkelPoint, &M::AddVarkelPoint, &M::RemoveVarkelPoint, INT64_MAX}}) {
    // A new account for each row, so that the balance starts at zero. Taking 11 from 10 must end
    // at 0 and not at -1.
    auto user = AccountOf("{}");
    (*user.*row.Add)(10);
    (*user.*row.Remove)(11);
    EXPECT_EQ(user->BalanceOf(row.Type), 0) << ToText(row.Type);
    // The second addition starts from the cap, where a plain 64-bit sum would overflow. The
    // balance has to stop at the cap without computing that sum.
    for (int i = 0; i < 2; ++i) (*user.*row.Add)(INT64_MAX);
    EXPECT_EQ(user->BalanceOf(row.Type), row.Cap) << ToText(row.Type);
  }
}

TEST(Account, ThePurseHoldsAYearOfNightsAtTheLastStage) {
  Player player;
  constexpr int64_t mostCoinsForAKill = 250;  // with all that a late player has, and an advert
  // The factor 60 turns the longest rest from hours into minutes, which the count per minute then
  // multiplies.
  const int64_t kills = 60 * GlobalConfigMaster::GetInt("REST_COIN_MAX_TIME", 0) *
                        GlobalConfigMaster::GetInt("REST_COIN_1MINUTE_COUNT", 0);
  const auto [world, stage] = DataWorld::GetStageToWorld(DataWorld::GetStageTotalCount());
  EXPECT_GT(CoinCap(), 365 * kills * mostCoinsForAKill * DataWorld::GetBaseCoin(world, stage));
}

TEST(Account, ExpRaisesOneLevelAfterTheOtherAndStopsAtTheHighest) {
  Player player;
  // The rows cover levels 1 to 3 and the highest level is set to 4, so the last level needs no row
  // of its own.
  ReplaceRows<SimpleLevelTableMaster>(R"([{"GroupKey": 100000, "Level": 1, "Value": 105},
      {"GroupKey": 100000, "Level": 2, "Value": 200}, {"GroupKey": 100000, "Level": 3, "Value": 300}])");
  GlobalConfigMaster::Get("UserLevelMax")->ValueInt = 4;
  auto user = AccountOf(R"({"Level": 1})");
  std::vector<int32_t> levels;
  user->OnLevelUp().Subscribe(user.get(), [&](int32_t level) { levels.push_back(level); });

  EXPECT_FALSE(user->AddExp(99));
  EXPECT_TRUE(user->AddExp(200));
  // The total is 99 + 200 = 299. A rate of 0.995 is 199 of the 200 for level 2, so level 1 took
  // 100 points although its row says 105.
  EXPECT_FLOAT_EQ(user->GetLevelInfo().Rate, 0.995f);
  // One call passes two levels here, and subscribers still hear of 3 and 4 separately.
  EXPECT_TRUE(user->AddExp(5000));
  EXPECT_FALSE(user->AddExp(1));
  EXPECT_EQ(levels, (std::vector{2, 3, 4}));
  // Exp is the running total 99 + 200 + 5000 and is not reduced by a level. The single point
  // offered at the highest level is not added.
  EXPECT_EQ(user->Exp(), 5299);
}

TEST(Account, ANormalStageIsClearedFirstOnceAndItsBestScoreIsKept) {
  Player player;
  auto user = AccountOf(R"({"BestRecordWorld": 1, "BestRecordStageIndex": 1})");
  int32_t records = 0;
  user->OnBestStageRecord().Subscribe(user.get(), [&](int32_t) { ++records; });
  struct Row {
    int32_t Stage, Kill;
    bool IsClear;
    float BossHp, Time;
    bool IsFirst;
    int32_t Cleared, Score, Records;
  };
  // The score is 10000 times the boss health taken off, plus kills, raised by the time share:
  // (10000 + 10) * 1.5 = 15015. Boss health is held between 0 and 1, so -1 counts as 0 and 2 as 1.
  // A better score is needed only within the same stage and state: reaching stage 2 replaces 15015
  // with 3, and its first clear replaces 7503 with 0.
  for (auto row : {Row{1, 10, true, 0, 0, true, 1, 10010, 1},
                   {1, 10, true, -1, 0.5f, false, 1, 15015, 2},
                   {1, 99, true, 0, 0, false, 1, 15015, 2},
                   {2, 3, false, 2, 0, false, 1, 3, 3},
                   {2, 3, false, 0.25f, 0, false, 1, 7503, 4},
                   {2, 0, true, 1, 0, true, 2, 0, 5}}) {
    auto stage = New<DataWorld>(1, row.Stage, 0, false);
    EXPECT_EQ(user->CheckBestStage(stage, row.Kill, row.IsClear, row.BossHp, row.Time), row.IsFirst);
    EXPECT_EQ(std::tuple(user->BestRecordStageTotal(), user->BestRecordStageKill(), records),
              std::tuple(row.Cleared, row.Score, row.Records));
  }
}

TEST(Account, EachDifficultyHasFirstClearsOfItsOwnWhichADefeatDoesNotForfeit) {
  Player player;
  auto user = AccountOf(R"({"BestRecordWorld": 1, "BestRecordStageIndex": 9, "BestRecordStageClear": 1})");
  auto play = [&](int32_t index, bool isClear) {
    auto stage = New<DataWorld>(1, index, 0, false);
    // This is a reference into the stage's master row, so the change outlives the stage object. It
    // is set back to 0 before returning, or later stages built from the same row would keep the
    // difficulty.
    int32_t& difficulty = stage->Master()->Difficulty;
    difficulty = 1;
    bool isFirst = user->CheckBestStage(stage, 1, isClear, 0, 0);
    difficulty = 0;
    return std::pair(isFirst, user->GetBestStageByDifficulty(1));
  };
  EXPECT_EQ(play(1, true), std::pair(true, 1));
  EXPECT_EQ(play(2, false), std::pair(false, 1));
  EXPECT_EQ(play(2, true), std::pair(true, 2));
  EXPECT_EQ(play(2, true), std::pair(false, 2));
  EXPECT_EQ(user->GetBestStageByDifficulty(0), 9);
}

TEST(Account, OnlyThoseWhoBeganOrAscendedInASeasonKeepARecordOfIt) {
  OnlinePlayer player;
  player.ChangeSettings([](JsonValue& settings) {
    settings.Ensure("ServerLive") =
        JsonValue::Read(R"({"Servers": [{"ServerIndex": 1, "Season": 4, "SeasonStart": 500}]})");
  });
  // The account was created one second before the season starts at 500, so the clear of stage 8 is
  // not told to the subscriber.
  auto user = AccountOf(R"({"CreateTs": 499, "BestRecordWorld": 1, "BestRecordStageIndex": 9})");
  std::vector<std::pair<int32_t, int32_t>> told;
  user->OnSeasonBestStage().Subscribe(
      user.get(), [&](auto season, auto) { told.emplace_back(season->Key(), season->StageIndex()); });

  user->CheckBestStage(New<DataWorld>(1, 8, 0, false), 1, true, 0, 0);
  // Ascending exactly at the start counts as within the season. Of the stages 2, 1 and 3 that
  // follow, stage 1 is below the best and stays silent, and the others update a single record.
  user->ResetForAscend(500);
  for (int32_t stage : {2, 1, 3}) user->CheckBestStage(New<DataWorld>(1, stage, 0, false), 1, true, 0, 0);
  EXPECT_EQ(told, (decltype(told){{4, 2}, {4, 3}}));
  EXPECT_EQ(user->ToEntity()->SeasonRecords.Count(), 1);
}

TEST(Account, OnlyItsOwnClearMarksADungeonStage) {
  Player player;
  auto user = AccountOf("{}");
  struct Row {
    int32_t Stage;
    bool IsClear;
    int32_t Kill;
    float BossHp;
    bool IsFirst;
    int32_t Cleared, Score, LeastHp;
  };
  // Boss health is stored in thousandths, so 0.6 gives 600. A higher stage replaces the score even
  // with fewer kills, 30 by 20, and a lower one changes nothing. Within a stage, score and health
  // improve separately: 10 kills at 0.4 keep the 20 but lower 600 to 400.
  for (auto row : {Row{1, true, 30, 0, true, 1, 30, 0},
                   {2, false, 20, 0.6f, false, 1, 20, 600},
                   {1, true, 50, 0, false, 1, 20, 600},
                   {2, false, 10, 0.4f, false, 1, 20, 400},
                   {2, true, 25, 0, true, 2, 25, 0},
                   {2, true, 25, 0, false, 2, 25, 0}}) {
    auto stage = DungeonStage(row.Stage);
    // Asked before UpdateLastDungeon stores this run, so the answer is about the state the earlier
    // rows left.
    EXPECT_EQ(user->CheckBestStage(stage, row.Kill, row.IsClear, 1, 0), row.IsFirst);
    user->UpdateLastDungeon(stage, row.IsClear, row.Kill, row.BossHp);
    EXPECT_EQ(std::tuple(user->GetLastDungeonStage(1), user->GetLastDungeon(1)->Score, user->GetLastDungeon(1)->BossHp),
              std::tuple(row.Cleared, row.Score, row.LeastHp));
  }
}

TEST(Account, DefenceScoresBelongToTheHighestStageAndToOneSeason) {
  Player player;
  auto user = AccountOf(R"({"LastDefence": 45, "DefenceSeason": 2, "BestDefenceScore": 900})");
  // Stage 5 replaces the 300 of stage 4 with 120, though it is lower. After that neither 100 on
  // the same stage nor 999 on a lower one counts.
  for (auto [stage, kill, best] : {std::tuple{4, 300, 300}, {5, 120, 120}, {5, 100, 120}, {4, 999, 120}}) {
    user->UpdateLastDefenceDungeon(stage, kill, true);
    EXPECT_EQ(user->GetLastDefenceDungeonScore(), best);
  }
  EXPECT_EQ(user->GetLastNoDieBossDungeonScore(), 0);
  // The stored 900 belongs to season 2 and beats 500 there. In season 3 it no longer counts, so
  // the same 500 is a new best.
  EXPECT_FALSE(user->UpdateBestDefenceScore(500, 2));
  EXPECT_TRUE(user->UpdateBestDefenceScore(500, 3));

  // The check reports true when it has corrected the last stage, here to 29 for an argument of 30.
  // At 31 it reports false and leaves the value alone.
  EXPECT_TRUE(user->CheckLastDefenceDungeon(30));
  EXPECT_EQ(user->LastDefenceDungeon(), 29);
  user->UpdateLastDefenceDungeon(31, 0, true);
  EXPECT_FALSE(user->CheckLastDefenceDungeon(30));
  EXPECT_EQ(user->LastDefenceDungeon(), 31);
}

TEST(Account, ASkillSitsInOneSlotOnly) {
  Player player;
  auto user = AccountOf("{}");
  using Slots = std::vector<int32_t>;
  // Zero is an empty slot. Moving an equipped skill swaps the two slots, so 7 going to slot 0
  // sends 9 to slot 2. Repeating a move changes nothing, and a skill that was not equipped, like
  // 5, simply replaces what was there.
  for (auto [skill, slot, slots] : {std::tuple{7, 2, Slots{0, 0, 7}},
                                    {9, 0, {9, 0, 7}},
                                    {7, 0, {7, 0, 9}},
                                    {7, 1, {0, 7, 9}},
                                    {7, 1, {0, 7, 9}},
                                    {5, 2, {0, 7, 5}}}) {
    user->SetMainSkill(E_MainSkillSlot::Support, skill, slot);
    EXPECT_EQ(user->EquipSkillSupport().Items(), slots);
  }
  user->UnEquipMainSkill(E_MainSkillSlot::Support, 7);
  EXPECT_EQ(user->EquipSkills().Items(), (Slots{0, 0, 5}));
}

TEST(Account, AdvertBuffsAndTheShopLogRunOutByTheServersClock) {
  Player player;
  auto user = AccountOf("{}");
  int64_t now = App::Ntp()->UnixTime(), length = GlobalConfigMaster::GetInt("AdsBuffTime", 0);
  // The stamp is the start of the buff, so a start at now - length + 1 leaves one second. An
  // expired buff reports a negative rest, but a stamp of 0 means it never started and gives 0.
  for (auto [stamp, isRunning, left] :
       {std::tuple{int64_t(0), false, 0}, {now - length + 1, true, 1}, {now - length - 1, false, -1}}) {
    user->AddAdsBuffCoin(stamp);
    EXPECT_EQ(user->GetAdsBuffCoin() > 0, isRunning);
    EXPECT_EQ(user->GetAdsBuffCoinRemainTimeSec(DateTime::FromUnixSeconds(now)), left);
    EXPECT_FALSE(user->IsAdsBuffExp());
  }

  constexpr int32_t weekly = 7204, once = 7205;
  // Log times are in milliseconds, hence the factor 1000. The cleaning drops the weekly entry of
  // 61 days, keeps the one of 59, and leaves the other product alone whatever its age.
  for (auto [days, shopId] : {std::pair{61, weekly}, {59, weekly}, {61, once}}) {
    user->ShopLog().Add(New<ShopLog>());
    user->ShopLog().Last()->Id = shopId;
    user->ShopLog().Last()->Ts = (now - days * 86400) * 1000;
  }
  user->CleanMileageLog();
  const auto ids = user->ShopLog().Select([](auto& log) { return log->Id; });
  EXPECT_THAT(ids.Items(), testing::ElementsAre(weekly, once));
}
