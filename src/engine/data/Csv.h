#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// A table as text: the first line names the columns, each further one is a row. A cell in quotes may hold commas, line
/// breaks and doubled quotes. Empty lines are skipped, blanks belong to their cell.
struct Csv {
  struct Row {
    int32_t Line;                    ///< Where the row begins in the file, counted from 1.
    std::vector<std::string> Cells;  ///< One for each column; those that the line doesn't reach are empty.
  };

  std::string File;
  std::vector<std::string> Columns;
  std::vector<Row> Rows;

  /// `file` serves for messages. Throws `DataError` at a quote that is never closed or stands inside a cell, and at a
  /// row with more cells than columns.
  static Csv Parse(std::string_view text, std::string file);

  /// -1 where no column has this name.
  int32_t ColumnOf(std::string_view name) const;

  /// "enemy.csv:12, column Hp": the place of a cell, to begin a message with.
  std::string PlaceOf(const Row& row, size_t column) const;
};
