/*
 * Plays two games against one server in the same process, to check what one sees of the other's
 * database writes and how a request gets its session. The fixture starts the server and then signs
 * both games in as guests. One test writes through both games while bo listens, and replaces the
 * server halfway; the other points the shared settings of Config and Request at the server and
 * puts them back at its end.
 */
#include <atomic>

#include "Folder.h"
#include "engine/core/DateTime.h"
#include "framework/config/Config.h"
#include "framework/network/Request.h"
#include "platform/Platform.h"
#include "platform/PlatformTest.h"
#include "services/Services.h"

using testing::ElementsAre;

namespace {
struct Created : Response {
  std::string Uid, Nick;
  FIELDS(Uid, Nick)
};
struct Create : Request {
  std::string Nick;
  FIELDS(Nick)
  Task<Ref<Created>> SendAsync() { return ConnectAsync<Created>("live_qv/create"); }
};

/// Two games, each with its own device, on one server.
struct GamesTest : PlatformTest {
  Folder data;
  // Join reads data and services, so both have to stand above the two games: members are made in
  // this order and destroyed in the reverse, the games before their server.
  std::unique_ptr<Services> services = std::make_unique<Services>(Services::Options{.DataFolder = data / "server"});
  Platform ann = Join("ann"), bo = Join("bo");

  Platform Join(const char* name) {
    Platform platform({.Address = services->Address(), .Folder = data / name, .Price = nullptr});
    Get(platform.Account->SignInGuestAsync());
    return platform;
  }
};
}  // namespace

TEST_F(GamesTest, SeeEachOthersChangesAlsoAfterTheServerWasAway) {
  auto raids = [](Platform& game) { return game.Database->Root().Child("1/Raid"); };
  std::vector<std::string> seen;
  auto listener = raids(bo).OnChildAdded([&](const DatabaseSnapshot& room) { seen.push_back(room.Key()); });
  auto open = [&](Platform& owner, const char* room) {
    JsonValue::Members record{{"OwnerUid", owner.Account->CurrentUser()->Id},
                              {"CreateTs", DateTime::UtcNow().UnixMs()},
                              {"UserCount", 1},
                              {"MaxUser", 3}};
    return Get(raids(owner).Child(room).SetAsync(std::move(record)));
  };
  EXPECT_EQ(open(ann, "000001"), WriteResult::Done);
  EXPECT_TRUE(StepUntil([&] { return seen.size() == 1; }));

  // Both try to join at the same moment.
  auto join = [&](Platform& game) {
    // The room starts with UserCount 1 and has places for 3, so ann isn't refused for want of
    // space; bo's step alone counts, 1 + 1 = 2.
    return raids(game).Child("000001").TransactAsync([](JsonValue& room) {
      room.Ensure("UserCount") = room["UserCount"].ToInteger() + 1;
      return true;
    });
  };
  auto first = join(ann), second = join(bo);
  EXPECT_NE(Get(first), WriteResult::Done) << "the owner has a seat";
  EXPECT_EQ(Get(second), WriteResult::Done);
  EXPECT_EQ(Get(raids(ann).Child("000001/UserCount").GetAsync()).Value().ToInteger(), 2);

  // The same address again, with a change that nobody heard.
  std::string port = services->Address().substr(services->Address().rfind(':') + 1);
  // The port has been read by now, as Address needs a living server; the old one must go before
  // the next can listen there.
  services.reset();
  services = std::make_unique<Services>(
      Services::Options{.DataFolder = data / "server", .Port = uint16_t(std::atoi(port.c_str()))});
  EXPECT_EQ(open(bo, "000002"), WriteResult::Done);
  EXPECT_TRUE(StepUntil([&] { return seen.size() == 2; }));
  EXPECT_THAT(seen, ElementsAre("000001", "000002"));
}

TEST_F(GamesTest, EachRequestCarriesItsSession) {
  Config::Instance()->Network->BaseURL = services->Address() + "/game/";
  Request::GetCommonRequest()->Server = 1;
  Request::AddErrorHandler(100, ErrorHandler([](const RequestException&) {}));
  auto request = New<Create>();
  request->Nick = "Ann";
  EXPECT_THROW(Get(request->SendAsync()), CompletedException);

  Request::SetSessionGiver([&] { return ann.Account->TokenAsync(); });
  EXPECT_EQ(Get(request->SendAsync())->Uid, ann.Account->CurrentUser()->Id);

  // The giver refers to this fixture, and these settings are shared by the process, so they would
  // outlast the test.
  Request::SetSessionGiver(nullptr);
  Request::ClearErrorHandlers();
  Request::GetCommonRequest()->Server = 0;
  Config::Instance()->Network->BaseURL = "";
}
