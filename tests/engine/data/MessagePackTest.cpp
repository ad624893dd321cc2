/*
 * Writes records as MessagePack arrays, one element per field in the order of FIELDS, and reads
 * them back. Reading bears records with too few or too many elements, but throws a DataError for
 * the whole table as soon as one value doesn't fit. Some input is given as raw bytes, because
 * Write would not produce it.
 */
#include "engine/data/MessagePack.h"

#include <gtest/gtest.h>

#include "engine/data/DataError.h"

using namespace std::string_literals;

namespace {
// The defaults are 9 and a text, so the tests can see that elements which aren't there are read as
// 0 and empty, not as the defaults.
struct Missile : Record {
  int32_t Id = 9;
  int64_t Power = 9;
  float Speed = 9;
  std::string Warning = "GroundWarning";
  FIELDS(Id, Power, Speed, Warning)
};
using Table = Map<int32_t, Ref<Missile>>;

struct Bundle : Record {
  List<std::string> Assets;
  List<std::string> Needs;
  FIELDS(Assets, Needs)
};
}  // namespace

TEST(MessagePack, WritesTheShortestFormsAndReadsThemBack) {
  Table table;
  // Values at and around the limits of each width: 127 and -32 still fit into one byte, 128 and
  // -33 need a longer form.
  int64_t powers[] = {0, 127, 128, 255, 256, 65536, 4294967296, -1, -32, -33, -129, -40000, -3000000000};
  for (int64_t power : powers) {
    auto row = New<Missile>();
    row->Power = power;
    // The text's length follows the number, so the length forms are tried as well, up to 65536
    // bytes.
    row->Warning = std::string(size_t(power < 0 ? -power : power) % 70000, 'x');
    // Keys fall from 1000 on, so a map that sorted them would fail the comparison of the order
    // below.
    table.Set(1000 - table.Count(), row);
  }
  table.Set(5, nullptr);
  std::string bytes = MessagePack::Write(table);
  Table copy = MessagePack::Read<Table>(bytes);
  EXPECT_EQ(MessagePack::Write(copy), bytes);
  EXPECT_FALSE(copy[5]);
  std::vector<int64_t> read;
  for (auto& [key, row] : copy) {
    if (row) read.push_back(row->Power);
  }
  EXPECT_EQ(read, std::vector<int64_t>(std::begin(powers), std::end(powers)));

  auto row = New<Missile>();
  row->Power = -200;
  row->Speed = 0.5f;
  row->Warning = "ab";
  // An array of 4, the 9, -200 in 16 bits as FF 38, 0.5 as a 32-bit real and a text of 2 bytes.
  // The letters stand in a literal of their own, as a and b would be taken as hex digits of the
  // escape before them.
  EXPECT_EQ(MessagePack::Write(row), "\x94\x09\xD1\xFF\x38\xCA\x3F\x00\x00\x00\xA2"s + "ab");
}

TEST(MessagePack, RecordsMayBeShorterAndLongerThanTheirFields) {
  Table table = MessagePack::Read<Table>(
      "\x83"
      "\x01\x90"                                  // nothing: all fields 0
      "\x02\x97\x05\xCE\xFF\xFF\xFF\xFF\x03\xC0"  // a wide integer, a whole speed, no text …
      "\x81\xA1k\x92\x01\xC4\x02zz\xD6\x01"
      "abcd"
      "\xCB"
      "12345678"  // … and three elements more
      "\x03\xC0"
      "behind the end"s);
  EXPECT_EQ(table[1]->Id, 0);
  EXPECT_EQ(table[1]->Warning, "");
  EXPECT_EQ(table[2]->Power, 4294967295);
  // A whole number is accepted for a real field. The other way round is refused, as the next test
  // shows.
  EXPECT_EQ(table[2]->Speed, 3);
  EXPECT_FALSE(table[3]);
  EXPECT_FALSE(MessagePack::Read<Table>("\xC0"));

  auto bundle = MessagePack::Read<Ref<Bundle>>(
      "\x92\x92\xA1"
      "a\xC0\xC0"s);
  // The nil inside the list counts as an element, while the nil in place of the second list leaves
  // that one unset.
  EXPECT_EQ(bundle->Assets.Count(), 2);
  EXPECT_FALSE(bundle->Needs);
}

TEST(MessagePack, HalfWrongTablesAreRefusedWhole) {
  // Each entry breaks one rule. The integer is 2147483648, one more than 32 signed bits hold, and
  // the nesting sits in a fifth element, so even skipping what no field takes must have a limit.
  for (auto& [what, bytes] : {std::pair{"a key given twice", "\x82\x01\x90\x01\x90"s},
                              {"a text as key",
                               "\x81\xA1"
                               "1\x90"s},
                              {"nil as key", "\x81\xC0\x90"s},
                              {"an integer beyond its field", "\x81\x01\x91\xCE\x80\x00\x00\x00"s},
                              {"a real for an integer", "\x81\x01\x91\xCA\x00\x00\x00\x00"s},
                              {"nil for a number", "\x81\x01\x91\xC0"s},
                              {"bytes for a text", "\x81\x01\x94\x01\x01\x01\xC4\x01x"s},
                              {"a map for a record", "\x81\x01\x80"s},
                              {"a cut file", "\x81\x01\x92\x01"s},
                              {"a count beyond the file", "\xDF\x7F\xFF\xFF\xFF\x01"s},
                              {"no bytes", ""s},
                              {"endless nesting", "\x81\x01\x95\x01\x01\x01\xC0"s + std::string(100000, '\x91')}}) {
    EXPECT_THROW((void)MessagePack::Read<Table>(bytes), DataError) << what;
  }
  // Nil is accepted as a text value but not as a text key.
  EXPECT_THROW((void)(MessagePack::Read<Map<std::string, int32_t>>("\x81\xC0\x01")), DataError);
}
