/*
 * Starts RemoteSettings again and again over one folder, each time with new shipped text, and
 * checks what its file then holds: the shipped text until the file is edited, the edit afterwards.
 */
#include "services/RemoteSettings.h"

#include <gtest/gtest.h>

#include "Folder.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"

TEST(RemoteSettings, FollowUpdatesUntilSomebodyEditsThem) {
  Folder folder;
  DatabaseHost database(folder / "players.db", [](auto) {});
  const std::string file = folder / "settings.json", original = folder / "original.json";
  auto start = [&](const char* shipped) {
    EXPECT_TRUE(Files::Write(original, shipped));
    RemoteSettings settings(database, file, original);
    return *Files::Read(file);
  };
  EXPECT_EQ(start(R"({"a":1})"), R"({"a":1})");
  EXPECT_EQ(start(R"({"a":2})"), R"({"a":2})");

  EXPECT_TRUE(Files::Write(file, R"({"single":{"b":1}})"));
  std::string warning;
  const LogListener log([&](LogLevel, std::string_view line) { warning = line; });
  // The edit stays whole. The warning names the missing keys by their paths, but not single/b,
  // which merely differs.
  EXPECT_EQ(start(R"({"a":3,"single":{"b":0,"c":1}})"), R"({"single":{"b":1}})");
  EXPECT_TRUE(warning.ends_with(": a single/c")) << warning;
}
