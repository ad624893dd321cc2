/*
 * Stores values, flushes them and opens the same path again, since only a second Preferences shows
 * what reached the disk. Killed processes, a full disk and overwritten bytes are tried on the same
 * store. What was flushed must survive, and all changes of one flush must arrive together.
 */
#include "engine/data/Preferences.h"

#include <gtest/gtest.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>

#include "Folder.h"
#include "FullDisk.h"
#include "engine/data/Files.h"

TEST(Preferences, KeepEachKindOfValueAndNoKeyThatWasOnlyRead) {
  Folder folder;
  {
    Preferences store(folder / "deep/store");
    // The default comes back but isn't stored, which the Has check on this key confirms later.
    EXPECT_EQ(store.GetInt("MasterVersion", 3), 3);
    // The length is given because of the zero byte: four single bytes and three for the last
    // character.
    store.SetText("save", std::string("a\0b 용", 7));
    store.SetInt("level", -5);
    store.SetFloat("volume", 0.1f);
    store.SetInt("gone", 1);
    ASSERT_TRUE(store.Flush());
    // After the first flush, so this must undo what is on disk already. So must the new type of
    // "level" below.
    store.Delete("gone");
    store.SetText("level", "now a text");
    ASSERT_TRUE(store.Flush());
  }
  Preferences store(folder / "deep/store");
  EXPECT_EQ(store.GetText("save"), std::string("a\0b 용", 7));
  EXPECT_EQ(store.GetFloat("volume"), 0.1f);
  // A value of another type counts as none, so the default is returned.
  EXPECT_EQ(store.GetInt("level", 7), 7);
  EXPECT_EQ(store.GetText("level"), "now a text");
  EXPECT_FALSE(store.Has("gone") || store.Has("MasterVersion"));
  store.DeleteAll();
  ASSERT_TRUE(store.Flush());
  EXPECT_FALSE(Preferences(folder / "deep/store").Has("save"));
}

TEST(Preferences, AKillAtAnyMomentLosesNothingThatWasFlushed) {
  Folder folder;
  // The rounds share one folder, so each child goes on from the count that the killed one before
  // it left.
  for (int round = 0; round < 12; ++round) {
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    pid_t child = fork();
    if (child == 0) {
      Preferences store(folder / "store");
      for (int i = store.GetInt("count") + 1;; ++i) {
        store.SetInt("count", i);
        store.SetText("save", std::string(200'000, char('a' + i % 26)));
        // The number is sent only after its flush succeeded. _exit skips the destructors, which
        // would otherwise delete the parent's folder.
        if (!store.Flush() || write(pipes[1], &i, sizeof i) != sizeof i) _exit(1);
      }
    }
    // As long as the parent held this end open, the reading loop after the kill would wait forever
    // instead of seeing the end.
    close(pipes[1]);
    int flushed = 0;
    for (int i = 0; i < 3; ++i) ASSERT_EQ(read(pipes[0], &flushed, sizeof flushed), ssize_t(sizeof flushed));
    // Moves the kill by 0 to 3300 microseconds, so that it hits different moments of a flush.
    usleep(round * 300);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    // Empties the pipe, which leaves the last number sent in flushed.
    while (read(pipes[0], &flushed, sizeof flushed) > 0) {
    }
    close(pipes[0]);

    Preferences store(folder / "store");
    int count = store.GetInt("count");
    // One more is right too: the child may die between the flush and the message about it.
    EXPECT_TRUE(count == flushed || count == flushed + 1) << count << " after " << flushed;
    // The letter has to match the count, which proves that both keys came from the same flush.
    EXPECT_EQ(store.GetText("save"), std::string(200'000, char('a' + count % 26)));
  }
}

TEST(Preferences, TheJournalDoesNotGrowWithEachFlush) {
  // 64 flushes of 1 MiB come to twice the 32 MiB allowed, so a journal that only grew would be
  // noticed.
  constexpr uintmax_t save = 1 << 20, most = 32 * save;
  Folder folder;
  Preferences store(folder / "store");
  auto flush = [&](size_t size, int i) {
    store.SetText("save", std::string(size, char('a' + i % 26)));
    ASSERT_TRUE(store.Flush());
  };
  for (int i = 0; i < 64; ++i) flush(save, i);
  // Carried over beside the game, it begins anew with one of the next flushes.
  for (int i = 0; i < 1000 && std::filesystem::file_size(folder / "store-wal") > most; ++i) flush(1, i), usleep(10'000);
  EXPECT_LE(std::filesystem::file_size(folder / "store-wal"), most);
}

TEST(Preferences, AFullDiskIsToldAndTheNextFlushCatchesUp) {
  Folder folder;
  Preferences store(folder / "store");
  store.SetText("save", "old");
  ASSERT_TRUE(store.Flush());
  {
    FullDisk full(100'000);
    store.SetText("save", std::string(500'000, 'n'));
    EXPECT_FALSE(store.Flush());
    // A second store reads from disk and finds the old text, though the first one already holds
    // the new one in memory.
    EXPECT_EQ(Preferences(folder / "store").GetText("save"), "old");
  }
  // No value is set again, so the failed flush must have kept its changes for this one.
  EXPECT_TRUE(store.Flush());
  EXPECT_EQ(Preferences(folder / "store").GetText("save").size(), 500'000u);
}

TEST(Preferences, AStartWithAFullDiskStillFindsThePlayersState) {
  Folder folder;
  // There is no Flush here: the destructor of this temporary has to save the text.
  Preferences(folder / "store").SetText("save", "old");
  std::unique_ptr<Preferences> store;
  {
    FullDisk full(0);
    store = std::make_unique<Preferences>(folder / "store");
    EXPECT_EQ(store->GetText("save"), "old");
    store->SetInt("new", 1);
    EXPECT_FALSE(store->Flush());
  }
  EXPECT_TRUE(store->Flush());
  EXPECT_EQ(Preferences(folder / "store").GetInt("new"), 1);
}

TEST(Preferences, ADamagedFileIsSetAsideAndTheRestGoesOn) {
  Folder folder;
  std::string path = folder / "store";
  for (bool isWhollyDamaged : {true, false}) {
    {
      Preferences store(path);
      for (int i = 0; i < 50; ++i) store.SetText("key" + std::to_string(i), std::string(3000, 'x'));
    }
    std::string content = *Files::Read(path);
    // Either the whole file or its second half is overwritten, with the length unchanged.
    size_t from = isWhollyDamaged ? 0 : content.size() / 2;
    content.replace(from, content.size() - from, content.size() - from, '\xA5');
    ASSERT_TRUE(Files::Write(path, content));

    Preferences store(path);
    int kept = 0;
    for (int i = 0; i < 50; ++i) kept += store.Has("key" + std::to_string(i));
    // Some keys must be saved from the intact half, and none when nothing is intact.
    EXPECT_EQ(kept > 0, !isWhollyDamaged);
    EXPECT_TRUE(Files::Exists(path + ".damaged"));
    store.SetInt("new", 1);
    EXPECT_TRUE(store.Flush());
    EXPECT_EQ(Preferences(path).GetInt("new"), 1);
    // Otherwise the second round would find the file of the first one and prove nothing.
    std::filesystem::remove(path + ".damaged");
  }
}
