/*
 * Finds table columns that no code reads. `Add` notes for each file what it includes, which
 * members it reads and which names it qualifies; `Unread` then follows the includes from a table's
 * record to the files that know it. All files must be added before the first question, in any
 * order.
 */
#include "tools/content/ColumnReaders.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "tools/content/CodeTokens.h"

size_t ColumnReaders::IndexOf(const std::string& path) {
  auto [known, isNew] = _byPath.emplace(path, _files.size());
  // An included file gets its number and an empty entry even before its own `Add`. This may move
  // the entries in memory, which is why files are held by index and not by reference.
  if (isNew) _files.emplace_back();
  return known->second;
}

void ColumnReaders::Add(const std::string& path, std::string_view code) {
  const size_t index = IndexOf(path);
  const std::string name = std::filesystem::path(path).stem();
  const bool isRecord = name.ends_with("Master");
  if (isRecord && path.ends_with(".h")) _records[name] = index;

  std::string_view before, beforeThat;
  for (CodeTokens tokens(code); tokens.Next(); beforeThat = std::exchange(before, tokens.Token())) {
    const std::string token(tokens.Token());
    if (tokens.IsText() && before == "include") {
      const size_t included = IndexOf(token.substr(1, token.size() - 2));
      _files[index].Includes.push_back(included);
      _files[included].IncludedBy.push_back(index);
    }
    // A word right before a bracket is a call or a function's name, not a column.
    if (!tokens.IsWord() || tokens.Rest().starts_with('(')) continue;
    if (token == "template") _files[index].IsTemplate = true;
    if (before == "->" || before == ".") _files[index].Columns.insert(token);
    if (before == "::") ++_named[std::string(beforeThat) + "::" + token];
    // In the record's own files each plain word counts as named, so that uses in its methods are
    // seen.
    if (isRecord) ++_named[name + "::" + token];
  }
}

std::vector<size_t> ColumnReaders::Closure(std::vector<size_t> files, std::vector<size_t> File::* next) const {
  std::vector<bool> isIn(_files.size());
  for (size_t file : files) isIn[file] = true;
  // `files` grows while it is walked, so this goes by index; `isIn` keeps files that include each
  // other from looping forever.
  for (size_t at = 0; at < files.size(); ++at) {
    for (size_t other : _files[files[at]].*next) {
      if (!isIn[other]) files.push_back(other);
      isIn[other] = true;
    }
  }
  return files;
}

std::vector<size_t> ColumnReaders::ReadersOf(const std::string& table) const {
  auto record = _records.find(table);
  if (record == _records.end()) return {};
  std::vector<size_t> readers = Closure({record->second}, &File::IncludedBy);
  // A template's file needn't include the record itself: it gets the type from a reader that
  // includes the template.
  for (size_t used : Closure(readers, &File::Includes)) {  // a template reads what its users know
    if (_files[used].IsTemplate) readers.push_back(used);
  }
  return readers;
}

std::set<std::string> ColumnReaders::Unread(const std::string& table, const std::vector<std::string>& columns) const {
  constexpr int32_t itsOwn = 2;  // in the declaration and in FIELDS
  const std::vector<size_t> readers = ReadersOf(table);
  std::set<std::string> unread;
  for (const std::string& column : columns) {
    auto named = _named.find(table + "::" + column);
    // The declaration and FIELDS make two mentions, so a third one means that something reads the
    // column.
    if (named != _named.end() && named->second > itsOwn) continue;
    if (std::ranges::none_of(readers, [&](size_t file) { return _files[file].Columns.contains(column); }))
      unread.insert(column);
  }
  return unread;
}
