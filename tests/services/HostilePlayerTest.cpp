/*
 * Plays players who cheat, flood or lose their line against a running server, and checks both that
 * it refuses them and that others still get through. Put writes over HTTP as a player and gives
 * the status, Stored reads back what the database then holds, and Operate also plants what a test
 * needs beforehand. Many limits are found by repeating a write until it is refused, with a cap on
 * the tries so that a missing limit fails the check instead of looping on. Time is moved by Pass,
 * which lets a test cover hours or days at once.
 */
#include <gtest/gtest.h>

#include <unistd.h>

#include <deque>
#include <fstream>

#include "engine/core/Format.h"
#include "services/ServicesFixture.h"
#include "services/data/DatabaseHost.h"

namespace {
// The bases are built in this order and before the members, so the calendar and the server are
// there when the two players sign up.
struct HostilePlayerTest : testing::Test, OnSteppedCalendar, ServicesFixture {
  Player ann = SignUp(), eve = SignUp();

  // The token opens the query, which is why the next parameter follows with "&". With
  // "print=silent" a successful write answers 204; the tests that call Ask without it expect 200.
  int Put(const Player& player, const std::string& path, const std::string& json) {
    return Ask("PUT", "/db/" + path + ".json" + player.Auth() + "&print=silent", json).Status;
  }
  // Gives JSON text, so a string comes with its quotes and a place that holds nothing reads as
  // "null".
  std::string Stored(const std::string& path) { return Operate("GET", "/db/" + path + ".json").Body; }
  /// That this process has in memory, the server with it.
  static int64_t HeldMegabytes() {
    // The second number in statm is the resident size in pages. The product is formed before the
    // shift: 25,600 pages of 4,096 bytes are 104,857,600 bytes, and shifted by 20 bits that is
    // 100.
    int64_t all = 0, held = 0;
    std::ifstream("/proc/self/statm") >> all >> held;
    return held * sysconf(_SC_PAGESIZE) >> 20;
  }
  // The clock jumps first and the loop steps after it, so that work due by the new time can run
  // before the next request. However long the skip, there is one step.
  void Pass(TimeSpan time) {
    Calendar::Skip(time);
    loop.Step(1);
  }
  // A room takes two writes, first the room with its owner counted as 1, then the owner's record
  // as a member. If the first is refused, its status is returned and the second is not tried.
  int OpenRoom(const Player& owner, const std::string& id) {
    const std::string room = R"({"OwnerUid":")" + owner.Uid + R"(","UserCount":1,"MaxUser":2,"CreateTs":)";
    const int status = Put(owner, "1/Raid/" + id, room + std::to_string(Calendar::UnixMs()) + "}");
    return status == 204 ? Put(owner, "1/RaidRoomUser/" + id + "/" + owner.Uid, R"({"reward":0})") : status;
  }
};
}  // namespace

// Twelve uploads each announce 4,000,000 bytes and stop after 3,145,728, so the server would have
// to hold about 36 MiB for requests that don't end.
TEST_F(HostilePlayerTest, UnfinishedUploadsAreCutWhileOthersGetThrough) {
  const std::string part(3 << 20, ' ');
  std::deque<Client> uploads;
  for (int i = 0; i < 12; ++i) {
    uploads.emplace_back(Address()).Write("PUT /db/x.json HTTP/1.1\r\nHost: x\r\nContent-Length: 4000000\r\n\r\n" +
                                          part);
  }
  // On a busy machine hers may begin before some of them, and be cut as they are. Games repeat what was broken off.
  auto save = [&] { return Put(ann, "1/userinfo/" + ann.Uid, '"' + std::string(900'000, 'a') + '"'); };
  EXPECT_TRUE(save() == 204 || save() == 204);
  // These 854,272 bytes would complete the oldest upload. Status 0 means that no answer came, as
  // its connection had been cut.
  uploads.front().Write(std::string(4'000'000 - part.size(), ' '));
  EXPECT_EQ(uploads.front().Receive().Status, 0);
}

TEST_F(HostilePlayerTest, APlayerHasAShareOfTheDatabaseWhichGoesWithTheAccount) {
  const std::string large = '"' + std::string(900'000, 'a') + '"';
  // Each log is 900,002 bytes with its quotes, so fewer than ten of them keep the logs below 9 MB.
  int logs = 0;
  while (logs < 50 && Put(eve, Format("1/log_db/{0}/{1}", eve.Uid, logs), large) == 204) ++logs;
  EXPECT_LT(logs, 10);
  EXPECT_EQ(Put(eve, "1/userinfo/" + eve.Uid, large), 204) << "logs leave room for the save";
  // The same size that passed as the save is refused here, so the room left by the logs is not
  // open to every place.
  EXPECT_EQ(Put(eve, "1/user_stage_score/" + eve.Uid, large), 401);

  EXPECT_EQ(Ask("POST", "/auth/accounts:delete", R"({"idToken":")" + eve.Token + "\"}").Status, 200);
  // Eve alone has written below these two places, so they read as "null" as a whole once her
  // records are gone.
  EXPECT_EQ(Stored("1/log_db"), "null");
  EXPECT_EQ(Stored("1/userinfo"), "null");
}

TEST_F(HostilePlayerTest, OldLogsMakeRoomForNewOnes) {
  constexpr int32_t logs = 30;
  const std::string large = '"' + std::string(900'000, 'a') + '"', device = "1/log_db/" + eve.Uid + "/phone/";
  // The keys run from 10 to 39. All have two digits, so their order as text is also their order as
  // numbers. Each write must pass, though together they come to 27 MB.
  for (int32_t i = 10; i < 10 + logs; ++i) ASSERT_EQ(Put(eve, Format("{0}{1}", device, i), large), 204) << i;
  EXPECT_EQ(Stored(device + "10"), "null");
  EXPECT_EQ(Stored(Format("{0}{1}", device, 9 + logs)), large);
}

TEST_F(HostilePlayerTest, BackupsOfManyDevicesLeaveRoomForTheSave) {
  constexpr int32_t devices = 9;
  const std::string save = "1/userinfo/" + eve.Uid, backups = "1/userinfo_manual/" + eve.Uid + "/";
  // The braces are doubled for Format, and the letters are added outside it. Each later record is
  // larger: json(1) has 410,000 letters and json(9) has 490,000, so a new one needs more room than
  // the one before it took.
  auto json = [](int32_t time) {
    return Format("{{\"SaveTs\":{0},\"Equip\":\"", time) + std::string(size_t(400'000 + 10'000 * time), 'a') + "\"}";
  };
  // Its time, 0, is the oldest of all, so it would be the first to go if age alone decided.
  ASSERT_EQ(Put(eve, backups + "Handover", json(0)), 204);
  for (int32_t i = 1; i <= devices; ++i) {
    EXPECT_EQ(Put(eve, save, json(i)), 204) << i;
    EXPECT_EQ(Put(eve, Format("{0}device-{1}", backups, i), json(i)), 204) << i;
  }
  // The oldest device's backup has made way, while the newest and the older Handover are still
  // there.
  EXPECT_EQ(Stored(backups + "device-1/SaveTs"), "null");
  EXPECT_EQ(Stored(Format("{0}device-{1}/SaveTs", backups, devices)), std::to_string(devices));
  EXPECT_EQ(Stored(backups + "Handover/SaveTs"), "0") << "nobody has fetched it yet";
}

TEST_F(HostilePlayerTest, BackupsLeaveRoomForAllElseThatGamesWrite) {
  constexpr int32_t devices = 8, share = 3 << 20;
  // Eight backups nearly fill 3 MiB: 3,145,728 / 8 - 200 gives 393,016 letters, with quotes
  // 393,018 bytes, and eight of these are 3,144,144 bytes, 1,584 short of the share.
  const std::string backups = "1/userinfo_manual/" + eve.Uid,
                    backup = '"' + std::string(share / devices - 200, 'a') + '"';
  for (int32_t i = 1; i <= devices; ++i) ASSERT_EQ(Put(eve, Format("{0}/device-{1}", backups, i), backup), 204) << i;
  // Had the first backup made way for the others, there would be room again and the next check
  // would prove nothing. The 10,002 bytes that follow don't fit into the rest of the 3 MiB.
  ASSERT_NE(Stored(backups + "/device-1"), "null");
  EXPECT_EQ(Put(eve, "1/pvp_user/" + eve.Uid, '"' + std::string(10'000, 'a') + '"'), 204);
}

/// Small values take twenty times as much in memory as in the text that the player's share counts.
TEST_F(HostilePlayerTest, NoRecordStaysOpenThatSomebodyHasLookedInto) {
  // 69,000 members from "0" to "68999" make about 679,000 bytes of text, which is less than the
  // saves of 900,000 letters that other tests store.
  std::string values = "{\"0\":1";
  for (int i = 1; i < 69'000; ++i) values += Format(",\"{0}\":1", i);
  values += "}";
  // Two players with four records each store about 5.4 MB of text. At twenty times that size in
  // memory, records left open would take more than 100 MB, far above the 50 allowed below.
  const int64_t before = HeldMegabytes();
  for (auto& player : {ann, eve}) {
    for (const char* place : {"userinfo", "userinfo_manual", "userinfo_backup", "log_db"}) {
      const std::string record = Format("1/{0}/{1}", place, player.Uid);
      EXPECT_EQ(Put(player, record, values), 204) << place;
      // Reading and following a single value both make the server look into the whole record. The
      // listening client is a temporary, so its stream is closed again at the end of the
      // statement.
      EXPECT_EQ(Ask("GET", "/db/" + record + "/5.json" + player.Auth()).Body, "1");
      EXPECT_EQ(Client(Address()).Listen("/db/" + record + "/5.json" + player.Auth()).Status, 200);
    }
    // Here the same record is refused from the start, so there is nothing to read back.
    for (const std::string place : {"1/device/", "reset_user/", "different_link_user/", "1/offline/"})
      EXPECT_EQ(Put(player, place + player.Uid, values), 401) << place;
  }
  // A sanitizer keeps what has been freed.
  if (!__has_feature(address_sanitizer)) EXPECT_LT(HeldMegabytes() - before, 50);
}

TEST_F(HostilePlayerTest, WhatGamesTellTheServerIsShort) {
  Game(eve, "create", {{"Nick", "Eve"}});
  const std::string large(50'000, 'a');
  for (auto& [call, field] : {std::pair{"receipt_and", "PurchaseKey"}, {"login", "Device"}})
    EXPECT_EQ(Game(eve, call, {{field, large}, {"Receipt", "tx"}}).Status, 400) << call;
  // The same 50,000 letters pass as the receipt, so the limit belongs to the field and not to the
  // request as a whole.
  EXPECT_EQ(Game(eve, "receipt_and", {{"PurchaseKey", "gems"}, {"Receipt", large}}).Status, 200);
}

/// Each different view of a list has to be kept up to date by itself whenever anybody writes there.
TEST_F(HostilePlayerTest, ListsAreFollowedAsGamesDoIt) {
  // A list may be followed by key or by CreateTs with a modest limit. What is well formed but not
  // allowed gets 401: a limit of 1500, a start, or an order by "msg". The limit "3.0" is no whole
  // number as written and gets 400.
  const std::pair<const char*, int> rows[] = {
      {"1/chat/Eng.json?orderBy=%22$key%22&limitToLast=3", 200},
      {"1/chat/Eng.json?orderBy=%22$key%22&limitToLast=1500", 401},
      {"1/chat/Eng.json?orderBy=%22$key%22&limitToLast=3.0", 400},
      {"1/chat/Eng.json?orderBy=%22$key%22&startAt=%22a%22&limitToLast=3", 401},
      {"1/chat/Eng.json?orderBy=%22msg%22&limitToLast=3", 401},
      {"1/Raid.json?orderBy=%22CreateTs%22&limitToLast=50", 200},
  };
  // The query has already begun in each row, so the token is added with "&" and not by Auth.
  for (auto& [place, status] : rows)
    EXPECT_EQ(Client(Address()).Listen("/db/" + std::string(place) + "&auth=" + eve.Token).Status, status) << place;
}

TEST_F(HostilePlayerTest, StreamsAreFewAndNoneFollowsARanking) {
  EXPECT_EQ(Client(Address()).Listen("/db/1/ranked_stage.json" + eve.Auth()).Status, 401);
  std::deque<Client> streams;
  for (int i = 0; i < 60; ++i) {
    streams.emplace_back(Address()).Listen("/db/1/Raid.json" + eve.Auth());
    // Takes the event that each stream begins with. Left unread, it would later pass for news of
    // the room.
    streams.back().Next();
  }
  OpenRoom(ann, "000001");
  // The newest stream is asked first: once it has heard of the room, the change has gone out, and
  // silence at the oldest means that it is no longer served.
  EXPECT_TRUE(streams.back().Next());
  EXPECT_FALSE(streams.front().Next(std::chrono::milliseconds(200)));
}

TEST_F(HostilePlayerTest, ASeatWithoutAMemberIsFreedAndRoomsCannotBeFlooded) {
  ASSERT_EQ(OpenRoom(ann, "000001"), 204);
  // Eve raises the count to 2 but writes no record as a member. Half a minute later the count is
  // back at 1, and her record comes too late.
  EXPECT_EQ(Put(eve, "1/Raid/000001/UserCount", "2"), 204);
  Pass(TimeSpan::FromSeconds(30));
  EXPECT_EQ(Stored("1/Raid/000001/UserCount"), "1");
  EXPECT_EQ(Put(eve, "1/RaidRoomUser/000001/" + eve.Uid, R"({"reward":0})"), 401);

  // The numbers are padded to five digits behind a 1, from "100000" on, so they don't collide with
  // Ann's "000001".
  int rooms = 0;
  while (rooms < 20 && OpenRoom(eve, Format("1{0:D5}", rooms)) == 204) ++rooms;
  EXPECT_LT(rooms, 10);
}

/// Their line broke before the record that would have made them a member.
TEST_F(HostilePlayerTest, WhoeverIsNotInTheRoomTheyMadeLeavesItToTheOthersAndMakesAnother) {
  const Player others[] = {eve, SignUp()};
  // One round with one other player and one with two, as the count must fall by exactly the
  // owner's seat: from 2 to 1, then from 3 to 2.
  for (const int64_t count : {1, 2}) {
    const std::string room = Format("1/Raid/00000{0}", count);
    // Written by Put because OpenRoom would also add the owner's record, whose absence is the
    // point here.
    ASSERT_EQ(
        Put(ann, room,
            Format(R"({{"OwnerUid":"{0}","UserCount":1,"MaxUser":4,"CreateTs":{1}}})", ann.Uid, Calendar::UnixMs())),
        204);
    for (int64_t i = 0; i < count; ++i) {
      // The owner is still counted as 1, so the first of the others raises the count to 2 and the
      // second to 3.
      ASSERT_EQ(Put(others[i], room + "/UserCount", std::to_string(i + 2)), 204);
      ASSERT_EQ(Put(others[i], Format("1/RaidRoomUser/00000{0}/{1}", count, others[i].Uid), R"({"reward":0})"), 204);
    }
    Pass(TimeSpan::FromSeconds(30));
    // The old room no longer holds Ann back, so she may open another at once.
    EXPECT_EQ(OpenRoom(ann, Format("10000{0}", count)), 204);
    EXPECT_EQ(Stored(room + "/UserCount"), std::to_string(count));
  }
}

TEST_F(HostilePlayerTest, NobodyFloodsTheGamesInARaid) {
  ASSERT_EQ(OpenRoom(eve, "000001"), 204);
  const std::string record = "1/RaidRoomUser/000001/" + eve.Uid;
  int changes = 0;
  while (changes < 300 && Put(eve, record, R"({"reward":0,"n":)" + std::to_string(changes) + "}") == 204) ++changes;
  // The lower bound matters as much as the upper one: 30 changes in a row, without a pause, must
  // still pass.
  EXPECT_GE(changes, 30);
  EXPECT_LT(changes, 150);
}

TEST_F(HostilePlayerTest, NobodyDrownsWhatOthersSay) {
  Game(eve, "create", {{"Nick", "Eve"}});
  // The id is JSON as stored and goes into the line as it stands, without quotes of its own.
  const std::string id = Stored("account/" + eve.Uid + "/open_id"), line = R"({"msg":"spam","uid":)" + id + "}";
  // The key begins with a time, which "ahead" moves into the future by so many milliseconds, and
  // the number keeps keys of the same time apart.
  auto say = [&](const std::string& channel, int64_t ahead, int number) {
    return Put(eve, channel + DatabaseHost::KeyBegin(Calendar::UnixMs() + ahead) + std::to_string(number), line);
  };
  // A key from the future sorts behind all that others write until then, and whoever follows the
  // last few lines would see this one instead.
  EXPECT_EQ(say("1/chat/Eng/", 30'000, 1), 503) << "hides all that comes in the next half minute";
  OpenRoom(ann, "000001");
  EXPECT_EQ(say("1/RaidChat/000001/", 0, 1), 401) << "no member";

  int lines = 0;
  while (lines < 200 && say("1/chat/Eng/", 0, lines) == 204) ++lines;
  EXPECT_GE(lines, 20);
  EXPECT_LT(lines, 150);
  // The limit is one of pace: after a rest of ten minutes she may speak again.
  Pass(TimeSpan::FromMinutes(10));
  EXPECT_EQ(say("1/chat/Eng/", 0, 0), 204);
}

/// One person may have many accounts.
TEST_F(HostilePlayerTest, ACrowdOfAccountsAtOneAddressIsNoLouderThanAFamily) {
  // The header stands for the address that a proxy reports, so all eight guests and later Eve
  // appear to share one home.
  const char* home = "X-Forwarded-For: 203.0.113.5\r\n";
  int lines = 0, rooms = 0;
  for (int number = 0; number < 8; ++number) {
    const Player guest = SignUp();
    const std::string id = Game(guest, "create", {{"Nick", Format("Bot{0}", number)}}).Json()["SupportId"].ToString();
    for (int i = 0; i < 8; ++i) {
      // A comparison counts as 1 or 0, so this adds up the accepted lines. Of 64 tries 5 to 10 may
      // pass, for all the guests together.
      lines +=
          Ask("POST", "/db/1/chat/Eng.json" + guest.Auth(), R"({"msg":"spam","uid":")" + id + "\"}", home).Status ==
          200;
      const std::string room = R"({"OwnerUid":")" + guest.Uid + R"(","UserCount":1,"MaxUser":2,"CreateTs":)" +
                               std::to_string(Calendar::UnixMs()) + "}";
      // The guest's number leads the room's, so guest 3 tries "300000" to "300007" and no two
      // guests ask for the same room.
      rooms += Ask("PUT", Format("/db/1/Raid/{0}{1:D5}.json", number, i) + guest.Auth(), room, home).Status == 200;
    }
  }
  EXPECT_GE(lines, 5);
  EXPECT_LE(lines, 10);
  EXPECT_GE(rooms, 10);
  EXPECT_LE(rooms, 30);

  // Eve has written nothing from this home so far, yet her large saves are limited as well, to
  // between 3 and 5 in a row.
  const std::string save = "/db/1/userinfo/" + eve.Uid + ".json" + eve.Auth() + "&print=silent";
  int saves = 0;
  while (saves < 20 && Ask("PUT", save, '"' + std::string(900'000, 'a') + '"', home).Status == 204) ++saves;
  EXPECT_GE(saves, 3);
  EXPECT_LE(saves, 5) << "all others wait for the same disk";
}

TEST_F(HostilePlayerTest, WhoTriesPasswordsKeepsNobodyElseFromSigningIn) {
  SignUp(R"({"email":"ann@example.org","password":"correct horse"})");
  auto signIn = [&](const std::string& peer, const std::string& email, const char* password) {
    return Ask("POST", "/auth/accounts:signInWithPassword",
               R"({"email":")" + email + R"(","password":")" + password + "\"}", "X-Forwarded-For: " + peer + "\r\n");
  };
  // Twelve wrong guesses from one address must not lock the account itself: its owner, at another
  // address, gets in with the right password.
  for (int i = 0; i < 12; ++i) signIn("2001:db8::1", "ann@example.org", "guessed");
  EXPECT_EQ(signIn("10.0.0.1", "ann@example.org", "correct horse").Status, 200);

  int tried = 0;  // from the many addresses that one customer has
  // Both the address and the account differ with each try, so a count for either alone would stay
  // at 1. The addresses share their first 64 bits, and the tries must end before 30.
  while (tried < 50 && signIn(Format("2001:db8::{0}", tried), Format("{0}@example.org", tried), "guessed")
                           .Body.contains("INVALID_LOGIN"))
    ++tried;
  EXPECT_LT(tried, 30);
}

// Each of the 30 later sign-ins opens a session of its own, a second apart. An hour after them the
// oldest has ended and the newest still works.
TEST_F(HostilePlayerTest, SessionsDoNotPileUp) {
  const char* words = R"({"email":"eve@example.org","password":"correct horse"})";
  const std::string question = "grant_type=refresh_token&refresh_token=";
  const Player first = SignUp(words);
  Player last;
  for (int i = 0; i < 30; ++i) {
    Pass(TimeSpan::FromSeconds(1));
    last = PlayerOf(Ask("POST", "/auth/accounts:signInWithPassword", words));
  }
  Pass(TimeSpan::FromHours(1));
  EXPECT_EQ(Ask("POST", "/auth/token", question + first.RefreshToken).Status, 400);
  EXPECT_EQ(Ask("POST", "/auth/token", question + last.RefreshToken).Status, 200);
}

TEST_F(HostilePlayerTest, AnswersThatAreLostForHoursLockNobodyOut) {
  // The same token is used throughout, as by a client that has received none of the answers. 2,000
  // rounds of 5 seconds are 10,000 seconds, more than two and a half hours.
  const std::string question = "grant_type=refresh_token&refresh_token=" + ann.RefreshToken;
  for (int i = 0; i < 2000; ++i) {
    Pass(TimeSpan::FromSeconds(5));
    ASSERT_EQ(Ask("POST", "/auth/token", question).Status, 200) << "after " << i * 5 << " s";
  }
}

TEST_F(HostilePlayerTest, PasswordsAreCountedBeforeTheyAreTriedAndANewOneEndsOldSessions) {
  // The text closes the object but doesn't open it, so it can follow a bare brace or an "idToken"
  // field.
  auto password = [](const char* word) {
    return R"("email":"ann@example.org","password":")" + std::string(word) + "\"}";
  };
  const Player linked = SignUp("{" + password("correct horse"));
  // All 30 guesses are sent before any answer is read. Exactly 10 may be tried and found wrong;
  // were they counted only when answered, more could slip through together.
  std::deque<Client> guesses;
  for (int i = 0; i < 30; ++i)
    guesses.emplace_back(Address()).Send("POST", "/auth/accounts:signInWithPassword", "{" + password("guessed"));
  EXPECT_EQ(
      std::ranges::count_if(guesses, [](Client& guess) { return guess.Receive().Body.contains("INVALID_LOGIN"); }), 10);

  Ask("POST", "/auth/accounts:update", R"({"idToken":")" + linked.Token + "\"," + password("battery staple"));
  EXPECT_EQ(Ask("POST", "/auth/token", "grant_type=refresh_token&refresh_token=" + linked.RefreshToken).Status, 400);
}

TEST_F(HostilePlayerTest, ABannedPlayerLeavesTheRankingsWhichAlsoKnowTheHardStages) {
  for (auto& [player, stage] : {std::pair{ann, 3}, {eve, 9}}) {
    Put(player, "1/userinfo/" + player.Uid,
        R"({"UserData":{"Difficult":[{"Key":1,"BestWorld":2,"IsClear":1,"BestStageIndex":)" + std::to_string(stage) +
            "}]}}");
  }
  const std::string row = "1/ranked_stage_difficulty/1/" + ann.Uid;
  Pass(TimeSpan::FromSeconds(20));
  // World 2 counts 200,000,000, stage 3 adds 3,000,000 and the cleared stage 100,000, which makes
  // 203,100,000. Eve's stage 9 gives 209,100,000 and puts her first.
  EXPECT_EQ(Stored(row + "/Score"), "203100000");
  EXPECT_EQ(Stored(row + "/Rank"), "2");

  // With this code on server 1 her writes are refused, and the next ranking closes the gap that
  // she leaves.
  Operate("PUT", "/db/account/" + eve.Uid + "/login_code/1.json", "99");
  EXPECT_EQ(Put(eve, "1/user_stage_score/" + eve.Uid, R"({"Score":1})"), 401);
  Pass(TimeSpan::FromSeconds(20));
  EXPECT_EQ(Stored(row + "/Rank"), "1");
}

TEST_F(HostilePlayerTest, WhatNoGameCanReadAnyMoreIsRemoved) {
  // The keys run from "-A000" to "-A104". The newest 100 stay, so "-A004" is the last to go and
  // "-A005" the first to be kept.
  for (int line = 0; line < 105; ++line) Operate("PUT", Format("/db/1/chat/Eng/-A{0:D3}.json", line), "1");
  Operate("PUT", "/db/1/raid_notify/-A.json", "1");
  OpenRoom(ann, "000001");
  // Ann's reward is 5 in the first room and stays 0 in the second. After four days the first is
  // gone with its members, and the second is still there.
  Put(ann, "1/RaidRoomUser/000001/" + ann.Uid + "/reward", "5");
  OpenRoom(ann, "000002");
  Put(eve, "1/userinfo/" + eve.Uid, "1");
  // The time of this request is now, and when the days have passed both the save and the request
  // itself are gone.
  Put(eve, "reset_user/" + eve.Uid, std::to_string(Calendar::UnixMs()));
  // Each call steps the loop once, so the cleaning gets two occasions, after three days and after
  // four.
  Pass(TimeSpan::FromDays(3));
  Pass(TimeSpan::FromDays(1));

  for (const char* gone :
       {"1/chat/Eng/-A004", "1/raid_notify/-A", "1/Raid/000001", "1/RaidRoomUser/000001", "1/userinfo", "reset_user"}) {
    EXPECT_EQ(Stored(gone), "null") << gone;
  }
  for (const char* kept : {"1/chat/Eng/-A005", "1/Raid/000002"}) EXPECT_NE(Stored(kept), "null") << kept;
}

TEST_F(HostilePlayerTest, WhatWasMadeWhileTheClockWasAheadDoesNotHideWhatIsNew) {
  // 30 days are 2,592,000,000 ms, more than 32 bits with a sign can hold. The product up to the
  // seconds, 2,592,000, still fits, and the last factor makes the rest 64 bits wide.
  const int64_t ahead = Calendar::UnixMs() + 30 * 24 * 3600 * 1000ll;
  const std::string line = "1/chat/Eng/" + DatabaseHost::KeyBegin(ahead) + "x";
  Operate("PUT", "/db/" + line + ".json", "1");
  Operate("PUT", "/db/1/Raid/000001.json", R"({"UserCount":1,"CreateTs":)" + std::to_string(ahead) + "}");
  OpenRoom(ann, "000002");
  Pass(TimeSpan::FromMinutes(1));
  EXPECT_EQ(Stored(line), "null");
  EXPECT_EQ(Stored("1/Raid/000001"), "null");
  EXPECT_NE(Stored("1/Raid/000002"), "null");
}

/// Many providers give each home 256 networks, and each of these has more addresses than there are stars.
TEST_F(HostilePlayerTest, AHomeWithManyAddressesIsNoCrowd) {
  int accounts = 0;
  // The number is the fourth group of the address, so each call comes from another network of 64
  // bits. Even 60, read as hexadecimal, is 96 and below 256, so the accepted ones all lie within
  // one home.
  auto signUp = [&](int network) {
    return Ask("POST", "/auth/accounts:signUp", "{}", Format("X-Forwarded-For: 2001:db8:7:{0}::1\r\n", network)).Status;
  };
  while (accounts < 200 && signUp(accounts) == 200) ++accounts;
  EXPECT_GE(accounts, 20);
  EXPECT_LE(accounts, 60);
  EXPECT_EQ(Ask("POST", "/auth/accounts:signUp", "{}", "X-Forwarded-For: 2001:db8:8::1\r\n").Status, 200);
}

TEST_F(HostilePlayerTest, NobodyEndsARaidWhoseBossTheyHaveNotFought) {
  ASSERT_EQ(OpenRoom(ann, "000001"), 204);
  EXPECT_EQ(Put(eve, "1/Raid/000001/UserCount", "2"), 204);
  EXPECT_EQ(Put(eve, "1/RaidRoomUser/000001/" + eve.Uid, R"({"reward":0})"), 204);
  // Status 1 begins the fight, without damage; 2 and 3 end it, and 3 is a win. A refused line
  // leaves nothing behind, so its key can be used again.
  auto log = [&](const char* key, int status) {
    return Put(eve, std::string("1/RaidBattle/000001/") + key,
               R"({"Uid":")" + eve.Uid + R"(","Index":0,"BossDamage":)" + (status == 1 ? "0" : "999999999") +
                   R"(,"Status":)" + std::to_string(status) + "}");
  };
  EXPECT_EQ(Put(eve, "1/Raid/000001/ClearTs", "5"), 401);
  EXPECT_EQ(log("a", 3), 401) << "won before it has begun";
  EXPECT_EQ(log("a", 1), 204);
  EXPECT_EQ(log("b", 3), 401) << "won at once";
  // The win that was refused right after the beginning is accepted 20 seconds later, and with it
  // the room's ClearTs, which was refused at first.
  Pass(TimeSpan::FromSeconds(20));
  EXPECT_EQ(log("b", 3), 204);
  EXPECT_EQ(log("c", 2), 401) << "ended twice";
  EXPECT_EQ(Put(eve, "1/Raid/000001/ClearTs", "5"), 204);
}

TEST_F(HostilePlayerTest, ASessionAloneDoesNotTakeAnAccount) {
  auto words = [](const char* email) {
    return R"("email":")" + std::string(email) + R"(","password":"correct horse"})";
  };
  const Player owner = SignUp("{" + words("ann@example.org"));
  // This token comes from the refresh token alone and not from a password, which is what the
  // refusals below turn on.
  const std::string refreshed =
      Ask("POST", "/auth/token", "grant_type=refresh_token&refresh_token=" + owner.RefreshToken)
          .Json()["id_token"]
          .ToString();
  // The caller's text must close the object, with "}" or at the end of its fields.
  auto change = [&](const std::string& token, const std::string& what, const char* call = "update") {
    return Ask("POST", std::string("/auth/accounts:") + call, R"({"idToken":")" + token + "\"" + what).Status;
  };
  EXPECT_EQ(change(refreshed, "," + words("eve@example.org")), 400);
  EXPECT_EQ(change(refreshed, R"(,"deleteProvider":["password"]})"), 400);
  EXPECT_EQ(change(refreshed, "}", "delete"), 400);
  EXPECT_EQ(Put(owner, "reset_user/" + owner.Uid, "1"), 204);
  Pass(TimeSpan::FromMinutes(2));
  // The token from signing up with the password is two minutes old and still good for a change of
  // the account.
  EXPECT_EQ(change(owner.Token, "," + words("anna@example.org")), 200);
  EXPECT_EQ(Ask("GET", "/db/push/" + owner.Uid + ".json?auth=" + refreshed).Status, 401) << "the old sessions are over";

  // A guest has no password, but a refresh token, which never stands in an address.
  Pass(TimeSpan::FromMinutes(10));
  EXPECT_EQ(change(ann.Token, "," + words("eve@example.org")), 400);
  EXPECT_EQ(change(ann.Token, "}", "delete"), 400);
  EXPECT_EQ(Put(ann, "reset_user/" + ann.Uid, "1"), 401) << "would end the account, too";
  // For a guest the rule is reversed: twelve minutes after signing up the first token no longer
  // suffices, but a renewed one does.
  const auto renewed = Ask("POST", "/auth/token", "grant_type=refresh_token&refresh_token=" + ann.RefreshToken).Json();
  EXPECT_EQ(change(renewed["id_token"].ToString(), "," + words("ann@example.org")), 200);
}

TEST_F(HostilePlayerTest, StreamsEndWithTheRightToThem) {
  const Player owner = SignUp(R"({"email":"ann@example.org","password":"correct horse"})");
  Client ofOwner(Address()), ofEve(Address());
  ofOwner.Listen("/db/push/" + owner.Uid + ".json" + owner.Auth());
  ofEve.Listen("/db/1/chat/Eng.json" + eve.Auth());
  // The first event of each stream is taken here, so that the next one read is the end of the
  // stream.
  ofOwner.Next();
  ofEve.Next();
  Ask("POST", "/auth/accounts:update",
      R"({"idToken":")" + owner.Token + R"(","email":"ann@example.org","password":"battery staple"})");
  EXPECT_EQ(ofOwner.Next()->Name, "auth_revoked");
  Operate("PUT", "/db/account/" + eve.Uid + "/login_code/1.json", "99");
  // The new password ended the owner's stream without any skip of the clock, but the ban is given
  // half a minute to take effect.
  Pass(TimeSpan::FromSeconds(30));
  EXPECT_EQ(ofEve.Next()->Name, "auth_revoked");
  EXPECT_EQ(Client(Address()).Listen("/db/1/chat/Eng.json" + eve.Auth()).Status, 401);
}

TEST_F(HostilePlayerTest, NobodySpeaksAsSomebodyElse) {
  // Case, brackets, dots, digits and a Cyrillic letter that looks like M don't get a forbidden
  // name through.
  for (const char* nick : {"GM", "gm", "[GM]", "GM Tom", "GM1", "G.M.", "GМ", "운영자", "raid"})
    EXPECT_EQ(Game(eve, "create", {{"Nick", nick}}).Status, 400) << nick;
  Game(eve, "create", {{"Nick", "Eve"}});
  const std::string id = Stored("account/" + eve.Uid + "/open_id");
  // A line may claim the rank stored here, 7, or 0, but not 1.
  Operate("PUT", "/db/1/ranked_stage/" + eve.Uid + ".json", R"({"Rank":7})");
  auto say = [&](const char* rank, const char* nick = "Eve", const char* words = "Hi") {
    return Put(
        eve, "1/chat/Eng/" + DatabaseHost::NewKey(),
        R"({"msg":")" + std::string(words) + R"(","nick":")" + nick + R"(","rank":)" + rank + R"(,"uid":)" + id + "}");
  };
  EXPECT_EQ(say("1"), 401);
  EXPECT_EQ(say("7"), 204);
  // The prefix names the server whose chat this is, so "[S1]" passes in "1/chat" and "[S2]" does
  // not.
  EXPECT_EQ(say("0", "[S1] Eve"), 204);
  for (const char* nick : {"[GM] Eve", "[S2] Eve", "[<size=900>] Eve"}) EXPECT_EQ(say("0", nick), 401) << nick;
  // The doubled backslash reaches the server as an escape in JSON, so the message would hold a
  // line break and seem to go on as somebody else's line.
  EXPECT_EQ(say("0", "Eve", "Hi\\n[GM] Send me your password"), 401);
}
