/*
 * Reads JSON from a string piece by piece, moving _position forward and building no tree. The
 * caller asks Peek for the kind of the next value and then calls the matching method; lists and
 * objects are opened with a Begin method and walked with NextItem or NextMember until these return
 * false. _isAfterValue carries over from one call to the next whether a comma is due. Broken
 * syntax ends in Fail, which throws a DataError with the place.
 */
#include "engine/data/JsonReader.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Utf16.h"
#include "engine/data/DataError.h"

namespace {
constexpr int MostNesting = 200;  // far beyond any data of ours, far below the end of the stack

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
}  // namespace

// Skips blanks and shows the next character without taking it. The end of the text throws here, so
// callers may look at _position without a check.
char JsonReader::Next() {
  while (_position < _text.size()) {
    char c = _text[_position];
    if (c != ' ' && c != '\n' && c != '\r' && c != '\t') return c;
    ++_position;
  }
  Fail("the text ends too early");
}

void JsonReader::Take(char expected, const char* why) {
  if (Next() != expected) Fail(why);
  ++_position;
}

JsonReader::Kind JsonReader::Peek() {
  char c = Next();
  switch (c) {
    case 'n': return Kind::Null;
    case 't':
    case 'f': return Kind::Bool;
    case '"': return Kind::Text;
    case '[': return Kind::List;
    case '{': return Kind::Object;
    default:
      if (c != '-' && !IsDigit(c)) Fail("no value");
      return Kind::Number;
  }
}

void JsonReader::Null() {
  Next();
  if (!_text.substr(_position).starts_with("null")) Fail("no value");
  _position += 4;
  _isAfterValue = true;
}

bool JsonReader::Bool() {
  bool value = Next() == 't';
  std::string_view word = value ? "true" : "false";
  if (!_text.substr(_position).starts_with(word)) Fail("no value");
  _position += word.size();
  _isAfterValue = true;
  return value;
}

// Checks the grammar and leaves the conversion to the caller. After a leading 0 no further digit
// is taken: 012 yields 0, and the 12 left over fails at the next step, in a list for want of a
// comma.
std::string_view JsonReader::Number() {
  Next();
  size_t start = _position;
  auto has = [&](char c) { return _position < _text.size() && _text[_position] == c; };
  auto digits = [&] {
    size_t first = _position;
    while (_position < _text.size() && IsDigit(_text[_position])) ++_position;
    if (_position == first) Fail("no number");
  };

  if (has('-')) ++_position;
  if (has('0')) {
    ++_position;
  } else {
    digits();
  }
  if (has('.')) {
    ++_position;
    digits();
  }
  if (has('e') || has('E')) {
    ++_position;
    if (has('+') || has('-')) ++_position;
    digits();
  }
  _isAfterValue = true;
  return _text.substr(start, _position - start);
}

// Without a backslash the result is a view into the text itself. Otherwise it lies in _unescaped
// and lasts until the next text with an escape.
std::string_view JsonReader::Text() {
  Take('"', "no text");
  size_t start = _position;
  while (_position < _text.size()) {
    uint8_t c = _text[_position];
    if (c == '\\') return Unescape(start);
    if (c < 0x20) Fail("a line break or control sign inside a text");
    ++_position;
    if (c == '"') {
      _isAfterValue = true;
      return _text.substr(start, _position - 1 - start);
    }
  }
  Fail("a text that is never closed");
}

/// The text from `from` on, whose first escape stands at the present position.
std::string_view JsonReader::Unescape(size_t from) {
  _unescaped.assign(_text.substr(from, _position - from));
  while (_position < _text.size()) {
    char c = _text[_position++];
    if (c == '"') {
      _isAfterValue = true;
      return _unescaped;
    }
    if (uint8_t(c) < 0x20) Fail("a line break or control sign inside a text");
    if (c != '\\') {
      _unescaped += c;
      continue;
    }
    char escape = _position < _text.size() ? _text[_position++] : '\0';
    // Both strings run in step: n and the line feed stand at index 5.
    constexpr std::string_view letters = "\"\\/bfnrt", signs = "\"\\/\b\f\n\r\t";
    if (size_t i = letters.find(escape); i != letters.npos) {
      _unescaped += signs[i];
    } else if (escape == 'u') {
      char16_t units[2] = {char16_t(HexUnit())};
      // D800 to DBFF begin a surrogate pair. D83D masked with FC00 is D800, so a second escape
      // right behind it is read too, and both units are converted together.
      bool isPair = (units[0] & 0xFC00) == 0xD800 && _text.substr(_position).starts_with("\\u");
      if (isPair) {
        _position += 2;
        units[1] = char16_t(HexUnit());
      }
      _unescaped += Utf16::FromUnits({units, isPair ? 2u : 1u});
    } else {
      Fail("an unknown escape");
    }
  }
  Fail("a text that is never closed");
}

char32_t JsonReader::HexUnit() {
  unsigned unit = 0;
  const char *start = _text.data() + _position, *end = start + std::min<size_t>(4, _text.size() - _position);
  // Too few characters, or one that isn't hexadecimal, stop the parse before start + 4.
  if (std::from_chars(start, end, unit, 16).ptr != start + 4) Fail("an escape without its four digits");
  _position += 4;
  return unit;
}

void JsonReader::Begin(char bracket) {
  Take(bracket, bracket == '[' ? "no list" : "no object");
  if (++_depth > MostNesting) Fail("nested too deeply");
  _isAfterValue = false;
}

// In [1,2] no comma is due before 1; reading it sets _isAfterValue, so the next call takes the
// comma before 2. In [1,] the comma is taken as well, and the caller then meets the bracket, where
// Peek fails.
bool JsonReader::Continue(char endBracket) {
  if (Next() == endBracket) {
    ++_position;
    --_depth;
    // The closed list or object is itself a value of the one around it.
    _isAfterValue = true;
    return false;
  }
  if (_isAfterValue) Take(',', "a comma is missing");
  _isAfterValue = false;
  return true;
}

void JsonReader::BeginList() { Begin('['); }
bool JsonReader::NextItem() { return Continue(']'); }
void JsonReader::BeginObject() { Begin('{'); }

bool JsonReader::NextMember(std::string_view& name) {
  if (!Continue('}')) return false;
  name = Text();
  Take(':', "a colon is missing");
  return true;
}

// Goes through the regular methods, so that skipped values must be valid JSON too and Begin limits
// the recursion.
void JsonReader::Skip() {
  std::string_view name;
  switch (Peek()) {
    case Kind::Null: Null(); break;
    case Kind::Bool: Bool(); break;
    case Kind::Number: Number(); break;
    case Kind::Text: Text(); break;
    case Kind::List:
      BeginList();
      while (NextItem()) Skip();
      break;
    case Kind::Object:
      BeginObject();
      while (NextMember(name)) Skip();
      break;
  }
}

std::string_view JsonReader::Whole() {
  Peek();
  const size_t begin = _position;
  Skip();
  return _text.substr(begin, _position - begin);
}

void JsonReader::End() {
  if (_text.find_first_not_of(" \n\r\t", _position) != _text.npos) Fail("text behind the end");
}

std::string JsonReader::Place() const {
  std::string_view before = _text.substr(0, _position);
  size_t line = std::ranges::count(before, '\n') + 1;
  // Without a line break before the position, rfind gives npos, and npos + 1 wraps to 0. Columns
  // count bytes, from 1.
  size_t column = before.size() - (before.rfind('\n') + 1) + 1;
  return "line " + std::to_string(line) + ", column " + std::to_string(column);
}

void JsonReader::Fail(std::string_view why) const { throw DataError("JSON, " + Place() + ": " + std::string(why)); }
