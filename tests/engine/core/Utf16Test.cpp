#include "engine/core/Utf16.h"

#include <gtest/gtest.h>

#include <stdexcept>

TEST(Utf16, CountsAndCutsInUnits) {
  std::string_view text = "a용😀é";
  EXPECT_EQ(Utf16::Length(text), 5);
  EXPECT_EQ(Utf16::Sub(text, 1, 1), "용");
  EXPECT_EQ(Utf16::Sub(text, 2), "😀é");
  EXPECT_EQ(Utf16::Sub(text, 0, 3), "a용") << "half an emoji is left out";
  EXPECT_EQ(Utf16::Sub(text, 3, 2), "é") << "half an emoji is left out";
  EXPECT_EQ(Utf16::Sub(text, 5), "");
  EXPECT_THROW((void)Utf16::Sub(text, 6), std::out_of_range);
  EXPECT_THROW((void)Utf16::Sub(text, -1), std::out_of_range);

  EXPECT_EQ(Utf16::Find(text, "é"), 4);
  EXPECT_EQ(Utf16::Find("aXbX", "X", 2), 3);
  EXPECT_EQ(Utf16::Find("aXbX", "X", 4), std::nullopt);
}

TEST(Utf16, UnitsGoBothWays) {
  EXPECT_EQ(Utf16::Units("a용😀"), u"a용😀");
  EXPECT_EQ(Utf16::FromUnits(u"a용😀é"), "a용😀é");
  EXPECT_EQ(Utf16::FromUnits(std::u16string{u'a', 0xD83D, u'b'}), "a\uFFFDb");
}

TEST(Utf16, TrimsWhatUnicodeCallsWhiteSpace) {
  EXPECT_EQ(Utf16::Trim(" \t\u3000\u00A0ab c\u2003\r\n"), "ab c");
  EXPECT_EQ(Utf16::Trim("ab \u200B"), "ab \u200B");
  EXPECT_EQ(Utf16::Trim("  "), "");
}

TEST(Utf16, RepairsBytesThatAreNoText) {
  for (auto [bytes, repaired, length] : std::initializer_list<std::tuple<std::string, std::string, int>>{
           {"ok 용", "ok 용", 4},
           {"a\xFF"
            "b",
            "a\uFFFDb", 3},
           {"\xEC\x9A", "\uFFFD", 1},                  // a letter cut short
           {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD", 3},  // half of a pair
           {"\xC0\xAF", "\uFFFD\uFFFD", 2},            // a slash in a needlessly long form
           {"\xF0\x9F\x98x", "\uFFFDx", 2},
       }) {
    EXPECT_EQ(Utf16::Repair(bytes), repaired);
    EXPECT_EQ(Utf16::Length(bytes), length);
  }
}
