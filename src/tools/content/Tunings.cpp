/*
 * Reads the names and values of a table into a map for later lookup; the values stay text, and a
 * row that breaks a rule is reported and left out while the others still count.
 */
#include "tools/content/Tunings.h"

#include <algorithm>

#include "master/Tables.h"
#include "tools/content/Problems.h"

Tunings::Tunings(const Csv& file, Problems& problems) {
  int32_t name = file.ColumnOf("Name"), value = file.ColumnOf("Value");
  if (name < 0 || value < 0) {
    problems.Add(file.File, 1, "the columns Name and Value are needed");
    // No row is read then, so Find returns null for every name.
    return;
  }
  for (const Csv::Row& row : file.Rows) {
    const std::string& key = row.Cells[size_t(name)];
    bool isName = !key.empty() && std::isalpha(static_cast<unsigned char>(key[0])) &&
                  std::ranges::all_of(key, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
    // Calculations use columns and these names alike, so a name must not be a column of any table.
    auto table = std::ranges::find_if(Tables::All(), [&](auto& t) { return std::ranges::count(t.FieldNames, key); });
    if (!isName) {
      problems.Add(file, row, size_t(name), "a name has letters, digits and _ only: \"" + key + "\"");
    } else if (table != Tables::All().end()) {
      // The first one stays: after "A, 1" and "A, 2", Find("A") gives "1".
      problems.Add(file, row, size_t(name), table->Name + " has a column " + key + ": take another name");
    } else if (!_values.emplace(key, row.Cells[size_t(value)]).second) {
      problems.Add(file, row, size_t(name), key + " is given twice");
    }
  }
}

const std::string* Tunings::Find(std::string_view name) const {
  auto found = _values.find(name);
  return found == _values.end() ? nullptr : &found->second;
}
