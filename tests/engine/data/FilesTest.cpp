/*
 * Works on real files in a temporary folder that each test makes anew. A write goes to a draft
 * beside the target, named with ".new", and replaces the target only when it succeeded. Several
 * tests put a folder where the draft belongs, which makes just that write fail.
 */
#include "engine/data/Files.h"

#include <gtest/gtest.h>

#include "Folder.h"

TEST(Files, WriteMakesFoldersAndReplacesTheWholeContent) {
  Folder folder;
  std::string path = folder / "Master//deep/table";
  EXPECT_EQ(Files::Read(path), std::nullopt);
  ASSERT_TRUE(Files::Write(path, "a longer content"));
  // Shorter than the content before it, so a leftover tail would show, and with a zero byte that
  // must not end it.
  ASSERT_TRUE(Files::Write(path, std::string("n\0w", 3)));
  EXPECT_EQ(Files::Read(folder / "Master/deep/table"), std::string("n\0w", 3));
  EXPECT_FALSE(Files::Exists(path + ".new"));
  EXPECT_EQ(Files::Read(folder / "Master"), std::nullopt) << "a folder is no file";
}

TEST(Files, AFailedWriteKeepsTheOldContent) {
  Folder folder;
  ASSERT_TRUE(Files::Write(folder / "save", "old"));
  std::filesystem::create_directory(folder / "save.new");  // the draft can't be written
  EXPECT_FALSE(Files::Write(folder / "save", "new"));
  EXPECT_EQ(Files::Read(folder / "save"), "old");
  EXPECT_FALSE(Files::Write(folder / "save/below", "a file is no folder"));
}

TEST(Files, ATwinIsWrittenAsAWholeOrNotAtAll) {
  // The first draft belongs to the file, the second to its twin, so each half of the double write
  // fails once.
  for (const char* draft : {"secrets.new", "secrets.twin.new"}) {
    SCOPED_TRACE(draft);
    Folder folder;
    const std::string path = folder / "secrets";
    // Accepts whatever it is given, so the results below depend on the files alone.
    const auto isWhole = [](auto&) { return true; };
    std::filesystem::create_directory(folder / draft);
    EXPECT_FALSE(Files::WriteTwin(path, "the very first"));
    // Even if one of the two could be written, a first write that failed leaves nothing to read.
    EXPECT_FALSE(Files::ReadTwin(path, isWhole));
    std::filesystem::remove(folder / draft);
    ASSERT_TRUE(Files::Write(path, "old"));  // by an earlier version
    std::filesystem::create_directory(folder / draft);
    EXPECT_FALSE(Files::WriteTwin(path, "new"));
    EXPECT_EQ(Files::ReadTwin(path, isWhole), "old");
    std::filesystem::remove(folder / draft);
    // With the draft's place free again, the twin holds "old" by the end of this read. Deleting
    // the main file below proves it.
    EXPECT_EQ(Files::ReadTwin(path, isWhole), "old");
    ASSERT_TRUE(Files::Delete(path));
    EXPECT_EQ(Files::ReadTwin(path, isWhole), "old") << "its twin has been made the same";
  }
}

TEST(Files, FoldersAreCopiedAndDeletedWithAllTheyHold) {
  Folder folder;
  ASSERT_TRUE(Files::Write(folder / "from/a/one", "1") && Files::Write(folder / "from/two", "2"));
  // The target folder exists already with a file of the same name, which the copy has to
  // overwrite.
  ASSERT_TRUE(Files::Write(folder / "to/new/two", "old"));
  ASSERT_TRUE(Files::Copy(folder / "from", folder / "to/new"));
  EXPECT_EQ(Files::Read(folder / "to/new/a/one"), "1");
  EXPECT_EQ(Files::Read(folder / "to/new/two"), "2");

  EXPECT_TRUE(Files::Delete(folder / "from"));
  EXPECT_FALSE(Files::Exists(folder / "from"));
  EXPECT_TRUE(Files::Delete(folder / "from")) << "nothing to delete is fine";
  // Unlike Delete, Copy fails when its source is gone.
  EXPECT_FALSE(Files::Copy(folder / "from", folder / "to"));
}
