#include <gtest/gtest.h>

#include <ctime>
#include <future>

#include "Folder.h"
#include "engine/data/JsonValue.h"
#include "services/Client.h"
#include "services/DatabaseService.h"
#include "services/http/HttpServer.h"

/// Streams last longer than the hour that a session's token is good for.
TEST(DatabaseService, EndsStreamsWhoseSessionIsOver) {
  Folder folder;
  HttpServer http("127.0.0.1", 0, {});
  DatabaseHost::Post post = [&](auto job) { http.Post(std::move(job)); };
  DatabaseHost database(folder / "players.db", post);
  PlayerShares shares(database);
  RaidSeats seats(database);
  Accounts accounts(database, shares, post, "");
  DatabaseService service(database, accounts, shares, seats);
  http.Start([&](auto exchange) { service.Handle(exchange, exchange->Call().Path); });

  std::promise<Accounts::Tokens> guest;
  http.Post([&] { accounts.CreateGuest([&](auto&, auto& tokens) { guest.set_value(tokens); }); });
  auto tokens = guest.get_future().get();
  std::promise<void> shortened;
  http.Post([&] {
    std::string token = database[".tokens"].Children().begin()->first;
    database.Set(DataPath(".tokens") / DataPath(token) / "Until", JsonValue(std::time(nullptr) + 3));
    shortened.set_value();
  });
  shortened.get_future().get();

  Client client("http://127.0.0.1:" + std::to_string(http.Port()));
  std::string place = "/push/" + tokens.Uid + ".json?auth=" + tokens.IdToken;
  ASSERT_EQ(client.Listen(place).Status, 200);
  EXPECT_EQ(client.Next()->Name, "put");
  http.Post([&] { service.KeepAlive(); });
  EXPECT_EQ(client.Next()->Name, "keep-alive");
  std::this_thread::sleep_for(std::chrono::seconds(3));
  http.Post([&] { service.KeepAlive(); });
  EXPECT_EQ(client.Next()->Name, "auth_revoked");
  EXPECT_FALSE(client.Next(std::chrono::seconds(1)));
  EXPECT_EQ(Client("http://127.0.0.1:" + std::to_string(http.Port())).Listen(place).Status, 401);
  http.Stop();
}
