/*
 * Holds the rows of the tables against the rules that each table brings along, and reports what
 * breaks them. Run first checks every table by itself and against the others; on the way HasRow
 * and CheckNeeds gather in _named what is asked for. Only then come the checks that need the words
 * of the code, since CheckNamed looks for rows that nothing has named. RowsBy and NamedBy keep
 * what they have once gathered, so the rows mustn't change during a run. Functions that look for a
 * fault return an empty text where there is none.
 */
#include "tools/content/TableChecks.h"

#include <algorithm>
#include <set>

#include "engine/core/Color.h"
#include "engine/core/DateTime.h"
#include "engine/core/Numbers.h"
#include "master/ProjectUtil.h"
#include "master/define/ConstExtension.h"
#include "master/define/ItemEnums.h"
#include "tools/content/ContentNames.h"
#include "tools/content/Gaps.h"
#include "tools/content/Mentions.h"
#include "tools/content/NamedMembers.h"
#include "tools/content/Problems.h"

namespace {
using ReferenceKind = MasterReference::Kind;

/// The places that code fills, {0} and {1:N0}, and the marks << >> of descriptions. Languages may write the same number
/// in their own form. Throws where a brace is left over.
std::multiset<std::string> PlacesOf(std::string_view text) {
  // A multiset, because a place that stands twice in one language has to stand twice in the
  // others; their order is free.
  std::multiset<std::string> places;
  for (size_t at = 0; (at = text.find_first_of("{}<", at)) != text.npos; ++at) {
    bool isMark = text.substr(at).starts_with("<<");
    if (text[at] == '<' && !isMark) continue;
    // Doubled braces stand for a plain brace in the text. Both characters are stepped over, or the
    // second would be taken for a brace of its own.
    if (text.substr(at).starts_with("{{") || text.substr(at).starts_with("}}")) {
      ++at;
      continue;
    }
    // A closing brace met here has no opening one, so it is treated like an opening one without
    // its end.
    size_t end = text[at] == '}' ? text.npos : text.find(isMark ? ">>" : "}", at);
    if (end == text.npos) throw DataError("a brace or mark is left over");
    std::string_view place = text.substr(at, end - at);
    // "{1:N0}" is kept as "{1", so the format may differ between languages. A mark is kept with
    // all that stands in it, and a place inside a mark isn't counted again.
    places.emplace(isMark ? place : place.substr(0, place.find(':')));
    at = end;
  }
  return places;
}

/// "{0}은": whether 은 or 는 is right depends on the last sound of what fills the place. The short forms, 는, fit
/// behind percents.
bool HasGuessedParticle(std::string_view text) {
  for (std::string_view particle : {"}은", "}이", "}을", "}과", "}으로"}) {
    for (size_t at = 0; (at = text.find(particle, at)) != text.npos;) {
      at += particle.size();
      // In UTF-8 the bytes of Korean letters are 0x80 or more. If one follows, as in "{0}이상", the
      // syllable begins a longer word and is no particle. The cast is needed because char may be
      // signed.
      const bool isWordOver = at == text.size() || uint8_t(text[at]) < 0x80;
      if (isWordOver) return true;
    }
  }
  return false;
}

std::string FaultOfMember(const EnumMembers& members, const std::string& name, bool isNumber) {
  bool isKnown = isNumber ? bool(members.NameOf(std::stoi(name))) : bool(members.Find(name));
  return isKnown ? "" : members.EnumName() + " has no member " + name;
}

std::string NothingReads(const std::string& value, const TableRows& table, const TableRows::Row& row,
                         const std::string& kind) {
  const std::string what = "nothing reads " + value + " here";
  // The kind is the field that the rule depends on. Its value is added to the message, since the
  // mistake may as well be in the kind as in the value.
  if (kind.empty()) return what;
  const std::string is = TableRows::TextOf(row, table.FieldOf(kind));
  return what + (is.empty() || is == "0" ? ", without " + kind : ": " + kind + " is " + is);
}

/// "RewardMax2" for "RewardMin2", "End" for "Start"; none for a field that is no least.
std::vector<std::string> MostsOf(std::string least) {
  // "CheckStart" stands between the two others, so "Start" is compared with both and "CheckStart"
  // with "End" alone.
  if (least == "Start") return {"CheckStart", "End"};
  if (least == "CheckStart") return {"End"};
  if (least == "start") return {"end"};
  for (auto [min, max] : {std::pair{"Min", "Max"}, {"min", "max"}}) {
    // The parameter is a copy and may be changed in place. The result is only a guess at a name;
    // CheckRanges drops it if the table has no such field.
    if (size_t at = least.find(min); at != least.npos) return {least.replace(at, 3, max)};
  }
  return {};
}

std::string Listed(const std::vector<std::string>& names) {
  std::string text;
  for (const std::string& name : names) text += (text.empty() ? "" : ", ") + name;
  return text;
}

/// The next number to take in place of one that is taken: for a full hundred or ten another one that is free as a
/// whole.
std::string FreeKey(const TableRows& table, const TableRows::Field& key, const TableRows::Row& taken) {
  if (key.Type->GetKind() != FieldType::Kind::Int32) return "";
  auto numberOf = [&key](const TableRows::Row& row) {
    return *static_cast<const int32_t*>(TableRows::ValueOf(row, key));
  };
  std::set<int32_t> numbers;
  for (const TableRows::Row& row : table.Rows) numbers.insert(numberOf(row));
  int32_t free = numberOf(taken);
  // The zeros at the end of the taken number tell how much room it needs: 1200 asks for a hundred,
  // 1210 for ten, 1213 for one. With 1210 and 1225 in use, 1210 moves on past 1220, whose ten
  // holds 1225, and ends at 1230.
  const int32_t step = free % 100 == 0 ? 100 : free % 10 == 0 ? 10 : 1;
  auto isFree = [&] {
    // The first number in use that isn't below the candidate decides: the block is free if that
    // number lies behind its end or there is none.
    auto next = numbers.lower_bound(free);
    return next == numbers.end() || *next >= free + step;
  };
  while (!isFree()) free += step;
  return "; " + std::to_string(free) + " is free";
}
}  // namespace

void TableChecks::Run() {
  for (auto& [_, table] : _tables) {
    CheckKeys(*table);
    for (auto& field : table->Table.UndividedFields) CheckUndivided(*table, table->FieldOf(field));
    for (auto& reference : table->Table.References) CheckReference(*table, reference);
    CheckMeanings(*table);
    CheckRanges(*table);
    for (auto& languages : table->Table.Languages) CheckLanguages(*table, languages);
    for (auto& needs : table->Table.Needs) CheckNeeds(*table, needs);
    for (auto& series : table->Table.Series) CheckSeries(*table, series);
    for (auto& thing : table->Table.Things) CheckThing(*table, thing);
    for (auto& offer : table->Table.Offers) CheckOffer(*table, offer);
    if (std::ranges::any_of(table->Table.References, &MasterReference::IsOnward)) {
      for (const TableRows::Row& row : table->Rows) HasEnd(*table, row);
    }
  }
  if (auto stages = _tables.find("StageBattleMaster"); stages != _tables.end()) CheckBosses(*stages->second);
  if (auto missiles = _tables.find("MissileMaster"); missiles != _tables.end()) CheckHitsAsOne(*missiles->second);
  // Without the words of the code nothing can be said about what is read, named or coded, so the
  // checks below are left out as a whole.
  if (!_mentions) return;
  // A second loop, because a row of one table may be named by any other: the first has to be
  // through with all tables before CheckNamed asks.
  for (auto& [_, table] : _tables) {
    if (!table->Table.Names.Fields.empty()) CheckNamed(*table, table->Table.Names);
    CheckColumns(*table);
    for (auto& field : table->Table.KeptFields) CheckKept(*table, field);
  }
  CheckKinds();
  CheckValueGaps();
  for (auto& row : _mentions->Rows()) {
    if (!HasRow(row.Table, row.Key)) _problems.Add(row.File, row.Line, row.Table + " has no row " + row.Key);
  }
}

bool TableChecks::IsMeant(const TableRows& table, const TableRows::Row& row, const RowFilter& where,
                          const std::string& field) {
  // The parts of a filter are joined by "and": each filter in Also has to hold, the way mustn't
  // name the row, and then either the rest or the listed values decide.
  if (!std::ranges::all_of(where.Also, [&](auto& other) { return IsMeant(table, row, other); })) return false;
  // The way works as an exception: rows whose NamedField it reaches are not meant.
  if (!where.Way.empty() && NamedBy(where.Way).contains(TableRows::TextOf(row, table.FieldOf(where.NamedField))))
    return false;
  if (where.IsRest) {
    // The rest is what no other reference to the same field covers. Other rest filters are passed
    // over, or two of them would ask each other without end.
    return std::ranges::none_of(table.Table.References, [&](const MasterReference& other) {
      return other.Field == field && !other.Where.IsRest && IsMeant(table, row, other.Where);
    });
  }
  if (where.Field.empty()) return true;
  bool isListed = std::ranges::count(where.Values, TableRows::TextOf(row, table.FieldOf(where.Field))) > 0;
  // With the value "Ward" listed, a row of that kind is meant; with IsInverse it is every row of
  // another kind.
  return isListed != where.IsInverse;
}

void TableChecks::CheckKeys(const TableRows& table) {
  const TableRows::Field& key = table.FieldOf(table.Table.KeyField);
  std::map<std::string, int32_t> lines;
  for (const TableRows::Row& row : table.Rows) {
    std::string name = TableRows::TextOf(row, key);
    // The cell is looked at as well as the text, so that a number left out counts as missing. A
    // column below 0 has no cell, and then the text decides alone.
    if (name.empty() || (key.Column >= 0 && row.Source->Cells[size_t(key.Column)].empty())) {
      table.Report(_problems, row, key, "the key is missing");
      continue;
    }
    // The line of the first row stays in the map, so every later double points to that one.
    auto [known, isNew] = lines.emplace(name, row.Source->Line);
    if (isNew) continue;
    table.Report(_problems, row, key,
                 name + " stands in line " + std::to_string(known->second) + " too" + FreeKey(table, key, row));
  }
}

/// A line of which no row comes is a remark.
void TableChecks::CheckUndivided(const TableRows& table, const TableRows::Field& field) {
  std::set<int32_t> lines;
  for (const TableRows::Row& row : table.Rows) lines.insert(row.Source->Line);
  std::map<std::string, int32_t> latest;
  for (const TableRows::Row& row : table.Rows) {
    const std::string name = TableRows::TextOf(row, field);
    // The line is compared with the latest one of the same name, which it replaces. For a name met
    // the first time both are the same, and the distance is 0.
    const int32_t line = row.Source->Line, before = std::exchange(latest.emplace(name, line).first->second, line);
    if (std::distance(lines.find(before), lines.find(line)) == line - before) continue;
    table.Report(
        _problems, row, field,
        name + " stands in line " + std::to_string(before) + " too, before a remark" + FreeKey(table, field, row));
  }
}

void TableChecks::CheckReference(const TableRows& table, const MasterReference& reference) {
  const TableRows::Field& field = table.FieldOf(reference.Field);
  bool isNumber = field.Type->GetKind() != FieldType::Kind::Text;

  for (const TableRows::Row& row : table.Rows) {
    if (!IsMeant(table, row, reference.Where, reference.Field)) continue;
    std::string name = TableRows::TextOf(row, field);
    const bool isBelow = isNumber && name.starts_with('-');
    // This has to stand before the lines that pass over empty texts and zeros, or a needed value
    // could be left out unnoticed.
    if (reference.IsNeeded && (name.empty() || (isNumber && name == "0") || isBelow)) {
      table.Report(_problems, row, field, isBelow ? "it can't be below 0" : "it can't be left empty");
      continue;
    }
    if (name.empty()) continue;
    // For a reference to a row, a number of 0 or less means that there is none. Other kinds still
    // check such a number.
    if (reference.What == ReferenceKind::Row && isNumber && (name == "0" || isBelow)) continue;
    if (reference.What == ReferenceKind::Unread) {
      if (name != "0") table.Report(_problems, row, field, NothingReads(name, table, row, reference.Where.Field));
      continue;
    }
    // Each part of a list is checked for itself, so several faults may be found in one cell;
    // Problems keeps the first.
    auto parts = reference.IsList ? ProjectUtil::GetStringToSplitValue(name, '/') : List<std::string>{name};
    for (const std::string& part : parts) {
      std::string fault = FaultOf(reference, part, isNumber);
      // Which words are allowed may depend on another field, so the message names that field and
      // its value.
      if (!fault.empty() && reference.What == ReferenceKind::Word && !reference.Where.Field.empty()) {
        const std::string& reason = reference.Where.Field;
        fault += ", as " + reason + " is " + TableRows::TextOf(row, table.FieldOf(reason));
      }
      if (!fault.empty()) table.Report(_problems, row, field, fault);
    }
    if (!reference.PairTarget.empty()) CheckPair(table, row, reference);
  }
}

/// Where what a text names depends on the kind of the row, a kind that no rule speaks of names nothing by it.
void TableChecks::CheckMeanings(const TableRows& table) {
  std::map<std::string, std::vector<const RowFilter*>> meanings;
  for (const MasterReference& reference : table.Table.References) {
    // A rule that a field is filled doesn't say what its text means, so it can't count as a
    // meaning here.
    if (reference.What != ReferenceKind::Filled) meanings[reference.Field].push_back(&reference.Where);
  }
  for (auto& [name, filters] : meanings) {
    const TableRows::Field& field = table.FieldOf(name);
    if (field.Type->GetKind() != FieldType::Kind::Text) continue;  // a number that names nothing is a plain one
    for (const TableRows::Row& row : table.Rows) {
      std::string text = TableRows::TextOf(row, field);
      // The text has a meaning as soon as one filter applies. A rest filter takes up what the
      // others leave, so it settles the matter without a closer look.
      if (text.empty() ||
          std::ranges::any_of(filters, [&](auto* filter) { return filter->IsRest || IsMeant(table, row, *filter); }))
        continue;
      table.Report(_problems, row, field, NothingReads(text, table, row, filters.front()->Field));
    }
  }
}

void TableChecks::CheckRanges(const TableRows& table) {
  for (const TableRows::Field& least : table.Fields) {
    for (const std::string& name : MostsOf(least.Name)) {
      // FieldOf is asked only for names that the table is known to have.
      if (std::ranges::count(table.Fields, name, &TableRows::Field::Name))
        CheckRange(table, least, table.FieldOf(name));
    }
  }
}

void TableChecks::CheckRange(const TableRows& table, const TableRows::Field& least, const TableRows::Field& most) {
  // A range in a text field is one of dates. They are compared as texts, which gives the right
  // order because the form yyyy/MM/dd HH:mm:ss begins with the largest unit and has a fixed width.
  const bool isDate = least.Type->GetKind() == FieldType::Kind::Text;
  const bool isMoment = isDate || std::ranges::any_of(table.Table.References, [&](const MasterReference& reference) {
                          return reference.What == ReferenceKind::Moment && reference.Field == least.Name;
                        });
  for (const TableRows::Row& row : table.Rows) {
    const std::string from = TableRows::TextOf(row, least), to = TableRows::TextOf(row, most);
    // An empty end, or a number below 0 as the most, sets no bound.
    if (isDate ? to.empty() || from < to : to.starts_with('-') || std::stod(from) < std::stod(to)) continue;
    // A range of numbers from 5 to 5 is fine, as it holds one value. A span of time from a moment
    // to the same moment is empty and is reported, unless both are 0.
    if (from == to && (!isMoment || from == "0")) continue;
    // A Falling rule lets the first value lie above the second, but only in the rows that its
    // filter means.
    bool mayFall = std::ranges::any_of(table.Table.References, [&](const MasterReference& reference) {
      return reference.What == ReferenceKind::Falling && reference.Field == least.Name &&
             IsMeant(table, row, reference.Where);
    });
    if (!mayFall) table.Report(_problems, row, least, (isMoment ? "it has to be before " : "it is above ") + most.Name);
  }
}

std::string TableChecks::FaultOf(const MasterReference& reference, const std::string& name, bool isNumber) {
  // The listed words are accepted for every kind of reference, before anything else is looked up.
  // That is why the case Word below has nothing left to do but to report.
  if (std::ranges::count(reference.Words, name)) return "";
  std::string target = reference.Target;
  // The star takes the name: the target "Icon_*" and the name 12 give "Icon_12".
  if (size_t star = target.find('*'); star != target.npos) target.replace(star, 1, name);
  auto ask = [&](const char* kind, const char* noun) {
    return _names.Exists(kind, target) ? "" : std::string("there is no ") + noun + " " + target;
  };

  switch (reference.What) {
    case ReferenceKind::Row: return FaultOfRow(reference, name);
    case ReferenceKind::Text: return HasRow("LocalizeMaster", target) ? "" : "LocalizeMaster has no text " + target;
    // HasRow is called only for its effect: it notes the text as named, so CheckNamed doesn't
    // report its row. A missing one is no fault.
    case ReferenceKind::OptionalText: return HasRow("LocalizeMaster", target), "";
    case ReferenceKind::Member: {
      for (const std::string& prefix : reference.Prefixes) {
        // A name with one of the prefixes stands for a row: what follows the prefix is looked up
        // in the target. Any other has to be a member.
        if (name.starts_with(prefix)) return FaultOfRow(reference, name.substr(prefix.size()));
      }
      return FaultOfMember(*reference.Members, name, isNumber);
    }
    case ReferenceKind::Word: return name + " is none of " + Listed(reference.Words);
    case ReferenceKind::Color:
      if (reference.Members && !name.contains('#')) return FaultOfMember(*reference.Members, name, false);
      return Color::Parse(name) ? "" : name + " is no colour";
    case ReferenceKind::Date:
      return DateTime::Parse(name, "yyyy/MM/dd HH:mm:ss") ? "" : name + " is no date like 2027/01/31 23:59:59";
    case ReferenceKind::Moment:
      // The count of digits tells milliseconds from seconds: a time of our days has 13 digits in
      // milliseconds and 10 in seconds. The next case turns the same test round. 0 stands for no
      // time.
      return name == "0" || name.size() >= 13 ? "" : name + " is no time in milliseconds like 1800000000000";
    case ReferenceKind::MomentInSeconds: return name.size() < 13 ? "" : name + " is no time in seconds like 1800000000";
    // The bound is a leap year: 366 days of 86,400 seconds make 31,622,400.
    case ReferenceKind::Span: return std::stoll(name) <= 366 * 86'400 ? "" : name + " seconds are more than a year";
    case ReferenceKind::AtMost: return FaultOfReach(reference, std::stod(name));
    case ReferenceKind::Number: return TableRows::PlainReal(name) ? "" : name + " is no number";
    // These say nothing about the value itself. CheckRange deals with Falling, and CheckReference
    // has dealt with Unread before it comes here.
    case ReferenceKind::Filled:
    case ReferenceKind::Free:
    case ReferenceKind::Falling:
    case ReferenceKind::Unread: return "";
    case ReferenceKind::Picture: return ask("Picture", "picture");
    case ReferenceKind::Prefab: return ask("Prefab", "prefab");
    case ReferenceKind::Scene: return ask("Scene", "scene");
    case ReferenceKind::Sprite: return ask("Sprite", "sprite");
    case ReferenceKind::Sound: return ask("Sound", "sound");
    case ReferenceKind::Tree: return ask("Tree", "behaviour tree");
    case ReferenceKind::Animator: return ask("Animator", "animator");
  }
  return "";
}

std::string TableChecks::FaultOfRow(const MasterReference& reference, const std::string& name) {
  // With endings the name itself needs no row; instead there has to be one for each ending, joined
  // by "_".
  for (const std::string& ending : reference.Endings) {
    if (!HasRow(reference.Target, name + "_" + ending))
      return "there is no " + name + "_" + ending + " in " + reference.Target;
  }
  if (!reference.Endings.empty()) return "";
  if (HasRow(reference.Target, name)) {
    // The row is there, but a number that ConvertyItemType gives another type than Item is no item
    // to hold.
    const bool isCurrency = reference.IsHeld && ConstExtension::ConvertyItemType(std::stoi(name)) != E_ItemType::Item;
    return isCurrency ? "nobody holds " + name + " as an item" : "";
  }
  std::string first = name;
  // With a block of 100 and 1 as its first, 1234 becomes 1234 / 100 * 100 + 1 = 1201, and a row
  // 1201 vouches for the whole hundred. Without a block the name stays as it is, and the loop
  // below gives it a second chance in OtherTarget.
  if (int32_t block = reference.Block) first = std::to_string(std::stoi(name) / block * block + reference.BlockFirst);
  for (const std::string& target : {reference.Target, reference.OtherTarget}) {
    if (!target.empty() && HasRow(target, first)) return "";
  }
  return "there is no " + name + " in " + reference.Target;
}

std::string TableChecks::FaultOfReach(const MasterReference& reference, double value) {
  const std::unordered_set<std::string>& values = NamedBy(reference.Limit);
  // There are two ways to the most: with LimitEach 10 and three different values it is 30; with
  // LimitEach 0 it is the greatest of the values, and at least 0.
  double most = double(reference.LimitEach) * double(values.size());
  for (const std::string& each : values) {
    if (reference.LimitEach == 0) most = std::max(most, std::stod(each));
  }
  // Without any values there is no limit to compare with. An empty Limit gives none either, so
  // back() below has a last step to return.
  if (values.empty() || value <= most) return "";
  const ColumnOfRows& last = reference.Limit.back();
  return "it can't be reached: the most is " + PrintNumber(most) + ", by " + last.Column +
         (last.Field.empty() ? "" : " with " + last.Field + " " + last.Value);
}

bool TableChecks::HasRow(const std::string& target, const std::string& name) {
  // The name is noted whether or not its row exists, and under the same spelling of the target
  // that CheckNamed uses: the table alone for its key, else "Table.Field".
  _named[target].insert(name);
  auto rows = RowsBy(target);
  // A table that isn't loaded can't be searched, so its rows are taken to be there.
  return !rows || rows->contains(name);
}

const TableChecks::RowsByValue* TableChecks::RowsBy(const std::string& target) {
  auto known = _rows.find(target);
  if (known != _rows.end()) return &known->second;
  // Without a point the whole target is the name of the table, and its key field is the one to
  // look in.
  size_t point = std::min(target.find('.'), target.size());
  auto table = _tables.find(target.substr(0, point));
  if (table == _tables.end()) return nullptr;

  const TableRows& rows = *table->second;
  const TableRows::Field& field = rows.FieldOf(point < target.size() ? target.substr(point + 1) : rows.Table.KeyField);
  RowsByValue& byValue = _rows[target];
  // The rows are kept as pointers in the order of the table, so the first of a value is also the
  // first in the file.
  for (const TableRows::Row& row : rows.Rows) byValue[TableRows::TextOf(row, field)].push_back(&row);
  return &byValue;
}

const TableChecks::FoundRows& TableChecks::RowsNamed(const std::string& target, const std::string& name) {
  static const FoundRows none;
  auto rows = RowsBy(target);
  auto named = rows ? rows->find(name) : RowsByValue::const_iterator();
  // The iterator is compared only if there is a map; the default one made without a map belongs to
  // none.
  return !rows || named == rows->end() ? none : named->second;
}

const std::unordered_set<std::string>& TableChecks::NamedBy(const std::vector<ColumnOfRows>& way) {
  // The address of the way is the key, not its content. So a way has to stay where it is as long
  // as this object is used; a temporary one could be mistaken for another at the same address.
  auto [known, isNew] = _ways.try_emplace(&way);
  if (!isNew) return known->second;
  std::unordered_set<std::string> owners;
  // Follows the columns from table to table: the first step collects its values from all rows, and
  // each further one only from rows whose key the step before has collected. What the last step
  // collects is the result. A table that isn't loaded gives nothing, and so do all steps after it.
  for (const ColumnOfRows& step : way) {
    std::unordered_set<std::string> named;
    const size_t point = step.Column.find('.');
    if (auto table = _tables.find(step.Column.substr(0, point)); table != _tables.end()) {
      const TableRows& rows = *table->second;
      const TableRows::Field &key = rows.FieldOf(rows.Table.KeyField),
                             &column = rows.FieldOf(step.Column.substr(point + 1));
      for (const TableRows::Row& row : rows.Rows) {
        const bool isOwned = &step == &way.front() || owners.contains(TableRows::TextOf(row, key));
        const bool isMeant =
            step.Field.empty() || (TableRows::TextOf(row, rows.FieldOf(step.Field)) == step.Value) != step.IsInverse;
        if (isOwned && isMeant) named.insert(TableRows::TextOf(row, column));
      }
    }
    owners = std::move(named);
  }
  return known->second = std::move(owners);
}

void TableChecks::CheckLanguages(const TableRows& table, const std::vector<std::string>& languages) {
  for (const TableRows::Row& row : table.Rows) {
    const std::string* first = nullptr;
    const std::string* firstLanguage = nullptr;
    for (const std::string& language : languages) {
      auto& text = *static_cast<const std::string*>(TableRows::ValueOf(row, table.FieldOf(language)));
      // The first language that has a text is the measure for the others, so a row is also checked
      // if the language listed first is the one left empty.
      if (!first && !text.empty()) first = &text, firstLanguage = &language;
    }
    if (!first) continue;  // a row without any text means none
    for (const std::string& language : languages) {
      const TableRows::Field& field = table.FieldOf(language);
      auto& text = *static_cast<const std::string*>(TableRows::ValueOf(row, field));
      // PlacesOf throws at a brace left over. Caught here, it becomes a report on this language,
      // and the remaining ones are still checked.
      try {
        if (text.empty()) {
          table.Report(_problems, row, field, "the translation is missing");
        } else if (PlacesOf(text) != PlacesOf(*first)) {
          table.Report(_problems, row, field, "the places to fill differ from those of " + *firstLanguage);
        } else if (HasGuessedParticle(text)) {
          table.Report(_problems, row, field, "a particle behind a place fits only some of what may stand there");
        }
      } catch (const DataError& error) {
        table.Report(_problems, row, field, error.what());
      }
    }
  }
}

void TableChecks::CheckNeeds(const TableRows& table, const MasterTable::RowNeeds& needs) {
  bool isKey = needs.Field == table.Table.KeyField;
  auto rows = RowsBy(isKey ? table.Table.Name : table.Table.Name + "." + needs.Field);
  std::vector<std::string> missing = needs.Values;
  // Values that stand for members of an enumeration are needed only if the game mentions them.
  // Without the mentions all of them stay needed.
  if (needs.IsByEnum && _mentions) std::erase_if(missing, [&](auto& value) { return !_mentions->Has(value); });
  // This comes before the existing ones are taken out: those are asked for too, and CheckNamed
  // mustn't report them.
  _named[isKey ? table.Table.Name : table.Table.Name + "." + needs.Field].insert(missing.begin(), missing.end());
  std::erase_if(missing, [&](const std::string& value) { return rows->contains(value); });
  if (!missing.empty()) {
    _problems.Add(table.File.File, 0,
                  "the game asks for rows that are missing, by " + needs.Field + ": " + Listed(missing));
  }
}

void TableChecks::CheckColumns(const TableRows& table) {
  // A new row shows what each field holds when nobody fills it, and a column counts as used once
  // some row differs from that. The row has no source line, so it can't be reported on.
  const TableRows::Row absent{table.Table.NewRow(), nullptr};
  const std::set<std::string> unread = _mentions->Columns().Unread(table.Table.Name, table.Table.FieldNames);
  for (const TableRows::Field& field : table.Fields) {
    if (field.Name == "id" || field.Name == table.Table.KeyField) continue;
    const std::string name = table.Table.Name + "." + field.Name, nothing = TableRows::TextOf(absent, field);
    const std::string* idle = _gaps.Find("Idle", name);
    const bool isRead = !idle && !unread.contains(field.Name);
    auto filled = std::ranges::find_if(table.Rows, [&](auto& row) { return TableRows::TextOf(row, field) != nothing; });
    // A column with content needs a reader, and its first filled row is reported if it has none.
    // An empty one needs an entry in the list. "Column" is asked only while the column is empty
    // and read, so an entry that is no longer true stays unmarked for ReportClosed.
    if (filled != table.Rows.end()) {
      if (!isRead && !table.Named.contains(field.Name))
        table.Report(_problems, *filled, field, "nothing reads this column" + (idle ? ": " + *idle : ""));
    } else if (!idle && !(isRead && _gaps.Has("Column", name))) {
      _problems.Add(table.File.File, 1,
                    (isRead ? "no row uses the column " + field.Name + ": list it"
                            : "no code reads the column " + field.Name + ": list it as Idle") +
                        " in Gaps.csv, with the reason");
    }
  }
}

/// The members of an enumeration by which rows tell their kind. Each is met somewhere, or listed as a gap; one that no
/// code carries out is met nowhere.
void TableChecks::CheckKinds() {
  struct Kinds {
    const EnumMembers* Members;
    std::vector<std::string> Sources;
    std::optional<std::set<std::string>> Coded;
    std::set<std::string> Used;
  };
  // Several columns and tables may share an enumeration. Their rows are put together first, so a
  // member is missing only if none of them uses it.
  std::map<std::string, Kinds> all;
  for (auto& [_, table] : _tables) {
    for (const MasterReference& reference : table->Table.References) {
      const TableRows::Field& field = table->FieldOf(reference.Field);
      if (reference.What != ReferenceKind::Member || field.Type->GetKind() != FieldType::Kind::Text) continue;
      Kinds& kinds = all[reference.Members->EnumName()];
      kinds.Members = reference.Members;
      if (!reference.Sources.empty()) {
        kinds.Sources = reference.Sources;
        // Only a reference with sources makes a statement about the code; without one, Coded stays
        // empty and no member is called uncoded.
        kinds.Coded = NamedMembers(*reference.Members, _mentions->Code(), reference.Sources);
      }
      for (const TableRows::Row& row : table->Rows) {
        if (!IsMeant(*table, row, reference.Where, reference.Field)) continue;
        const std::string member = TableRows::TextOf(row, field), name = reference.Members->EnumName() + "." + member;
        kinds.Used.insert(member);
        // A name that is no member is reported by CheckReference already.
        if (!reference.Members->Find(member)) continue;
        const std::string* why = _gaps.Find("Idle", name);
        if (why || (kinds.Coded && !kinds.Coded->contains(member)))
          table->Report(_problems, row, field, "nothing happens by the kind " + member + (why ? ": " + *why : ""));
      }
    }
  }
  for (auto& [enumName, kinds] : all) {
    for (const EnumMembers::Member& member : kinds.Members->All()) {
      const std::string name = enumName + "." + member.Name;
      if (kinds.Coded && !kinds.Coded->contains(member.Name)) {
        // The list is asked only after the code has been found lacking. Once the member is coded,
        // nobody asks for its entry, and it shows as closed.
        if (!_gaps.Has("Uncoded", name))
          _problems.Add("../Gaps.csv", 0,
                        "no code carries out the kind " + name + ": its class or case is missing in " +
                            Listed(kinds.Sources) +
                            ". One that is to do nothing is listed as Uncoded, with the reason");
      } else if (!kinds.Used.contains(member.Name) && !_gaps.Has("Idle", name) && !_gaps.Has("Kind", name)) {
        _problems.Add("../Gaps.csv", 0, "no row is of the kind " + name + ": list it, with the reason");
      }
    }
  }
}

void TableChecks::CheckValueGaps() {
  for (const std::string& gap : _gaps.NamesOf("Value")) {
    auto table = _tables.find(gap.substr(0, gap.find('.')));
    if (table == _tables.end()) continue;
    const std::vector<TableRows::Field>& fields = table->second->Fields;
    // "TimeEffectMaster.SkillType=Ward&IsOverlap=1" gives two conditions on one row: SkillType is
    // Ward and IsOverlap is 1.
    const auto values = ProjectUtil::GetStringToSplitValue(gap.substr(gap.find('.') + 1), '&');
    std::vector<std::pair<const TableRows::Field*, std::string>> known;
    for (const std::string& value : values) {
      auto field = std::ranges::find(fields, value.substr(0, value.find('=')), &TableRows::Field::Name);
      if (field != fields.end()) known.emplace_back(&*field, value.substr(value.find('=') + 1));
    }
    auto hasAll = [&](const TableRows::Row& row) {
      return std::ranges::all_of(known,
                                 [&](auto& value) { return TableRows::TextOf(row, *value.first) == value.second; });
    };
    // Find is called for its mark alone: the gap stays open while no row meets all conditions. If
    // a field is unknown, fewer conditions are known than were written, and the entry is left
    // unmarked.
    if (known.size() == values.size() && std::ranges::none_of(table->second->Rows, hasAll)) _gaps.Find("Value", gap);
  }
}

void TableChecks::CheckKept(const TableRows& table, const std::string& name) {
  const TableRows::Field& field = table.FieldOf(name);
  const std::string owner = table.Table.Name + ".";
  // The list is compared in both directions: here each value in the table has to be listed, and
  // below each listed one has to be in the table still.
  for (auto& [value, rows] : *RowsBy(owner + name)) {
    if (!value.empty() && !_gaps.Has("Kept", owner + value))
      table.Report(_problems, *rows.front(), field,
                   "list " + value + " as Kept in Gaps.csv: its row has to stay for ever");
  }
  for (const std::string& kept : _gaps.NamesOf("Kept")) {
    // Find can't return null here, as the name comes from the list itself. The reason tells the
    // reader what the lost row was kept for.
    if (kept.starts_with(owner) && !RowsBy(owner + name)->contains(kept.substr(owner.size())))
      _problems.Add(
          table.File.File, 0,
          "no row has the " + name + " " + kept.substr(owner.size()) + " any more: " + *_gaps.Find("Kept", kept));
  }
}

void TableChecks::CheckNamed(const TableRows& table, const MasterTable::NamedRows& names) {
  auto isNamed = [&](const TableRows::Row& row, const std::string& by) {
    const std::string value = TableRows::TextOf(row, table.FieldOf(by));
    const std::string target = by == table.Table.KeyField ? table.Table.Name : table.Table.Name + "." + by;
    // A row counts as named if a reference or a need has noted it, or the table's rule lists it as
    // named by code.
    if (_named[target].contains(value) || std::ranges::count(names.ByCode, value)) return true;
    // Only a text is looked up among the words of the game; a number found there doesn't count.
    return table.FieldOf(by).Type->GetKind() == FieldType::Kind::Text && _mentions->Has(value);
  };
  for (const TableRows::Row& row : table.Rows) {
    if (!IsMeant(table, row, names.Where)) continue;
    // One of the fields is enough; the report then goes by the first.
    if (std::ranges::any_of(names.Fields, [&](auto& by) { return isNamed(row, by); })) continue;
    const TableRows::Field& field = table.FieldOf(names.Fields.front());
    const std::string name = TableRows::TextOf(row, field);
    if (!_gaps.Has("Row", table.Table.Name + "." + name)) table.Report(_problems, row, field, "nothing names " + name);
  }
}

void TableChecks::CheckSeries(const TableRows& table, const MasterTable::RowSeries& series) {
  const TableRows::Field& field = table.FieldOf(series.Field);
  // Each group is a series of its own, sorted by number, so the order of the lines doesn't matter.
  std::map<std::vector<std::string>, std::map<int32_t, const TableRows::Row*>> groups;
  for (const TableRows::Row& row : table.Rows) {
    if (!IsMeant(table, row, series.Where)) continue;
    int32_t number = *static_cast<const int32_t*>(TableRows::ValueOf(row, field));
    std::vector<std::string> group;
    for (const std::string& name : series.Groups) group.push_back(TableRows::TextOf(row, table.FieldOf(name)));
    // With a block of 100 the number 1234 belongs to series 12, and each hundred is counted for
    // itself.
    if (series.Block) group.push_back(std::to_string(number / series.Block));
    auto [known, isNew] = groups[group].emplace(number, &row);
    if (!isNew) {
      table.Report(_problems, row, field,
                   std::to_string(number) + " stands in line " + std::to_string(known->second->Source->Line) + " too");
    }
  }
  for (auto& [_, rows] : groups) {
    int32_t first = rows.begin()->first;
    // With blocks the series begins at the start of its block: if 1203 is the first number, 1200
    // is expected.
    int32_t expected = series.Block ? first - first % series.Block : series.First;
    double before = 0;
    for (auto& [number, row] : rows) {
      if (number != expected) {
        // A row may cover several numbers. If one runs from 1 to 5, the next has to begin at 6: 4
        // belongs to the row before as well, and 8 leaves a gap. The first row has none before it,
        // so it can only be reported as a gap.
        table.Report(_problems, *row, field,
                     number < expected && number != first
                         ? std::to_string(number) + " belongs to the row before as well"
                         : "a gap: " + std::to_string(expected) + " is missing before it");
      }
      expected = (series.Last.empty() ? number : std::stoi(TableRows::TextOf(*row, table.FieldOf(series.Last)))) + 1;
      if (series.Rising.empty()) continue;
      const TableRows::Field& rising = table.FieldOf(series.Rising);
      const double value = std::stod(TableRows::TextOf(*row, rising));
      // The first value has to be above 0. Each later one is compared with its neighbour, even if
      // that one was reported.
      if (value <= before) table.Report(_problems, *row, rising, "it has to be above " + PrintNumber(before));
      before = value;
    }
    if (series.Count.empty()) continue;
    // A group is made together with its first row, so there is a last one.
    const TableRows::Row& last = *rows.rbegin()->second;
    const TableRows::Field& countField = table.FieldOf(series.Count);
    auto count = size_t(*static_cast<const int32_t*>(TableRows::ValueOf(last, countField)));
    // The last row tells how many rows the series has, and 0 leaves it open.
    if (count != 0 && count != rows.size()) {
      table.Report(_problems, last, countField, "there are " + std::to_string(rows.size()) + " rows of it");
    }
  }
}
