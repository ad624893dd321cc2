/*
 * Checks the JSON database behind "/db/": what is stored, how queries choose and sort, which
 * writes are refused, and what listeners hear. Most requests go through Operate with the
 * operator's rights; tests of streams and of simultaneous writes open their own Client
 * connections, since a stream occupies the one it runs on. The last test does without HTTP and
 * drives DataWatches directly, comparing a tree built from events with the answer of the query.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "engine/net/HttpRequest.h"
#include "services/ServicesFixture.h"
#include "services/data/DataWatches.h"

namespace {
// Read wants the whole address with "/db/" and ".json", Put adds both itself. A failed assertion
// in Put ends Put but not the test that called it.
struct DatabaseTest : testing::Test, ServicesFixture {
  std::string Read(std::string_view path) { return Operate("GET", path).Body; }
  void Put(std::string_view path, std::string_view json) {
    ASSERT_EQ(Operate("PUT", "/db/" + std::string(path) + ".json", json).Status, 200);
  }
};
}  // namespace

// Where "read" is nullptr the text must come back as it was written. Nulls and empty containers
// vanish all the way up, so the second row leaves nothing at all. Keys that are numbers come first
// and by value, 9 before 10, then the texts.
TEST_F(DatabaseTest, ReadsBackWhatWasWrittenAndKeepsNothingEmpty) {
  struct {
    const char *written, *read;
  } rows[] = {
      {R"({"a":9007199254740993,"b":-1.5,"c":true,"d":"x\ny ⚔"})", nullptr},  // beyond what a real number holds
      {R"({"a":null,"b":{},"c":[],"d":{"e":[null]}})", "null"},
      {R"({"b":1,"a":2,"10":3,"9":4})", R"({"9":4,"10":3,"a":2,"b":1})"},
      {R"([1,null,[2],null])", nullptr},     // slots keep their places
      {R"({"1":"Ann","2":"Bo"})", nullptr},  // servers by their numbers are no list
      {R"({"0":"a","1":"b"})", nullptr},
  };
  for (auto& [written, read] : rows) {
    Put("x/y", written);
    EXPECT_EQ(Read("/db/x/y.json"), read ? read : written);
  }
  Put("x/y", R"({"a":{"b":1},"c":[5,6]})");
  // The keys of a PATCH are paths, with or without a slash in front. Removing "y/a/b" takes the
  // emptied "a" with it, and slot 2 continues the list [5,6].
  EXPECT_EQ(Operate("PATCH", "/db/x.json", R"({"/y/a/b":null,"y/c/2":7,"z":{"n":1}})").Status, 200);
  EXPECT_EQ(Read("/db/x.json"), R"({"y":{"c":[5,6,7]},"z":{"n":1}})");
  EXPECT_EQ(Operate("DELETE", "/db/x.json").Body, "null");

  // Large records are kept in another way until somebody looks inside.
  std::string text(300, 'x');
  Put("save", R"({"a":[null,{"n":")" + text + R"("},3],"b":{"c":")" + text + R"("}})");
  EXPECT_EQ(Read("/db/save/a/2.json"), "3");
  // Changes both halves of the record in one request, one below a slot of a list; what isn't named
  // has to survive.
  EXPECT_EQ(Operate("PATCH", "/db/save.json", R"({"/b/d":[1],"a/1/m":2})").Status, 200);
  EXPECT_EQ(Read("/db/save.json"),
            R"({"a":[null,{"m":2,"n":")" + text + R"("},3],"b":{"c":")" + text + R"(","d":[1]}})");
  Operate("DELETE", "/db/save/a.json");
  EXPECT_EQ(Operate("DELETE", "/db/save/b.json").Status, 200);
  // With its last child gone the record itself is gone, and reads as null instead of {}.
  EXPECT_EQ(Read("/db/save.json"), "null");

  std::string first = Operate("POST", "/db/list.json", "1").Json()["name"].ToString();
  std::string second = Operate("POST", "/db/list.json", "2").Json()["name"].ToString();
  EXPECT_EQ(first.size(), 20u);
  // Names given by POST sort in the order of the requests, so a list ordered by key is in order of
  // arrival.
  EXPECT_LT(first, second);
}

// The two large numbers differ by one and would be equal as real numbers. Hence
// endAt=9007199254740992 must find "d" but not "c", and endBefore=9007199254740993 must still let
// "d" through. startAt and endAt include their bounds, startAfter and endBefore don't.
TEST_F(DatabaseTest, AnswersQueriesInAscendingOrder) {
  Put("rows",
      R"({"a":{"n":3,"s":{"t":"x"}},"b":{"n":1},"c":{"n":9007199254740993},"d":{"n":9007199254740992},"e":{"m":1},"f":{"n":"1"}})");
  struct {
    const char *query, *keys;
  } rows[] = {
      {R"(orderBy="n")", "ebadcf"},  // without the value first, texts behind numbers
      {R"(orderBy="n"&limitToLast=3)", "dcf"},
      {R"(orderBy="n"&limitToFirst=2)", "eb"},
      {R"(orderBy="n"&startAt=3&endAt=9007199254740992)", "ad"},
      {R"(orderBy="n"&startAfter=3&endBefore=9007199254740993)", "d"},
      {R"(orderBy="n"&equalTo=1)", "b"},
      {R"(orderBy="n"&equalTo="1")", "f"},
      {R"(orderBy="n"&startAt=3&limitToFirst=2)", "ad"},
      {R"(orderBy="s/t"&equalTo="x")", "a"},
      {R"(orderBy="$key"&limitToLast=2)", "ef"},
      {R"(orderBy="$key"&startAt="c"&limitToFirst=2)", "cd"},
      {R"(orderBy="$key"&startAt="x")", ""},
      {"shallow=true", "abcdef"},
  };
  for (auto& [query, keys] : rows) {
    std::string found;
    auto answer = Operate("GET", std::string("/db/rows.json?") + query);
    ASSERT_EQ(answer.Status, 200) << query;
    // A query that finds nothing answers null, which leaves the string empty as in the row with
    // startAt="x".
    if (auto json = answer.Json(); !json.IsNull()) {
      // The keys have one letter each, so the joined string shows the choice and the order of the
      // answer together.
      for (auto& [key, value] : *json.As<JsonValue::Members>()) found += key;
    }
    EXPECT_EQ(found, keys) << query;
  }
  // Refused are a limit without an order, an order without quotes, a limit of 0, a number as bound
  // for keys, both limits at once, and an object as bound.
  for (auto* query : {"limitToLast=3", "orderBy=n", R"(orderBy="n"&limitToLast=0)", R"(orderBy="$key"&startAt=1)",
                      R"(orderBy="n"&limitToFirst=1&limitToLast=1)", R"(orderBy="n"&startAt={"a":1})"}) {
    EXPECT_EQ(Operate("GET", std::string("/db/rows.json?") + query).Status, 400) << query;
  }
}

/// One who held so much of the server's memory would be cut.
TEST_F(DatabaseTest, GivesAnOperatorEverythingAtOnce) {
  // Quotes make it a JSON text of 3,000,002 bytes; seven of them are 21,000,014, and the keys
  // around them make the answer longer still.
  const std::string save = '"' + std::string(3'000'000, 'a') + '"';
  for (const char* player : {"a", "b", "c", "d", "e", "f", "g"})
    ASSERT_EQ(Operate("PUT", std::string("/db/1/userinfo/") + player + ".json?print=silent", save).Status, 204);
  EXPECT_GT(Operate("GET", "/db/1/userinfo.json").Body.size(), 7 * save.size());
}

TEST_F(DatabaseTest, TellsWhoeverMakesAGiftWhatGamesWouldDropOfIt) {
  // The first item is good, so a refusal is due to the second. The argument begins with the value
  // of ItemType and may bring further fields along.
  const auto gift = [](const std::string& present) {
    return R"({"GiftId":"new","RewardItems":[{"ItemType":"Gem","Count":1},{"ItemType":)" + present + "}]}";
  };
  for (const char* place : {"/db/1/gift_all/new.json", "/db/1/gift/ann/new.json"}) {
    for (const char* present : {R"("Character","ItemId":21)", R"("PayGem","ItemId":1,"Count":50)"})
      EXPECT_EQ(Operate("PUT", place, gift(present)).Status, 200) << present;
    // Each pair holds an item and words the refusal must contain. An ItemId written as text counts
    // as missing, and 3000000000 is more than a signed 32-bit number holds.
    for (auto [present, fault] : {std::pair(R"("Hero","ItemId":21,"Count":1)", "Hero"),
                                  {R"("Stamina","ItemId":1,"Count":1)", "Stamina"},
                                  {R"("PayGem","Count":50)", "PayGem without ItemId"},
                                  {R"("Item","ItemId":"20","Count":50)", "Item without ItemId"},
                                  {R"("Coin")", "Coin without Count"},
                                  {R"("Coin","Count":3000000000)", "too high"}}) {
      const auto refusal = Operate("PUT", place, gift(present));
      EXPECT_EQ(refusal.Status, 400) << present;
      EXPECT_TRUE(refusal.Body.contains(fault)) << refusal.Body;
    }
  }
  const std::string energy = R"({"ItemType":"Energy","Count":20})";
  // The check can't be passed by writing from above or below: a PATCH of the parent, the list
  // alone and a single slot are refused as well.
  EXPECT_EQ(Operate("PATCH", "/db/1/gift_all.json", R"({"new":)" + gift(R"("hero")") + "}").Status, 400);
  EXPECT_EQ(Operate("PUT", "/db/1/gift_all/new/RewardItems.json", "[" + energy + "]").Status, 400);
  EXPECT_EQ(Operate("PUT", "/db/1/gift_all/new/RewardItems/1.json", energy).Status, 400);
  // Its item is good, but it has no GiftId.
  EXPECT_EQ(Operate("PUT", "/db/1/gift_all/b.json", R"({"RewardItems":[{"ItemType":"Gem","Count":1}]})").Status, 400);
  // Removing is allowed, first one item and then the whole gift.
  for (const char* place : {"new/RewardItems/1", "new"})
    EXPECT_EQ(Operate("DELETE", "/db/1/gift_all/" + std::string(place) + ".json").Status, 200) << place;
}

/// Twenty clients count up at the same time, each by reading and writing under the condition that nothing has changed.
TEST_F(DatabaseTest, LosesNoConditionalWrite) {
  std::string auth = "Authorization: Bearer " + std::string(OperatorKey) + "\r\n";
  std::vector<std::thread> threads;
  std::atomic<int> refused = 0;
  for (int i = 0; i < 20; ++i) {
    threads.emplace_back([&] {
      // A connection carries one conversation at a time, so the threads can't share one.
      Client client(Address());
      for (int done = 0; done < 10;) {
        auto answer = client.Ask("GET", "/db/count.json", "", auth + "X-Firebase-ETag: true\r\n");
        while (done < 10) {
          std::string next = std::to_string(answer.Json().ToInteger() + 1);
          // The mark is read from the old answer before the new one replaces it.
          answer = client.Ask("PUT", "/db/count.json", next, auth + "if-match: " + answer.Headers["ETag"] + "\r\n");
          if (answer.Status == 200) {
            ++done;
            break;
          }
          ASSERT_EQ(answer.Status, 412);  // with the present value and its mark, good for the next try
          ++refused;
        }
      }
    });
  }
  for (auto& thread : threads) thread.join();
  EXPECT_EQ(Read("/db/count.json"), "200");
  // Without a single refusal the threads would not have met, and the sum would prove little.
  EXPECT_GT(refused, 0);
}

TEST_F(DatabaseTest, TellsListenersTheStateAndEachChange) {
  Put("room", R"({"a":{"n":1}})");
  // Listen sends no Authorization header, so the key goes into the address.
  std::string auth = "auth=the%20operator%27s%20key";
  Client whole(Address()), child(Address()), last(Address()), other(Address());
  ASSERT_EQ(whole.Listen("/db/room.json?" + auth).Status, 200);
  child.Listen("/db/room/a/n.json?" + auth);
  last.Listen("/db/room.json?orderBy=\"n\"&limitToLast=2&" + auth);
  // The name begins like "room" but is another place, and must hear nothing of what happens there.
  other.Listen("/db/rooms.json?" + auth);

  auto expect = [](Client& client, const char* name, const char* data) {
    auto event = client.Next();
    ASSERT_TRUE(event) << data;
    EXPECT_EQ(event->Name, name);
    EXPECT_EQ(event->Data.Write(), data);
  };
  // A stream opens with the present state at "/", which is null where nothing is stored.
  expect(whole, "put", R"({"path":"/","data":{"a":{"n":1}}})");
  expect(child, "put", R"({"path":"/","data":1})");
  expect(last, "put", R"({"path":"/","data":{"a":{"n":1}}})");
  expect(other, "put", R"({"path":"/","data":null})");

  // Every listener gets the change in its own terms: the whole room as the patch that was sent,
  // the single number as a new value at "/", and the query as one put for each place.
  Operate("PATCH", "/db/room.json", R"({"b":{"n":3},"a/n":2})");
  expect(whole, "patch", R"({"path":"/","data":{"b":{"n":3},"a/n":2}})");
  expect(child, "put", R"({"path":"/","data":2})");
  expect(last, "put", R"({"path":"/b","data":{"n":3}})");
  expect(last, "put", R"({"path":"/a/n","data":2})");

  Put("room/c", R"({"n":4})");  // pushes "a" out of the last two
  expect(whole, "put", R"({"path":"/c","data":{"n":4}})");
  // With n at 2, 3 and 4 the last two are "b" and "c". What drops out is told before what comes
  // in.
  expect(last, "put", R"({"path":"/a","data":null})");
  expect(last, "put", R"({"path":"/c","data":{"n":4}})");

  Put("room/a", R"({"n":5})");
  expect(whole, "put", R"({"path":"/a","data":{"n":5}})");
  expect(child, "put", R"({"path":"/","data":5})");
  Operate("DELETE", "/db/room.json");
  expect(whole, "put", R"({"path":"/","data":null})");
  expect(child, "put", R"({"path":"/","data":null})");
  // Any event would be wrong here, so a short wait is enough.
  EXPECT_FALSE(other.Next(std::chrono::milliseconds(50)));
}

TEST_F(DatabaseTest, TellsOfManyPlacesOnOneConnection) {
  const Player ann = SignUp();
  Put("1/chat/Eng", R"({"a":1,"b":2})");
  Client client(Address());
  // The parameters are texts that hold JSON, as they would stand in an address; hence the quotes
  // within quotes around $key.
  const char* places =
      R"([{"path":"push/ANN"},{"path":"1/chat/Eng","orderBy":"\"$key\"","limitToLast":"1"},{"path":"push/bo"}])";
  std::string text = places;
  text.replace(text.find("ANN"), 3, ann.Uid);
  ASSERT_EQ(client.Listen("/db/.streams" + ann.Auth() + "&to=" + UrlEscape(text)).Status, 200);
  auto expect = [&](const char* name, const char* data) {
    auto event = client.Next();
    ASSERT_TRUE(event) << data;
    EXPECT_EQ(event->Name, name);
    EXPECT_EQ(event->Data.Write(), data);
  };
  // The number before the name is the position in the list of places. A place that isn't allowed
  // is cancelled by itself, and the others go on.
  expect("0 put", R"({"path":"/","data":null})");
  expect("1 put", R"({"path":"/","data":{"b":2}})");
  expect("2 cancel", R"("Permission denied")");
  Put("1/chat/Eng/c", "3");
  expect("1 put", R"({"path":"/b","data":null})");
  expect("1 put", R"({"path":"/c","data":3})");
}

/// Whoever follows the events has what the query would answer, after any change.
TEST(DataWatches, TellAllThatChangesTheAnswerOfAQuery) {
  // A fixed seed repeats the same steps, so a failure in a certain step can be found again.
  std::mt19937 random(1);
  for (const char* query : {R"("orderBy":"\"n\"","limitToLast":"3")", R"("orderBy":"\"n\"","limitToFirst":"3")",
                            R"("orderBy":"\"$key\"","limitToLast":"3")", R"("orderBy":"\"n\"","startAt":"4")",
                            R"("orderBy":"\"n\"","endAt":"6","limitToLast":"2")"}) {
    DataQuery::Parameters parameters;
    for (auto& [name, value] : *JsonValue::Read("{" + std::string(query) + "}").As<JsonValue::Members>())
      parameters[name] = value.ToString();
    const DataQuery wanted = DataQuery::Of(parameters);

    // "root" is the true state; "heard" knows only what the events told.
    DataNode root, heard;
    DataWatches watches([&](const DataPath& place) { return root.Find(place); });
    auto follow = [&](const DataWatches::Text& text) {
      auto event = JsonValue::Read(std::string_view(*text).substr(text->find("data: ") + 6));
      heard.Set(event["path"].ToString(), event["data"]);
    };
    auto subscription = watches.Add("list", wanted, follow);
    for (int step = 0; step < 2000; ++step) {
      std::vector<DataChange> changes;
      // One child of k0 to k3 and one of k4 to k7, so that the two changes of a step never concern
      // the same child.
      for (int child : {int(random() % 4), int(4 + random() % 4)}) {
        auto value = [&] { return JsonValue(JsonValue::Members{{"n", int(random() % 10)}, {"m", step}}); };
        const DataPath path = "list/k" + std::to_string(child);
        // One in four removes the child, one in four touches only "m", by which no query sorts,
        // and the rest replace it. On a missing child the second makes one without "n".
        switch (random() % 4) {
          case 0: changes.push_back({path, {}}); break;
          case 1: changes.push_back({path / "m", JsonValue(step)}); break;
          default: changes.push_back({path, value()});
        }
      }
      // The tree changes first, because the watches look places up in it and are to find the new
      // state.
      for (auto& [path, node] : changes) root.Set(path, node);
      watches.Changed({}, changes);

      DataNode expected;
      // Asked afresh from the true state, without any memory of earlier steps.
      for (auto& [key, child] : wanted.Of(root["list"])) expected.Set(key, *child);
      ASSERT_EQ(heard.ToJson(), expected.ToJson()) << query << " in step " << step;
    }
  }
}
