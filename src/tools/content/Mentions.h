#pragma once
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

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

  /// `code` is the folder of the sources. Members of enumerations, the tables' own records and rules, and the tools
  /// don't count.
  Mentions(const std::string& code, const std::string& content);

  const std::string& Code() const { return _code; }
  bool Has(const std::string& name) const;
  const std::unordered_set<std::string>& Words() const { return _words; }
  const std::vector<Row>& Rows() const { return _rows; }

private:
  using WordSet = std::unordered_set<std::string>;
  void ReadCode(const std::string& path, std::string_view text);
  static void AddWords(std::string_view text, WordSet& words);
  void AddLiteral(std::string_view text, bool goesOn);

  std::string _code;
  WordSet _words;
  std::vector<Row> _rows;
  // Of names that are built: "Grade_", or "Mission" that goes on with the member of an enumeration.
  WordSet _beginnings, _members;
};
