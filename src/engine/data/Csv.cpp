/*
 * Cuts CSV text into a header and rows in one pass. Csv::Parse drives a CsvRowReader, which
 * shortens its view of the text as it goes and counts lines for the messages. The first row read
 * gives the columns, and later rows are measured against their number. A fault in the text ends
 * the parse with a DataError that names file and line.
 */
#include "engine/data/Csv.h"

#include <algorithm>

#include "engine/data/DataError.h"

namespace {
/// Cuts a text into rows and cells.
class CsvRowReader {
public:
  CsvRowReader(std::string_view text, const std::string& file) : _text(text), _file(file) {
    if (_text.starts_with("\xEF\xBB\xBF")) _text.remove_prefix(3);  // spreadsheets put this mark before UTF-8
  }

  /// False at the end of the text.
  bool ReadRow(Csv::Row& row) {
    // A row stops before its line break, so the break is skipped here along with empty lines,
    // which still count for the line number.
    while (SkipLineBreak()) {
    }
    if (_text.empty()) return false;
    row = {_line, {}};
    // A comma promises one more cell, even an empty one: "a," gives two.
    do {
      row.Cells.push_back(ReadCell());
    } while (SkipComma());
    return true;
  }

private:
  std::string ReadCell() {
    if (_text.starts_with('"')) return ReadQuoted();
    size_t end = std::min(_text.find_first_of(",\r\n\""), _text.size());
    if (_text.substr(end).starts_with('"')) Fail("a quote inside a cell", _line);
    std::string cell(_text.substr(0, end));
    _text.remove_prefix(end);
    return cell;
  }

  // Each turn drops one quote and copies up to the next. For "a""b" the first turn yields a and
  // sees another quote behind it, the second adds one quote and b.
  std::string ReadQuoted() {
    int32_t start = _line;
    std::string cell;
    bool isDoubled = false;
    do {
      _text.remove_prefix(1);
      size_t end = _text.find('"');
      // Names the line of the opening quote, where the mistake is easier to find than at the
      // present one.
      if (end == _text.npos) Fail("a quote that is never closed", start);
      if (isDoubled) cell += '"';
      cell += _text.substr(0, end);
      _line += int32_t(std::ranges::count(_text.substr(0, end), '\n'));
      _text.remove_prefix(end + 1);
      isDoubled = _text.starts_with('"');
    } while (isDoubled);
    if (!_text.empty() && _text.find_first_of(",\r\n") != 0) Fail("text behind a closed quote", _line);
    return cell;
  }

  bool SkipComma() {
    bool isComma = _text.starts_with(',');
    if (isComma) _text.remove_prefix(1);
    return isComma;
  }

  bool SkipLineBreak() {
    if (_text.empty() || (_text[0] != '\n' && _text[0] != '\r')) return false;
    _text.remove_prefix(_text.starts_with("\r\n") ? 2 : 1);
    ++_line;
    return true;
  }

  [[noreturn]] void Fail(const char* why, int32_t line) const {
    throw DataError(_file + ":" + std::to_string(line) + ": " + why);
  }

  std::string_view _text;
  const std::string& _file;
  int32_t _line = 1;
};
}  // namespace

Csv Csv::Parse(std::string_view text, std::string file) {
  Csv table{std::move(file), {}, {}};
  CsvRowReader reader(text, table.File);
  Row row;
  if (reader.ReadRow(row)) table.Columns = std::move(row.Cells);
  while (reader.ReadRow(row)) {
    if (row.Cells.size() > table.Columns.size()) {
      throw DataError(table.File + ":" + std::to_string(row.Line) + ": more cells than columns");
    }
    // With three columns, a line of two cells gets an empty third.
    row.Cells.resize(table.Columns.size());
    table.Rows.push_back(std::move(row));
  }
  return table;
}

int32_t Csv::ColumnOf(std::string_view name) const {
  auto found = std::ranges::find(Columns, name);
  return found == Columns.end() ? -1 : int32_t(found - Columns.begin());
}

std::string Csv::PlaceOf(const Row& row, size_t column) const {
  return File + ":" + std::to_string(row.Line) + ", column " + Columns.at(column);
}
