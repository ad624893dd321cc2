/*
 * Drives UserLogUseCase with a player whose session is open, then reads the records back from the
 * repository in memory or, where saving matters, from RepositoryLogStore, which loads what has
 * reached the device. The tests follow a record from the call that makes it, through merging,
 * summing and saving, to the text told of it. The last two leave the use case out and fill
 * entities by hand, because they are only about turning numbers into words.
 */
#include <gmock/gmock.h>

#include "base/time/NTP.h"
#include "domain/Player.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/reward/ProjectUtilRewards.h"
#include "domain/data/shop/DataPay.h"
#include "domain/userdata/log/RepositoryLogStore.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/data/Json.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/hero/MainSkillMaster.h"
#include "master/item/EquipMaster.h"
#include "master/stage/WorldMaster.h"
#include "master/text/Localize.h"

struct UserLogTest : testing::Test {
  using Rewards = UserLogUseCase::Rewards;

  // The session has to be open for a price to be recorded, and the 500 coins are the balance that
  // its header shows in brackets.
  Player player{{.coins = 500, .session = true}};
  Ref<UserLogUseCase> log = New<UserLogUseCase>();
  Ref<UserLogRepository> records = App::LogRepository();

  /// The extras of all item records: "1 0 | 3 3 | ".
  std::string ItemExtras() const {
    std::string text;
    for (auto& record : records->GetItemAll()) text += record->JoinEx(0, " ") + "| ";
    return text;
  }
  static Ref<DataRewardItem> Items(int32_t id, int64_t count) {
    return New<DataRewardItem>(E_ItemType::Item, id, count);
  }
  static Ref<DataRewardItem> Piece(int32_t grade) {
    return New<DataRewardItem>(E_ItemType::Equip, EquipMaster::By<&EquipMaster::Grade>(grade).First()->id, 1);
  }
};

TEST_F(UserLogTest, ARunOfUsesKeepsItsFirstAndItsLast) {
  struct Row {
    std::vector<int32_t> keys;
    const char* extras;
  };
  // The first number is the running number of the use. A run of equal keys leaves two records: its
  // first use gets a 0 behind it, its last the length of the run. Three equal uses thus give 1 0
  // and 3 3, with use 2 dropped, and the row of eleven shows that a run closes at ten and the next
  // use starts afresh.
  for (auto row : {Row{{1}, "1 | "},
                   {{1, 1, 1}, "1 0 | 3 3 | "},
                   {{1, 2}, "1 | 2 | "},
                   {{1, 1, 2}, "1 0 | 2 2 | 3 | "},
                   {std::vector(11, 1), "1 0 | 10 10 | 11 | "}}) {
    records->Clear();
    int32_t use = 0;
    for (int32_t key : row.keys) log->UseItemStack(E_LogEvent::UseVarkelPoint, 1, nullptr, key, {++use});
    // This makes no item record, so it adds nothing to ItemExtras; it only follows the uses so
    // that none of them is the latest event when the extras are read.
    log->Log(E_LogEvent::SaveByManual);
    EXPECT_EQ(ItemExtras(), row.extras);
  }
}

TEST_F(UserLogTest, EqualItemsMakeOneLineBehindTheOtherRewards) {
  Rewards rewards{New<DataRewardItem>(E_ItemType::Coin, 100), Items(12, 2), Piece(1), Items(12, 3), Items(13, 1)};
  auto counts = [](const auto& list, auto countOf) {
    std::vector<int64_t> found;
    for (auto& entry : list) found.push_back(std::invoke(countOf, *entry));
    return found;
  };
  log->GetItem(E_LogEvent::Quest, rewards, {1});
  // With true this call leaves no record, and the null entry is tolerated: the extras below are
  // those of the first call alone.
  log->GetItem(E_LogEvent::Quest, Rewards{Items(12, 1), nullptr}, true);
  ASSERT_EQ(ItemExtras(), "1 | ");
  EXPECT_THAT(counts(records->GetItemAll()[0]->It, &Item::Cnt), testing::ElementsAre(100, 1, 5, 1));

  rewards.Add(New<DataRewardItem>(E_ItemType::Coin, 7));
  for (int32_t cards : {3, 1}) rewards.Add(New<DataRewardItem>(E_ItemType::Pet, 1, cards));
  // Summed keeps a kind where it was first seen, unlike the record above, which puts items last:
  // coins 100 + 7, item 12, the piece, item 13, pet 1 with 3 + 1 cards. The list it was given must
  // keep its own counts.
  EXPECT_THAT(counts(ProjectUtil::Summed(rewards), &DataRewardItem::ItemValue), testing::ElementsAre(107, 5, 1, 1, 4));
  EXPECT_THAT(counts(rewards, &DataRewardItem::ItemValue), testing::ElementsAre(100, 2, 1, 3, 1, 7, 3, 1));
}

TEST_F(UserLogTest, APriceIsLoggedWithWhatIsLeftButOnlyInABattle) {
  auto pay = New<DataPay>(0);
  pay->AddPayItem(1, 30);
  // UseItem writes the price down but takes nothing, so the coins told as left are still 500.
  log->UseItem(E_LogEvent::UseLab, pay, {4, 2});
  player.CloseSession();
  log->UseItem(E_LogEvent::UseLab, pay);
  ASSERT_EQ(records->GetLogCount(), 1);
  EXPECT_THAT(records->GetItemAll()[0]->GetHeader(), testing::EndsWith(" 사용 연구ID4 레벨2 Coins 30(500)"));
}

TEST_F(UserLogTest, ADrawListsItsEpicResultsAndIsOnTheDeviceAtOnce) {
  EXPECT_FALSE(log->GachaEquip(E_ShopItemType::EquipPack, {Piece(3)}));
  // Grade 4 counts as epic and grade 3 doesn't. The result tells whether an epic was drawn, and
  // just the three epics of these four pieces are listed.
  EXPECT_TRUE(log->GachaEquip(E_ShopItemType::EquipPack, {Piece(4), Piece(1), Piece(4), Piece(4)}, {300, 0}));
  auto draw = RepositoryLogStore::Load()->Gacha.Last();
  EXPECT_EQ(draw->It.Count(), 3);
  EXPECT_THAT(draw->GetHeader(), testing::EndsWith("획득에픽3</color> 가챠횟수4/ 현재장비개수1  젬300 티켓0"));
}

TEST_F(UserLogTest, RecordsReachTheDeviceWithTheNextFrameAndComeBackInTheOrderOfTheirKinds) {
  log->Log(E_LogEvent::PurchaseFail, "no money", {1});
  log->Fusion({Piece(2)}, 2);
  log->GetItem(E_LogEvent::Coupon, Items(12, 1));
  EXPECT_FALSE(RepositoryLogStore::IsExist());
  player.Play(0.05);

  auto store = RepositoryLogStore::Load();
  store->SetDevice("phone");
  EXPECT_THAT(Json::Write(store), testing::Not(testing::HasSubstr("phone")));
  auto all = store->GetAll();
  ASSERT_EQ(all.Count(), 3);
  // The order goes by kind, not by time: the failed purchase was logged first and comes last.
  EXPECT_EQ(all[0]->DataType(), E_LogDataType::Item);
  EXPECT_EQ(all[1]->DataType(), E_LogDataType::Fusion);
  EXPECT_THAT(all[2]->GetMessage(),
              testing::EndsWith("\nEx 1, no money\n\n기기 phone\n버전" + std::to_string(App::AppVersion()) + " "));
}

TEST_F(UserLogTest, OldRecordsGoOnlyWhenTheCleanUpIsDueOrForced) {
  log->Log(E_LogEvent::Login);
  log->Log(E_LogEvent::Login);
  int64_t cutOff = App::Ntp()->UtcNow().AddHours(-48).UnixMs();
  records->GetSimpleAll()[0]->Ts = cutOff - 1;
  // Exactly 48 hours old still stays; one millisecond more and the record goes.
  records->GetSimpleAll()[1]->Ts = cutOff;
  log->Save();
  EXPECT_EQ(records->GetLogCount(), 2);
  log->Save(true);
  EXPECT_EQ(records->GetLogCount(), 1);
}

TEST_F(UserLogTest, ExtrasAreToldInWords) {
  struct Row {
    E_LogEvent event;
    List<int64_t> extras;
    std::string end;
  };
  // For UseVarkelPoint the third number is the one a run of uses adds: 0 reads as the start, 5 as
  // the repeat count, and without it neither is told. In the last row the missing numbers read as
  // -1.
  for (auto& row : {Row{E_LogEvent::GameClear,
                        {1, 7, 1, 95, 120, 1},
                        "월드1-7(" + Localize::Get("WorldDifficulty_1") + ") [자동] 플레이타임 95초 몬스터킬 120"},
                    {E_LogEvent::UseVarkelPoint, {1, 4, 0}, "Attack, 레벨 4 시작"},
                    {E_LogEvent::UseVarkelPoint, {999, 4, 5}, "ID 999, 레벨 4 반복 중첩횟수5"},
                    {E_LogEvent::UseVarkelPoint, {999, 4}, "레벨 4 "},
                    {E_LogEvent::BattleStartBreak, {1, 2, 0, 3, 4, 5, 6, 7, 8, 9}, "컨티뉴시간7\n재개 웨이브\n8, 9, "},
                    {E_LogEvent::BestStageStatus, {1, 2, 3, 4, 5, 6, 7, 8, 123}, "스킬치명타피해: 12.3 %\n"},
                    {E_LogEvent::RaidStart, {9}, "월드9--1 방번호-1"}}) {
    auto record = New<UserLogEntity>();
    record->Ev = int32_t(row.event);
    record->Ex = row.extras;
    EXPECT_THAT(record->GetExInfo(), testing::EndsWith(row.end));
  }
}

TEST_F(UserLogTest, NoEventFailsOnMissingOrUnknownValues) {
  std::set<int64_t> values{-1, 0, 1, 987654, MainSkillMaster::GetList().First()->Key};
  for (auto& world : WorldMaster::GetList()) values.insert(world->World);
  auto record = New<UserLogItemEntity>();
  for (int32_t type = 0; type <= 17; ++type) record->It.Add(New<Item>(type, 987654, 2, 3));
  for (auto& event : MembersOf(E_LogEvent()).All()) {
    record->Ev = event.Value;
    EXPECT_NE(record->GetEventName(), "") << event.Name;
    for (int64_t value : values) {
      // A negative value means a record without a list of extras, which has to be told as well.
      record->Ex = value < 0 ? List<int64_t>(nullptr) : List<int64_t>{value, value, 1};
      EXPECT_THAT(record->GetMessage(), testing::HasSubstr("Unknown Skill 987654")) << event.Name;
    }
  }
}
