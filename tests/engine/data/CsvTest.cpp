/*
 * Parses small tables given as text and checks cells, places and error messages. Line numbers
 * count the lines of the text, not the rows, so they stay right behind quoted line breaks and
 * empty lines.
 */
#include "engine/data/Csv.h"

#include <gtest/gtest.h>

#include "engine/data/DataError.h"

TEST(Csv, ReadsQuotedCellsAndKnowsTheirPlace) {
  Csv table = Csv::Parse(
      "\xEF\xBB\xBFId,Name,Desc\r\n"
      "1,\"a, \"\"b\"\"\",\"two\nlines\"\r\n"
      "\n"
      "2, c\n"
      "3,\"\",\"\"\"\"",
      "hero.csv");
  EXPECT_EQ(table.Columns, (std::vector<std::string>{"Id", "Name", "Desc"}));
  ASSERT_EQ(table.Rows.size(), 3u);
  EXPECT_EQ(table.Rows[0].Cells, (std::vector<std::string>{"1", "a, \"b\"", "two\nlines"}));
  // A short row is filled up with empty cells, and the space before c is kept.
  EXPECT_EQ(table.Rows[1].Cells, (std::vector<std::string>{"2", " c", ""}));
  EXPECT_EQ(table.Rows[2].Cells, (std::vector<std::string>{"3", "", "\""}));
  EXPECT_EQ(table.PlaceOf(table.Rows[1], table.ColumnOf("Name")), "hero.csv:5, column Name");
  EXPECT_EQ(table.ColumnOf("name"), -1);
  EXPECT_TRUE(Csv::Parse("", "empty").Columns.empty());
}

TEST(Csv, BrokenRowsNameTheirLine) {
  // An open quote is reported at the line where it begins.
  for (auto [text, message] : {std::pair{"A,B\n1,2\n\"open", "t:3: a quote that is never closed"},
                               {"A,B\n1,2,3", "t:2: more cells than columns"},
                               {"A\n5\" pipe", "t:2: a quote inside a cell"},
                               {"A\n\"x\"y", "t:2: text behind a closed quote"}}) {
    try {
      Csv::Parse(text, "t");
      ADD_FAILURE() << text;
    } catch (const DataError& error) {
      EXPECT_STREQ(error.what(), message);
    }
  }
}
