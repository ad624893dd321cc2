/*
 * Checks the descriptions in Tables against one another, against the bytes that Write and Read
 * exchange, and against fixed enum numbers. References to rows must lead to a known table and
 * field. Rows are filled by field names, as text, and then written and read back.
 */
#include "master/Tables.h"

#include <gmock/gmock.h>

#include <set>
#include <string>

#include "master/attack/MissileMaster.h"
#include "master/define/E_Localize.h"

using namespace std::string_literals;

TEST(Tables, EveryReferenceLeadsToATableAndAFieldThatExist) {
  std::set<std::string> names;
  for (const MasterTable& table : Tables::All()) {
    EXPECT_TRUE(names.insert(table.Name).second) << table.Name;
    for (const MasterReference& reference : table.References) {
      if (reference.What != MasterReference::Kind::Row) continue;
      // A target is a table or a table with a field behind a dot. Without a dot, find returns npos
      // and substr keeps the whole, so no field is looked up below.
      std::string target = reference.Target.substr(0, reference.Target.find('.'));
      const MasterTable* other = Tables::Find(target);
      ASSERT_TRUE(other) << table.Name << " refers to " << reference.Target;
      if (target == reference.Target) continue;
      EXPECT_THAT(other->FieldNames, testing::Contains(reference.Target.substr(target.size() + 1)));
    }
  }
  // Adding or removing a table means changing this number.
  EXPECT_EQ(names.size(), 82u);
}

TEST(Tables, ATableIsFilledByNamesAndWrittenAsTheGameReadsIt) {
  const MasterTable& table = *Tables::Find("EnemyMaster");
  EXPECT_EQ(table.KeyField, "Key");

  auto row = table.NewRow();
  auto set = [&](const char* name, const char* text) {
    FieldPlace field = FindField(*row, name);
    EXPECT_TRUE(SetFromText(field.Value, *field.Type, text)) << name;
  };
  set("Key", "Slime");
  set("HpMax", "5000000000");
  set("Scale", "1.5");

  std::string bytes = table.Write({row});
  // 0x81 is a map of one, 0xa5 a text of five bytes, 0xdc a list whose length follows in two
  // bytes, 0x002d = 45. The s suffix keeps the zero byte, where a plain literal would end.
  EXPECT_EQ(bytes.substr(0, 10), "\x81\xa5Slime\xdc\x00\x2d"s);  // a map of one row with 45 fields
  EXPECT_EQ(*static_cast<int64_t*>(FindField(*table.Read(bytes)[0], "HpMax").Value), 5'000'000'000);
  EXPECT_THROW(table.Write({row, row}), DataError);
}

TEST(Tables, AFieldThatTheFileDoesntReachIsEmptyWhateverItsClassBeginsWith) {
  // The row holds one field, 7 for id. WarningPrefab must then be empty and not keep the
  // GroundWarning that New gives it.
  auto missile = As<MissileMaster>(Tables::Find("MissileMaster")->Read("\x81\xa1m\x91\x07")[0]);
  EXPECT_EQ(missile->id, 7);
  EXPECT_EQ(missile->WarningPrefab, "");
  EXPECT_EQ(New<MissileMaster>()->WarningPrefab, "GroundWarning");
}

TEST(Tables, NumbersOfTextsThatOthersKnowStay) {
  for (auto [key, number] : {std::pair{E_Localize::BATTLE_RESULT_FORMAT, 64},
                             {E_Localize::ErrorAlreadyRaidEntry, 165},
                             {E_Localize::ErrorRaidMaxUser, 285},
                             {E_Localize::Chest, 307},
                             {E_Localize::RaidEnterErrorInvaildServer, 505},
                             {E_Localize::StatusWithNextLevelFormat, 642},
                             {E_Localize::AutoCloseFormat, 826},
                             {E_Localize::CooltimeReduceLimitFormat, 893}}) {
    EXPECT_EQ(int(key), number) << ToText(key);
  }
}
