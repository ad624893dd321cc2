#pragma once
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "tools/content/ColumnReaders.h"

/// The words of the game's code and of its prefabs, scenes and trees. A row that stands for itself, such as a setting
/// or a text, has to be among them, or nobody ever meets it. Words that several things share may hide a gap; there is
/// no false alarm.
class Mentions {
public:
  /// What the code asks for by its name, as in `Localize::Get("KEY")`, and has no default for.
  struct Row {
    std::string Table, Key, File;
    int32_t Line;
  };

  /// `code` is the folder of the sources. Members of enumerations, the tables' own records and rules, the tools, and
  /// methods that nobody calls don't count.
  Mentions(const std::string& code, const std::string& content);

  const std::string& Code() const { return _code; }
  bool Has(const std::string& name) const;
  /// With how often each stands there.
  const std::unordered_map<std::string, int32_t>& Words() const { return _words; }
  const std::vector<Row>& Rows() const { return _rows; }
  const ColumnReaders& Columns() const { return _columns; }

private:
  using WordSet = std::unordered_set<std::string>;
  struct Method {
    std::string Name;
    size_t File, Start, End;  // of its body
  };

  void ReadCode(const std::string& path, std::string_view text);
  /// Counts the words outside comments, or takes them back where `step` is -1. `visit` gets each literal, its place,
  /// and what follows it.
  template <class Visit>
  void CountWords(std::string_view text, int32_t step, Visit visit);
  void NoteBeginning(std::string_view literal, bool goesOn);
  void FindMethods(size_t file);
  void LeaveOutUncalled();

  std::string _code;
  std::unordered_map<std::string, int32_t> _words;
  std::vector<Row> _rows;
  ColumnReaders _columns;
  // Of names that are built: "Grade_", or "Mission" that goes on with the member of an enumeration.
  WordSet _beginnings, _members;
  std::vector<std::string> _sources;
  std::vector<Method> _methods;
};
