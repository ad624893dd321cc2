/*
 * Writes records to JSON, reads them back and checks what happens to input that doesn't fit. There
 * are two kinds of trouble: text that is no JSON throws a DataError with line and column, while a
 * value of the wrong type leaves its field at the default and is logged. JsonValue, tested last,
 * holds any JSON without a record type.
 */
#include "engine/data/Json.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/JsonValue.h"

namespace {
ENUM(E_Kind, None, Sword = 4)

struct Base : Record {
  int32_t Uid = 3;
  FIELDS(Uid)
};

// Inherited fields come first in the text, so Uid stands before LabAbilty.
struct Item : Base {
  std::string LabAbilty = "none";
  int64_t Count = 1;
  FIELDS(LabAbilty, Count)
};

// Has a field for each kind of value the tests need. The defaults are mostly not zero, so that a
// field left alone can be told from one that was cleared.
struct Save : Base {
  uint32_t Seed = 4000000000;
  float Rate = 0.1f;
  bool IsNew = true;
  E_Kind Kind = E_Kind::Sword;
  List<int32_t> Gifts;
  List<Ref<Item>> Items;
  Map<std::string, int64_t> Stamps;
  Map<int32_t, std::string> Names;
  Ref<Item> Best;
  Vec3 Place{1, 2, 3};
  // Listed in FIELDS, yet the expected text ends with Place: a Handle is not written.
  Handle<Base> Looks;
  FIELDS(Seed, Rate, IsNew, Kind, Gifts, Items, Stamps, Names, Best, Place, Looks)
};
}  // namespace

TEST(Json, WritesFieldsInOrderAndReadsThemBack) {
  auto save = New<Save>();
  save->Gifts = {1, -2};
  save->Items = {New<Item>(), nullptr};
  save->Items[0]->LabAbilty = "\"용\"\\\n\x01";
  // This is 2^53 + 1, which a double can't hold, so it would come back changed if integers went
  // through one.
  save->Items[0]->Count = 9007199254740993;
  // Set before "a" on purpose: the map is written in the order of insertion, not sorted.
  save->Stamps.Set("z", 5);
  save->Stamps.Set("a", INT64_MIN);
  save->Names.Set(-7, "x");

  std::string text = Json::Write(save);
  EXPECT_EQ(text,
            R"({"Uid":3,"Seed":4000000000,"Rate":0.1,"IsNew":true,"Kind":4,"Gifts":[1,-2],)"
            R"("Items":[{"Uid":3,"LabAbilty":"\"용\"\\\n\u0001","Count":9007199254740993},null],)"
            R"("Stamps":{"z":5,"a":-9223372036854775808},"Names":{"-7":"x"},"Best":null,"Place":{"x":1,"y":2,"z":3}})");
  auto copy = Json::Read<Ref<Save>>(text);
  EXPECT_EQ(Json::Write(*copy), text);
  EXPECT_EQ(copy->Items[0]->LabAbilty, save->Items[0]->LabAbilty);
  EXPECT_EQ(Json::Write(List<int32_t>{1, 2}, Json::Style::Indented), "[\n  1,\n  2\n]");
}

TEST(Json, MissingKeysKeepDefaultsAndNullStaysNull) {
  // "Other" is no field and is skipped with all it contains. Best gets a new Item whose other
  // fields keep their defaults.
  auto save =
      Json::Read<Ref<Save>>(R"( { "Other": [{"a": [null, true, -1.5e3]}], "Best": {"Count": 2}, "Items": null } )");
  EXPECT_EQ(save->Uid, 3);
  // A list can be empty or not there at all. A key that isn't given leaves the empty list, and
  // null takes the list away.
  EXPECT_TRUE(save->Gifts && save->Gifts.empty());
  EXPECT_FALSE(save->Items);
  EXPECT_EQ(save->Best->LabAbilty, "none");
  EXPECT_FALSE(Json::Read<Ref<Save>>("null"));

  // Fill must give the record a new list. If it filled the old one, this second holder would see
  // the 5 too.
  auto gifts = save->Gifts;  // another holder
  Json::Fill(*save, R"({"Gifts": [5], "Best": null})");
  EXPECT_TRUE(gifts.empty());
  EXPECT_EQ(save->Gifts[0], 5);
  EXPECT_FALSE(save->Best);
}

TEST(Json, AValueThatDoesNotFitKeepsTheDefaultAndIsReported) {
  std::string report;
  LogListener listener([&](LogLevel, std::string_view text) { report += text; });
  // Uid is too large for 32 bits, and "x" is no integer key, so only the entry under "2" stays.
  // Seed takes 3.0 without a report because it is a whole number.
  auto save = Json::Read<Ref<Save>>(
      R"({"Uid": 5000000000, "Rate": "fast", "Kind": "Nothing", "Gifts": {"0": 1}, "Names": {"x": "y", "2": "z"}, "Seed": 3.0})");
  EXPECT_EQ(save->Uid, 3);
  EXPECT_EQ(save->Rate, 0.1f);
  EXPECT_EQ(save->Kind, E_Kind::Sword);
  EXPECT_EQ(save->Names.Count(), 1);
  EXPECT_EQ(save->Seed, 3u);
  for (const char* field : {"Uid", "Rate", "Kind", "Gifts", "Names"})
    EXPECT_NE(report.find(field), report.npos) << report;
  EXPECT_EQ(report.find("Seed"), report.npos);
}

TEST(Json, TextThatIsNoneNamesThePlace) {
  // Columns count from 1 and point at the character that can't follow. In {"Uid":01} the number
  // ends with the 0 in column 8, so the 1 in column 9 lacks a comma.
  for (auto [text, message] : {std::pair{"", "JSON, line 1, column 1: the text ends too early"},
                               {"{\"Uid\":1,\n \"Seed\" 2}", "JSON, line 2, column 9: a colon is missing"},
                               {"{\"Uid\":1 \"Seed\":2}", "JSON, line 1, column 10: a comma is missing"},
                               {"{\"Uid\":1,}", "JSON, line 1, column 10: no text"},
                               {"{} x", "JSON, line 1, column 3: text behind the end"},
                               {"{\"Uid\":01}", "JSON, line 1, column 9: a comma is missing"},
                               {"{\"a\":\"\\x\"}", "JSON, line 1, column 9: an unknown escape"}}) {
    try {
      Json::Read<Ref<Save>>(text);
      ADD_FAILURE() << text;
    } catch (const DataError& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
  // Nesting this deep has to end in an error rather than exhaust the stack, even under a key that
  // is skipped.
  EXPECT_THROW(Json::Read<Ref<Save>>("{\"x\":" + std::string(100000, '[')), DataError);
}

TEST(JsonValue, KeepsOrderAndExactNumbers) {
  // Key "3" stands before "1" to show that order is kept, and the escaped surrogate pair is
  // written back as one character.
  std::string text = R"({"3":{"b":4000000000,"a":[1,-0.5,true,null,"\ud83d\ude00"]},"1":9223372036854775807})";
  EXPECT_THROW(JsonValue::Read("[1e999]"), DataError);
  JsonValue value = JsonValue::Read(text);
  EXPECT_EQ(value.Write(), R"({"3":{"b":4000000000,"a":[1,-0.5,true,null,"😀"]},"1":9223372036854775807})");
  EXPECT_EQ(value["3"]["a"][1].ToReal(), -0.5);
  // Asking a null value for a key gives null again, so a path can be followed without checking
  // each step.
  EXPECT_TRUE(value["3"]["missing"]["deeper"].IsNull());

  JsonValue copy = value;
  // Changing the copy must not reach into the nested object of the original.
  copy.Ensure("3").Ensure("b") = "text";
  EXPECT_EQ(value["3"]["b"].ToInteger(), 4000000000);
  EXPECT_TRUE(copy.Remove("1"));
  EXPECT_EQ(copy["1"].ToInteger(-1), -1);
}
