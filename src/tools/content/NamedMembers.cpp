#include "tools/content/NamedMembers.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/Enum.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"

namespace {
bool IsOfWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

class MemberReader {
public:
  MemberReader(const EnumMembers& members, std::set<std::string>& named) : _members(members), _named(named) {}

  void Read(std::string_view text) {
    _scopes = {_members.EnumName()};
    _isOpen = false;
    std::string_view before[3];  // the last words and signs, the latest first
    for (size_t at = 0, end = 0; at < text.size(); at = end) {
      const char c = text[at];
      end = at + 1;
      if (text.substr(at).starts_with("//")) {
        end = std::min(text.find('\n', at), text.size());
        continue;
      }
      if (c == '"') {
        while (end < text.size() && text[end] != '"') end += text[end] == '\\' ? 2 : 1;
        ++end;
      } else if (IsOfWord(c)) {
        end = size_t(std::find_if_not(text.begin() + ptrdiff_t(at), text.end(), IsOfWord) - text.begin());
        ReadWord(text.substr(at, end - at), before, text.substr(end, 1));
      } else if (text.substr(at).starts_with("::") || text.substr(at).starts_with("->")) {
        end = at + 2;
      } else if (std::isspace(static_cast<unsigned char>(c))) {
        continue;
      }
      before[2] = before[1];
      before[1] = before[0];
      before[0] = text.substr(at, std::min(end, text.size()) - at);
    }
  }

private:
  void ReadWord(std::string_view word, const std::string_view (&before)[3], std::string_view next) {
    if (word == _members.EnumName()) {
      if (before[0] == "enum" && before[1] == "using") _isOpen = true;
      if (before[0] == "=" && before[2] == "using") _scopes.emplace(before[1]);
    }
    const bool isPlain = before[0] != "." && before[0] != "->" && std::string_view(":,)};").contains(next);
    const bool isNamed = before[0] == "::" ? _scopes.contains(before[1]) : _isOpen && isPlain;
    if (isNamed && _members.Find(word)) _named.emplace(word);
  }

  const EnumMembers& _members;
  std::set<std::string>& _named;
  std::set<std::string, std::less<>> _scopes;  // what may stand before "::"
  bool _isOpen = false;                        // after `using enum`
};
}  // namespace

std::set<std::string> NamedMembers(const EnumMembers& members, const std::string& code,
                                   const std::vector<std::string>& sources) {
  std::set<std::string> named;
  MemberReader reader(members, named);
  for (const std::string& source : sources) {
    bool isThere = false;
    std::error_code missing;
    const std::string folder = code + "/" + source.substr(0, source.rfind('/'));
    for (auto& entry : std::filesystem::directory_iterator(folder, missing)) {
      if (!entry.path().lexically_relative(code).generic_string().starts_with(source)) continue;
      reader.Read(Files::Read(entry.path()).value_or(""));
      isThere = true;
    }
    if (!isThere)
      throw DataError("no source begins with " + source + ", where " + members.EnumName() + " is looked for");
  }
  return named;
}
