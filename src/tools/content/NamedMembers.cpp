/*
 * Finds which members of an enumeration the chosen sources name, by reading their tokens one after
 * the other with the last three at hand. NamedMembers picks the files by the beginning of their
 * path and hands each to one reader, which adds to a common set but forgets aliases and `using
 * enum` between files.
 */
#include "tools/content/NamedMembers.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/Enum.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "tools/content/CodeTokens.h"

namespace {
class MemberReader {
public:
  MemberReader(const EnumMembers& members, std::set<std::string>& named) : _members(members), _named(named) {}

  void Read(std::string_view text) {
    _scopes = {_members.EnumName()};
    _isOpen = false;
    std::string_view before[3];  // the last tokens, the latest first
    for (CodeTokens code(text); code.Next();) {
      if (code.IsWord()) ReadWord(code.Token(), before, code.Rest().substr(0, 1));
      // This shifts the tokens by one, and only after ReadWord, which has to see those before the
      // word.
      before[2] = std::exchange(before[1], std::exchange(before[0], code.Token()));
    }
  }

private:
  void ReadWord(std::string_view word, const std::string_view (&before)[3], std::string_view next) {
    if (word == _members.EnumName()) {
      if (before[0] == "enum" && before[1] == "using") _isOpen = true;
      // For `using Kind = E_Kind` the tokens before are "=", "Kind" and "using", so "Kind::"
      // counts from here on.
      if (before[0] == "=" && before[2] == "using") _scopes.emplace(before[1]);
    }
    // A plain name counts only if one of these characters follows at once, as in `case Ward:`, or
    // the text ends there.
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
    // Without this a renamed file would make its members look as if no code named them.
    if (!isThere)
      throw DataError("no source begins with " + source + ", where " + members.EnumName() + " is looked for");
  }
  return named;
}
