/*
 * Checks Format, which fills numbered places in a text, with or without a number or date pattern
 * after the colon. Broken formats have to throw FormatError, and the signs for thousands and
 * decimals can be changed for the calls that follow.
 */
#include "engine/core/Format.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/DateTime.h"

TEST(Format, PrintsNumbersAsTranslatorsAsk) {
  // Floats print without their binary noise: 123 * 0.1f gives 12.3. N0 rounds 2.5 to 3, not to the
  // even 2, and -0.4 loses its minus when it becomes 0. A text argument such as 1.5 passes through
  // unchanged although its pattern is N0.
  for (auto [format, value, text] : std::initializer_list<std::tuple<const char*, FormatArgument, const char*>>{
           {"{0}", 1234567, "1234567"},
           {"{0}", int64_t(-9007199254740993), "-9007199254740993"},
           {"{0}", 4000000000u, "4000000000"},
           {"{0}", 123 * 0.1f, "12.3"},
           {"{0}", 84 * 0.1f, "8.4"},
           {"{0}", 1.234567f, "1.234567"},
           {"{0}", 1000001.0f, "1000001"},
           {"{0}", 300.0f, "300"},
           {"{0}", 0.1 + 0.2, "0.3"},
           {"{0}", -0.00002f, "-0.00002"},
           {"{0}", 25000000.0f, "25000000"},
           {"{0:N0}", 1234567, "1,234,567"},
           {"{0:N0}", -999, "-999"},
           {"{0:N0}", 99.6f, "100"},
           {"{0:N0}", 2.5f, "3"},
           {"{0:N0}", -0.4f, "0"},
           {"{0:N0}", 16777216.0f, "16,777,216"},
           {"{0:N1}", 999.95f, "1,000.0"},
           {"{0:N1}", 12, "12.0"},
           {"{0:N4}%", 0.05f, "0.0500%"},
           {"{0:D2}", 7, "07"},
           {"{0:D2}", -7, "-07"},
           {"{0:D3}", 1234, "1234"},
           {"{0:00}", 5.4f, "05"},
           {"{0:0.#}", 0.90000004f, "0.9"},
           {"{0:0.#}", 3.0f, "3"},
           {"{0:0.#}", 0.04f, "0"},
           {"{0:#,##0.00}", 1234.5, "1,234.50"},
           {"₩{0:N0}%", "1.5", "₩1.5%"},
           {"{0:N0}", std::nanf(""), "NaN"},
           {"{0}", INFINITY, "Infinity"},
       }) {
    EXPECT_EQ(Format(format, std::span(&value, 1)), text) << format;
  }
}

TEST(Format, FillsPlacesInAnyOrder) {
  // Doubled braces stand for one, so three in a row are a brace and then a place.
  EXPECT_EQ(Format("{1}/{0} {{{1}}}", 3, std::string("a")), "a/3 {a}");
  EXPECT_EQ(Format("100% }}"), "100% }");
  EXPECT_EQ(Format("{0:yyyy-MM-dd} {0}", DateTime(2024, 3, 10, 7, 5, 9)), "2024-03-10 2024/03/10 07:05:09");
}

TEST(Format, BrokenTextsThrow) {
  // One argument is given, so place 1 is already out of range.
  for (const char* format : {"{1}", "{0", "0}", "{}", "{a}", "{0:N0", "{-1}", "{0:Q}", "{0:N0x}"}) {
    EXPECT_THROW((void)Format(format, 1), FormatError) << format;
  }
}

TEST(Format, WritesNumbersAsThePlayersCountryDoes) {
  SetNumberSigns({".", ","});
  EXPECT_EQ(Format("{0:N1} {1}", 1234.5f, 0.5f), "1.234,5 0,5");
  // The signs outlast the call that sets them, so the defaults have to be back before another test
  // formats numbers.
  SetNumberSigns({});
}
