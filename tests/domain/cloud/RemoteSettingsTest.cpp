/*
 * Checks the settings that reach the game from outside: closed shops, maintenance, events, notices
 * and gifts. They come either from the server through UpdateAsync or as a JSON text through Apply,
 * and both end in the same SDKFirebaseRemote, which keeps its last good state when an update
 * fails. A maintenance announced this way is counted down by the player's database object, which
 * reports the minutes left while the player plays. Times are taken from the network clock, so
 * windows are built relative to it.
 */
#include <gmock/gmock.h>

#include "base/device/OptionSaveData.h"
#include "base/time/NTP.h"
#include "domain/OnlinePlayer.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/DataRemoteGiftEntity.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/social/ChatManager.h"
#include "engine/core/Calendar.h"
#include "engine/data/Files.h"
#include "framework/master/MasterLoader.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Language.h"
#include "platform/CloudSettings.h"

namespace {
struct RemoteConfig : testing::Test {
  OnlinePlayer player;
  Ref<SDKFirebaseRemote> remote = App::Firebase()->Remote();

  // False means that the settings were refused and the earlier ones are still in force.
  bool Apply(const std::string& json) { return remote->UpdateByDataRemoteRoot(Json::Read<Ref<DataRemoteRoot>>(json)); }
  // A start of 0 withdraws the announcement. A failed ASSERT leaves only this helper, not the test
  // that called it.
  void AnnounceMaintenance(int64_t start) {
    ASSERT_TRUE(Apply(R"({"Active":1,"ServerLive":{"Servers":[{"ServerIndex":1,"MaintenanceStartTime":)" +
                      std::to_string(start) + "}]}}"));
  }
  static int64_t In(double seconds) { return App::Ntp()->UnixTimeMs() + int64_t(seconds * 1000); }
  static void Speak(E_Language language) { OptionSaveData::Instance()->LanguageIndex = int32_t(language); }
};
}  // namespace

TEST_F(RemoteConfig, TheDatabaseStandsInForTheServiceAndFailuresKeepWhatIsKnown) {
  EXPECT_EQ(remote->Version()->GetVersion()->Api, player.ServerAddress() + "/game/");
  int32_t updates = 0;
  auto counting = remote->OnRemoteUpdate().Subscribe([&] { ++updates; });

  // Nothing answers at this address, so the update has to fall back on union/remote in the
  // database.
  remote->Initialize(New<CloudSettings>(player.ServerAddress() + "/nowhere"));
  player.Put("union/remote/single/close_shop", 1);
  // Only the 1 above closes a shop; a 2 leaves it open.
  player.Put("union/remote/single/close_iap", 2);
  EXPECT_TRUE(player.Run(remote->UpdateAsync(true)));
  EXPECT_TRUE(remote->IsCloseShop());
  EXPECT_FALSE(remote->IsCloseIAP());

  EXPECT_FALSE(Apply(R"({"Active":0})"));
  EXPECT_FALSE(Apply(R"({"Active":1,"single":null})"));
  player.StopServer();
  EXPECT_FALSE(player.Run(remote->UpdateAsync(false)));
  EXPECT_TRUE(remote->IsCloseShop());
  // One update was taken over, and the three that failed, two by their content and one for want of
  // a server, weren't announced.
  EXPECT_EQ(updates, 1);
}

TEST_F(RemoteConfig, MaintenanceNeedsAnEndAndEventsDont) {
  struct Row {
    int64_t start, end;
    bool isMaintenance, isEvent;
  };
  // A 0 stands for a missing bound. Without an end there is no maintenance, while an event simply
  // goes on. In the last row the end is the present moment, so the end itself no longer belongs to
  // the window.
  for (auto row : {Row{0, 0, false, true},
                   {In(-9), 0, false, true},
                   {0, In(9), true, true},
                   {In(-9), In(9), true, true},
                   {In(5), In(9), false, false},
                   {In(-9), In(0), false, false}}) {
    ServerEntity server;
    server.MaintenanceStartTime = server.EventCoinStart = row.start;
    server.MaintenanceEndTime = server.EventCoinEnd = row.end;
    // The bonus is given in thousandths: 500 becomes 0.5.
    server.EventBonusCoin = 500;
    EXPECT_EQ(server.IsMaintenance(), row.isMaintenance) << row.start << " " << row.end;
    EXPECT_FLOAT_EQ(server.GetEventBonusCoin(), row.isEvent ? 0.5f : 0) << row.start << " " << row.end;
    EXPECT_EQ(server.GetEventCoinRemainTime().empty(), row.end == 0);  // nothing that goes on reads "Ended"
    EXPECT_FALSE(server.IsEventAscend());
  }
  // With a start of 0 the common window isn't whole, and the server's own end, 7, stays. With a
  // start of 1 it is, and its 8 replaces the 7.
  for (auto [start, end] : {std::pair(0, 7), {1, 8}}) {  // the common window counts only where it is whole
    Apply(R"({"Active":1,"ServerLive":{"MaintenanceStartTime":)" + std::to_string(start) +
          R"(,"MaintenanceEndTime":8,"Servers":[{"ServerIndex":1,"MaintenanceEndTime":7}]}})");
    EXPECT_EQ(remote->GetCurrentSever()->MaintenanceEndTime, end);
  }
}

TEST_F(RemoteConfig, TheLastMinutesBeforeAMaintenanceAreCountedDown) {
  std::vector<int32_t> minutes;
  auto counting = player.Db()->OnServerDownRemainMinte().Subscribe([&](int32_t left) { minutes.push_back(left); });

  // 10 minutes and 30.5 seconds, reported as 10. After 100 seconds 530.5 are left, so the mark of
  // nine minutes is passed and that of eight isn't. Announcing the same start again must not
  // report anything twice.
  int64_t start = In(630.5);
  AnnounceMaintenance(start);
  player.Play(100);
  AnnounceMaintenance(start);
  EXPECT_THAT(minutes, testing::ElementsAre(10, 9));

  AnnounceMaintenance(0);
  // Had the countdown gone on, these 70 seconds would have passed the mark of eight minutes.
  player.Play(70);
  AnnounceMaintenance(In(130.5));
  player.Play(200);
  EXPECT_THAT(minutes, testing::ElementsAre(10, 9, 2, 2, 1));
  EXPECT_EQ(App::Chat()->Messages().Count(), 5);

  minutes.clear();
  // Just over 30 minutes is too early to speak of, 1799.5 seconds are reported as 29, and a start
  // that has passed is silent.
  for (double seconds : {1801.5, 1799.5, -1.0}) {
    AnnounceMaintenance(In(seconds));
    player.Db()->CheckMaintenanceSystemChat();
  }
  EXPECT_THAT(minutes, testing::ElementsAre(29));
}

/// On a full disk a new player chooses the server before the device has tables.
TEST_F(RemoteConfig, AMaintenanceHeardOfBeforeTheTablesIsCountedDownToo) {
  std::vector<int32_t> minutes;
  auto counting = player.Db()->OnServerDownRemainMinte().Subscribe([&](int32_t left) { minutes.push_back(left); });
  // Kept in memory so that the table can be put back; without the cleared cache below, the deleted
  // file wouldn't be missed.
  const std::string file = MasterLoader::PathOf("GlobalConfigMaster"), table = Files::Read(file).value();
  Files::Delete(file);
  GlobalConfigMaster::ClearCache();
  AnnounceMaintenance(In(130.5));
  ASSERT_TRUE(Files::Write(file, table));
  // Takes the rest from 130.5 to 110.5 seconds, past the mark of two minutes but not of one.
  player.Play(20);
  EXPECT_THAT(minutes, testing::ElementsAre(2, 2)) << "at once, and at two minutes";
}

TEST_F(RemoteConfig, TheNoticeIsThatOfTheVersionInThePlayersLanguage) {
  Apply(R"({"Active":1,"notice":{"List":[{"Id":1,"Version":100000},{"Id":3,"Version":102000,"EndDate":"soon"},
            {"Id":2,"Version":101000,"En":"Hello","EndDate":"2020/01/01 00:00:00"},{"Id":4,"Version":101000}]}})");
  // Version 101005 gets the notice of 101000, not that of 100000, and of the two with that number
  // the first. For 9000 there is none, and the result is null.
  auto notice = remote->Notice()->GetNotice(101005);
  EXPECT_EQ(notice->Id, 2);
  EXPECT_FALSE(notice->IsShow());
  // An end date that can't be read doesn't hide a notice, whereas one in 2020 does.
  EXPECT_TRUE(remote->Notice()->GetNotice(102000)->IsShow());
  EXPECT_FALSE(remote->Notice()->GetNotice(9000));
  // The text is chosen at each call, so the same notice follows the language. A missing Spanish
  // text gives way to the English one, a missing Korean one stays empty.
  Speak(E_Language::Es);
  EXPECT_EQ(notice->Desc(), "Hello");
  Speak(E_Language::Kor);
  EXPECT_EQ(notice->Desc(), "");
}

TEST_F(RemoteConfig, AGiftShowsInItsTimeWithAShortenedText) {
  auto gift = [](const std::string& json) {
    return New<DataRemoteGiftEntity>(Json::Read<Ref<DataRemoteGiftEntity::DTO>>(json));
  };
  // An unreadable start is no hindrance, and dates may be written with dashes, but a missing end
  // hides the gift. So do a start still to come and a version above the game's. The third text has
  // three letters, though nine bytes in UTF-8, and isn't shown.
  for (auto [json, isShow] :
       {std::pair(R"({"En":"Gift","EndDate":"2099/01/01 00:00:00"})", true),
        {R"({"En":"Gift","StartDate":"?","EndDate":"2099-01-01 00:00:00"})", true},
        {R"({"En":"선물임","EndDate":"2099/01/01 00:00:00"})", false},
        {R"({"En":"Gift"})", false},
        {R"({"En":"Gift","StartDate":"2098/01/01 00:00:00","EndDate":"2099/01/01 00:00:00"})", false},
        {R"({"En":"Gift","Ver":999000,"EndDate":"2099/01/01 00:00:00"})", false}}) {
    EXPECT_EQ(gift(json)->IsShow(), isShow) << json;
  }
  // The Chinese text has only two letters, so the English one takes its place instead of the gift
  // being hidden.
  Speak(E_Language::Chn);
  auto inFewLetters = gift(R"({"Cn":"补偿","En":"Gift","EndDate":"2099/01/01 00:00:00"})");
  EXPECT_TRUE(inFewLetters->IsShow()) << "as it does to everybody else";
  EXPECT_EQ(inFewLetters->GetDescShort(), "Gift");
  Speak(E_Language::Eng);
  EXPECT_FALSE(gift(R"({"En":"a\nb\nc"})")->IsLongDesc());
  // Three lines are the most that is shown; a fourth is cut off and marked with three dots.
  EXPECT_EQ(gift(R"({"En":"a\nb\nc\nd"})")->GetDescShort(), "a\nb\nc...");
  // 257 letters are one too many: 254 remain, and the two dots bring the text to 256.
  EXPECT_EQ(gift(R"({"En":")" + std::string(257, 'x') + "\"}")->GetDescShort(), std::string(254, 'x') + "..");
}
