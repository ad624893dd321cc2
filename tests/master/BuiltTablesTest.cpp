#include "BuiltTables.h"

#include "framework/DeviceFixture.h"
#include "master/Tables.h"
#include "master/config/GlobalConfigMaster.h"

TEST_F(DeviceTest, TheGameReadsAllTablesThatWereBuilt) {
  UseBuiltTables();
  for (const MasterTable& table : Tables::All()) {
    auto bytes = MasterLoader::LoadBytes(table.Name);
    ASSERT_TRUE(bytes) << table.Name;
    EXPECT_NO_THROW((void)table.Read(*bytes)) << table.Name;
  }
  // One value in the form that each reader takes.
  EXPECT_EQ(GlobalConfigMaster::GetInt(E_GlobalConfig::TargetHpHigh, 0), 1);
  EXPECT_EQ(GlobalConfigMaster::GetFloat(E_GlobalConfig::TargetHpHigh, 0), 2.5f);
  EXPECT_EQ(GlobalConfigMaster::GetFloat(E_GlobalConfig::ChatMaxCount, 0), 99);
}
