/*
 * Writes bundles and package files into a temporary folder and looks at them through Content and
 * Prefab. The package folder is asked first, then the open bundles in the order they were opened.
 * A bundle counts as long as it is neither closed nor released, so the tests keep the returned Ref
 * in a variable while they need its files.
 */
#include "engine/data/Content.h"

#include <gtest/gtest.h>

#include "Folder.h"
#include "engine/data/ContentBundle.h"
#include "engine/data/Files.h"
#include "engine/scene/Prefab.h"

namespace {
struct ContentTest : testing::Test {
  Folder folder;
  // Taken before the constructor's body sets another folder, so the destructor can put it back for
  // the tests that follow.
  std::string oldPackage = Files::PackageFolder();
  ContentTest() {
    Files::SetPackageFolder(folder / "package");
    // Without this, a prefab loaded earlier could answer for a path that now belongs to another
    // folder.
    Prefab::ClearCache();
  }
  ~ContentTest() override {
    Files::SetPackageFolder(oldPackage);
    Prefab::ClearCache();
  }

  // Goes the whole way through a file on disk. The caller has to hold the result, as letting go of
  // the last Ref takes the files away again.
  Ref<ContentBundle> Open(const ContentBundle::Files& files, const char* name = "bundle") {
    EXPECT_TRUE(Files::Write(folder / name, ContentBundle::Pack(files)));
    return ContentBundle::Open(folder / name);
  }
};
}  // namespace

TEST_F(ContentTest, FindsFilesInThePackageFirstAndThenInOpenBundles) {
  ASSERT_TRUE(Files::Write(folder / "package/text/a.txt", "built in"));
  // The zero byte and 0xFF show that content is handed on as bytes, not as text.
  auto first = Open({{"text/a.txt", "one"}, {"text/b.txt", std::string("\0\xFF", 2)}}, "first");
  auto second = Open({{"text/b.txt", "two"}, {"text/c.txt", "three"}}, "second");

  EXPECT_EQ(Content::Read("text/a.txt"), "built in");
  EXPECT_EQ(Content::Read("text/b.txt"), std::string("\0\xFF", 2));
  EXPECT_EQ(Content::Read("text/c.txt"), "three");
  first->Close();
  EXPECT_EQ(Content::Read("text/b.txt"), "two");
  // Releasing the last Ref works like Close, which the first bundle got while it was still held.
  second = nullptr;
  EXPECT_FALSE(Content::Exists("text/b.txt"));
}

TEST_F(ContentTest, NeverLeavesItsFolder) {
  ASSERT_TRUE(Files::Write(folder / "secret", "save"));
  EXPECT_EQ(Content::Read("../secret"), std::nullopt);
  EXPECT_EQ(Content::Read("text/../../secret"), std::nullopt);
  EXPECT_EQ(Content::Read(folder / "secret"), std::nullopt);
  // Only the third name is kept: two dots inside a name are no step upwards. The other two are
  // left out without refusing the bundle.
  auto bundle = Open({{"../secret", "other"}, {"/etc/passwd", "x"}, {"a..b/c", "fine"}});
  ASSERT_TRUE(bundle);
  EXPECT_EQ(bundle->GetFiles().Count(), 1);
}

TEST_F(ContentTest, RefusesDamagedBundles) {
  const std::string good = ContentBundle::Pack({{"a", std::string(1000, 'x')}, {"b", "y"}});
  // The cut at 700 falls inside the 1000 bytes of the first file.
  for (auto& bytes : {good.substr(0, 700), std::string("<html>"), std::string("\xC0"), std::string()}) {
    ASSERT_TRUE(Files::Write(folder / "bad", bytes));
    EXPECT_FALSE(ContentBundle::Open(folder / "bad")) << bytes.size();
  }
  EXPECT_FALSE(Content::Exists("a"));
}

TEST_F(ContentTest, PrefabsOfABundleComeAndGoWithIt) {
  ASSERT_TRUE(Files::Write(folder / "package/Prefab/Own.xml", "<Node><Node id='in'/></Node>"));
  // Zoo uses Cat from the same bundle, and Cat uses Own from the package, where the node "in"
  // sits.
  auto bundle =
      Open({{"Prefab/pets/Cat.xml", "<Own><Node id='tail'/></Own>"}, {"Prefab/Zoo.xml", "<Node><Cat id='c'/></Node>"}});
  Ref<Prefab> zoo = Prefab::Load("Prefab/Zoo");
  ASSERT_TRUE(zoo);
  EXPECT_TRUE(zoo->Template().Find("in")) << "a bundle's prefab uses a built-in one and one of its own";

  bundle->Close();
  EXPECT_FALSE(Prefab::Exists("Prefab/Zoo"));
  // The same path with other content shows that closing also dropped the cached prefab.
  bundle = Open({{"Prefab/Zoo.xml", "<Node><Node id='new'/></Node>"}});
  EXPECT_TRUE(Prefab::Load("Prefab/Zoo")->Template().Find("new"));
  EXPECT_TRUE(zoo->Template().Find("in")) << "who holds the old one keeps it";
}
