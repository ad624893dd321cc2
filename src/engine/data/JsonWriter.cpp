/*
 * Appends JSON to one string, with two flags and a depth in place of a stack. Values, names and
 * opening brackets pass through BeginValue, which decides on comma and line break from what came
 * before. The caller must pair each Begin with its End, as nothing here checks it.
 */
#include "engine/data/JsonWriter.h"

#include <charconv>
#include <cmath>

#include "engine/core/Utf16.h"

namespace {
/// Whether a text stands in JSON as it is. Without a way out in its middle, the loop takes many letters at once.
bool IsPlain(std::string_view text) {
  bool isPlain = true;
  for (char c : text) isPlain &= c >= 0x20 && c != '"' && c != '\\';
  return isPlain;
}
}  // namespace

void JsonWriter::BreakLine() {
  if (!_isIndented) return;
  _text += '\n';
  _text.append(2 * _depth, ' ');
}

void JsonWriter::BeginValue() {
  // A value behind its name stays on that line and takes no comma; the name has already set both.
  if (!_isAfterName) {
    if (_needsComma) _text += ',';
    if (_depth > 0) BreakLine();
  }
  _isAfterName = false;
  _needsComma = true;
}

void JsonWriter::Json(std::string_view text) {
  BeginValue();
  _text.append(text);
}

void JsonWriter::Begin(char bracket) {
  BeginValue();
  _text += bracket;
  ++_depth;
  // The first item takes no comma. If none comes, End still finds false here and closes as []
  // without a line break.
  _needsComma = false;
}

void JsonWriter::End(char bracket) {
  --_depth;
  if (_needsComma) BreakLine();
  _text += bracket;
  // The closed list or object was itself a value, so its next sibling needs a comma.
  _needsComma = true;
}

void JsonWriter::Name(std::string_view name) {
  BeginValue();
  WriteText(name);
  _text += _isIndented ? ": " : ":";
  _isAfterName = true;
}

template <class Number>
void JsonWriter::WriteNumber(Number value) {
  BeginValue();
  char digits[32];
  _text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

void JsonWriter::Null() {
  BeginValue();
  _text += "null";
}

void JsonWriter::Bool(bool value) {
  BeginValue();
  _text += value ? "true" : "false";
}

void JsonWriter::Integer(int64_t value) { WriteNumber(value); }
void JsonWriter::Unsigned(uint64_t value) { WriteNumber(value); }
void JsonWriter::Float(float value) { std::isfinite(value) ? WriteNumber(value) : Null(); }
void JsonWriter::Double(double value) { std::isfinite(value) ? WriteNumber(value) : Null(); }

void JsonWriter::Text(std::string_view value) {
  BeginValue();
  WriteText(value);
}

void JsonWriter::WriteText(std::string_view text) {
  if (IsPlain(text)) {  // nearly all are, and names of fields always
    const size_t start = _text.size();
    // Filling with quotes sets both ends at once; the text is then copied between them.
    _text.resize(start + text.size() + 2, '"');
    text.copy(&_text[start + 1], text.size());
    return;
  }
  std::string repaired;
  for (char c : text) {
    if (c & 0x80) {
      text = repaired = Utf16::Repair(text);
      break;
    }
  }
  _text += '"';
  size_t written = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    uint8_t c = text[i];
    if (c >= 0x20 && c != '"' && c != '\\') continue;
    _text += text.substr(written, i - written);
    // `written` is the first byte not yet copied. For a"b, the quote at 1 first copies a, then
    // sets 2, and b follows after the loop.
    written = i + 1;
    constexpr std::string_view signs = "\"\\\b\f\n\r\t", letters = "\"\\bfnrt";
    if (size_t known = signs.find(char(c)); known != signs.npos) {
      // Both strings pair up by position: the newline is at 4 in `signs`, and so is n in
      // `letters`.
      _text += {'\\', letters[known]};
    } else {
      _text += {'\\', 'u', '0', '0', char('0' + (c >> 4)), "0123456789abcdef"[c & 15]};
    }
  }
  _text += text.substr(written);
  _text += '"';
}
