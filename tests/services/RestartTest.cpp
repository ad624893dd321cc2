/*
 * Checks what is left of saved data when a server ends, is killed, or starts on a file that is
 * damaged, empty or too new. Where one process both writes and reads again, an inner block owns
 * the writer, and its end has to close the file before the next object opens it, so the braces are
 * part of the test. Only the first test runs the server as a separate program, since SIGKILL would
 * end the test itself as well.
 */
#include <gtest/gtest.h>
#include <sqlite3.h>

#include <atomic>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "Folder.h"
#include "FullDisk.h"
#include "engine/core/Calendar.h"
#include "engine/core/LogTap.h"
#include "engine/core/TimeSpan.h"
#include "engine/data/Files.h"
#include "services/Client.h"
#include "services/ServerProgram.h"
#include "services/ServicesFixture.h"
#include "services/data/DataStore.h"
#include "services/data/DatabaseHost.h"

/// Eight players save without a pause until the server is killed. Each finds what was acknowledged, or what was sent
/// last.
TEST(Restart, KeepsWhatWasAcknowledgedWhenTheServerIsKilled) {
  Folder folder;
  struct Player {
    std::string place, refreshToken;
    // sent rises before a request and acknowledged after its 200, so the stored number may lie
    // anywhere from one to the other. With 8 sent and 7 acknowledged, the next round may find 7 or
    // 8, since the kill can fall before or after the write.
    int acknowledged = 0, sent = 0;
  } players[8];

  for (int round = 0; round < 3; ++round) {
    ServerProgram server(folder / "data");
    std::vector<std::thread> threads;
    std::atomic<int> writes = 0;
    for (auto& player : players) {
      threads.emplace_back([&] {
        Client client(server.Address());
        if (player.refreshToken.empty()) {
          auto account = client.Ask("POST", "/auth/accounts:signUp", "{}").Json();
          player.refreshToken = account["refreshToken"].ToString();
          player.place = "/db/1/userinfo/" + account["localId"].ToString() + ".json?auth=";
        }
        auto session =
            client.Ask("POST", "/auth/token", "grant_type=refresh_token&refresh_token=" + player.refreshToken);
        std::string place = player.place + session.Json()["id_token"].ToString();

        auto saved = client.Ask("GET", place).Json();
        int number = int(saved["UserData"]["Exp"].ToInteger());
        EXPECT_GE(number, player.acknowledged);
        EXPECT_LE(number, player.sent);
        EXPECT_EQ(saved["Item"].ToInteger(), number);  // written together
        for (;;) {
          player.sent = ++number;
          std::string text = std::to_string(number);
          // Odd numbers replace the whole record and even ones patch two paths in it. Both carry
          // the number twice in one request, so a write that was only half kept would show as Exp
          // and Item that differ.
          auto answer = number % 2
                            ? client.Ask("PUT", place, R"({"UserData":{"Exp":)" + text + R"(},"Item":)" + text + "}")
                            : client.Ask("PATCH", place, R"({"/UserData/Exp":)" + text + R"(,"/Item":)" + text + "}");
          if (answer.Status != 200) return;
          player.acknowledged = number;
          ++writes;
        }
      });
    }
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (writes < 400 && std::chrono::steady_clock::now() < end)
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // Killing comes before joining: each thread goes on until an answer is not 200, which only the
    // end of the server brings about.
    server.End(SIGKILL);
    for (auto& thread : threads) thread.join();
    EXPECT_GE(writes, 400);
  }
}

/// Values, lists and objects take each other's places, in any order.
TEST(Restart, ReadsTheSameTreeAgain) {
  // Names and numbers are mixed, so a write may reach into a list by a name or into an object by a
  // number. null is among the values twice, so about every third write is a removal.
  const char* keys[] = {"a", "0", "1", "2"};
  const char* values[] = {"null", "null", "5", "[1]", "[[1,2],3]", R"({"a":{"0":1},"1":2})"};
  Folder folder;
  std::mt19937 random(1);
  std::vector<std::string> trees;
  {
    DatabaseHost database(folder / "players.db", [](auto) {});
    for (int tree = 0; tree < 2000; ++tree) {
      for (int write = 0; write < 8; ++write) {
        DataPath path = std::to_string(tree);
        for (size_t depth = random() % 3; depth > 0; --depth) path = path / keys[random() % std::size(keys)];
        database.Set(path, JsonValue::Read(values[random() % std::size(values)]));
      }
      trees.push_back(database[std::to_string(tree)].ToJson());
    }
  }
  DatabaseHost database(folder / "players.db", [](auto) {});
  for (size_t tree = 0; tree < trees.size(); ++tree) ASSERT_EQ(database[std::to_string(tree)].ToJson(), trees[tree]);
}

/// What repeats itself becomes shorter than what is kept as it is.
TEST(Restart, ReadsASaveAgainOfWhichNearlyNothingIsLeftWhenItIsCompressed) {
  Folder folder;
  const DataPath place = "1/userinfo/ann/Skill";
  JsonValue::List skills(200, JsonValue::Read(R"({"Id":0,"Level":1,"Count":0})"));
  std::string before;
  {
    DatabaseHost database(folder / "players.db", [](auto) {});
    database.Set(place, JsonValue(skills));
    before = database[place].ToJson();
  }
  EXPECT_EQ(DatabaseHost(folder / "players.db", [](auto) {})[place].ToJson(), before);
}

/// After an update that was taken back.
TEST(Restart, AFileOfANewerVersionIsLeftAlone) {
  Folder folder;
  const std::string file = folder / "players.db";
  {
    DataStore store(file);
  }
  sqlite3* opened = nullptr;
  ASSERT_EQ(sqlite3_open(file.c_str(), &opened), SQLITE_OK);
  sqlite3_exec(opened, "PRAGMA user_version = 99", nullptr, nullptr, nullptr);
  sqlite3_close(opened);
  // A server for one sets a damaged file aside and goes on, as a later test shows. A newer version
  // must not be taken for damage, so both kinds have to refuse it, and no ".damaged-1" may appear.
  for (bool isForOne : {false, true}) {
    try {
      Services({.DataFolder = folder / "", .IsForOne = isForOne});
      ADD_FAILURE() << "it has started";
    } catch (const std::exception& error) {
      EXPECT_TRUE(std::string(error.what()).contains("newer version")) << error.what();
    }
  }
  EXPECT_FALSE(Files::Exists(file + ".damaged-1"));
}

TEST(Restart, ARecordThatCannotBeReadNeverCountsAsNothing) {
  DataNode record = JsonValue(JsonValue::List(500, JsonValue::Read(R"({"Id":1})")));
  record.Pack(true);
  std::string bytes = record.ToStore();
  bytes.pop_back();
  const DataNode damaged = DataNode::OfJson(bytes);
  // OfJson takes the shortened bytes without complaint, so the error has to come from Children. It
  // is asked twice because the first failure must not leave an empty node behind that would pass
  // for a record without entries.
  for (int looks = 0; looks < 2; ++looks) EXPECT_THROW(damaged.Children(), DataError);
}

TEST(Restart, WritesWaitWhileTheDiskIsFull) {
  Folder folder;
  auto read = [](DataStore& store) {
    std::string all;
    store.Read([&](std::string_view path, std::string_view json) { all.append(path).append(json) += ' '; });
    return all;
  };
  {
    // Declared before the store, so that it is still there for a callback that comes while the
    // store is being destroyed.
    std::atomic<uint64_t> safe = 0;
    DataStore store(folder / "players.db");
    store.Start([&](uint64_t number) { safe = number; });
    auto waitFor = [&](uint64_t number) {
      for (int tries = 0; tries < 500 && safe < number; ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    };
    store.Add({{"a", "1"}});
    waitFor(1);
    {
      FullDisk full(0);
      // An Add counts as one number however many rows it brings. This one is 2 and the next is 3,
      // so safe has to stay at 1 until the disk has room.
      store.Add({{"b", "2"}, {"b/c", "3"}, {"bc", "4"}});
      std::this_thread::sleep_for(std::chrono::milliseconds(200));
      EXPECT_EQ(safe, 1u);
      store.Add({{"b/d", "5"}, {"b/c", "null"}, {"b/d", "6"}, {"a", "null"}});
      std::this_thread::sleep_for(std::chrono::milliseconds(1200));
    }
    waitFor(3);
    EXPECT_EQ(safe, 3u);
  }
  DataStore store(folder / "players.db");
  // Of the two writes to b/d the later one counts. null leaves no row for a, but b/c keeps one
  // that says null, below b, which has a value of its own.
  EXPECT_EQ(read(store), "b2 bc4 b/cnull b/d6 ");
}

TEST(Restart, ACopyThatWasMadeWhileAllWroteIsWhole) {
  Folder folder;
  const std::string copy = folder / "copy.db", text = '"' + std::string(100'000, 'x') + '"';
  int last = 0;
  {
    std::atomic<uint64_t> safe = 0;
    DataStore store(folder / "players.db");
    store.Start([&](uint64_t number) {
      safe = number;
      safe.notify_one();
    });
    auto write = [&] {
      const std::string number = std::to_string(++last);
      // first and second are added apart, so a copy taken between them holds first one ahead, say
      // 201 and 200. If second were ahead, or the gap wider, the copy would mix parts of different
      // moments.
      store.Add({{"first", number}, {std::to_string(last % 100), text}});
      const uint64_t end = store.Add({{"second", number}});
      // As games wait for their answers. Else a slow disk gets more at a time each time, and never to the copy.
      for (uint64_t now = safe; now < end; now = safe) safe.wait(now);
    };
    while (last < 200) write();
    // By now each of the 100 places has been written twice and is stored, so the copy must hold at
    // least 200 in first. The writes go on beside the copying until the copy appears.
    store.CopyTo(copy);
    while (!Files::Exists(copy) && last < 2000) write();
  }
  ASSERT_TRUE(Files::Exists(copy));
  DataStore(copy).Check();
  DatabaseHost restored(copy, [](auto) {});
  const int64_t first = restored["first"].ToInteger(), second = restored["second"].ToInteger();
  EXPECT_GE(first, 200);
  EXPECT_TRUE(first == second || first == second + 1) << first << " " << second;
  EXPECT_EQ(restored["7"].ToJson(), text);
}

/// As when the disk has lost a part of it: nobody notices before the next start.
TEST(Restart, ADamagedFileIsNeverCopiedOverAWholeOne) {
  Folder folder;
  const std::string file = folder / "players.db", copy = folder / "copy.db";
  std::atomic<bool> isRefused = false;
  const LogTap log(
      [&](LogLevel level, const std::string&) { return isRefused = isRefused || level == LogLevel::Error; });
  auto waitFor = [](const std::function<bool()>& condition) {
    for (int tries = 0; tries < 2000 && !condition(); ++tries)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return condition();
  };
  DatabaseHost database(file, [](auto) {});
  for (int player = 0; player < 200; ++player)
    database.Set(std::to_string(player), JsonValue(std::string(100'000, 'x')));
  database.BackUp(copy);
  ASSERT_TRUE(waitFor([&] { return Files::Exists(copy); }));
  {
    const size_t size = std::filesystem::file_size(file);
    // Opened for reading too, since writing alone would empty the file. Only the quarter after the
    // middle is overwritten: of 400 bytes, those from 200 to 299.
    std::fstream disk(file, std::ios::in | std::ios::out | std::ios::binary);
    disk.seekp(std::streamoff(size / 2));
    disk << std::string(size / 4, 'y');
  }
  database.BackUp(copy);
  EXPECT_TRUE(waitFor([&] { return bool(isRefused); }));
  int count = 0;
  DataStore(copy).Read([&](auto, auto) { ++count; });
  EXPECT_EQ(count, 200);
}

/// A game enters a room in two writes, and after a restart the second one is refused.
TEST(Restart, NobodyIsCountedInARaidRoomWhoWasOnlyOnTheWayIn) {
  Folder folder;
  const std::string file = folder / "players.db";
  {
    DatabaseHost database(file, [](auto) {});
    // The counts and the members disagree on purpose: 000001 counts one and has none, 000002
    // counts three and has two, 000003 is right. The start of Services has to remove the first,
    // lower the second to 2 and leave the third.
    for (auto& [id, count] : {std::pair{"000001", 1}, {"000002", 3}, {"000003", 1}}) {
      database.Set(DataPath("1/Raid") / id,
                   JsonValue(JsonValue::Members{{"UserCount", count}, {"CreateTs", Calendar::UnixMs()}}));
    }
    for (auto member : {"000002/ann", "000002/bob", "000003/eve"})
      database.Set(DataPath(std::string("1/RaidRoomUser/") + member), JsonValue(JsonValue::Members{{"reward", 0}}));
  }
  {
    Services server({.DataFolder = folder / ""});
  }
  DatabaseHost database(file, [](auto) {});
  EXPECT_TRUE(database["1/Raid/000001"].IsEmpty());
  EXPECT_EQ(database["1/Raid/000002/UserCount"].ToInteger(), 2);
  EXPECT_EQ(database["1/Raid/000003/UserCount"].ToInteger(), 1);
}

TEST(Restart, WhoeverHasLostTheDatabaseKeepsItsCopy) {
  Folder folder;
  const std::string file = folder / "players.db", copy = folder / "players.backup.db";
  {
    DatabaseHost database(copy, [](auto) {});
    database.Set("1/userinfo/ann", JsonValue(5));
  }
  // A missing players.db and an empty one are treated alike: with a copy beside it, the start
  // stops and names the copy. Only when the copy has been moved into its place does a server
  // start.
  for (bool isThere : {false, true}) {
    if (isThere) ASSERT_TRUE(Files::Write(file, ""));
    try {
      Services({.DataFolder = folder / ""});
      ADD_FAILURE() << "it has started";
    } catch (const std::exception& error) {
      EXPECT_TRUE(std::string(error.what()).contains("players.backup.db")) << error.what();
    }
  }
  std::filesystem::rename(copy, file);
  Services server({.DataFolder = folder / ""});
}

/// A player alone goes on with the copy; who runs a server for many is told.
TEST(Restart, ADamagedDatabaseKeepsOnlyAServerForManyFromStarting) {
  const OnSteppedCalendar clock;
  Folder folder;
  const std::string file = folder / "players.db";
  const Services::Options forOne{.DataFolder = folder / "", .IsForOne = true};
  ServicesFixture::Player player;
  {
    Services server(forOne);
    Client client(server.Address());
    player = ServicesFixture::PlayerOf(client.Ask("POST", "/auth/accounts:signUp", "{}"));
    const std::string note = "/db/1/userinfo/" + player.Uid + ".json" + player.Auth();
    EXPECT_EQ(client.Ask("PUT", note, '"' + std::string(100'000, 'x') + '"').Status, 200);
    Calendar::Skip(TimeSpan::FromMinutes(5));
  }
  // Signing in with the old refresh token shows that the accounts have come back from the copy, as
  // the file itself is overwritten or emptied before each call.
  auto expectThePlayer = [&] {
    Services server(forOne);
    const std::string question = "grant_type=refresh_token&refresh_token=" + player.RefreshToken;
    EXPECT_EQ(Client(server.Address()).Ask("POST", "/auth/token", question).Json()["user_id"], player.Uid);
  };
  const std::string whole = *Files::Read(file);
  // The server for many must try first and leave the damaged file where it is, since
  // expectThePlayer then starts one for a single player, which sets the file aside as number 1,
  // then 2.
  for (size_t begin : {0, 4096}) {  // no database at all, and one that has lost its rows
    ASSERT_TRUE(Files::Write(file, whole.substr(0, begin) + std::string(whole.size() - begin, 'x')));
    try {
      Services({.DataFolder = folder / ""});
      ADD_FAILURE() << "it has started";
    } catch (const std::exception& error) {
      EXPECT_TRUE(std::string(error.what()).contains("players.db is damaged")) << error.what();
    }
    expectThePlayer();
    EXPECT_TRUE(Files::Exists(file + (begin == 0 ? ".damaged-1" : ".damaged-2")));
  }
  ASSERT_TRUE(Files::Write(file, ""));  // as if the game had ended before the new file had its rows
  {
    // The failed start must not leave something that the next one takes for a good database
    // without players, as the player would be lost with it.
    FullDisk full(50'000);  // enough for a file without rows
    EXPECT_THROW(Services{forOne}, std::exception);
  }
  expectThePlayer();
}
