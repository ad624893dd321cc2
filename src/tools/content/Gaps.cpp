#include "tools/content/Gaps.h"

#include <algorithm>
#include <sstream>

#include "engine/data/Csv.h"
#include "tools/content/Problems.h"

Gaps::Gaps(const Csv& file, Problems& problems) {
  const int32_t what = file.ColumnOf("What"), names = file.ColumnOf("Names"), why = file.ColumnOf("Why");
  if (what < 0 || names < 0 || why < 0) {
    problems.Add(file.File, 1, "the columns What, Names and Why are needed");
    return;
  }
  for (const Csv::Row& row : file.Rows) {
    if (row.Cells[0].starts_with("# ")) continue;
    if (row.Cells[size_t(why)].empty()) problems.Add(file, row, size_t(why), "the reason is missing");
    std::istringstream words(row.Cells[size_t(names)]);
    std::string owner;
    for (std::string name; words >> name;) {
      if (size_t point = name.find('.'); point != name.npos) {
        owner = name.substr(0, point + 1);
      } else {
        name = owner + name;
      }
      _entries[row.Cells[size_t(what)] + " " + name].Place = file.PlaceOf(row, size_t(names));
    }
  }
}

bool Gaps::Has(const std::string& what, const std::string& name) {
  const std::string key = what + " " + name;
  auto found = _entries.find(key);
  for (size_t length = key.size(); found == _entries.end() && length > what.size(); --length) {
    found = _entries.find(key.substr(0, length) + "*");
  }
  if (found == _entries.end()) return false;
  found->second.IsOpen = true;
  return true;
}

std::string Gaps::Closed(std::initializer_list<std::string_view> whats) const {
  std::string text;
  for (auto& [name, entry] : _entries) {
    const std::string_view what = std::string_view(name).substr(0, name.find(' '));
    if (!entry.IsOpen && std::ranges::count(whats, what))
      text += entry.Place + ": " + name + " is in use by now: take it out\n";
  }
  return text;
}
