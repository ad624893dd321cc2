#include <ctime>

#include "engine/data/Files.h"
#include "platform/Platform.h"
#include "platform/PlatformError.h"
#include "platform/PlatformTest.h"
#include "services/ServicesFixture.h"
#include "services/players/SignedToken.h"

using testing::ElementsAre;

namespace {
/// A server with two games, and another one that stands in for the hosted database.
struct HostedDatabaseTest : PlatformTest {
  std::optional<ServicesFixture> hosted{std::in_place};
  Folder data;
  uint16_t port = 0;
  std::unique_ptr<Services> services = Serve("");
  Platform ann{{.Address = services->Address(), .Folder = data / "ann"}};
  Platform bo{{.Address = services->Address(), .Folder = data / "bo"}};
  std::string annId = Get(ann.Account->SignInGuestAsync())->Id, boId = Get(bo.Account->SignInGuestAsync())->Id;

  std::unique_ptr<Services> Serve(const char* secret) {
    auto server = std::make_unique<Services>(
        Services::Options{.DataFolder = data / "server", .Port = port, .DatabaseSecret = secret});
    port = uint16_t(std::stoi(server->Address().substr(server->Address().rfind(':') + 1)));
    return server;
  }
  void Restart(const std::string& database, const char* secret = ServicesFixture::OperatorKey) {
    services.reset();
    auto settings = JsonValue::Read(*Files::Read(data / "server/settings.json"));
    settings.Ensure("Database") = database;
    ASSERT_TRUE(Files::Write(data / "server/settings.json", settings.Write()));
    services = Serve(secret);
  }
  Client::Answer Call(Platform& game, const std::string& call, JsonValue::Members fields) {
    fields.emplace_back("Common", JsonValue::Members{{"Server", 1}});
    return Client(services->Address())
        .Ask("POST", "/game/live_qv/" + call + "?auth=" + Get(game.Account->TokenAsync()), JsonValue(fields).Write());
  }
  static DatabaseReference At(Platform& game, const std::string& path) { return game.Database->Root().Child(path); }
  std::string Hosted(const std::string& path) { return hosted->Operate("GET", "/db/" + path + ".json").Body; }
};
}  // namespace

TEST_F(HostedDatabaseTest, OneSettingMovesTheDataAndAllGames) {
  std::string save = "1/userinfo/" + annId, address = hosted->Address() + "/db";
  auto openId = Call(ann, "create", {{"Nick", "Ann"}, {"Device", "phone"}}).Json()["SupportId"];
  EXPECT_EQ(Get(At(ann, save + "/UserData/Level").SetAsync(7)), WriteResult::Done);
  std::vector<std::string> heard;
  auto chat =
      At(bo, "1/chat/Eng").OnChildAdded([&](auto& line) { heard.push_back(line.Child("msg").Value().ToString()); });
  auto say = [&](const char* text) {
    return Get(At(ann, "1/chat/Eng").Push().SetAsync(JsonValue::Members{{"uid", openId}, {"msg", text}}));
  };
  EXPECT_EQ(say("before"), WriteResult::Done);
  ASSERT_TRUE(StepUntil([&] { return heard.size() == 1; }));

  EXPECT_THROW(Restart(address, "a wrong secret"), std::runtime_error);
  Restart(address);
  EXPECT_EQ(Hosted(save + "/UserData/Level"), "7");
  EXPECT_EQ(say("after"), WriteResult::Done);
  EXPECT_TRUE(StepUntil([&] { return heard.size() == 2; }));
  EXPECT_THAT(heard, ElementsAre("before", "after"));

  // The game server reads what games write there, and they what it writes.
  EXPECT_EQ(Get(At(ann, save + "/UserData/Level").SetAsync(8)), WriteResult::Done);
  EXPECT_THROW(Get(At(bo, save).GetAsync()), PlatformError);
  auto login = Call(ann, "login", {{"Device", "tablet"}}).Json();
  EXPECT_EQ(login["UserData"]["UserData"]["Level"].ToInteger(), 8);
  EXPECT_EQ(Get(At(ann, "1/device/" + annId + "/Login/Session").GetAsync()).Value(), login["Session"]);
  EXPECT_EQ(Call(bo, "create", {{"Nick", "Bo"}}).Status, 200);
  EXPECT_EQ(Hosted("account/" + boId + "/1"), "\"Bo\"");

  // What has moved is out of date here, and never takes the place of what is newer.
  EXPECT_EQ(Get(At(ann, save + "/UserData/Level").SetAsync(9)), WriteResult::Done);
  EXPECT_EQ(Get(At(bo, "1/user_defence_score/" + boId).SetJsonAsync(R"({"Score":5})")), WriteResult::Done);
  EXPECT_THROW(Restart(""), std::runtime_error);
  Restart(address);
  EXPECT_EQ(Hosted(save + "/UserData/Level"), "9");
  EXPECT_TRUE(StepUntil([&] { return Hosted("1/ranked_defence/" + boId + "/Rank") == "1"; }));
  hosted.reset();
  EXPECT_EQ(Call(ann, "login", {{"Device", "phone"}}).Status, 503);
}

TEST(SignedToken, OpensADatabaseOnlyWithItsSecretAndInItsTime) {
  ServicesFixture server;
  int64_t now = std::time(nullptr);
  auto make = [&](const char* uid, int64_t seconds, const char* secret = ServicesFixture::OperatorKey) {
    return SignedToken::Make({.Uid = uid, .Until = now + seconds}, secret);
  };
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
