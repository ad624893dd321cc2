/*
 * Turns the lines of a CSV file into typed rows of one table. The constructor matches fields with
 * columns, hands lines that aren't remarks to a LineReader, and then fills fields that follow from
 * a rule. A line can become several rows, as number cells may hold ranges, and a cell may be a
 * calculation that names other columns or tunings. Faults in cells are thrown, caught cell by cell
 * and added to Problems, so reading goes on. Finished rows are read through FieldOf and TextOf.
 */
#include "tools/content/TableRows.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>
#include <optional>
#include <ranges>

#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "engine/core/Palette.h"
#include "engine/core/Utf16.h"
#include "master/Tables.h"
#include "tools/content/Calculation.h"
#include "tools/content/Problems.h"
#include "tools/content/Tunings.h"

namespace {
using Kind = FieldType::Kind;
constexpr int64_t mostRows = 100'000;  // of one range: more is a slip of the finger
constexpr int deepest = 50;            // names behind names

struct FieldFinder : FieldVisitor {
  const std::byte* record = nullptr;
  const Csv* file = nullptr;
  std::vector<TableRows::Field> fields;
  void Visit(const char* name, void* value, const FieldType& type) override {
    fields.push_back({name, &type, static_cast<std::byte*>(value) - record, file->ColumnOf(name)});
  }
};

// A blank row serves as the pattern: the distances in bytes measured in it are used to find the
// values in other rows, so they must be taken from the start of this very row.
std::vector<TableRows::Field> FindFields(const MasterTable& table, const Csv& file) {
  Ref<Record> row = table.NewRow();
  FieldFinder finder;
  finder.record = reinterpret_cast<const std::byte*>(row.get());
  finder.file = &file;
  row->VisitFields(finder);
  return std::move(finder.fields);
}

// A lone # or one followed by a space makes a remark; "#5" in the first cell is data.
bool IsRemark(std::string_view text) { return text == "#" || text.starts_with("# "); }

bool IsReferredTo(const MasterTable& table) {
  return std::ranges::any_of(Tables::All(), [&](const MasterTable& other) {
    return std::ranges::any_of(other.References, [&](const MasterReference& reference) {
      return reference.What == MasterReference::Kind::Row && reference.Target == table.Name;
    });
  });
}

template <class T>
std::optional<T> PlainNumber(std::string_view text) {
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The whole text has to be used up: "12" is a number, while "12a", " 12" and an empty text
  // aren't. This tells plain numbers from calculations.
  return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

/// Makes the rows of one line of the file.
class LineReader {
public:
  LineReader(TableRows& rows, const Csv::Row& line, const Tunings& tunings, Problems& problems)
      : _rows(rows), _line(line), _tunings(tunings), _problems(problems), _byColumn(rows.File.Columns.size()) {
    for (const TableRows::Field& field : rows.Fields) {
      if (field.Column >= 0) _byColumn[size_t(field.Column)] = &field;
    }
  }

  /// Columns from this one on may still hold ranges.
  void Read(size_t column = 0) {
    while (column < _byColumn.size() && !IsRange(column)) ++column;
    if (column == _byColumn.size()) return AddRow();

    // Each value is combined with those of later ranges: 1..2 in one column and 5|6 in a later one
    // make four rows, 1 with 5, 1 with 6, 2 with 5 and 2 with 6.
    std::vector<int64_t> values;
    // If the range is faulty, the values stay empty and no row comes of it. Its ends may be
    // calculated from ranges further left, whose present values are already in _ranges.
    Try(column, [&] { values = ValuesOf(Cell(column)); });
    _ranges.push_back({column, 0});
    for (int64_t value : values) {
      _ranges.back().value = double(value);
      Read(column + 1);
    }
    _ranges.pop_back();
  }

private:
  struct Range {
    size_t column;
    double value;
  };

  const std::string& Cell(size_t column) const { return _line.Cells[column]; }
  bool IsNumber(size_t column) const { return _byColumn[column] && _byColumn[column]->Type->GetKind() != Kind::Text; }
  bool IsRange(size_t column) const {
    return IsNumber(column) && (Cell(column).find("..") != std::string::npos || Cell(column).contains('|'));
  }

  /// "1..3|7" stands for 1, 2, 3 and 7.
  std::vector<int64_t> ValuesOf(std::string_view cell) {
    std::vector<int64_t> values;
    for (auto part : std::views::split(cell, '|')) {
      const std::string_view text(part);
      const size_t dots = text.find("..");
      const double first = Work(text.substr(0, dots)), last = dots == text.npos ? first : Work(text.substr(dots + 2));
      // The ends may be calculations, so they are checked after the work. A distance of 100,000 is
      // refused: 1..100000 still passes, 1..100001 doesn't.
      if (first != std::floor(first) || last != std::floor(last) || last < first || last - first >= mostRows) {
        throw DataError("\"" + std::string(text) + "\" isn't a range from a lower to a higher whole number");
      }
      for (double value = first; value <= last; ++value) values.push_back(int64_t(value));
    }
    return values;
  }

  void AddRow() {
    TableRows::Row row{_rows.Table.NewRow(), &_line};
    for (size_t column = 0; column < _byColumn.size(); ++column) {
      const TableRows::Field* field = _byColumn[column];
      // Each cell is tried on its own, so a bad one neither hides faults in the others nor keeps
      // the row from being added.
      if (field) Try(column, [&] { Write(TableRows::ValueOf(row, *field), *field->Type, column); });
    }
    // Rows made of one line share its Source, which points into File.Rows: those lines must stay
    // in place while the rows are in use.
    _rows.Rows.push_back(row);
  }

  void Write(void* value, const FieldType& type, size_t column) {
    if (type.GetKind() == Kind::Text) {
      *static_cast<std::string*>(value) = TextOf(column);
      if (Utf16::Repair(Cell(column)) != Cell(column))
        throw DataError("broken letters: save the file as \"CSV UTF-8\"");
    } else if (type.GetKind() == Kind::Float) {
      double number = NumberOf(column);
      if (std::abs(number) > std::numeric_limits<float>::max()) throw DataError(Cell(column) + " is too large");
      *static_cast<float*>(value) = float(number);
    } else if (auto plain = PlainNumber<int64_t>(Cell(column))) {  // exact beyond what a real number holds
      SetWhole(value, type, *plain);
    } else {
      // A fraction written out, such as 2.5, is taken for a mistake, while a calculation that
      // comes to 2.5 is rounded to 3.
      if (auto real = TableRows::PlainReal(Cell(column)); real && *real != std::floor(*real)) {
        throw DataError(Cell(column) + " is no whole number");
      }
      double number = std::round(NumberOf(column));
      if (std::abs(number) >= 0x1p63) throw DataError(PrintNumber(number) + " is too large");
      SetWhole(value, type, int64_t(number));
    }
  }

  // For 32-bit columns the number is cut to size and compared with what it was: 2,147,483,648
  // turns negative, differs, and is refused instead of stored wrong.
  static void SetWhole(void* value, const FieldType& type, int64_t number) {
    if (type.GetKind() == Kind::Int64) {
      *static_cast<int64_t*>(value) = number;
    } else if (number == int32_t(number)) {
      *static_cast<int32_t*>(value) = int32_t(number);
    } else {
      throw DataError(std::to_string(number) + " is too large: the column holds 2,147,483,647 at most");
    }
  }

  double NumberOf(size_t column) {
    auto range = std::ranges::find(_ranges, column, &Range::column);
    // While a range is spread out, its present value stands for the cell, whose text is still
    // something like "1..3".
    if (range != _ranges.end()) return range->value;
    if (Cell(column).starts_with('=')) {
      throw DataError("leave out the \"=\": with it, spreadsheets put the result in place of the calculation");
    }
    return Cell(column).empty() ? 0 : Work(Cell(column));
  }

  double Work(std::string_view text) {
    if (auto plain = TableRows::PlainReal(text)) return *plain;
    return Calculate(text, [this](std::string_view name) { return Named(name); });
  }

  /// Below 0 where none has this name.
  int32_t ColumnNamed(std::string_view name) {
    const int32_t column = _rows.File.ColumnOf(name);
    if (column >= 0) _rows.Named.emplace(name);
    return column;
  }

  double Named(std::string_view name) {
    // The destructor counts down on exceptions too, so a failed cell doesn't leave the depth
    // raised for the next one.
    struct Depth {
      int& value;
      ~Depth() { --value; }
    } depth{++_depth};
    // Loops show by their depth: if A is calculated from B and B from A, the 51st name is refused.
    // A chain without a loop may therefore be 50 names deep at most.
    if (_depth > deepest) throw DataError(std::string(name) + " leads back to itself");

    // Columns are asked before tunings, so a column hides a tuning of the same name.
    int32_t column = ColumnNamed(name);
    if (column >= 0 && IsNumber(size_t(column))) return NumberOf(size_t(column));
    if (column >= 0) throw DataError(std::string(name) + " is a text, not a number");
    if (const std::string* tuning = _tunings.Find(name)) return WorkTuning(name, *tuning);
    if (std::ranges::count(_rows.Table.FieldNames, name)) {
      throw DataError("the column " + std::string(name) + " is left out of this file");
    }
    throw DataError("nothing is called " + std::string(name));
  }

  double WorkTuning(std::string_view name, std::string_view text) {
    try {
      return Work(text);
    } catch (const DataError& error) {
      std::string what = error.what();
      // The innermost tuning signs the message and outer ones leave it alone: if A uses B and B is
      // faulty, B is named.
      if (!what.ends_with(" of Tunings.csv)")) what += " (in " + std::string(name) + " of Tunings.csv)";
      throw DataError(what);
    }
  }

  std::string TextOf(size_t column) {
    std::string text;
    std::string_view rest = Cell(column);
    for (size_t at; (at = rest.find('{')) != rest.npos;) {
      // A brace opens a place if a letter follows, so {0} goes through unchanged. With Damage at
      // 12, "{Damage} to {0}" becomes "12 to {0}".
      bool isName = at + 1 < rest.size() && std::isalpha(static_cast<unsigned char>(rest[at + 1]));
      size_t end = rest.find('}', at);
      if (isName && end == rest.npos) throw DataError("a { without its }");
      text += rest.substr(0, isName ? at : at + 1);
      if (isName) text += PlaceText(rest.substr(at + 1, end - at - 1));
      rest.remove_prefix(isName ? end + 1 : at + 1);
    }
    return text.append(rest);
  }

  std::string PlaceText(std::string_view place) {
    int32_t column = ColumnNamed(place);
    if (column >= 0 && !IsNumber(size_t(column))) return Cell(size_t(column));
    if (auto color = column < 0 ? Palette::Find(place) : std::nullopt) return color->ToText();
    // Without a colon the form is {0}; what follows a colon is carried over, so Damage:F1 makes
    // {0:F1}.
    size_t colon = std::min(place.find(':'), place.size());
    double value = Work(place.substr(0, colon));
    std::string form = "{0" + std::string(place.substr(colon)) + "}";
    // Whole values are formatted as integers; below 1e15 a double still holds each of them
    // exactly.
    return value == std::floor(value) && std::abs(value) < 1e15 ? Format(form, int64_t(value)) : Format(form, value);
  }

  template <class Action>
  void Try(size_t column, Action action) {
    try {
      action();
    } catch (const std::runtime_error& error) {
      // The values of the other ranges tell which row is meant: with Level at 3 and Grade at 2,
      // the message ends in "(at Level 3, Grade 2)". The substr below drops the leading comma.
      std::string where;
      for (const Range& range : _ranges) {
        if (range.column != column) where += ", " + _rows.File.Columns[range.column] + " " + PrintNumber(range.value);
      }
      _problems.Add(_rows.File, _line, column, error.what() + (where.empty() ? "" : " (at" + where.substr(1) + ")"));
    }
  }

  TableRows& _rows;
  const Csv::Row& _line;
  const Tunings& _tunings;
  Problems& _problems;
  std::vector<const TableRows::Field*> _byColumn;  // null where a column is a remark or unknown
  std::vector<Range> _ranges;
  int _depth = 0;
};

void CheckColumns(const TableRows& rows, Problems& problems) {
  const Csv& file = rows.File;
  for (size_t i = 0; i < file.Columns.size(); ++i) {
    const std::string& name = file.Columns[i];
    if (name.starts_with('#')) continue;
    if (!std::ranges::count(rows.Fields, name, &TableRows::Field::Name)) {
      problems.Add(file.File, 1, rows.Table.Name + " has no column \"" + name + "\"");
    } else if (file.ColumnOf(name) != int32_t(i)) {
      problems.Add(file.File, 1, "the column " + name + " is there twice");
    }
  }
}

/// Fields without a column that follow from a rule.
void FillRest(TableRows& rows, Problems& problems) {
  for (const TableRows::Field& field : rows.Fields) {
    if (field.Column >= 0) continue;
    bool isId = field.Type->GetKind() == Kind::Int32 && (field.Name.size() == 2 || field.Name.size() == 3) &&
                (field.Name.ends_with("id") || field.Name.ends_with("Id"));
    bool isKey = field.Name == rows.Table.KeyField;
    // Ids are numbered 1, 2, 3 in the order of the rows. A key that other tables refer to is
    // excepted, since such a number would shift when a row is inserted above.
    if (isId && !(isKey && IsReferredTo(rows.Table))) {
      int32_t number = 0;
      for (auto& row : rows.Rows) *static_cast<int32_t*>(TableRows::ValueOf(row, field)) = ++number;
    } else if (isKey) {
      problems.Add(rows.File.File, 1, "the key is missing: a column " + field.Name);
    }
  }

  for (const MasterTable::ValueForms& forms : rows.Table.Forms) {
    const TableRows::Field& text = rows.FieldOf(forms.Text);
    for (const std::string& name : forms.Numbers) {
      const TableRows::Field& field = rows.FieldOf(name);
      for (auto& row : rows.Rows) {
        if (field.Column >= 0 && !row.Source->Cells[size_t(field.Column)].empty()) continue;
        // A text that isn't a plain number gives 0. For whole fields the number is rounded and
        // held within 32 bits before the cast, so "2.5" gives 3.
        double number = TableRows::PlainReal(TableRows::TextOf(row, text)).value_or(0);
        void* value = TableRows::ValueOf(row, field);
        if (field.Type->GetKind() == Kind::Float) {
          *static_cast<float*>(value) = float(number);
        } else {
          *static_cast<int32_t*>(value) = int32_t(std::clamp(std::round(number), -0x1p31, 0x1p31 - 1));
        }
      }
    }
  }
}
}  // namespace

// Fields is built from the member File, as the parameter has been moved from by then; File has to
// be declared before Fields for this. FillRest comes last because it numbers and completes
// finished rows.
TableRows::TableRows(const MasterTable& table, Csv file, const Tunings& tunings, Problems& problems)
    : Table(table), File(std::move(file)), Fields(FindFields(table, File)) {
  CheckColumns(*this, problems);
  for (const Csv::Row& line : File.Rows) {
    if (!IsRemark(line.Cells[0])) LineReader(*this, line, tunings, problems).Read();
  }
  FillRest(*this, problems);
}

// The name must be one of the table's fields, though the file needn't have a column for it.
const TableRows::Field& TableRows::FieldOf(std::string_view name) const {
  return *std::ranges::find(Fields, name, &Field::Name);
}

// Gives values one comparable form: a number cell left empty reads "0" here, not an empty text.
std::string TableRows::TextOf(const Row& row, const Field& field) {
  const void* value = ValueOf(row, field);
  switch (field.Type->GetKind()) {
    case Kind::Text: return *static_cast<const std::string*>(value);
    case Kind::Float: return PrintNumber(*static_cast<const float*>(value));
    case Kind::Int64: return std::to_string(*static_cast<const int64_t*>(value));
    default: return std::to_string(*static_cast<const int32_t*>(value));
  }
}

std::optional<double> TableRows::PlainReal(std::string_view text) {
  auto number = PlainNumber<double>(text);
  // from_chars takes "inf" and "nan" for numbers as well; both are turned away here.
  return number && std::isfinite(*number) ? number : std::nullopt;
}

void TableRows::Report(Problems& problems, const Row& row, const Field& field, const std::string& what) const {
  // A field without a column has no cell to point at, so its name goes in front of the message.
  if (field.Column >= 0) return problems.Add(File, *row.Source, size_t(field.Column), what);
  problems.Add(File.File, row.Source->Line, field.Name + ": " + what);
}
