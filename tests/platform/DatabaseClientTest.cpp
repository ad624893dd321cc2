/*
 * Drives Database references against local servers and checks the requests they send and what they
 * make of the answers. Reads give a DatabaseSnapshot or throw, writes end in a WriteResult, and
 * listeners turn a stream of put and patch events into calls. Get and StepUntil run the loop while
 * they wait, and callbacks arrive during that time. The servers record their requests, from which
 * FirstLine and Body cut the parts to compare.
 */
#include "platform/database/Database.h"

#include <mutex>
#include <set>

#include "PlatformTest.h"
#include "platform/PlatformError.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using Visit = LocalServer::Visit;

namespace {
struct DatabaseClientTest : PlatformTest {
  static std::string FirstLine(const std::string& request) { return request.substr(0, request.find(" HTTP")); }
  static std::string Body(const std::string& request) { return request.substr(request.find("\r\n\r\n") + 4); }

  static std::vector<std::string> Keys(const DatabaseSnapshot& snapshot) {
    std::vector<std::string> keys;
    for (auto& child : snapshot.Children()) keys.push_back(child.Key());
    return keys;
  }
};
}  // namespace

TEST_F(DatabaseClientTest, ReferencesFindTheirWay) {
  auto root = New<Database>("http://127.0.0.1:1")->Root();
  EXPECT_EQ(root.Key(), "");
  EXPECT_EQ(root.Child("ranked/1").Child("/abc").Key(), "abc");
  EXPECT_EQ(root.Child("ranked/1").Parent().Key(), "ranked");
  // The parent of the root is the root itself.
  EXPECT_EQ(root.Child("ranked").Parent().Parent().Key(), "");

  std::vector<std::string> keys;
  // Keys made in quick succession must still rise. is_sorted lets equal neighbours pass, so the
  // set checks that none repeats.
  for (int i = 0; i < 2000; ++i) keys.push_back(root.Push().Key());
  EXPECT_TRUE(std::ranges::is_sorted(keys));
  EXPECT_EQ(std::set(keys.begin(), keys.end()).size(), keys.size());
}

TEST_F(DatabaseClientTest, AnswersStandInTheOrderThatWasAskedFor) {
  std::string content;
  LocalServer server([&](const Visit& visit) { visit.Answer("200 OK", content); });
  auto rows = New<Database>(server.Url() + "db/")->Root().Child("1/ranked stage");

  struct Case {
    DatabaseQuery query;
    std::string content, path;
    std::vector<std::string> keys;
  };
  // By Rank, children without one come first, then numbers by value, then texts: c, a (3), d
  // (3.5), b (10), e.
  std::string ranks = R"({"a":{"Rank":3},"b":{"Rank":10},"c":{"Nick":"x"},"d":{"Rank":3.5},"e":{"Rank":"1"}})";
  // The server ignores the query and sends everything, so the client must sort and cut by itself:
  // of c, a, d, b, e the last two are b and e. Number keys go by value before the others, 9 before
  // 10. An order without a limit stays out of the address, and a limit without an order names
  // $key.
  for (auto& [query, answer, path, keys] :
       {Case{rows, R"({"b":1,"10":1,"9":1,"a":1,"-1":1})", "", {"-1", "9", "10", "a", "b"}},
        {rows, R"([null,"x",null,"y"])", "", {"1", "3"}},  // a map with number keys, as databases hand it out
        {rows.OrderByChild("Rank"), ranks, "", {"c", "a", "d", "b", "e"}},
        {rows.OrderByChild("Rank").LimitToLast(2), ranks, "?orderBy=%22Rank%22&limitToLast=2", {"b", "e"}},
        {rows.LimitToFirst(3), ranks, "?orderBy=%22%24key%22&limitToFirst=3", {"a", "b", "c"}},
        {rows, "null", "", {}}}) {
    content = answer;
    auto snapshot = Get(query.GetAsync());
    EXPECT_EQ(FirstLine(server.Requests().back()), "GET /db/1/ranked%20stage.json" + path);
    EXPECT_EQ(Keys(snapshot), keys) << path;
    EXPECT_EQ(snapshot.Exists(), answer != "null");
  }

  // 2^53 + 1 has no exact double, so Id must stay an integer. Deep sorts before Id, which puts Id
  // at index 1.
  content = R"({"Id":9007199254740993,"Deep":{"Name":"x"}})";
  auto record = Get(rows.GetAsync());
  EXPECT_EQ(record.ToMap()[1].second, JsonValue(9007199254740993));
  EXPECT_EQ(record.Child("Deep/Name").Json(), "\"x\"");
  EXPECT_EQ(record.Child("Deep/Age").Json(), "null");
}

TEST_F(DatabaseClientTest, WritesTellHowTheyEnded) {
  std::atomic<int> failures = 0;
  std::string refusal = "503 Service Unavailable";
  LocalServer server([&](const Visit& visit) {
    if (failures-- > 0) return visit.Answer(refusal, "{}");
    visit.Answer("200 OK", "null");
  });
  auto save = New<Database>(server.Url() + "db", nullptr, 1.5f)->Root().Child("userinfo/7");

  EXPECT_EQ(Get(save.SetAsync(int64_t(4000000000))), WriteResult::Done);
  // The slash in front of Item goes, the one inside a/b stays, and an empty value is sent as null.
  EXPECT_EQ(Get(save.UpdateAsync({{"/Item", JsonValue::List{1, 2}}, {"a/b", {}}})), WriteResult::Done);
  // An empty update sends nothing: four calls make three requests.
  EXPECT_EQ(Get(save.UpdateAsync({})), WriteResult::Done);
  EXPECT_EQ(Get(save.RemoveAsync()), WriteResult::Done);
  auto requests = server.Requests();
  ASSERT_EQ(requests.size(), 3u);
  EXPECT_EQ(FirstLine(requests[0]), "PUT /db/userinfo/7.json?print=silent");
  EXPECT_EQ(Body(requests[0]), "4000000000");
  EXPECT_EQ(FirstLine(requests[1]), "PATCH /db/userinfo/7.json?print=silent");
  EXPECT_EQ(Body(requests[1]), R"({"Item":[1,2],"a/b":null})");
  EXPECT_EQ(FirstLine(requests[2]), "DELETE /db/userinfo/7.json?print=silent");

  failures = 2;  // a busy server is asked again …
  EXPECT_EQ(Get(save.SetAsync(1)), WriteResult::Done);
  refusal = "400 Bad Request";  // … one that refuses isn't
  failures = 1;
  EXPECT_EQ(Get(save.SetAsync(1)), WriteResult::Failed);
  // Three from before, three for the busy server (two refused, one done) and one for the refusal
  // that isn't tried again.
  EXPECT_EQ(server.Requests().size(), 7u);
}

TEST_F(DatabaseClientTest, EveryCallEndsThoughTheServerNeverAnswers) {
  LocalServer server([](const Visit& visit) { visit.Hang(); });
  // The server holds its connections open without a word, so the ends must come from the client's
  // own time limit, kept short here.
  auto save = New<Database>(server.Url(), nullptr, 0.3f)->Root().Child("save");
  auto write = save.SetAsync(1);
  auto change = save.TransactAsync([](JsonValue&) { return true; });
  EXPECT_THROW(Get(save.GetAsync()), PlatformError);
  EXPECT_EQ(Get(write), WriteResult::Failed);
  EXPECT_EQ(Get(change), WriteResult::Failed);
}

TEST_F(DatabaseClientTest, WritesToOnePlaceArriveInTheirOrder) {
  std::atomic<bool> mayAnswer = false;
  // Holds back the write to save itself, and no other request, until the test lets go.
  LocalServer server([&](const Visit& visit) {
    while (visit.Request.starts_with("PUT /save.json") && !mayAnswer) usleep(1000);
    visit.Answer("200 OK", "null");
  });
  auto root = New<Database>(server.Url())->Root();
  // save/Item lies within save and the read covers both, so they wait their turn. saves merely
  // begins with the same letters.
  auto whole = root.Child("save").SetAsync(1);
  auto part = root.Child("save/Item").SetAsync(2);
  auto read = root.Child("save").GetAsync();
  EXPECT_EQ(Get(root.Child("saves").SetAsync(3)), WriteResult::Done);  // waits for nobody

  StepUntil([&] { return server.Requests().size() >= 2; });  // the first may be noted after the second
  EXPECT_EQ(server.Requests().size(), 2u);
  mayAnswer = true;
  // The read is last in line, so its end means that the two writes before it have arrived.
  Get(read);
  auto requests = server.Requests();
  EXPECT_EQ(FirstLine(requests[2]), "PUT /save/Item.json?print=silent");
  EXPECT_EQ(FirstLine(requests[3]), "GET /save.json");
}

TEST_F(DatabaseClientTest, TransactionsSeeTheServersValueAndRunAgainWhenItChanged) {
  std::atomic<int> count = 3, rivals = 1;
  LocalServer server([&](const Visit& visit) {
    auto answer = [&](std::string_view status) {
      visit.Answer(status, R"({"Users":)" + std::to_string(count) + "}", "ETag: v" + std::to_string(count) + "\r\n");
    };
    if (visit.Request.starts_with("GET")) return answer("200 OK");
    // The rival changes the value between the first read and the first write: the write carries
    // v3, the server is at v4, and the 412 hands back the new value.
    if (rivals-- > 0) ++count;
    if (visit.Request.find("if-match: v" + std::to_string(count) + "\r\n") == std::string::npos) {
      return answer("412 Precondition Failed");
    }
    count = int(JsonValue::Read(Body(visit.Request))["Users"].ToInteger());
    answer("200 OK");
  });
  auto room = New<Database>(server.Url())->Root().Child("Raid/5");
  std::vector<int64_t> seen;
  // Runs once per attempt: 3 leads to a refused 4, then 4 leads to 5. At 5 it returns false, and
  // the 6 it has already put into value must not be sent.
  auto join = [&](JsonValue& value) {
    seen.push_back(value["Users"].ToInteger());
    value.Ensure("Users") = seen.back() + 1;
    return seen.back() < 5;
  };
  EXPECT_EQ(Get(room.TransactAsync(join)), WriteResult::Done);
  EXPECT_EQ(Get(room.TransactAsync(join)), WriteResult::Cancelled);
  EXPECT_THAT(seen, ElementsAre(3, 4, 5));
  EXPECT_EQ(count, 5);
}

TEST_F(DatabaseClientTest, ListenersMissNothingWhenTheConnectionBreaks) {
  std::vector<std::string> streams = {// The first one tells what is there and some changes, then it breaks off.
                                      R"(put {"path":"/","data":{"b":{"n":2},"a":{"n":1}}})"
                                      "\n"
                                      R"(put {"path":"/c","data":{"n":3}})"
                                      "\n"
                                      R"(put {"path":"/a","data":null})"
                                      "\n"
                                      R"(patch {"path":"/b","data":{"n":4,"m/k":5}})",
                                      R"(put {"path":"/","data":{"c":{"n":3},"d":{"n":6},"e":{"n":7}}})"};
  std::atomic<size_t> visits = 0;
  LocalServer server([&](const Visit& visit) {
    visit.Send("HTTP/1.1 200 OK\r\nContent-Type: text/event-stream\r\n\r\nevent: keep-alive\ndata: null\n\n");
    size_t number = visits++;
    std::istringstream lines(number < streams.size() ? streams[number] : "");
    for (std::string line; std::getline(lines, line);) {
      size_t blank = line.find(' ');
      visit.Send("event: " + line.substr(0, blank) + "\ndata: " + line.substr(blank + 1) + "\n\n");
    }
    // The first visit returns and so breaks the connection; later ones stay open.
    if (number > 0) visit.Hang();
  });

  auto database = New<Database>(server.Url());
  auto chat = database->Root().Child("chat").LimitToLast(2);
  std::vector<std::string> heard;
  auto note = [&](std::string what) {
    return [&heard, what](const DatabaseSnapshot& child) { heard.push_back(what + child.Key() + child.Json()); };
  };
  auto added = chat.OnChildAdded(note("+"));
  auto changed = chat.OnChildChanged(note("*"));
  auto removed = chat.OnChildRemoved(note("-"));
  EXPECT_TRUE(heard.empty());
  ASSERT_TRUE(StepUntil([&] { return heard.size() >= 9; }));
  // The query keeps the last two keys. a and b come first; c pushes a out, so the later removal of
  // a is silent; the patch changes b and nests m/k. After the break the fresh state c, d, e leaves
  // d and e, so b and c go with their last values before d and e come.
  EXPECT_THAT(heard,
              ElementsAre(R"(+a{"n":1})", R"(+b{"n":2})", R"(-a{"n":1})", R"(+c{"n":3})", R"(*b{"m":{"k":5},"n":4})",
                          R"(-b{"m":{"k":5},"n":4})", R"(-c{"n":3})", R"(+d{"n":6})", R"(+e{"n":7})"));
  EXPECT_THAT(server.Requests()[1], HasSubstr("GET /chat.json?orderBy=%22%24key%22&limitToLast=2 "));

  // Whoever comes later hears what is there; all share one stream, which ends with the last of them.
  heard.clear();
  // once is still empty while OnChildAdded runs, so the callback relies on being called later.
  // Detaching inside it must hold back e, which would follow d.
  Ref<DatabaseListener> once = chat.OnChildAdded([&](const DatabaseSnapshot& child) {
    heard.push_back(child.Key());
    once->Detach();
  });
  ASSERT_TRUE(StepUntil([&] { return !heard.empty(); }));
  for (int i = 0; i < 5; ++i) loop.Step(0.01);
  EXPECT_THAT(heard, ElementsAre("d"));
  EXPECT_EQ(visits, 2u);
}

TEST_F(DatabaseClientTest, TheFirstAnswerAfterABreakBringsTheNewsToo) {
  LocalServer server([&](const Visit& visit) {
    // Streams ask for text/event-stream; the plain read doesn't and gets 1.
    if (!visit.Request.contains("text/event-stream")) return visit.Answer("200 OK", "1");
    visit.Send("HTTP/1.1 200 OK\r\n\r\nevent: put\ndata: {\"path\":\"/\",\"data\":1}\n\n");
  });
  Network::SetSignal(Network::Signal::None);
  auto row = New<Database>(server.Url())->Root().Child("row");
  bool isHeard = false;
  auto listener = row.OnValue([&](const DatabaseSnapshot&) { isHeard = true; });
  for (int seconds = 0; seconds < 35; ++seconds) loop.Step(1);  // the next attempt is half a minute away

  Network::SetSignal(Network::Signal::Good);
  // The answered read shows that the server can be reached, so the listener must try again soon
  // instead of waiting out its pause; 10 seconds lie well below that.
  Get(row.GetAsync());
  const double answered = Time::Now(Clock::Real);
  EXPECT_TRUE(StepUntil([&] { return isHeard; }));
  EXPECT_LT(Time::Now(Clock::Real), answered + 10);
}

TEST_F(DatabaseClientTest, AValueIsHeardThoughNothingIsThere) {
  LocalServer server([&](const Visit& visit) {
    // An empty place must be told as null, or a listener would go on waiting for a first value.
    // Json keeps the quotes of a text.
    visit.Send("HTTP/1.1 200 OK\r\n\r\nevent: put\ndata: {\"path\":\"/\",\"data\":null}\n\n");
    visit.Send("event: put\ndata: {\"path\":\"/\",\"data\":\"now\"}\n\n");
    visit.Hang();
  });
  std::vector<std::string> heard;
  auto listener = New<Database>(server.Url())->Root().Child("row").OnValue([&](const DatabaseSnapshot& row) {
    heard.push_back(row.Key() + row.Json());
  });
  EXPECT_TRUE(StepUntil([&] { return heard.size() == 2; }));
  EXPECT_THAT(heard, ElementsAre("rownull", "row\"now\""));
}
