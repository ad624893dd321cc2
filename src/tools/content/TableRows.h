#pragma once
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/data/Csv.h"
#include "master/MasterTable.h"

class Problems;
class Tunings;

/// The rows of a table as its file means them: rows by rule are written out, calculations done and columns that were
/// left out filled. What can't be read is a problem of its cell; the row goes on without it.
///
///   Level     Price                            Icon
///   1..100    round(50 * 1.12^(Level-1), 5)    sword_{Grade}
///
/// - `1..100` makes a row for each number; with a second one in the line, a row for each pair.
/// - A column of numbers may calculate (`Calculate`) with other columns of its row and with the names of `Tunings`.
///   Whole numbers are rounded.
/// - In a text, `{Grade}` stands for such a value and `{Index:D2}` for one in a form of `Format`; `{0}` stays.
/// - An `id` that nothing refers to is the row's number where the file leaves it out.
class TableRows {
public:
  struct Field {
    std::string Name;
    const FieldType* Type;
    ptrdiff_t Offset;  ///< From the record.
    int32_t Column;    ///< In the file; -1 where that leaves it out.
  };
  struct Row {
    Ref<Record> Data;
    const Csv::Row* Source;
  };

  TableRows(const MasterTable& table, Csv file, const Tunings& tunings, Problems& problems);

  const MasterTable& Table;
  const Csv File;
  const std::vector<Field> Fields;  ///< In the order of the record.
  std::vector<Row> Rows;
  std::set<std::string, std::less<>> Named;  ///< Columns by which others are worked out.

  const Field& FieldOf(std::string_view name) const;
  static void* ValueOf(const Row& row, const Field& field) {
    return reinterpret_cast<std::byte*>(row.Data.get()) + field.Offset;
  }
  /// A number as its digits.
  static std::string TextOf(const Row& row, const Field& field);

  /// A finite number that is written out, with nothing around it.
  static std::optional<double> PlainReal(std::string_view text);

  /// A problem of this value.
  void Report(Problems& problems, const Row& row, const Field& field, const std::string& what) const;
};
