/*
 * Counts the words of the sources and the content files, so that Has can tell whether a name is
 * met anywhere. The constructor reads the code first, then the content, and at last takes back the
 * words in the bodies of methods that nobody calls. Names that the code puts together at run time
 * are covered by their beginnings, and calls that ask for a row by a literal key are kept with
 * file and line.
 */
#include "tools/content/Mentions.h"

#include <algorithm>
#include <filesystem>

#include "engine/data/Files.h"
#include "tools/content/CodeTokens.h"

namespace fs = std::filesystem;

namespace {
bool IsOfGame(const std::string& path) { return !path.starts_with("tools/") && !path.ends_with("Tables.cpp"); }

/// By the call that these words end with. Null for any other.
const char* TableAskedBy(std::string_view code) {
  if (code.ends_with("Localize::Get(")) return "LocalizeMaster";
  for (auto call : {"GlobalConfigMaster::GetInt(", "GlobalConfigMaster::GetFloat("}) {
    if (code.ends_with(call)) return "GlobalConfigMaster";
  }
  return nullptr;
}

template <class Visit>
void EachWord(std::string_view text, Visit visit) {
  for (auto at = text.begin(); at != text.end();) {
    auto end = std::find_if_not(at, text.end(), CodeTokens::IsOfWord);
    if (end == at) {
      ++at;
      continue;
    }
    visit(std::string(at, end));
    at = end;
  }
}

template <class Visit>
void EachFile(const std::string& folder, std::initializer_list<const char*> endings, Visit visit) {
  std::error_code missing;
  // With the error code a folder that isn't there gives no files instead of an exception.
  for (auto& entry : fs::recursive_directory_iterator(folder, missing)) {
    bool isMeant = std::ranges::any_of(endings, [&](const char* ending) { return entry.path().extension() == ending; });
    if (isMeant) visit(entry.path().lexically_relative(folder).string(), Files::Read(entry.path()).value_or(""));
  }
}
}  // namespace

Mentions::Mentions(const std::string& code, const std::string& content) : _code(code) {
  EachFile(code, {".h", ".cpp"}, [this](const std::string& path, std::string text) {
    if (!IsOfGame(path)) return;
    _columns.Add(path, text);
    if (path.starts_with("master/define/")) {
      EachWord(text, [this](std::string word) { _members.insert(std::move(word)); });
    } else if (!path.ends_with("Master.h")) {
      ReadCode(path, text);
      _sources.push_back(std::move(text));
      if (path.ends_with(".cpp")) FindMethods(_sources.size() - 1);
    }
  });
  EachFile(content, {".xml", ".json"}, [this](const std::string& path, const std::string& text) {
    if (path.starts_with("Prefab/Gallery/")) return;  // a monster that only stands there is in no stage
    EachWord(text, [this](const std::string& word) { ++_words[word]; });
  });
  // This has to come last: a method named only in a prefab counts as called, so the words of the
  // content must be in already.
  LeaveOutUncalled();
}

/// Definitions of the form `int32_t Formula::Price(…) … {`, up to the brace at the beginning of a line.
void Mentions::FindMethods(size_t file) {
  const std::string_view text = _sources[file];
  for (size_t line = 0, next = 0; line < text.size(); line = next) {
    next = std::min(text.find('\n', line), text.size() - 1) + 1;
    const std::string_view head = text.substr(line, next - line);
    // Without "::" the sum wraps round from npos to 1, which the test for less than 2 catches.
    // Demanding a word character at the start of the line leaves out what is indented.
    const size_t bracket = head.find('('), name = head.rfind("::", bracket) + 2;
    if (!CodeTokens::IsOfWord(head[0]) || bracket == head.npos || name < 2 || name >= bracket) continue;
    if (!std::ranges::all_of(head.substr(name, bracket - name), CodeTokens::IsOfWord)) continue;
    const size_t start = text.find('{', line);
    if (start == text.npos || text.find(';', line) < start) continue;
    // A body that closes on the line of its brace ends there; any other ends before the next line
    // that begins with a brace.
    size_t close = text.find('\n', start);
    if (!text.substr(start, close - start).ends_with('}')) close = text.find("\n}", start);
    if (close == text.npos) continue;
    _methods.emplace_back(std::string(head.substr(name, bracket - name)), file, start, close);
    next = close + 1;
  }
}

/// A method whose name stands in its declaration and its definition alone is called by nobody, and what it mentions is
/// mentioned by nobody. That may concern others in turn.
void Mentions::LeaveOutUncalled() {
  constexpr int32_t itsOwn = 2;
  // Each round may free others: if A is never called and holds the one call of B, B counts 3 at
  // first, then 2 once the body of A is taken back, and goes as well. The loop ends when a round
  // removes nothing.
  for (size_t left = 0; left != _methods.size();) {
    left = _methods.size();
    std::erase_if(_methods, [this](const Method& method) {
      if (_words[method.Name] > itsOwn) return false;
      const std::string_view body =
          std::string_view(_sources[method.File]).substr(method.Start, method.End - method.Start);
      CountWords(body, -1, [](auto&&...) {});
      return true;
    });
  }
  std::erase_if(_words, [](auto& word) { return word.second <= 0; });
}

bool Mentions::Has(const std::string& name) const {
  if (_words.contains(name)) return true;
  const size_t end = name.find_last_not_of("0123456789") + 1;
  // With the beginning "Mission", "MissionKill3" is found if "Kill" is a member or a word, as
  // digits at the end are left out. "Grade_12" needs no more than the beginning "Grade_".
  // Beginnings under three characters never match.
  for (size_t length = 3; length < name.size(); ++length) {
    if (!_beginnings.contains(name.substr(0, length))) continue;
    if (length >= end || name[length - 1] == '_') return true;
    const std::string rest = name.substr(length, end - length);
    if (_members.contains(rest) || _words.contains(rest)) return true;
  }
  return false;
}

template <class Visit>
void Mentions::CountWords(std::string_view text, int32_t step, Visit visit) {
  for (CodeTokens code(text); code.Next();) {
    if (code.IsWord()) _words[std::string(code.Token())] += step;
    if (!code.IsText()) continue;
    const std::string_view literal = code.Token().substr(1, code.Token().size() - 2);
    EachWord(literal, [&](const std::string& word) { _words[word] += step; });
    // A literal such as "Icon/Gold" counts as "Icon", as "Gold" and as a whole. One that is a
    // single word has been counted by the line above and mustn't count twice.
    if (!std::ranges::all_of(literal, CodeTokens::IsOfWord)) _words[std::string(literal)] += step;
    visit(literal, size_t(code.Token().data() - text.data()), code.Rest());
  }
}

void Mentions::ReadCode(const std::string& path, std::string_view text) {
  CountWords(text, 1, [&](std::string_view literal, size_t at, std::string_view rest) {
    NoteBeginning(literal, rest.starts_with(" +"));
    const char* table = TableAskedBy(text.substr(0, at));
    // Only a literal that is the sole argument is a key: with a comma behind it there is a
    // default, with a plus the name goes on.
    if (!table || !rest.starts_with(')')) return;
    auto line = 1 + std::count(text.begin(), text.begin() + ptrdiff_t(at), '\n');
    _rows.emplace_back(table, std::string(literal), path, int32_t(line));
  });
}

void Mentions::NoteBeginning(std::string_view literal, bool goesOn) {
  // "Mission{0}" leaves the beginning "Mission", and the brace alone shows that the name goes on.
  std::string_view beginning = literal.substr(0, literal.find('{'));
  goesOn |= beginning.size() < literal.size() || literal.ends_with('_');
  if (goesOn && std::ranges::all_of(beginning, CodeTokens::IsOfWord)) _beginnings.emplace(beginning);
}
