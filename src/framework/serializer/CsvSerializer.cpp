/*
 * Reads comma-separated text into typed values and records, and turns records into lines. Reading
 * cuts the text into lines and those into cells, settles each value's type from the cell's text
 * alone, and only then fits it to the field that bears the column's name. Writing sends the header
 * and the values through the same field visitor, so both keep the same order and leave out the
 * same names.
 */
#include "framework/serializer/CsvSerializer.h"

#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "engine/core/Utf16.h"
#include "engine/data/DataError.h"

namespace {
// Two different break characters in a row, as in "\r\n", count as one break, while "\n\n" leaves
// an empty line between. Text that ends with a break yields a last empty line, which `Read` passes
// over. Quotes don't protect a break.
std::vector<std::string_view> Lines(std::string_view text) {
  std::vector<std::string_view> lines;
  while (true) {
    size_t end = text.find_first_of("\r\n");
    lines.push_back(text.substr(0, end));
    if (end == std::string_view::npos) return lines;
    bool isPair =
        end + 1 < text.size() && text[end] != text[end + 1] && (text[end + 1] == '\r' || text[end + 1] == '\n');
    text.remove_prefix(end + (isPair ? 2 : 1));
  }
}

/// Cuts at each comma that has an even number of quotes behind it.
std::vector<std::string_view> Cells(std::string_view line) {
  std::vector<std::string_view> cells;
  // In `1,"a,b",2` the commas have 2, 1 and 0 quotes behind them, so the middle one stays within
  // its cell.
  size_t quotesBehind = size_t(std::ranges::count(line, '"')), start = 0;
  for (size_t i = 0; i < line.size(); ++i) {
    if (line[i] == '"') --quotesBehind;
    if (line[i] != ',' || quotesBehind % 2) continue;
    cells.push_back(line.substr(start, i - start));
    start = i + 1;
  }
  cells.push_back(line.substr(start));
  return cells;
}

// Quotes go before blanks, so `" 5 "` becomes the number 5: being quoted doesn't keep a cell a
// text.
CsvSerializer::Value ToValue(std::string_view cell) {
  while (cell.starts_with('"')) cell.remove_prefix(1);
  while (cell.ends_with('"')) cell.remove_suffix(1);
  std::string text(cell);
  std::erase(text, '\\');
  text = Utf16::Trim(text);
  if (auto whole = ParseInt32(text)) return *whole;
  if (auto real = ParseFloat(text)) return *real;
  return text;
}

std::string ToText(const void* value, const FieldType& type) {
  using Kind = FieldType::Kind;
  switch (type.GetKind()) {
    case Kind::Bool: return *static_cast<const bool*>(value) ? "True" : "False";
    case Kind::Int32: return std::to_string(*static_cast<const int32_t*>(value));
    case Kind::UInt32: return std::to_string(*static_cast<const uint32_t*>(value));
    case Kind::Int64: return std::to_string(*static_cast<const int64_t*>(value));
    case Kind::UInt64: return std::to_string(*static_cast<const uint64_t*>(value));
    case Kind::Float: return PrintNumber(*static_cast<const float*>(value));
    case Kind::Double: return PrintNumber(*static_cast<const double*>(value));
    case Kind::Text: return *static_cast<const std::string*>(value);
    case Kind::Parsed: return static_cast<const ParsedType&>(type).Print(value);
    case Kind::Enum: {
      int32_t member = *static_cast<const int32_t*>(value);
      const std::string* name = static_cast<const EnumType&>(type).Members.NameOf(member);
      // A value without a named member is written as its number.
      return name ? *name : std::to_string(member);
    }
    default: throw DataError("a field of this kind has no place in a line of text");
  }
}

struct Columns : FieldVisitor {
  std::string_view separator;
  const CsvSerializer::Names* excluded;
  bool wantsNames;
  std::string line;
  bool isFirst = true;

  void Visit(const char* name, void* value, const FieldType& type) override {
    if (std::ranges::count(*excluded, name)) return;
    // A flag, since `line` can't tell: after an empty text as first field it is still empty, yet
    // the separator is due. Excluded fields return earlier and leave the flag alone.
    if (!std::exchange(isFirst, false)) line += separator;
    line += wantsNames ? name : ToText(value, type);
  }
};

std::string Line(std::string_view separator, Object& record, const CsvSerializer::Names& excluded, bool wantsNames) {
  Columns columns;
  columns.separator = separator;
  columns.excluded = &excluded;
  columns.wantsNames = wantsNames;
  record.VisitFields(columns);
  return columns.line;
}

// False where the value doesn't fit. A cell such as `5` arrives as a whole number even for a real
// field, hence the way through text; a text field refuses it. A real number goes only into `Float`
// and `Double`.
bool Assign(const FieldPlace& field, const CsvSerializer::Value& value) {
  using Kind = FieldType::Kind;
  Kind kind = field.Type->GetKind();
  if (auto* whole = std::get_if<int32_t>(&value)) {
    return kind != Kind::Text && SetFromText(field.Value, *field.Type, std::to_string(*whole));
  }
  if (auto* real = std::get_if<float>(&value)) {
    if (kind == Kind::Float) *static_cast<float*>(field.Value) = *real;
    if (kind == Kind::Double) *static_cast<double*>(field.Value) = *real;
    return kind == Kind::Float || kind == Kind::Double;
  }
  return SetFromText(field.Value, *field.Type, std::get<std::string>(value));
}
}  // namespace

List<Map<std::string, CsvSerializer::Value>> CsvSerializer::Read(std::string_view text) {
  List<Map<std::string, Value>> rows;
  auto lines = Lines(text);
  if (lines.size() < 2) return rows;
  auto names = Cells(lines[0]);
  for (size_t i = 1; i < lines.size(); ++i) {
    auto cells = Cells(lines[i]);
    if (cells[0].empty()) continue;
    Map<std::string, Value> row;
    // Surplus cells are dropped; a column that the line is too short for is missing from the row,
    // so `Fill` leaves its field as it was.
    for (size_t j = 0; j < std::min(names.size(), cells.size()); ++j) {
      row.Set(std::string(Utf16::Trim(names[j])), ToValue(cells[j]));
    }
    rows.Add(row);
  }
  return rows;
}

void CsvSerializer::Fill(Object& record, const Map<std::string, Value>& row, const Names& excluded) {
  for (auto& [name, value] : row) {
    if (std::ranges::count(excluded, name)) continue;
    FieldPlace field = FindField(record, name);
    // A column without a field of that name is ignored.
    if (field.Value && !Assign(field, value)) throw DataError("the column " + name + " holds a value that doesn't fit");
  }
}

std::string CsvSerializer::ToCsvFields(std::string_view separator, Object& record, const Names& excluded) {
  return Line(separator, record, excluded, false);
}

std::string CsvSerializer::ToCsvNames(std::string_view separator, Object& record, const Names& excluded) {
  return Line(separator, record, excluded, true);
}
