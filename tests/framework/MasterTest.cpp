/*
 * Checks how master tables are read from their MessagePack files, kept, and looked up by key or by
 * group. Tests write a table's bytes to the path the loader uses and then ask FoeMaster for rows.
 * The cache is static and outlives a test, so each test clears it before it begins.
 */
#include "framework/master/MasterBase.h"

#include "framework/DeviceFixture.h"

namespace {
struct FoeMaster : MasterBase<int32_t, FoeMaster> {
  int32_t Id = 0, World = 0;
  std::string Name;
  FIELDS(Id, World, Name)
};
}  // namespace

struct MasterTest : DeviceTest {
  void Write(std::string bytes) { ASSERT_TRUE(Files::Write(MasterLoader::PathOf("FoeMaster"), bytes)); }
  // Rows keep the order they are given in; the checks on lists and groups below rely on it.
  static std::string Table(std::initializer_list<std::tuple<int32_t, int32_t, const char*>> rows) {
    Map<int32_t, Ref<FoeMaster>> table;
    for (auto [id, world, name] : rows) {
      auto row = New<FoeMaster>();
      row->Id = id, row->World = world, row->Name = name;
      table.Set(id, row);
    }
    return MessagePack::Write(table);
  }
};

TEST_F(MasterTest, ATableIsReadOnceAndFoundByKeyAndGroup) {
  MasterLoader::ClearCacheAll();
  EXPECT_FALSE(FoeMaster::GetDictionary());
  // Without a table Get throws, but in a table that was read a missing key just gives null, as key
  // 4 does below.
  EXPECT_THROW(FoeMaster::Get(1), DataError);

  Write(Table({{7, 2, "imp"}, {3, 1, "orc"}, {5, 2, "bat"}}));
  EXPECT_EQ(FoeMaster::Get(3)->Name, "orc");
  EXPECT_FALSE(FoeMaster::Get(4));
  EXPECT_EQ(FoeMaster::GetList()[0]->Id, 7);
  // World 2 holds the imp and the bat in table order, so the bat is at index 1.
  auto group = FoeMaster::By<&FoeMaster::World>(2);
  ASSERT_EQ(group.Count(), 2);
  EXPECT_EQ(group[1]->Name, "bat");

  Write(Table({{7, 3, "dragon"}}));
  // The new file goes unnoticed until the cache is cleared.
  EXPECT_EQ(FoeMaster::Get(7)->Name, "imp");
  MasterLoader::ClearCacheAll();
  EXPECT_EQ(FoeMaster::Get(7)->Name, "dragon");
  // The groups are dropped together with the rows: the dragon is in world 3, so nothing is left in
  // world 2.
  EXPECT_TRUE(FoeMaster::By<&FoeMaster::World>(2).empty());
  EXPECT_EQ(group[1]->Name, "bat");  // old rows stay for those who hold them

  Write(Table({{7, 2, "wyrm"}}));
  // Clearing this one type is enough, and its groups are built anew as well.
  FoeMaster::ClearCache();
  EXPECT_EQ(FoeMaster::By<&FoeMaster::World>(2)[0]->Name, "wyrm");
}

TEST_F(MasterTest, AKeyWithoutARowIsLeftOutOfLists) {
  MasterLoader::ClearCacheAll();
  Write("\x82\x01\xc0\x02\x92\x02\x07");  // nil, and a row of two fields
  // A key whose row is nil reads like a key that is absent, and the list counts just the other
  // row.
  EXPECT_FALSE(FoeMaster::Get(1));
  ASSERT_EQ(FoeMaster::GetList().Count(), 1);
  // The short row fills the fields in the order of FIELDS, Id with 2 and World with 7; there is
  // nothing left for Name.
  EXPECT_EQ(FoeMaster::By<&FoeMaster::World>(7)[0]->Id, 2);
}

TEST_F(MasterTest, ADamagedTableIsReportedAndTriedAgain) {
  // One table breaks off after four bytes; the other is nil where a table should be.
  for (const std::string& damaged : {Table({{1, 1, "a"}}).substr(0, 4), std::string("\xc0")}) {
    MasterLoader::ClearCacheAll();
    errors.clear();
    Write(damaged);
    EXPECT_FALSE(FoeMaster::GetDictionary());
    EXPECT_FALSE(FoeMaster::GetDictionary());
    // Both calls tried the file and reported it, so a failure is not remembered. That is why the
    // mended file is found below without clearing the cache.
    ASSERT_EQ(errors.size(), 2u);
    EXPECT_TRUE(errors[0].starts_with("FoeMaster : "));
    Write(Table({{1, 1, "a"}}));
    EXPECT_TRUE(FoeMaster::Get(1));
  }
}
