#pragma once
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "tools/content/TableRows.h"

class ContentNames;
class Gaps;
class Mentions;

/// Finds what would go wrong in the game: keys given twice, references that lead nowhere, missing translations, gaps in
/// levels, rows that code asks for and that aren't there.
class TableChecks {
public:
  using Tables = std::map<std::string, std::unique_ptr<TableRows>>;

  /// Tables without a file are missing in `tables`. Without `mentions`, nobody asks whether something is ever used.
  TableChecks(const Tables& tables, ContentNames& names, const Mentions* mentions, Gaps& gaps, Problems& problems)
      : _tables(tables), _names(names), _mentions(mentions), _gaps(gaps), _problems(problems) {}

  void Run();

private:
  /// Whether a rule speaks of this row.
  bool IsMeant(const TableRows& table, const TableRows::Row& row, const RowFilter& where,
               const std::string& field = "");

  void CheckKeys(const TableRows& table);
  void CheckUndivided(const TableRows& table, const TableRows::Field& field);
  void CheckReference(const TableRows& table, const MasterReference& reference);
  void CheckPair(const TableRows& table, const TableRows::Row& row, const MasterReference& reference);
  void CheckMeanings(const TableRows& table);
  void CheckRanges(const TableRows& table);
  void CheckRange(const TableRows& table, const TableRows::Field& least, const TableRows::Field& most);
  void CheckColumns(const TableRows& table);
  void CheckKinds();
  /// Whether the values of which the list of gaps says that no row has them are gaps still.
  void CheckValueGaps();
  void CheckKept(const TableRows& table, const std::string& field);
  void CheckNamed(const TableRows& table, const MasterTable::NamedRows& names);
  void CheckLanguages(const TableRows& table, const std::vector<std::string>& languages);
  void CheckNeeds(const TableRows& table, const MasterTable::RowNeeds& needs);
  void CheckSeries(const TableRows& table, const MasterTable::RowSeries& series);
  void CheckThing(const TableRows& table, const MasterTable::OneThing& thing);
  void CheckOffer(const TableRows& table, const MasterTable::ShopOffer& offer);
  /// Whether the boss of each stage that is won by beating it comes.
  void CheckBosses(const TableRows& stages);
  /// Whether missiles of which only one hurts somebody at a time have one origin each.
  void CheckHitsAsOne(const TableRows& missiles);
  /// Whether all that a row brings by itself, and what that brings, comes to an end.
  bool HasEnd(const TableRows& table, const TableRows::Row& row);

  /// What is wrong with this name; empty where nothing is.
  std::string FaultOf(const MasterReference& reference, const std::string& name, bool isNumber);
  std::string FaultOfRow(const MasterReference& reference, const std::string& name);
  std::string FaultOfReach(const MasterReference& reference, double value);
  /// True as well while the table has no file.
  bool HasRow(const std::string& target, const std::string& name);
  using FoundRows = std::vector<const TableRows::Row*>;
  using RowsByValue = std::unordered_map<std::string, FoundRows>;
  /// All rows by "DropMaster.GroupKey", or by the key of "HeroMaster". Null while the table has no file.
  const RowsByValue* RowsBy(const std::string& target);
  const FoundRows& RowsNamed(const std::string& target, const std::string& name);
  const TableRows& TableOf(const std::string& target) const { return *_tables.at(target.substr(0, target.find('.'))); }
  /// What the last column of a way names.
  const std::unordered_set<std::string>& NamedBy(const std::vector<ColumnOfRows>& way);

  const Tables& _tables;
  ContentNames& _names;
  const Mentions* _mentions;
  Gaps& _gaps;
  Problems& _problems;
  std::map<std::string, RowsByValue> _rows;
  std::map<const Record*, bool> _hasEnd;
  std::map<const void*, std::unordered_set<std::string>> _ways;
  std::map<std::string, std::unordered_set<std::string>> _named;  // by "DropMaster.GroupKey" or "HeroMaster"
};
