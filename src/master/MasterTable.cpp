/*
 * Collects the rules that a table's fields must follow, told as a chain of calls that each return
 * the table. NameFields has to run first, since the rules look their field names up in what it
 * gathers. A filter begun by Where waits in _where until the next rule that takes one uses it up.
 * Calls that refine a reference work on the ones the latest Add made, and those that refine a
 * series on the last series, so they must directly follow their rule.
 */
#include "master/MasterTable.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "master/define/ItemEnums.h"

namespace {
// Names and addresses are pushed together, so one index fits both lists.
struct NameCollector : FieldVisitor {
  std::vector<std::string> names;
  std::vector<const void*> places;
  void Visit(const char* name, void* value, const FieldType&) override {
    names.emplace_back(name);
    places.push_back(value);
  }
};

/// "Color_1..3" means Color_1, Color_2 and Color_3.
std::vector<std::string> ValuesMeant(MasterTable::Fields values) {
  std::vector<std::string> meant;
  for (std::string_view value : values) {
    size_t dots = value.find("..");
    if (dots == value.npos) {
      meant.emplace_back(value);
      continue;
    }
    // The digits right before the dots are the first number: in "Color_1..3" the dots are at 7 and
    // the last non-digit at 5, so the number starts at 6. In "1..3" nothing but digits is found,
    // npos + 1 wraps to 0, and the beginning is empty.
    size_t first = value.find_last_not_of("0123456789", dots - 1) + 1;
    int last = std::stoi(std::string(value.substr(dots + 2)));
    // Both ends count. A range that falls, as "3..1", adds nothing, and leading zeros are lost,
    // since the numbers are written anew.
    for (int i = std::stoi(std::string(value.substr(first, dots - first))); i <= last; ++i) {
      meant.push_back(std::string(value.substr(0, first)) + std::to_string(i));
    }
  }
  return meant;
}
}  // namespace

// The key is told by its address, so it must point into this very row. An address that no visited
// field has gives an index past the end, and at() throws.
void MasterTable::NameFields(Record& row, const void* key) {
  NameCollector fields;
  row.VisitFields(fields);
  FieldNames = fields.names;
  KeyField = FieldNames.at(std::ranges::find(fields.places, key) - fields.places.begin());
}

std::vector<std::string> MasterTable::FieldsMeant(std::string_view name) const {
  std::vector<std::string> meant;
  bool numbered = name.ends_with('#');
  if (numbered) name.remove_suffix(1);
  for (const std::string& field : FieldNames) {
    if (!field.starts_with(name)) continue;
    std::string_view rest = std::string_view(field).substr(name.size());
    bool digits = !rest.empty() && std::ranges::all_of(rest, [](char c) { return c >= '0' && c <= '9'; });
    // With "#" only digits may follow: "Monster#" takes Monster1 and Monster12, but neither
    // Monster nor Monster1Level. Without it the whole name must be equal.
    if (numbered ? digits : rest.empty()) meant.push_back(field);
  }
  // A misspelt field so fails while the rules are told. Callers rely on it too: they take front()
  // of the result without asking whether it is empty.
  if (meant.empty()) throw std::logic_error(Name + " has no field " + std::string(name));
  return meant;
}

MasterTable& MasterTable::Add(MasterReference::Kind what, const char* target, Fields fields,
                              const EnumMembers* members) {
  // One call can add many references, by several names or by "#". What follows in the chain has to
  // reach all of them, not just the last.
  _firstAdded = References.size();
  for (const char* name : fields) {
    for (const std::string& field : FieldsMeant(name)) {
      References.push_back({what, field, target, members, _where});
    }
  }
  // Each reference has its own copy of the filter by now. Left standing, it would limit the next
  // rule as well.
  _where = {};
  return *this;
}

// Replaces the whole filter, with all that And, Else or ButNamed put there, so those come after
// it. Of a "#" name only the first field counts.
MasterTable& MasterTable::Where(const char* field, Fields values) {
  _where = {FieldsMeant(field).front(), ValuesMeant(values)};
  return *this;
}

// Where has just made the filter anew, so the flag is set on nothing older.
MasterTable& MasterTable::Unless(const char* field, Fields values) {
  Where(field, values)._where.IsInverse = true;
  return *this;
}

MasterTable& MasterTable::And(const char* field, Fields values) {
  _where.Also.push_back({FieldsMeant(field).front(), ValuesMeant(values)});
  return *this;
}

// Turns round only the condition that And has just appended; the one from Where keeps its own
// sense.
MasterTable& MasterTable::AndNot(const char* field, Fields values) {
  And(field, values)._where.Also.back().IsInverse = true;
  return *this;
}

MasterTable& MasterTable::Else() {
  _where.IsRest = true;
  return *this;
}

// Adds to the waiting filter without touching its field, so it works with or without a Where
// before it.
MasterTable& MasterTable::ButNamed(const char* field, std::vector<ColumnOfRows> way) {
  _where.NamedField = FieldsMeant(field).front();
  _where.Way = std::move(way);
  return *this;
}

MasterTable& MasterTable::Needed() {
  for (MasterReference& reference : LastAdded()) reference.IsNeeded = true;
  return *this;
}

// Replaces the words of an earlier Or on the same line instead of adding to them.
MasterTable& MasterTable::Or(Fields words) {
  for (MasterReference& reference : LastAdded()) reference.Words = ValuesMeant(words);
  return *this;
}

// Takes the place of the target given to Add. A Member rule can spare it: it has only "*" there
// and finds its names through Members.
MasterTable& MasterTable::OrBefore(const char* target, Fields prefixes) {
  for (MasterReference& reference : LastAdded()) {
    reference.Target = target;
    reference.Prefixes.assign(prefixes.begin(), prefixes.end());
  }
  return *this;
}

MasterTable& MasterTable::OrFirstOfBlock(int32_t block, int32_t first) {
  for (MasterReference& reference : LastAdded()) reference.Block = block, reference.BlockFirst = first;
  return *this;
}

MasterTable& MasterTable::OrRow(const char* target) {
  for (MasterReference& reference : LastAdded()) reference.OtherTarget = target;
  return *this;
}

MasterTable& MasterTable::Several() {
  for (MasterReference& reference : LastAdded()) reference.IsList = true;
  return *this;
}

MasterTable& MasterTable::Matching(const char* targetField, const char* field) {
  for (MasterReference& reference : LastAdded()) {
    reference.PairTarget = targetField;
    reference.PairField = FieldsMeant(field).front();
  }
  return *this;
}

// Writes the same PairTarget as Matching, but compares with a fixed value instead of a field of
// the row.
MasterTable& MasterTable::Having(const char* targetField, const char* value) {
  for (MasterReference& reference : LastAdded()) reference.PairTarget = targetField, reference.PairValue = value;
  return *this;
}

// Makes its own references, so it uses up the waiting filter like other rules. The way is copied,
// not moved, because each field's reference needs it.
MasterTable& MasterTable::AtMost(std::vector<ColumnOfRows> way, Fields fields, int32_t each) {
  Add(MasterReference::Kind::AtMost, "*", fields);
  for (MasterReference& reference : LastAdded()) reference.Limit = way, reference.LimitEach = each;
  return *this;
}

MasterTable& MasterTable::Onward() {
  for (MasterReference& reference : LastAdded()) reference.IsOnward = true;
  return *this;
}

// Each call opens a new group; fields given in separate calls are not tied to each other.
MasterTable& MasterTable::Translated(Fields fields) {
  std::vector<std::string>& languages = Languages.emplace_back();
  for (const char* field : fields) languages.push_back(FieldsMeant(field).front());
  return *this;
}

MasterTable& MasterTable::OneValue(const char* text, Fields numbers) {
  ValueForms& forms = Forms.emplace_back(FieldsMeant(text).front());
  for (const char* field : numbers) forms.Numbers.push_back(FieldsMeant(field).front());
  return *this;
}

MasterTable& MasterTable::ForEach(std::vector<std::string> endings) {
  for (MasterReference& reference : LastAdded()) reference.Endings = endings;
  return *this;
}

MasterTable& MasterTable::Need(const char* field, Fields values) {
  Needs.emplace_back(FieldsMeant(field).front(), ValuesMeant(values));
  return *this;
}

// The last argument sets IsByEnum, which tells these values from the ones Need lists by hand.
MasterTable& MasterTable::NeedMembers(const char* field, const EnumMembers& members, Fields except) {
  Needs.emplace_back(FieldsMeant(field).front(), NamesOf(members, except), true);
  return *this;
}

MasterTable& MasterTable::Kept(const char* field) {
  KeptFields.push_back(FieldsMeant(field).front());
  return *this;
}

MasterTable& MasterTable::Undivided(const char* field) {
  UndividedFields.push_back(FieldsMeant(field).front());
  return *this;
}

std::vector<std::string> MasterTable::NamesOf(const EnumMembers& members, Fields except) {
  std::vector<std::string> names;
  for (const EnumMembers::Member& member : members.All()) {
    if (std::ranges::find(except, member.Name) == except.end()) names.push_back(member.Name);
  }
  return names;
}

// A table has just one such rule: a second call adds to the fields, but replaces the values named
// by code and the filter.
MasterTable& MasterTable::Named(Fields fields, Fields byCode) {
  for (const char* field : fields) Names.Fields.push_back(FieldsMeant(field).front());
  Names.ByCode = ValuesMeant(byCode);
  Names.Where = std::exchange(_where, {});
  return *this;
}

MasterTable& MasterTable::WithoutGap(Fields groups, const char* field, int32_t first) {
  RowSeries& series = Series.emplace_back();
  for (const char* group : groups) series.Groups.push_back(FieldsMeant(group).front());
  series.Field = FieldsMeant(field).front();
  series.First = first;
  // Takes the filter and leaves an empty one, as Add does, so that it doesn't reach the next rule.
  series.Where = std::exchange(_where, {});
  return *this;
}

// Needs a series told before, as Rising does: back() of an empty list is undefined.
MasterTable& MasterTable::UpTo(const char* field) {
  Series.back().Last = FieldsMeant(field).front();
  return *this;
}

MasterTable& MasterTable::Rising(const char* field) {
  Series.back().Rising = FieldsMeant(field).front();
  return *this;
}

// A filter told before goes to this rule alone and is cleared for the next.
MasterTable& MasterTable::Agree(const char* key, Fields fields, int32_t block) {
  OneThing& thing = Things.emplace_back(FieldsMeant(key).front());
  for (const char* field : fields) thing.Fields.push_back(FieldsMeant(field).front());
  thing.Block = block;
  thing.Where = std::exchange(_where, {});
  return *this;
}

// The item type is a value, not a field, and so is stored without a look at the field names.
MasterTable& MasterTable::SoldBy(const char* shop, const char* itemType, const char* id) {
  Offers.emplace_back(FieldsMeant(shop).front(), itemType, FieldsMeant(id).front());
  return *this;
}

// One series without groups, refined afterwards: the block parts it instead, and counting starts
// at 0 because the multiple itself is the first level's number.
MasterTable& MasterTable::LevelsInBlocks(int32_t block, const char* field, const char* count) {
  WithoutGap({}, field, 0);
  Series.back().Block = block;
  Series.back().Count = FieldsMeant(count).front();
  return *this;
}

// Goes through Row for a plain reference to ItemMaster and then marks it, so further refinements
// still apply to it.
MasterTable& MasterTable::HeldItem(Fields fields) {
  Row("ItemMaster", fields);
  for (MasterReference& reference : LastAdded()) reference.IsHeld = true;
  return *this;
}

// The kind must be filled and a member of E_ItemType. Then each Where limits just the one Row
// behind it, and Needed marks that Row: with "Pet" the id must name a row of PetMaster, and an
// empty one is wrong. For a kind not listed here, no rule is told about the id. A new kind with a
// table of its own needs its own three calls.
MasterTable& MasterTable::Reward(const char* kind, const char* id) {
  return Filled({kind})
      .Kind<E_ItemType>(kind, {"domain/rules/reward/RewardUseCase", "domain/data/reward/DataRewardItem"})
      .Where(kind, {"Item"})
      .Row("ItemMaster", {id})
      .Needed()
      .Where(kind, {"Equip"})
      .Row("EquipMaster", {id})
      .Needed()
      .Where(kind, {"Skill"})
      .Row("MainSkillMaster.Key", {id})
      .Needed()
      .Where(kind, {"Character"})
      .Row("HeroMaster", {id})
      .Needed()
      .Where(kind, {"Pet"})
      .Row("PetMaster", {id})
      .Needed()
      .Where(kind, {"MonthlyFee"})
      .Row("MonthlyFeeMaster", {id})
      .Needed()
      .Where(kind, {"Treasure"})
      .Row("TreasureGroupMaster.GroupKey", {id})
      .Needed();
}
