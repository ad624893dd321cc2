/*
 * Keeps the listed gaps in one map, keyed by kind and full name with a space between, and
 * remembers which of them a check has asked for. The constructor fills the map and reports faulty
 * lines. Find marks what it meets, so ReportClosed tells the truth only after the checks have done
 * their asking.
 */
#include "tools/content/Gaps.h"

#include <algorithm>
#include <sstream>

#include "engine/data/Csv.h"
#include "tools/content/Problems.h"

Gaps::Gaps(const Csv& file, Problems& problems) : _file(file.File) {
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
    // With "MissileMaster.SpeedAccel LimitSpeedMax" the first name sets the owner to
    // "MissileMaster.", and the second becomes "MissileMaster.LimitSpeedMax".
    for (std::string name; words >> name;) {
      if (size_t point = name.find('.'); point != name.npos) {
        owner = name.substr(0, point + 1);
      } else {
        name = owner + name;
      }
      const std::string& reason = row.Cells[size_t(why)];
      // The first line keeps its reason; a later one with the same key is only reported.
      if (!_entries.try_emplace(row.Cells[size_t(what)] + " " + name, reason, row.Line).second)
        problems.Add(file, row, size_t(names), name + " stands in another line too");
    }
  }
}

const std::string* Gaps::Find(const std::string& what, const std::string& name) {
  auto found = _entries.find(what + " " + name);
  if (found == _entries.end()) return nullptr;
  found->second.IsOpen = true;
  return &found->second.Why;
}

std::vector<std::string> Gaps::NamesOf(const std::string& what) const {
  std::vector<std::string> names;
  for (auto& [name, _] : _entries) {
    // The space keeps a kind from matching a longer one that begins like it. Listing marks nothing
    // as open.
    if (name.starts_with(what + " ")) names.push_back(name.substr(what.size() + 1));
  }
  return names;
}

void Gaps::ReportClosed(std::initializer_list<std::string_view> whats, Problems& problems) const {
  for (auto& [name, entry] : _entries) {
    const std::string_view what = std::string_view(name).substr(0, name.find(' '));
    if (!entry.IsOpen && std::ranges::count(whats, what))
      problems.Add(_file, entry.Line, name + " is no gap any more: take it out");
  }
}
