/*
 * Puts the HTTP server under bad, slow, costly and crowded traffic and checks that each client
 * gets its due while its neighbours are served. Most tests start a server with a small handler and
 * talk to it through clients on the loopback; the first uses the whole fixture, and one calls
 * FairTurns directly. Port 0 lets the system choose a free port, so the address is formed after
 * the server is built.
 */
#include "services/http/HttpServer.h"

#include <gtest/gtest.h>

#include <deque>
#include <map>

#include "services/ServicesFixture.h"

using namespace std::chrono_literals;

/// Each gets a clear answer, and a neighbour who plays meanwhile notices nothing.
TEST(HttpServer, ToleratesBadInput) {
  ServicesFixture server;
  auto player = server.SignUp();
  std::string place = "/db/1/userinfo/" + player.Uid + ".json" + player.Auth();
  // This value is read again at the end, to show that none of the refused writes has touched it.
  ASSERT_EQ(server.Ask("PUT", place, "1").Status, 200);

  std::string deepPath = "/db", deepJson = std::string(100, '[') + "1" + std::string(100, ']');
  for (int i = 0; i < 40; ++i) deepPath += "/x";
  std::string crowdedJson = "[1";
  // A million and one values take only about 2 MB of text.
  for (int i = 0; i < 1'000'000; ++i) crowdedJson += ",1";
  std::string widePatch = "{";
  // Each member ends with a comma, and the row below closes the list with one more, which makes
  // 2,001.
  for (int i = 0; i < 2000; ++i) widePatch += "\"" + std::to_string(i) + "\":1,";
  // Two patches name a place and something below it, which leaves the result open. In the longer
  // one "a-" sorts as text between "a" and "a/b/c", because "-" comes before "/", so comparing
  // neighbours in that order would miss the clash.
  struct {
    const char* method;
    std::string path, body;
    int status;
  } rows[] = {
      {"PUT", place, "{\"a\":", 400},
      {"PUT", place, "{\"a.b\":1}", 400},
      {"PUT", place, "{\"a\":{\"\":1}}", 400},
      {"PUT", place, deepJson, 400},
      {"PUT", place, std::string(60'000, '['), 400},
      {"PUT", place, crowdedJson + "]", 413},
      {"PUT", place, "", 400},
      {"PATCH", place, "[1]", 400},
      {"PATCH", place, R"({"a":1,"a/b":2})", 400},
      {"PATCH", place, R"({"a/b/c":1,"a-":2,"b":3,"/a":4})", 400},
      {"PATCH", place, widePatch + "\"a\":1}", 413},
      {"GET", deepPath + ".json", "", 400},
      {"GET", "/db/a%00b.json", "", 400},
      {"GET", "/db/a%zzb.json", "", 400},
      {"GET", "/db/1/userinfo", "", 404},
      {"BREW", place, "", 405},
      {"GET", "/files/../../content/ConfigData.json", "", 404},
      {"GET", "/files/%2e%2e/%2e%2e/content/ConfigData.json", "", 404},
      {"GET", "/files/Master", "", 404},
      {"POST", "/auth/accounts:signUp", "{", 400},
      {"POST", "/game/live_qv/login", "{}", 401},
      {"GET", "/nowhere", "", 404},
  };
  for (auto& [method, path, body, status] : rows) {
    auto answer = Client(server.Address()).Ask(method, path, body);
    EXPECT_EQ(answer.Status, status) << method << " " << path << " " << body.substr(0, 20);
    EXPECT_FALSE(answer.Body.empty());
  }

  Client large(server.Address()), chunked(server.Address());
  // No body follows, so the answer must come from the announced length alone, which is also more
  // than 32 bits can hold.
  large.Write("PUT " + place + " HTTP/1.1\r\nHost: x\r\nContent-Length: 9999999999\r\n\r\n");
  EXPECT_EQ(large.Receive().Status, 413);
  chunked.Write("PUT " + place + " HTTP/1.1\r\nHost: x\r\nTransfer-Encoding: chunked\r\n\r\n");
  // The size is hexadecimal: 100000 is 1,048,576 bytes. Nothing announces the total of 17 MiB, so
  // the server has to count while the chunks arrive.
  for (int i = 0; i < 17; ++i) chunked.Write("100000\r\n" + std::string(1 << 20, '1') + "\r\n");
  chunked.Write("0\r\n\r\n");
  EXPECT_EQ(chunked.Receive().Status, 413);

  Client(server.Address()).Write("nonsense\r\n\r\n");
  EXPECT_EQ(server.Ask("GET", place).Body, "1");
}

TEST(HttpServer, EndsRequestsThatDontGetFinished) {
  HttpServer server("127.0.0.1", 0, {.Request = 1s});
  server.Start([](auto exchange) { exchange->Answer({.Body = exchange->Call().Body}); });
  std::string address = "http://127.0.0.1:" + std::to_string(server.Port());

  Client idle(address);
  EXPECT_EQ(idle.Ask("PUT", "/", "once").Body, "once");
  // The requests stop in the body, in a header and in the first line, and the bytes that follow
  // complete none of them.
  for (auto* begin :
       {"PUT / HTTP/1.1\r\nHost: x\r\nContent-Length: 100\r\n\r\n", "GET / HTTP/1.1\r\nHost: ", "GET /"}) {
    Client slow(address), neighbour(address);
    slow.Write(begin);
    std::thread dripping([&] {
      // Fifteen bytes at 100 ms each take 1.5 seconds, longer than the limit of one. Each byte
      // shows life but must not start the time anew.
      for (int i = 0; i < 15; ++i) {
        slow.Write("x");
        std::this_thread::sleep_for(100ms);
      }
    });
    EXPECT_EQ(neighbour.Ask("PUT", "/", "quick").Body, "quick");
    // Joined before the answer is read, so that two threads don't use the same client at once.
    dripping.join();
    EXPECT_EQ(slow.Receive().Status, 408) << begin;
  }
  // A connection that rests after a finished request is closed without a 408, as there is no
  // request to answer.
  EXPECT_EQ(idle.Receive().Status, 0);
}

/// Only a proxy's word counts for whom it asks.
TEST(HttpServer, KnowsForWhomAProxyAsks) {
  HttpServer server("127.0.0.1", 0, {.Proxies = {"127.0.0.3"}});
  server.Start([](auto exchange) { exchange->Answer({.Body = exchange->Call().Peer}); });
  const std::string address = "http://127.0.0.1:" + std::to_string(server.Port());
  for (auto& [from, told] :
       {std::pair{"127.0.0.1", "203.0.113.5"}, {"127.0.0.2", "127.0.0.2"}, {"127.0.0.3", "203.0.113.5"}})
    EXPECT_EQ(Client(address, from).Ask("GET", "/", "", "X-Forwarded-For: 198.51.100.7, 203.0.113.5\r\n").Body, told);
}

/// Its client rests after each costly request. When the turn comes, the answer leaves though nothing else happens.
TEST(HttpServer, AnswersWhoeverHadToWaitWhenTheTurnComes) {
  HttpServer server("127.0.0.1", 0, {});
  server.Start([](auto exchange) {
    std::this_thread::sleep_for(40ms);
    exchange->Answer({.Body = "done"});
  });
  Client client("http://127.0.0.1:" + std::to_string(server.Port()));
  const auto start = std::chrono::steady_clock::now();
  // Six requests of 40 ms are 240 ms of work, so up to about 1.7 seconds may go into waiting
  // between them.
  for (int i = 0; i < 6; ++i) EXPECT_EQ(client.Ask("GET", "/").Body, "done");
  EXPECT_LT(std::chrono::steady_clock::now() - start, 2s);
}

/// Between two of its requests the server may be busy with the answers, which is no rest for it.
TEST(FairTurns, AGreedyClientHasNoSecondTurnBeforeAnybodyElse) {
  FairTurns turns;
  int done = 0;
  turns.DoDue();
  // Ten rounds of 4 ms of work and 6 ms of pause offer enough time for all the jobs, yet at most
  // three may run before the next DoDue. The others wait and are not dropped.
  for (int i = 0; i < 10; ++i) {
    turns.Do("greedy", [&] {
      std::this_thread::sleep_for(4ms);
      ++done;
    });
    std::this_thread::sleep_for(6ms);
  }
  EXPECT_LE(done, 3);
  const int before = done;
  turns.DoDue();
  EXPECT_GT(done, before);
}

TEST(HttpServer, AnswersRequestsAlsoWhenTooManyListen) {
  HttpServer server("127.0.0.1", 0, {.AllConnections = 20});
  server.Start([](auto exchange) {
    if (exchange->Call().Path != "/stream") return exchange->Answer({.Body = "here"});
    exchange->OpenStream("text/event-stream", [] {});
    exchange->Send(std::make_shared<std::string>("event: put\ndata: 1\n\n"));
  });
  const std::string address = "http://127.0.0.1:" + std::to_string(server.Port());
  // Keeps the clients, and with them their connections, until the end of the test.
  std::deque<Client> streams;
  std::map<int, int> answers;
  for (int i = 0; i < 30; ++i) ++answers[streams.emplace_back(address).Listen("/stream").Status];
  // Streams get 17 of the 20 connections and the other 13 tries are told 503, which leaves room
  // for the plain request below.
  EXPECT_EQ(answers, (std::map<int, int>{{200, 17}, {503, 13}}));
  EXPECT_EQ(Client(address).Ask("GET", "/").Body, "here");
}
