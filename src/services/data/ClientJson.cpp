/*
 * Reads JSON once and writes the tidy text as it goes, without building a tree. Take writes one
 * value and says whether it held anything; lists and objects write first and cut the text back
 * when nothing came of it. A key or depth that isn't allowed is noted in _isAllowed, which Run
 * judges at the end.
 */
#include "services/data/ClientJson.h"

#include <algorithm>
#include <vector>

#include "engine/data/JsonReader.h"
#include "engine/data/JsonValue.h"
#include "services/data/DataNode.h"

namespace {
/// In the text that is made, each member and item ends with a comma until the last one is known.
class Tidier {
public:
  explicit Tidier(std::string_view json) : _reader(json) { _text.reserve(json.size()); }

  std::optional<std::string> Run(size_t depth) {
    const bool hasContent = Take(depth);
    _reader.End();
    if (!_isAllowed) return {};
    return hasContent ? std::move(_text) : "null";
  }

private:
  /// Writes the next value. False, and nothing is written, where it is empty.
  bool Take(size_t depth) {
    // Only noted, and reading goes on: broken JSON further on still throws instead of counting as
    // a key that isn't allowed.
    _isAllowed &= depth <= DataPath::MostDepth;
    switch (_reader.Peek()) {
      case JsonReader::Kind::Null: return _reader.Null(), false;
      case JsonReader::Kind::Bool: return _text += _reader.Bool() ? "true" : "false", true;
      case JsonReader::Kind::Number: return TakeNumber(), true;
      case JsonReader::Kind::Text: return Write(_reader.Text()), true;
      case JsonReader::Kind::List: return TakeList(depth);
      case JsonReader::Kind::Object: return TakeObject(depth);
    }
    return false;
  }

  void TakeNumber() {
    const std::string_view number = _reader.Number();
    // Fewer than 18 characters always fit 64 bits and can be copied as they are. "-0", fractions,
    // exponents and longer numbers are rewritten by JsonValue.
    const bool isPlain = number.size() < 18 && number != "-0" && number.find_first_of(".eE") == number.npos;
    isPlain ? void(_text += number) : void(_text += JsonValue::Read(number).Write());
  }

  void Write(std::string_view text) {
    // Where char is signed, the bytes of letters beyond ASCII are negative and go through
    // JsonValue too.
    const bool isPlain = std::ranges::all_of(text, [](char c) { return c >= 0x20 && c != '"' && c != '\\'; });
    if (!isPlain) return void(_text += JsonValue(std::string(text)).Write());
    _text += '"';
    _text += text;
    _text += '"';
  }

  bool TakeList(size_t depth) {
    const size_t begin = _text.size();
    bool hasContent = false;
    _text += '[';
    for (_reader.BeginList(); _reader.NextItem(); _text += ',') {
      const bool isFull = Take(depth + 1);
      // Keeps the numbers of the items behind it: [null,1] stays as it is, while [null,null] is
      // cut away as a whole.
      if (!isFull) _text += "null";
      hasContent |= isFull;
    }
    hasContent ? void(_text.back() = ']') : _text.resize(begin);
    return hasContent;
  }

  struct Member {
    std::string key;
    size_t begin, end;  // in the text; equal where it is empty
  };

  bool TakeObject(size_t depth) {
    const size_t begin = _text.size();
    std::vector<Member> members;
    _text += '{';
    _reader.BeginObject();
    for (std::string_view name; _reader.NextMember(name);) {
      _isAllowed &= DataPath::IsKey(name);
      Member& member = members.emplace_back(std::string(name), _text.size());
      Write(member.key);
      _text += ':';
      // The name had to be written before its value was known, so an empty value takes it back:
      // {"a":null,"b":1} becomes {"b":1}.
      Take(depth + 1) ? void(_text += ',') : _text.resize(member.begin);
      member.end = _text.size();
    }
    // Members already in strict order, the usual case for a tidy text, are left where they are.
    auto isBefore = [](const Member& a, const Member& b) { return DataNode::KeyOrder()(a.key, b.key); };
    // Strictly: of several members of one name the last counts.
    const bool isTidy = std::ranges::adjacent_find(members, std::not_fn(isBefore)) == members.end();
    if (!isTidy) Sort(members, begin, isBefore);
    // More than the opening brace; its last comma becomes the closing one.
    const bool hasContent = _text.size() > begin + 1;
    hasContent ? void(_text.back() = '}') : _text.resize(begin);
    return hasContent;
  }

  template <class Order>
  void Sort(std::vector<Member>& members, size_t begin, Order isBefore) {
    // Stable, so that members of one name keep their order and the loop can take the last. If that
    // one is empty the name vanishes: {"a":1,"a":null} leaves nothing.
    std::ranges::stable_sort(members, isBefore);
    std::string sorted = "{";
    for (size_t i = 0; i < members.size(); ++i) {
      if (i + 1 < members.size() && members[i].key == members[i + 1].key) continue;
      sorted.append(_text, members[i].begin, members[i].end - members[i].begin);
    }
    // Only after all are copied, as the members' positions refer to the old text. All from begin
    // on belongs to this object.
    _text.replace(begin, std::string::npos, sorted);
  }

  JsonReader _reader;
  std::string _text;
  bool _isAllowed = true;
};
}  // namespace

std::optional<std::string> ClientJson::Tidy(std::string_view json, size_t depth) { return Tidier(json).Run(depth); }
