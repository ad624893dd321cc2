#pragma once
#include <string_view>

/// The words, numbers, literals and signs of C++ code in turn, without comments and space.
///
///   for (CodeTokens code(text); code.Next();) … code.Token() …
class CodeTokens {
public:
  explicit CodeTokens(std::string_view code) : _rest(code) {}

  /// False at the end.
  bool Next();
  /// A literal comes with its quotes; "::" and "->" are one sign.
  std::string_view Token() const { return _token; }
  /// All that stands behind it.
  std::string_view Rest() const { return _rest; }
  bool IsWord() const { return IsOfWord(_token[0]); }
  bool IsText() const { return _token[0] == '"'; }

  static bool IsOfWord(char c);

private:
  std::string_view _token, _rest;
};
