#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// Reads JSON text from front to back, one value after the other, without building anything. The caller asks for what
/// comes next and takes it or skips it:
///
///   reader.BeginObject();
///   while (reader.NextMember(name)) { if (name == "hp") hp = reader.Number(); else reader.Skip(); }
///
/// Whatever isn't JSON throws a `DataError` that names line and column.
class JsonReader {
public:
  enum class Kind { Null, Bool, Number, Text, List, Object };

  explicit JsonReader(std::string_view text) : _text(text) {}

  /// What comes next; nothing is taken.
  Kind Peek();

  void Null();
  bool Bool();
  /// The number as it is written.
  std::string_view Number();
  /// Valid until the next text or name is read.
  std::string_view Text();

  void BeginList();
  bool NextItem();  ///< Before each item. False at the end of the list, which is over then.
  void BeginObject();
  bool NextMember(std::string_view& name);  ///< Before each value; the name is valid until the next text is read.

  /// Passes over one whole value.
  void Skip();
  /// The same; answers the value as it is written.
  std::string_view Whole();
  /// Throws where something other than blanks follows.
  void End();

  /// "line 3, column 17"
  std::string Place() const;
  [[noreturn]] void Fail(std::string_view why) const;

private:
  char Next();
  void Take(char expected, const char* why);
  void Begin(char bracket);
  bool Continue(char endBracket);
  std::string_view Unescape(size_t from);
  char32_t HexUnit();

  std::string_view _text;
  size_t _position = 0;
  bool _isAfterValue = false;
  int _depth = 0;
  std::string _unescaped;
};
