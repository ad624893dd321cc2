/*
 * Plays through the game server's calls (login, create, change_nick, coupon, receipt_and) and
 * checks their codes together with what they leave in the database. Game speaks for a player, Ask
 * sends plain requests, and Operate acts as the operator. Tests edit settings.json and
 * coupons.json while the server runs, and move the calendar with Skip where time has to pass. Many
 * calls are made twice on purpose: a device that lost an answer asks again and must get the same
 * one.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>
#include <future>

#include "FullDisk.h"
#include "engine/core/DateTime.h"
#include "engine/data/Files.h"
#include "services/ServicesFixture.h"

using namespace std::chrono_literals;

namespace {
// Both players are signed up before each test but have no account in the game until "create". Code
// gives -1 where an answer has none, so a missing code isn't taken for the 0 of success.
struct GameServerTest : testing::Test, OnSteppedCalendar, ServicesFixture {
  Player ann = SignUp(), bo = SignUp();
  int64_t Code(const Client::Answer& answer) { return answer.Json()["Code"].ToInteger(-1); }
};
}  // namespace

TEST_F(GameServerTest, MakesAnAccountOnceAndLogsItIn) {
  auto refused = Game(ann, "login", {{"Device", "phone"}, {"LCount", 0}});
  EXPECT_EQ(refused.Status, 400);
  EXPECT_EQ(Code(refused), 1);  // no such player

  auto created = Game(ann, "create", {{"Nick", "Ann"}, {"Uid", ""}, {"Device", "phone"}}).Json();
  // The request names an empty Uid; the answer has that of the signed-in player.
  EXPECT_EQ(created["Uid"].ToString(), ann.Uid);
  auto& save = created["Repository"];
  EXPECT_EQ(save["UserData"]["Nickname"].ToString(), "Ann");
  EXPECT_EQ(save["UserData"]["OpenId"].ToString(), created["SupportId"].ToString());
  EXPECT_EQ(save["UserData"]["CurrentCharacterUid"].ToInteger(), save["Character"][0]["Uid"].ToInteger());
  // Creating again returns the account that exists, with the same SupportId.
  EXPECT_EQ(Game(ann, "create", {{"Nick", "Ann"}, {"Device", "phone"}}).Json()["SupportId"], created["SupportId"]);
  // A name is taken whatever its case, so "ann" collides with "Ann"; empty, blank and broken lines
  // are refused with the same code.
  for (auto* nick : {"ann", "", "  ", "a\nb"}) EXPECT_EQ(Code(Game(bo, "create", {{"Nick", nick}})), 41) << nick;
  EXPECT_EQ(Game(ann, "create", {{"Nick", "Ann"}}, 7).Status, 400);  // no such game server
  EXPECT_EQ(Ask("GET", "/db/account/" + ann.Uid + "/1.json" + ann.Auth()).Body, "\"Ann\"");

  // The answer raises LCount from 0 to 1, and the device sends that number at its next login.
  auto login = Game(ann, "login", {{"Device", "phone"}, {"LCount", 0}}).Json();
  EXPECT_EQ(login["Code"].ToInteger(-1), 0);
  EXPECT_EQ(login["LCount"].ToInteger(), 1);
  EXPECT_GT(login["Common"]["UnixTime"].ToInteger(), 1'700'000'000);
  EXPECT_EQ(login["UserData"]["UserData"]["Nickname"].ToString(), "Ann");

  auto other = Game(ann, "login", {{"Device", "tablet"}, {"LCount", 0}}).Json();
  EXPECT_EQ(other["Code"].ToInteger(), 1);  // the save comes from another device
  // The login leaves its device and session in the database, where the player can read them.
  auto mark = Ask("GET", "/db/1/device/" + ann.Uid + "/Login.json" + ann.Auth()).Json();
  EXPECT_EQ(mark["Device"].ToString(), "tablet");
  EXPECT_EQ(mark["Session"], other["Session"]);
  other = Game(ann, "login", {{"Device", "tablet"}, {"LCount", 0}}).Json();
  EXPECT_EQ(other["Code"].ToInteger(), 1);                                  // it hasn't heard the last answer
  other = Game(ann, "login", {{"Device", "phone"}, {"LCount", 9}}).Json();  // from another game server
  // A count from elsewhere does not lock the phone out: it takes over the number it was told and
  // is let in with that.
  other = Game(ann, "login", {{"Device", "phone"}, {"LCount", other["LCount"]}}).Json();
  EXPECT_EQ(other["Code"].ToInteger(-1), 0);
}

// The rows run in order on one account and build on each other. An order of 2 is repeated while
// the device still sends the count 1, since it can't have heard the answer, and is done with once
// it sends 3. Code 99 comes with status 400, and writing null takes the order away.
TEST_F(GameServerTest, LetsOperatorsRepairPauseAndBan) {
  Game(ann, "create", {{"Nick", "Ann"}, {"Device", "phone"}});
  std::string place = "/db/account/" + ann.Uid + "/login_code/1.json";
  struct {
    const char* order;  // written before the login
    int count, status, code;
  } rows[] = {
      {nullptr, 0, 200, 0},    {"2", 1, 200, 2},   {nullptr, 1, 200, 2},  // the answer was lost
      {nullptr, 3, 200, 0},    {"3", 4, 200, 3},   {"1030", 5, 200, 1030},
      {nullptr, 5, 200, 1030}, {"99", 5, 400, 99}, {"null", 5, 200, 0},
  };
  for (auto& [order, count, status, code] : rows) {
    if (order) Operate("PUT", place, order);
    auto answer = Game(ann, "login", {{"Device", "phone"}, {"LCount", count}});
    EXPECT_EQ(answer.Status, status);
    EXPECT_EQ(Code(answer), code);
  }
  // Players can't write their own orders, even below their own account.
  EXPECT_EQ(Ask("PUT", place + ann.Auth(), "0").Status, 401);
}

TEST_F(GameServerTest, KeepsASaveThatAnOperatorWorksOnFromTheRunningGame) {
  Game(ann, "create", {{"Nick", "Ann"}, {"Device", "phone"}});
  Game(ann, "login", {{"Device", "phone"}});
  const std::string account = "/db/account/" + ann.Uid, save = "/db/1/userinfo/" + ann.Uid;
  EXPECT_EQ(Operate("GET", account + "/server_status/1.json").Body, "0");
  // Writes as the running game would, with the player's own rights.
  auto write = [&](const char* path) { return Ask("PUT", save + path + ann.Auth(), R"({"FreeGem":1})").Status; };
  EXPECT_EQ(write("/UserData.json"), 200);

  // From the order on, the player's writes are refused for the whole save and for a part of it,
  // while the operator's still go through.
  for (const char* order : {"1060", "2"}) {
    Operate("PUT", account + "/login_code/1.json", order);
    for (const char* path : {".json", "/UserData.json"}) EXPECT_EQ(write(path), 401) << order << path;
    Operate("PUT", save + "/UserData/FreeGem.json", "500");
    Operate("PUT", save + "/Logins.json", R"(["the phone's"])");
  }
  auto login = Game(ann, "login", {{"Device", "phone"}, {"LCount", 1}}).Json();
  // The operator's 500 has survived; a late write of the game would have put 1 there.
  EXPECT_EQ(login["UserData"]["UserData"]["FreeGem"].ToInteger(), 500);
  EXPECT_EQ(Operate("GET", save + "/Logins.json").Body, "null") << "a device would take its own save for a later one";
  // The login ends the lock, and the game may write again.
  EXPECT_EQ(write("/UserData.json"), 200);
}

TEST_F(GameServerTest, LetsNobodyInDuringMaintenanceButThoseWhoTestIt) {
  for (auto& [player, nick] : {std::pair{ann, "Ann"}, {bo, "Bo"}}) Game(player, "create", {{"Nick", nick}});
  auto settings = JsonValue::Read(*Files::Read(File("settings.json")));
  auto& servers = settings.Ensure("ServerLive");
  // Maintenance lasts from 60 to 120 seconds from now. The steps of 40 reach 40, before it, 80,
  // within it, and 120, when it is over. Bo is listed under super_user and gets in each time.
  servers.Ensure("MaintenanceStartTime") = Calendar::UnixMs() + 60'000;
  servers.Ensure("MaintenanceEndTime") = Calendar::UnixMs() + 120'000;
  settings.Ensure("super_user").Ensure("Users") = JsonValue::List{bo.Uid};
  ASSERT_TRUE(Files::Write(File("settings.json"), settings.Write()));
  for (int expected : {0, 10, 0}) {
    Calendar::Skip(TimeSpan::FromSeconds(40));
    EXPECT_EQ(Code(Game(ann, "login", {{"Device", "phone"}})), expected);
    EXPECT_EQ(Code(Game(bo, "login", {{"Device", "phone"}})), 0);
  }
}

TEST_F(GameServerTest, ChangesNicknamesAndFreesTheOldOne) {
  Game(ann, "create", {{"Nick", "Ann"}});
  Game(bo, "create", {{"Nick", "Bo"}});
  // Ann's name is taken, whoever asks for it.
  EXPECT_NE(Code(Game(bo, "change_nick", {{"CurrentNick", "Bo"}, {"TargetNick", "Ann"}})), 0);
  Game(ann, "login", {{"Device", "phone"}});
  EXPECT_EQ(Code(Game(ann, "change_nick", {{"CurrentNick", "Ann"}, {"TargetNick", "Anna"}})), 0);
  // Logs in from the device and returns the name in the save, after checking that the account
  // carries the same one.
  auto nickOn = [&](const char* device) {
    const auto save = Game(ann, "login", {{"Device", device}}).Json()["UserData"]["UserData"];
    EXPECT_EQ(Ask("GET", "/db/account/" + ann.Uid + "/1.json" + ann.Auth()).Body, save["Nickname"].Write());
    return save["Nickname"].ToString();
  };
  // The call changed the account but not the save, so a login from another device brings the
  // account back to "Ann".
  EXPECT_EQ(nickOn("tablet"), "Ann") << "the save has never paid for another one";
  EXPECT_EQ(Code(Game(bo, "change_nick", {{"TargetNick", "Anna"}})), 41) << "the phone may have, and come back";
  EXPECT_EQ(Code(Game(ann, "change_nick", {{"CurrentNick", "Ann"}, {"TargetNick", "Anna"}})), 0);
  // The second change to "Anna" has set "Ann" free, so Bo can take it.
  EXPECT_EQ(Code(Game(bo, "change_nick", {{"CurrentNick", "Bo"}, {"TargetNick", "Ann"}})), 0);
  // The save still says "Ann", but going back is no longer possible; this time the save follows
  // the account.
  EXPECT_EQ(nickOn("phone"), "Anna") << "somebody else has the old one by now";
  EXPECT_EQ(Ask("GET", "/db/account/" + bo.Uid + "/1.json" + bo.Auth()).Body, "\"Ann\"");

  // Bo has "Ann" now. Invisible characters and markup around it don't make another name of it.
  for (const char* nick : {"Ann", "Ann\u200B", "Ann\u200E", "<size=500>Ann"})
    EXPECT_EQ(Code(Game(ann, "change_nick", {{"TargetNick", nick}})), 41) << nick;
  EXPECT_EQ(Ask("POST", "/auth/accounts:delete", R"({"idToken":")" + bo.Token + "\"}").Status, 200);
  // Deleting Bo's sign-in has freed the name.
  EXPECT_EQ(Code(Game(ann, "change_nick", {{"TargetNick", "Ann"}})), 0);
}

TEST_F(GameServerTest, TakesCouponsAndReceiptsOnce) {
  Game(ann, "create", {{"Nick", "Ann"}});
  ASSERT_TRUE(
      Files::Write(File("coupons.json"), R"({"HELLO":{"Gem":100,"Group":"new"},"Welcome":{"Gem":50,"Group":"new"},
                                                     "OLD":{"Gem":1,"Until":1000},"EMPTY":{"Coin":5}})"));
  // EMPTY holds only Coin, for which nothing is paid. Codes are found in any case: "empty" gets 30
  // just like an unknown one, "old" gets 33 because its time is over.
  EXPECT_EQ(Code(Game(ann, "coupon", {{"Coupon", "empty"}})), 30) << "the operator's mistake, told in the log";
  EXPECT_EQ(Code(Game(ann, "coupon", {{"Coupon", "old"}})), 33);
  EXPECT_EQ(Code(Game(ann, "coupon", {{"Coupon", std::string(300, 'A')}})), 30);
  // The same request with the same UnixTime is sent several times below; by that the server can
  // tell a repetition from a second try.
  JsonValue::Members hello{{"Coupon", "hello"},
                           {"Common", JsonValue::Members{{"Server", 1}, {"UnixTime", 1800000000}}}};
  EXPECT_EQ(Game(ann, "coupon", hello).Json()["Gem"].ToInteger(), 100);
  const auto coupons = Files::Read(File("coupons.json"));
  // First the coupon has expired, then it is gone from the file. Neither may change an answer that
  // was already given.
  for (const char* now : {R"({"HELLO":{"Gem":100,"Group":"new","Until":1000}})", "{}"}) {
    ASSERT_TRUE(Files::Write(File("coupons.json"), now));
    EXPECT_EQ(Game(ann, "coupon", hello).Json()["Gem"].ToInteger(), 100) << "the answer was lost";
  }
  // The checks below need WELCOME again.
  ASSERT_TRUE(Files::Write(File("coupons.json"), *coupons));
  // Without the Common of the first request this is a second try, refused with 31. WELCOME was
  // never used, but shares the group "new" with HELLO and gets 32.
  EXPECT_EQ(Code(Game(ann, "coupon", {{"Coupon", "HELLO"}})), 31);
  EXPECT_EQ(Code(Game(ann, "coupon", {{"Coupon", "WELCOME"}})), 32);
  EXPECT_EQ(Code(Game(bo, "coupon", hello)), 1);  // has no account here

  // A new beginning frees the old name, but no coupon.
  Ask("DELETE", "/db/1/userinfo/" + ann.Uid + ".json" + ann.Auth());
  EXPECT_EQ(Game(ann, "create", {{"Nick", "Anna"}}).Json()["Nick"].ToString(), "Anna");
  // What was redeemed is remembered apart from the save, or deleting the save would pay a coupon
  // twice.
  EXPECT_EQ(Code(Game(ann, "coupon", {{"Coupon", "HELLO"}})), 31);
  EXPECT_EQ(Game(bo, "create", {{"Nick", "Ann"}}).Status, 200);

  // A receipt may be confirmed again until the save lists it under IAP; from then on the goods
  // count as delivered. Another player is refused from the start.
  JsonValue::Members purchase{{"PurchaseKey", "gems_1"}, {"Receipt", "tx-1"}};
  auto confirmed = Game(ann, "receipt_and", purchase).Json();
  EXPECT_EQ(confirmed["Code"].ToInteger(-1), 0);
  EXPECT_EQ(confirmed["Product"]["productId"].ToString(), "gems_1");
  EXPECT_EQ(Code(Game(ann, "receipt_and", purchase)), 0);  // the answer was lost
  EXPECT_EQ(Code(Game(bo, "receipt_and", purchase)), 1);
  Ask("PUT", "/db/1/userinfo/" + ann.Uid + "/UserData/IAP.json" + ann.Auth(), R"([{"Tid":"tx-1"}])");
  EXPECT_EQ(Code(Game(ann, "receipt_and", purchase)), 1);  // the goods are in the save
  // No receipt at all has a code of its own.
  EXPECT_EQ(Code(Game(ann, "receipt_and", {{"PurchaseKey", "gems_1"}})), 2);
}

TEST_F(GameServerTest, GoodsBelongToTheServerOnWhichTheyWereBought) {
  ASSERT_TRUE(
      Files::Write(File("settings.json"), R"({"ServerLive":{"Servers":[{"ServerIndex":1},{"ServerIndex":2}]}})"));
  // The server takes up the new settings only after a while, and without them there would be no
  // second game server.
  Calendar::Skip(TimeSpan::FromSeconds(2));
  for (int server : {1, 2}) ASSERT_EQ(Game(ann, "create", {{"Nick", "Ann"}}, server).Status, 200);
  auto check = [&](int server) {
    return Game(ann, "receipt_and", {{"PurchaseKey", "gems_1"}, {"Receipt", "tx-1"}}, server).Json();
  };
  EXPECT_EQ(check(1)["Code"].ToInteger(-1), 0);
  // The first server to ask has the receipt. The second gets neither success nor product, and its
  // question doesn't take anything from the first, as the last check shows.
  EXPECT_EQ(check(2)["Code"].ToInteger(-1), 1);
  EXPECT_TRUE(check(2)["Product"].IsNull());
  EXPECT_EQ(check(1)["Code"].ToInteger(-1), 0);

  // Older versions haven't noted the server.
  auto forget = [&] {
    // Removes the server's number from the stored receipts during a restart. The children are
    // copied first, because Set changes the tree that the loop would otherwise walk through.
    Restart([](DatabaseHost& database) {
      for (auto& receipt : std::map(database[".receipts"].Children()))
        database.Set(DataPath(".receipts") / DataPath(receipt.first) / "Server", {});
    });
  };
  forget();
  // With no server noted, the one that asks first gets the receipt, here the second, and the first
  // is refused afterwards.
  EXPECT_EQ(check(2)["Code"].ToInteger(-1), 0) << "the first that asks";
  EXPECT_EQ(check(1)["Code"].ToInteger(-1), 1);
  forget();
  // Now the save on server 1 lists the purchase, and that decides, although the receipt names no
  // server.
  Ask("PUT", "/db/1/userinfo/" + ann.Uid + "/UserData/IAP.json" + ann.Auth(), R"([{"Tid":"tx-1"}])");
  EXPECT_EQ(check(2)["GivenElsewhere"].ToInteger(), 1) << "a save holds the goods";
}

/// The game closes a purchase at the store once it hears that.
TEST_F(GameServerTest, GoodsCountAsGivenElsewhereOnlyWhenThatIsOnTheDisk) {
  ASSERT_TRUE(
      Files::Write(File("settings.json"), R"({"ServerLive":{"Servers":[{"ServerIndex":1},{"ServerIndex":2}]}})"));
  Calendar::Skip(TimeSpan::FromSeconds(2));
  for (int server : {1, 2}) ASSERT_EQ(Game(ann, "create", {{"Nick", "Ann"}}, server).Status, 200);
  const JsonValue::Members purchase{{"PurchaseKey", "gems_1"}, {"Receipt", "tx-1"}};
  ASSERT_EQ(Code(Game(ann, "receipt_and", purchase)), 0);

  const std::string save = "/db/1/userinfo/" + ann.Uid + "/UserData/IAP.json" + ann.Auth();
  // Declared outside the block on purpose: the future of std::async waits in its destructor, and
  // inside the block it would wait for answers that can't come before the disk has room again.
  std::future<Client::Answer> saved, checked;
  std::future_status early{};
  {
    FullDisk full(0);
    // Has a connection of its own, since its answer is held back while the disk is full. The loop
    // below waits until the write can be read, though it isn't on the disk yet.
    saved = std::async(std::launch::async, [&] { return Client(Address()).Ask("PUT", save, R"([{"Tid":"tx-1"}])"); });
    while (Ask("GET", save).Body == "null") std::this_thread::sleep_for(10ms);
    checked = std::async(std::launch::async, [&] { return Game(ann, "receipt_and", purchase, 2); });
    early = checked.wait_for(300ms);
  }
  // The second server already sees the goods in the save, but must not say so during these 300 ms.
  EXPECT_EQ(early, std::future_status::timeout);
  // Once the disk takes writes again, both answers arrive.
  EXPECT_EQ(checked.get().Json()["GivenElsewhere"].ToInteger(), 1);
  EXPECT_EQ(saved.get().Status, 200);
}

TEST_F(GameServerTest, OfTwoDevicesThatAskForACouponInTheSameSecondOneIsPaid) {
  Game(ann, "create", {{"Nick", "Ann"}});
  ASSERT_TRUE(Files::Write(File("coupons.json"), R"({"ONE":{"Gem":100},"TWO":{"Gem":50}})"));
  // Each login starts a new session and ends the one before, so after the tablet's login the phone
  // holds an old one.
  auto logIn = [&](const char* device) {
    return Game(ann, "login", {{"Device", device}}).Json()["Session"].ToString();
  };
  auto redeem = [&](const char* coupon, const char* device, const std::string& session) {
    // The fixed UnixTime makes a second call the same request, which gets the same answer instead
    // of 31.
    JsonValue common = JsonValue::Members{{"Server", 1}, {"UnixTime", 1800000000}};
    return Game(ann, "coupon", {{"Coupon", coupon}, {"Device", device}, {"Session", session}, {"Common", common}});
  };
  const std::string ended = logIn("phone"), newest = logIn("tablet");

  // The phone is first, but its save would be refused.
  EXPECT_EQ(redeem("ONE", "phone", ended).Status, 400);
  EXPECT_EQ(redeem("ONE", "tablet", newest).Json()["Gem"].ToInteger(), 100);
  EXPECT_EQ(redeem("ONE", "tablet", newest).Json()["Gem"].ToInteger(), 100);  // the answer was lost

  // Where the settings let both play on, they name no session.
  EXPECT_EQ(redeem("TWO", "phone", "").Json()["Gem"].ToInteger(), 50);
  // Without a session both may ask, yet the coupon is paid once for the account.
  EXPECT_EQ(Code(redeem("TWO", "tablet", "")), 31);
}

TEST_F(GameServerTest, ServesContentAndSettingsThatCanBeEdited) {
  // The folder "store" lies beside the package folder; the answers are compared with its files
  // byte for byte.
  auto store = std::filesystem::path(Files::PackageFolder()).parent_path() / "store";
  auto version = Ask("GET", "/settings.json").Json()["Version"]["Default"];
  auto environment = Ask("POST", "/game/api/env/connect", "{}").Json();
  // The addresses come from two sources, the settings and the connect call, and both have to lead
  // to the same lists.
  struct {
    JsonValue address;
    std::string folder, list;
  } lists[] = {
      {version["MasterUrl_AND"], "Master", "MasterListMD5.msgpack"},
      {version["AssetUrl_AND"], "Bundles", "ResourceList.msgpack"},
      {environment["MasterUrl"], "Master", "MasterListMD5.msgpack"},
      {environment["ResourceUrl"], "Bundles", "ResourceList.msgpack"},
  };
  for (auto& [address, folder, list] : lists) {
    // Cuts off the scheme and host, because Ask wants a path.
    auto answer = Ask("GET", address.ToString().substr(std::strlen("http://127.0.0.1")) + list);
    ASSERT_EQ(answer.Status, 200) << address.ToString();
    EXPECT_EQ(answer.Body, Files::Read(store / folder / list));
  }

  auto time = DateTime::Parse(Ask("GET", "/time").Body);
  ASSERT_TRUE(time);
  // Compared with the computer's clock, with 5 seconds to spare for slow runs.
  EXPECT_NEAR(double(time->UnixMs()), double(DateTime::UtcNow().UnixMs()), 5000);

  auto settings = Ask("GET", "/settings.json").Json();
  EXPECT_EQ(settings["Version"]["Default"]["Api"].ToString(), "http://127.0.0.1/game/");  // as this client names it
  // The database offers the same settings under a path of its own.
  EXPECT_EQ(settings, Ask("GET", "/db/union/remote.json").Json());
  // Behind a proxy the client's scheme arrives in this header, and the addresses in the settings
  // must follow it.
  auto proxied = Ask("GET", "/settings.json", "", "X-Forwarded-Proto: https\r\n").Json();
  EXPECT_EQ(proxied["Version"]["Default"]["Api"].ToString(), "https://127.0.0.1/game/");

  // Skips two seconds after writing so that the server looks at the file again. The write is
  // checked with EXPECT_TRUE because ASSERT_TRUE can't stand in a function that returns a value.
  auto read = [&](std::string_view text) {
    EXPECT_TRUE(Files::Write(File("settings.json"), text));
    Calendar::Skip(TimeSpan::FromSeconds(2));
    return Ask("GET", "/settings.json").Body;
  };
  EXPECT_EQ(read(R"({"Active":2})"), R"({"Active":2})");
  // A file that breaks off in the middle is ignored, and the last readable settings stay in force.
  EXPECT_EQ(read(R"({"Active":)"), R"({"Active":2})");
}
