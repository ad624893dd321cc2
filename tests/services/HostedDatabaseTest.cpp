#include <ctime>
#include <thread>

#include "engine/core/Calendar.h"
#include "engine/data/Files.h"
#include "platform/Platform.h"
#include "platform/PlatformTest.h"
#include "services/HostedStandIn.h"
#include "services/ServicesFixture.h"
#include "services/players/SignedToken.h"

using testing::ElementsAre;
using testing::HasSubstr;
using Player = ServicesFixture::Player;

namespace {
/// A server that may use a hosted database.
class Server {
public:
  explicit Server(std::string folder, const std::string& database = "", const char* secret = HostedStandIn::Secret)
      : _folder(std::move(folder)) {
    Start(database, secret);
  }

  // Ends the running server before anything else, as the next one needs its port and folder. A
  // refusal leaves _services null, so Address, Ask and what builds on them can't be used until
  // another Start succeeds.
  void Start(const std::string& database, const char* secret = HostedStandIn::Secret, const char* oldSecret = "") {
    _services.reset();
    auto settings = JsonValue::Read(*Files::Read(Files::PackageFolder() + "/Service/Settings.json"));
    settings.Ensure("Database") = database;
    std::filesystem::create_directories(_folder);
    ASSERT_TRUE(Files::Write(_folder + "/settings.json", settings.Write()));
    ASSERT_TRUE(Files::Write(_folder + "/coupons.json", R"({"WELCOME1":{"Gem":100}})"));
    _services = std::make_unique<Services>(Services::Options{
        .DataFolder = _folder, .Port = _port, .DatabaseSecret = secret, .OldDatabaseSecret = oldSecret});
    // The first start passes port 0 and reads back which one the server got; later starts ask for
    // that number again, so games find the server where it was.
    _port = uint16_t(std::stoi(Address().substr(Address().rfind(':') + 1)));
  }
  void Stop() { _services.reset(); }

  const std::string& Address() const { return _services->Address(); }
  Client::Answer Ask(const std::string& path, const std::string& body) const {
    return Client(Address()).Ask("POST", path, body);
  }
  Player SignUp() const { return ServicesFixture::PlayerOf(Ask("/auth/accounts:signUp", "{}")); }
  // Takes the fields by value because it adds the Common entry to them, which names server 1; the
  // token travels in the address, not in the body.
  Client::Answer Call(const std::string& token, const std::string& call, JsonValue::Members fields = {}) const {
    fields.emplace_back("Common", JsonValue::Members{{"Server", 1}});
    return Ask("/game/live_qv/" + call + "?auth=" + token, JsonValue(fields).Write());
  }

private:
  std::string _folder;
  uint16_t _port = 0;
  std::unique_ptr<Services> _services;
};

struct HostedDatabaseTest : PlatformTest {
  Folder data;
  // Optional, so that a test can take the database away with reset or put a slower one in its
  // place with emplace. As a fixture member it outlives the servers that tests hold as local
  // variables.
  std::optional<HostedStandIn> hosted{std::in_place};

  static void ExpectRefusal(const std::function<void()>& start, const std::string& reason) {
    try {
      start();
      ADD_FAILURE() << "it has started; " << reason;
    } catch (const std::exception& error) {
      EXPECT_THAT(error.what(), HasSubstr(reason));
    }
  }
};
}  // namespace

TEST_F(HostedDatabaseTest, OneSettingMovesTheDataAndAllGames) {
  Server server(data / "server");
  Platform ann{{.Address = server.Address(), .Folder = data / "ann"}},
      bo{{.Address = server.Address(), .Folder = data / "bo"}};
  const std::string annId = Get(ann.Account->SignInGuestAsync())->Id, boId = Get(bo.Account->SignInGuestAsync())->Id;
  const std::string save = "1/userinfo/" + annId, address = hosted->Address();
  auto at = [](Platform& game, const std::string& path) { return game.Database->Root().Child(path); };
  auto call = [&](Platform& game, const char* name, JsonValue::Members fields) {
    return server.Call(Get(game.Account->TokenAsync()), name, std::move(fields));
  };
  auto openId = call(ann, "create", {{"Nick", "Ann"}, {"Device", "phone"}}).Json()["SupportId"];
  EXPECT_EQ(Get(at(ann, save + "/UserData/Level").SetAsync(7)), WriteResult::Done);
  std::vector<std::string> heard;
  auto chat =
      at(bo, "1/chat/Eng").OnChildAdded([&](auto& line) { heard.push_back(line.Child("msg").Value().ToString()); });
  auto say = [&](const char* text) {
    return Get(at(ann, "1/chat/Eng").Push().SetAsync(JsonValue::Members{{"uid", openId}, {"msg", text}}));
  };
  EXPECT_EQ(say("before"), WriteResult::Done);
  ASSERT_TRUE(StepUntil([&] { return heard.size() == 1; }));

  ExpectRefusal([&] { server.Start(address, "a wrong secret"); }, "401");
  ExpectRefusal([&] { server.Start(address.substr(7)); }, "must begin with https://");
  server.Start(address);
  EXPECT_EQ(hosted->At(save + "/UserData/Level"), "7");
  EXPECT_EQ(say("after"), WriteResult::Done);
  EXPECT_TRUE(StepUntil([&] { return heard.size() == 2; }));
  // The exact list shows that the listener came back after the move without hearing "before" a
  // second time.
  EXPECT_THAT(heard, ElementsAre("before", "after"));

  // The game server reads what games write there, and they what it writes.
  EXPECT_EQ(Get(at(ann, save + "/UserData/Level").SetAsync(8)), WriteResult::Done);
  auto login = call(ann, "login", {{"Device", "tablet"}}).Json();
  EXPECT_EQ(login["UserData"]["UserData"]["Level"].ToInteger(), 8);
  EXPECT_EQ(Get(at(ann, "1/device/" + annId + "/Login/Session").GetAsync()).Value(), login["Session"]);
  EXPECT_EQ(call(bo, "create", {{"Nick", "Bo"}}).Status, 200);
  // At gives JSON text, so a stored name comes with its quotes.
  EXPECT_EQ(hosted->At("account/" + boId + "/1"), "\"Bo\"");

  // What has moved is out of date here, and never takes the place of what is newer.
  EXPECT_EQ(Get(at(ann, save + "/UserData/Level").SetAsync(9)), WriteResult::Done);
  EXPECT_EQ(Get(at(bo, "1/user_defence_score/" + boId).SetJsonAsync(R"({"Score":5})")), WriteResult::Done);
  ExpectRefusal([&] { server.Start(""); }, "has moved to " + address);
  server.Start(address);
  // The server's own copy dates from the move, when Level was 7; a start that copied again would
  // put 7 over the 9.
  EXPECT_EQ(hosted->At(save + "/UserData/Level"), "9");
  // The score was written alone, and the rank is worked out by the server in its own time, hence
  // the waiting. With a single score the rank is 1.
  EXPECT_TRUE(StepUntil([&] { return hosted->At("1/ranked_defence/" + boId + "/Rank") == "1"; }));
  hosted.reset();
  // With the database gone the server still answers, with 503, and doesn't end or hang.
  EXPECT_EQ(call(ann, "login", {{"Device", "phone"}}).Status, 503);
}

TEST_F(HostedDatabaseTest, AnotherServerCanPlayItAndTakesAllThatIsStored) {
  // Its OperatorKey equals the secret which Server hands over by default, so its /db can serve as
  // the hosted database.
  const Services other({.DataFolder = data / "other", .OperatorKey = HostedStandIn::Secret});
  Server server(data / "server");
  server.Stop();
  {
    // Opens the server's file directly, which is why the server has been stopped; the block closes
    // it again before Start needs it.
    DatabaseHost database(data / "server/players.db", [](auto) {});
    const char* gift = R"({"En":"Hello","RewardItems":[{"ItemType":"Energy","Count":20}]})";  // which is refused now
    database.Set("1/gift_all/old", JsonValue::Read(gift));
  }
  server.Start(other.Address() + "/db");
  const std::string auth = ".json?auth=" + UrlEscape(HostedStandIn::Secret);
  EXPECT_EQ(Client(other.Address()).Ask("GET", "/db/1/gift_all/old/En" + auth).Body, "\"Hello\"");
}

/// It knows its own data again, unless players have gone on here in the meantime.
TEST_F(HostedDatabaseTest, AServerThatEndedWhenAllWasCopiedGoesOnThere) {
  Server server(data / "server");
  const Player ann = server.SignUp();
  hosted->LoseAnswers("server/home");
  ExpectRefusal([&] { server.Start(hosted->Address()); }, "Lost");
  EXPECT_NE(hosted->At("server/home"), "null");
  hosted->LoseAnswers("");
  server.Start(hosted->Address());
  EXPECT_EQ(server.Call(ann.Token, "create", {{"Nick", "Ann"}}).Status, 200);

  Server other(data / "other");
  other.SignUp();
  HostedStandIn next;
  next.LoseAnswers("server/home");
  ExpectRefusal([&] { other.Start(next.Address()); }, "Lost");
  next.LoseAnswers("");
  // Going on with its own data in between is what makes the difference to the first server: the
  // half-finished move may no longer be completed.
  other.Start("");
  ExpectRefusal([&] { other.Start(next.Address()); }, "players of its own");
}

TEST_F(HostedDatabaseTest, AnotherAddressIsTakenOnlyWhereTheDataIs) {
  Server server(data / "server");
  const Player ann = server.SignUp();
  server.Call(ann.Token, "create", {{"Nick", "Ann"}});
  server.Start(hosted->Address());

  HostedStandIn other;
  ExpectRefusal([&] { server.Start(other.Address()); }, "has none of it");
  JsonValue::Members logs;  // more than one answer of a database holds
  for (int i = 0; i < 250; ++i) logs.emplace_back(std::to_string(i * 7), "log");
  hosted->Put("1/log_db", JsonValue(logs).Write());
  // The third argument is the secret of the database that is left. With it the server can read
  // there and copy to the empty address, which it refused two steps before.
  server.Start(other.Address(), HostedStandIn::Secret, HostedStandIn::Secret);
  for (const char* place : {"1", "account", "server/accounts", "server/nicks", "server/players"}) {
    EXPECT_EQ(other.At(place), hosted->At(place)) << place;
  }
  EXPECT_EQ(server.Call(ann.Token, "login").Status, 200);

  Server stranger(data / "stranger");
  stranger.SignUp();
  ExpectRefusal([&] { stranger.Start(other.Address()); }, "holds the data of another server");
}

/// Whoever asks another server after a kill has lost nothing, and two of them never give out the same twice.
TEST_F(HostedDatabaseTest, SeveralServersWorkSideBySide) {
  // Two folders but one database: what one server knows of the other's players has to come from
  // there.
  Server first(data / "first", hosted->Address()), second(data / "second", hosted->Address());
  const Player ann = first.SignUp(), bo = second.SignUp();
  EXPECT_EQ(first.Call(ann.Token, "create", {{"Nick", "Ann"}, {"Device", "phone"}}).Status, 200);
  // "ann" differs from "Ann" in case alone and was taken through the other server, so it is
  // refused with Code 41.
  EXPECT_EQ(second.Call(bo.Token, "create", {{"Nick", "ann"}}).Json()["Code"].ToInteger(), 41);
  EXPECT_EQ(second.Call(bo.Token, "create", {{"Nick", "Bo"}}).Status, 200);
  EXPECT_EQ(first.Call(ann.Token, "login", {{"Device", "phone"}}).Json()["LCount"].ToInteger(), 1);
  // The count goes on from 1 to 2 though the other server answers, so it is kept in the shared
  // database.
  EXPECT_EQ(second.Call(ann.Token, "login", {{"Device", "phone"}, {"LCount", 1}}).Json()["LCount"].ToInteger(), 2);

  // Bits instead of counts: the first server sets 2, the second sets 1. Exactly one server
  // succeeded if the result is 1 or 2; 3 means both did, 0 neither.
  std::atomic<int> paid = 0, confirmed = 0;
  std::vector<std::jthread> attempts;
  for (auto* server : {&first, &second, &first, &second}) {
    attempts.emplace_back([&, server] {
      const int number = int(server == &first);
      auto gems = server->Call(ann.Token, "coupon",
                               {{"Coupon", "WELCOME1"}, {"Device", std::to_string(number)}, {"Attempt", number + 1}});
      if (gems.Status == 200) paid |= 1 << number;
      // Here the servers act for different players with the same receipt, which may be confirmed
      // for one of them.
      auto receipt = server->Call(server == &first ? ann.Token : bo.Token, "receipt_and",
                                  {{"PurchaseKey", "gems"}, {"Receipt", "tx"}});
      if (receipt.Status == 200 && receipt.Json()["Code"].ToInteger(-1) == 0) confirmed |= 1 << number;
    });
  }
  // Destroying a jthread joins it, so both results are final before they are read.
  attempts.clear();
  EXPECT_TRUE(paid == 1 || paid == 2) << paid;
  EXPECT_TRUE(confirmed == 1 || confirmed == 2) << confirmed;

  first.Stop();
  auto session = second.Ask("/auth/token", "grant_type=refresh_token&refresh_token=" + ann.RefreshToken).Json();
  EXPECT_EQ(session["user_id"].ToString(), ann.Uid);
  EXPECT_EQ(second.Call(session["id_token"].ToString(), "login", {{"Device", "phone"}}).Status, 200);
}

/// Also where the name isn't asked for, but comes back with an old save.
TEST_F(HostedDatabaseTest, ANameHasOneBearerOnAllServers) {
  Server first(data / "first", hosted->Address()), second(data / "second", hosted->Address());
  // The rounds share one database, so each has its own names. First nobody takes "Eve" after the
  // change, and a login from another device brings it back in place of "Rowena"; then bo takes
  // "Ann", and the same login must leave "Wilma".
  for (const bool isTaken : {false, true}) {
    SCOPED_TRACE(isTaken);
    const std::string old = isTaken ? "Ann" : "Eve", next = isTaken ? "Wilma" : "Rowena";
    const Player ann = first.SignUp(), bo = second.SignUp();
    EXPECT_EQ(first.Call(ann.Token, "create", {{"Nick", old}, {"Device", "phone"}}).Status, 200);
    EXPECT_EQ(second.Call(ann.Token, "change_nick", {{"CurrentNick", old}, {"TargetNick", next}}).Status, 200);
    if (isTaken) EXPECT_EQ(second.Call(bo.Token, "create", {{"Nick", old}}).Status, 200);
    const auto login = first.Call(ann.Token, "login", {{"Device", "tablet"}});
    EXPECT_EQ(login.Status, 200);
    const std::string nick = isTaken ? next : old;
    EXPECT_EQ(login.Json()["UserData"]["UserData"]["Nickname"].ToString(), nick);
    EXPECT_EQ(hosted->At("account/" + ann.Uid + "/1"), JsonValue(nick).Write());
    if (isTaken) EXPECT_EQ(hosted->At("account/" + bo.Uid + "/1"), JsonValue(old).Write());
    // Her old name is hers again, so bo comes too late for it.
    if (!isTaken) EXPECT_EQ(second.Call(bo.Token, "create", {{"Nick", old}}).Json()["Code"].ToInteger(), 41);
  }
}

TEST_F(HostedDatabaseTest, PlayersDoNotWaitForEachOther) {
  constexpr int count = 20;
  // Each request to the database now takes 100 ms longer, so that waiting in line would show in
  // the times.
  hosted.emplace(std::chrono::milliseconds(100));
  Server server(data / "server", hosted->Address());
  std::vector<Player> players(count);
  auto logIn = [&](Player& player) {
    EXPECT_EQ(server.Call(player.Token, "login", {{"Device", "phone"}}).Status, 200);
  };
  // Runs act for the first players, one thread each, and gives the seconds until the slowest is
  // done: clear joins the threads before the clock is read.
  auto secondsOf = [&](size_t number, const std::function<void(Player&)>& act) {
    const auto start = std::chrono::steady_clock::now();
    std::vector<std::jthread> games;
    for (size_t i = 0; i < number; ++i) games.emplace_back([&, i] { act(players[i]); });
    games.clear();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  };
  secondsOf(count, [&](Player& player) {
    player = server.SignUp();
    const std::string nick =
        "Player" + std::to_string(&player - players.data());  // a uid may hold a word that is refused
    EXPECT_EQ(server.Call(player.Token, "create", {{"Nick", nick}}).Status, 200);
  });
  const double one = secondsOf(1, logIn);
  // One after another, 20 logins would take about 20 times as long as one; the limit is 10 times.
  // If one takes 0.5 s, all together have to end within 5 s.
  EXPECT_LT(secondsOf(count, logIn), one * count / 2);
}

TEST_F(HostedDatabaseTest, LinesFromTheFutureAreRemovedThereToo) {
  const SteppedCalendar calendar(loop);
  Server server(data / "server", hosted->Address());
  // The key is made for a time one hour ahead, 3,600,000 ms.
  const std::string late = "1/chat/Eng/" + DatabaseHost::KeyBegin(Calendar::UnixMs() + 3'600'000) + "x";
  hosted->Put(late, "1");
  hosted->Put("1/chat/Eng/-A", "1");
  Calendar::Skip(TimeSpan::FromMinutes(1));
  // The real pause lets the server's requests go through, and the skipped second lets its timers
  // come due. At most 60 + 500 seconds are skipped, well under the hour, so the line is still in
  // the future when it has to be gone.
  for (int i = 0; i < 500 && hosted->At(late) != "null"; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    Calendar::Skip(TimeSpan::FromSeconds(1));
  }
  EXPECT_EQ(hosted->At(late), "null");
  EXPECT_EQ(hosted->At("1/chat/Eng/-A"), "1");
}

TEST(SignedToken, OpensADatabaseOnlyWithItsSecretAndInItsTime) {
  ServicesFixture server;
  int64_t now = std::time(nullptr);
  auto make = [&](const char* uid, int64_t seconds, const char* secret = ServicesFixture::OperatorKey) {
    return SignedToken::Make({.Uid = uid, .Until = now + seconds}, secret);
  };
  // The signature follows the last dot. Without it, bare can be joined with the signature of bo's
  // token, which is genuine but belongs to another content.
  std::string own = make("ann", 100), other = make("bo", 100), bare = own.substr(0, own.rfind('.'));
  for (auto& [token, status] : {std::pair{own, 200},
                                {other, 401},
                                {make("ann", -1), 401},
                                {make("ann", 100, "a guess"), 401},
                                {bare + other.substr(other.rfind('.')), 401},
                                {bare + ".", 401},
                                {"..", 401}}) {
    EXPECT_EQ(server.Ask("GET", "/db/1/userinfo/ann.json?auth=" + token).Status, status) << token;
  }
  EXPECT_FALSE(SignedToken::Read(make("ann", 100, ""), ""));
}
