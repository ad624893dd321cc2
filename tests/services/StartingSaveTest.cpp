/*
 * Creates a save through the server and looks up its first hero and its equipment in the built
 * tables.
 */
#include "BuiltTables.h"
#include "framework/DeviceFixture.h"
#include "master/hero/HeroMaster.h"
#include "master/item/EquipMaster.h"
#include "services/ServicesFixture.h"

/// The save is written by hand, and nothing else would notice that a row it names has gone.
TEST_F(DeviceTest, TheStartingSaveFitsTheTables) {
  UseBuiltTables();
  ServicesFixture server;
  auto save = server.Game(server.SignUp(), "create", {{"Nick", "Ann"}}).Json()["Repository"];
  auto& hero = save["Character"][0];
  EXPECT_TRUE(HeroMaster::Get(int32_t(hero["HeroId"].ToInteger())));

  std::map<int64_t, std::string> kinds;
  for (auto& piece : *save["Equip"].As<JsonValue::List>()) {
    auto row = EquipMaster::Get(int32_t(piece["EquipId"].ToInteger()));
    ASSERT_TRUE(row) << piece.Write();
    kinds[piece["Uid"].ToInteger()] = row->EquipType;
  }
  size_t slot = 0;
  for (const char* kind : {"Weapon", "Helmet", "Armor", "Boots", "Ring", "Necklace"}) {
    // A uid of 0 is an empty slot and is passed over, but slot still moves on. A uid that no piece
    // has gives an empty kind, which equals none of the six.
    if (int64_t uid = hero["Equips"][slot++].ToInteger()) EXPECT_EQ(kinds[uid], kind);
  }
}
