#pragma once
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

/// Writes JSON text value by value and sets the commas itself. Compact, or indented for people.
class JsonWriter {
public:
  explicit JsonWriter(bool isIndented = false) : _isIndented(isIndented) {}

  void Null();
  void Bool(bool value);
  void Integer(int64_t value);
  void Unsigned(uint64_t value);
  /// The shortest form that reads back as the same number; infinity and "no number", which JSON lacks, become null.
  void Float(float value);
  void Double(double value);
  void Text(std::string_view value);

  /// A value that is JSON already, as it stands.
  void Json(std::string_view text);

  void BeginList() { Begin('['); }
  void EndList() { End(']'); }
  void BeginObject() { Begin('{'); }
  void Name(std::string_view name);  ///< Before each value of an object.
  void Field(std::string_view name, std::string_view text) { Name(name), Text(text); }
  void Field(std::string_view name, std::integral auto number) { Name(name), Integer(number); }
  void EndObject() { End('}'); }

  /// The finished text; the writer is empty then.
  std::string Take() { return std::move(_text); }

private:
  template <class Number>
  void WriteNumber(Number value);
  void WriteText(std::string_view text);
  void BeginValue();
  void Begin(char bracket);
  void End(char bracket);
  void BreakLine();

  std::string _text;
  bool _isIndented;
  bool _needsComma = false, _isAfterName = false;
  int _depth = 0;
};
