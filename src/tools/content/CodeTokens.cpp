/*
 * Cuts code into tokens, one for each call of `Next`, which skips space and line comments and
 * moves `_rest` behind the token. Tokens are views into the given text, so that must outlive them.
 */
#include "tools/content/CodeTokens.h"

#include <algorithm>
#include <cctype>

bool CodeTokens::IsOfWord(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

bool CodeTokens::Next() {
  auto skip = [this](size_t count) { _rest.remove_prefix(std::min(count, _rest.size())); };
  skip(_rest.find_first_not_of(" \n\t"));
  while (_rest.starts_with("//")) {
    skip(_rest.find('\n'));
    skip(_rest.find_first_not_of(" \n\t"));
  }
  if (_rest.empty()) return false;

  const char first = _rest[0];
  size_t end = 1;
  // A backslash takes the next character along, so an escaped quote doesn't end the literal.
  if (first == '"' || first == '\'') {
    while (end < _rest.size() && _rest[end] != first) end += _rest[end] == '\\' ? 2 : 1;
    ++end;
  } else if (IsOfWord(first)) {
    const bool isNumber = first >= '0' && first <= '9';  // 10'000
    while (end < _rest.size() && (IsOfWord(_rest[end]) || (isNumber && _rest[end] == '\''))) ++end;
  } else if (_rest.starts_with("::") || _rest.starts_with("->")) {
    end = 2;
  }
  _token = _rest.substr(0, end);
  skip(end);
  return true;
}
