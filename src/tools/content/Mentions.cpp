#include "tools/content/Mentions.h"

#include <algorithm>
#include <filesystem>

#include "engine/data/Files.h"

namespace fs = std::filesystem;

namespace {
bool IsLetter(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

bool IsReader(const std::string& path) {
  return !path.starts_with("tools/") && !path.ends_with("Master.h") && !path.ends_with("Tables.cpp");
}

/// By the call that these words end with. Null for any other.
const char* TableAskedBy(std::string_view code) {
  if (code.ends_with("Localize::Get(")) return "LocalizeMaster";
  for (auto call : {"GlobalConfigMaster::GetInt(", "GlobalConfigMaster::GetFloat("}) {
    if (code.ends_with(call)) return "GlobalConfigMaster";
  }
  return nullptr;
}

template <class Visit>
void EachFile(const std::string& folder, std::initializer_list<const char*> endings, Visit visit) {
  std::error_code missing;
  for (auto& entry : fs::recursive_directory_iterator(folder, missing)) {
    bool isMeant = std::ranges::any_of(endings, [&](const char* ending) { return entry.path().extension() == ending; });
    if (isMeant) visit(entry.path().lexically_relative(folder).string(), Files::Read(entry.path()).value_or(""));
  }
}
}  // namespace

Mentions::Mentions(const std::string& code, const std::string& content) : _code(code) {
  EachFile(code, {".h", ".cpp"}, [this](const std::string& path, const std::string& text) {
    if (path.starts_with("master/define/")) {
      AddWords(text, _members);
    } else if (IsReader(path)) {
      ReadCode(path, text);
    }
  });
  EachFile(content, {".xml", ".json"}, [this](auto&&, const std::string& text) { AddWords(text, _words); });
}

bool Mentions::Has(const std::string& name) const {
  if (_words.contains(name)) return true;
  const size_t end = name.find_last_not_of("0123456789") + 1;
  for (size_t length = 3; length < name.size(); ++length) {
    if (!_beginnings.contains(name.substr(0, length))) continue;
    if (length >= end || name[length - 1] == '_') return true;
    const std::string rest = name.substr(length, end - length);
    if (_members.contains(rest) || _words.contains(rest)) return true;
  }
  return false;
}

void Mentions::ReadCode(const std::string& path, std::string_view text) {
  for (size_t at = 0, end = 0; at < text.size(); at = end) {
    if (text.substr(at).starts_with("//")) {
      end = std::min(text.find('\n', at), text.size());
    } else if (text[at] == '"') {
      for (end = at + 1; end < text.size() && text[end] != '"'; ++end) end += text[end] == '\\';
      std::string_view literal = text.substr(at + 1, std::min(end, text.size()) - at - 1);
      const std::string_view rest = text.substr(std::min(++end, text.size()));
      AddLiteral(literal, rest.starts_with(" +"));
      if (auto table = TableAskedBy(text.substr(0, at)); table && rest.starts_with(')')) {
        auto line = 1 + std::count(text.begin(), text.begin() + ptrdiff_t(at), '\n');
        _rows.emplace_back(table, std::string(literal), path, int32_t(line));
      }
    } else if (text[at] == '\'' && (at == 0 || !IsLetter(text[at - 1]))) {
      end = at + (text.substr(at).starts_with("'\\") ? 4 : 3);
    } else if (IsLetter(text[at])) {
      end = size_t(std::find_if_not(text.begin() + ptrdiff_t(at), text.end(), IsLetter) - text.begin());
      _words.emplace(text.substr(at, end - at));
    } else {
      end = at + 1;
    }
  }
}

void Mentions::AddWords(std::string_view text, WordSet& words) {
  for (auto at = text.begin(); at != text.end();) {
    auto end = std::find_if_not(at, text.end(), IsLetter);
    if (end == at) {
      ++at;
      continue;
    }
    words.emplace(at, end);
    at = end;
  }
}

void Mentions::AddLiteral(std::string_view text, bool goesOn) {
  AddWords(text, _words);
  _words.emplace(text);
  std::string_view beginning = text.substr(0, text.find('{'));
  goesOn |= beginning.size() < text.size() || text.ends_with('_');
  if (goesOn && std::ranges::all_of(beginning, IsLetter)) _beginnings.emplace(beginning);
}
