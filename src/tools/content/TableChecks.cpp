#include "tools/content/TableChecks.h"

#include <algorithm>
#include <set>

#include "engine/core/Color.h"
#include "engine/core/DateTime.h"
#include "master/ProjectUtil.h"
#include "tools/content/ContentNames.h"
#include "tools/content/Problems.h"

namespace {
using ReferenceKind = MasterReference::Kind;

/// The places that code fills, {0} and {1:N0}, and the marks << >> of descriptions. Languages may write the same number
/// in their own form. Throws where a brace is left over.
std::multiset<std::string> PlacesOf(std::string_view text) {
  std::multiset<std::string> places;
  for (size_t at = 0; (at = text.find_first_of("{}<", at)) != text.npos; ++at) {
    bool isMark = text.substr(at).starts_with("<<");
    if (text[at] == '<' && !isMark) continue;
    if (text.substr(at).starts_with("{{") || text.substr(at).starts_with("}}")) {
      ++at;
      continue;
    }
    size_t end = text[at] == '}' ? text.npos : text.find(isMark ? ">>" : "}", at);
    if (end == text.npos) throw DataError("a brace or mark is left over");
    std::string_view place = text.substr(at, end - at);
    places.emplace(isMark ? place : place.substr(0, place.find(':')));
    at = end;
  }
  return places;
}

bool IsMeant(const TableRows& table, const TableRows::Row& row, const RowFilter& where) {
  if (where.Field.empty()) return true;
  bool isListed = std::ranges::count(where.Values, TableRows::TextOf(row, table.FieldOf(where.Field))) > 0;
  return isListed != where.IsInverse;
}

std::string FaultOfMember(const EnumMembers& members, const std::string& name, bool isNumber) {
  bool isKnown = isNumber ? bool(members.NameOf(std::stoi(name))) : bool(members.Find(name));
  return isKnown ? "" : members.EnumName() + " has no member " + name;
}

std::string Listed(const std::vector<std::string>& names) {
  std::string text;
  for (const std::string& name : names) text += (text.empty() ? "" : ", ") + name;
  return text;
}
}  // namespace

void TableChecks::Run() {
  for (auto& [_, table] : _tables) {
    CheckKeys(*table);
    for (auto& reference : table->Table.References) CheckReference(*table, reference);
    for (auto& languages : table->Table.Languages) CheckLanguages(*table, languages);
    for (auto& needs : table->Table.Needs) CheckNeeds(*table, needs);
    for (auto& series : table->Table.Series) CheckSeries(*table, series);
  }
}

void TableChecks::CheckKeys(const TableRows& table) {
  const TableRows::Field& key = table.FieldOf(table.Table.KeyField);
  std::map<std::string, int32_t> lines;
  for (const TableRows::Row& row : table.Rows) {
    std::string name = TableRows::TextOf(row, key);
    if (name.empty() || (key.Column >= 0 && row.Source->Cells[size_t(key.Column)].empty())) {
      table.Report(_problems, row, key, "the key is missing");
      continue;
    }
    auto [known, isNew] = lines.emplace(name, row.Source->Line);
    if (!isNew) table.Report(_problems, row, key, name + " stands in line " + std::to_string(known->second) + " too");
  }
}

void TableChecks::CheckReference(const TableRows& table, const MasterReference& reference) {
  const TableRows::Field& field = table.FieldOf(reference.Field);
  bool isNumber = field.Type->GetKind() != FieldType::Kind::Text;

  for (const TableRows::Row& row : table.Rows) {
    if (!IsMeant(table, row, reference.Where)) continue;
    std::string name = TableRows::TextOf(row, field);
    if (name.empty() && reference.What != ReferenceKind::Filled) continue;
    if (reference.What == ReferenceKind::Row && isNumber && (name == "0" || name.starts_with('-'))) continue;
    auto parts = reference.IsList ? ProjectUtil::GetStringToSplitValue(name, '/') : List<std::string>{name};
    for (const std::string& part : parts) {
      std::string fault = FaultOf(reference, part, isNumber);
      if (!fault.empty()) table.Report(_problems, row, field, fault);
    }
  }
}

std::string TableChecks::FaultOf(const MasterReference& reference, const std::string& name, bool isNumber) {
  if (std::ranges::count(reference.Words, name)) return "";
  std::string target = reference.Target;
  if (size_t star = target.find('*'); star != target.npos) target.replace(star, 1, name);
  auto ask = [&](const char* kind, const char* noun) {
    return _names.Exists(kind, target) ? "" : std::string("there is no ") + noun + " " + target;
  };

  switch (reference.What) {
    case ReferenceKind::Row: {
      int32_t block = reference.Block;
      if (block && FaultOfRow(target, std::to_string(std::stoi(name) / block * block + 1)).empty()) return "";
      return FaultOfRow(target, name);
    }
    case ReferenceKind::Text: {
      auto texts = ValuesOf("LocalizeMaster");
      return !texts || texts->contains(target) ? "" : "LocalizeMaster has no text " + target;
    }
    case ReferenceKind::Member: {
      for (const std::string& prefix : reference.Prefixes) {
        if (name.starts_with(prefix)) return FaultOfRow(target, name.substr(prefix.size()));
      }
      return FaultOfMember(*reference.Members, name, isNumber);
    }
    case ReferenceKind::Word: return name + " is none of " + Listed(reference.Words);
    case ReferenceKind::Color:
      if (reference.Members && !name.contains('#')) return FaultOfMember(*reference.Members, name, false);
      return Color::Parse(name) ? "" : name + " is no colour";
    case ReferenceKind::Date:
      return DateTime::Parse(name, "yyyy/MM/dd HH:mm:ss") ? "" : name + " is no date like 2027/01/31 23:59:59";
    case ReferenceKind::Number: return TableRows::PlainReal(name) ? "" : name + " is no number";
    case ReferenceKind::Filled: return name.empty() ? "it can't be left empty" : "";
    case ReferenceKind::Picture: return ask("Picture", "picture");
    case ReferenceKind::Prefab: return ask("Prefab", "prefab");
    case ReferenceKind::Scene: return ask("Scene", "scene");
    case ReferenceKind::Sprite: return ask("Sprite", "sprite");
    case ReferenceKind::Sound: return ask("Sound", "sound");
    case ReferenceKind::Tree: return ask("Tree", "behaviour tree");
  }
  return "";
}

std::string TableChecks::FaultOfRow(const std::string& target, const std::string& name) {
  auto values = ValuesOf(target);
  return !values || values->contains(name) ? "" : "there is no " + name + " in " + target;
}

const std::unordered_set<std::string>* TableChecks::ValuesOf(const std::string& target) {
  auto known = _values.find(target);
  if (known != _values.end()) return &known->second;
  size_t point = std::min(target.find('.'), target.size());
  auto table = _tables.find(target.substr(0, point));
  if (table == _tables.end()) return nullptr;

  const TableRows& rows = *table->second;
  const TableRows::Field& field = rows.FieldOf(point < target.size() ? target.substr(point + 1) : rows.Table.KeyField);
  std::unordered_set<std::string>& values = _values[target];
  for (const TableRows::Row& row : rows.Rows) values.insert(TableRows::TextOf(row, field));
  return &values;
}

void TableChecks::CheckLanguages(const TableRows& table, const std::vector<std::string>& languages) {
  for (const TableRows::Row& row : table.Rows) {
    const std::string* first = nullptr;
    const std::string* firstLanguage = nullptr;
    for (const std::string& language : languages) {
      auto& text = *static_cast<const std::string*>(TableRows::ValueOf(row, table.FieldOf(language)));
      if (!first && !text.empty()) first = &text, firstLanguage = &language;
    }
    if (!first) continue;  // a row without any text means none
    for (const std::string& language : languages) {
      const TableRows::Field& field = table.FieldOf(language);
      auto& text = *static_cast<const std::string*>(TableRows::ValueOf(row, field));
      try {
        if (text.empty()) {
          table.Report(_problems, row, field, "the translation is missing");
        } else if (PlacesOf(text) != PlacesOf(*first)) {
          table.Report(_problems, row, field, "the places to fill differ from those of " + *firstLanguage);
        }
      } catch (const DataError& error) {
        table.Report(_problems, row, field, error.what());
      }
    }
  }
}

void TableChecks::CheckNeeds(const TableRows& table, const MasterTable::RowNeeds& needs) {
  bool isKey = needs.Field == table.Table.KeyField;
  auto values = ValuesOf(isKey ? table.Table.Name : table.Table.Name + "." + needs.Field);
  std::vector<std::string> missing = needs.Values;
  std::erase_if(missing, [&](const std::string& value) { return values->contains(value); });
  if (!missing.empty()) {
    _problems.Add(table.File.File, 0,
                  "the game asks for rows that are missing, by " + needs.Field + ": " + Listed(missing));
  }
}

void TableChecks::CheckSeries(const TableRows& table, const MasterTable::RowSeries& series) {
  const TableRows::Field& field = table.FieldOf(series.Field);
  std::map<std::vector<std::string>, std::map<int32_t, const TableRows::Row*>> groups;
  for (const TableRows::Row& row : table.Rows) {
    if (!IsMeant(table, row, series.Where)) continue;
    int32_t number = *static_cast<const int32_t*>(TableRows::ValueOf(row, field));
    std::vector<std::string> group;
    for (const std::string& name : series.Groups) group.push_back(TableRows::TextOf(row, table.FieldOf(name)));
    if (series.Block) group.push_back(std::to_string(number / series.Block));
    groups[group].emplace(number, &row);
  }
  for (auto& [_, rows] : groups) {
    int32_t first = rows.begin()->first;
    int32_t expected = series.Block ? first - first % series.Block : series.First;
    for (auto& [number, row] : rows) {
      if (number != expected) {
        table.Report(_problems, *row, field, "a gap: " + std::to_string(expected) + " is missing before it");
      }
      expected = number + 1;
    }
    if (series.Count.empty()) continue;
    const TableRows::Row& last = *rows.rbegin()->second;
    const TableRows::Field& countField = table.FieldOf(series.Count);
    auto count = size_t(*static_cast<const int32_t*>(TableRows::ValueOf(last, countField)));
    if (count != 0 && count != rows.size()) {
      table.Report(_problems, last, countField, "there are " + std::to_string(rows.size()) + " rows of it");
    }
  }
}
