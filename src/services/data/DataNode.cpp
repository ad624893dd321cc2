/*
 * Holds a tree of data in which a node is a plain value, a map of children or a packed JSON text.
 * OfJson leaves large texts packed; Children, and with it Find and the index operator, unpacks one
 * level at a time, so a branch nobody looks into stays text. Set changes the tree and removes what
 * becomes empty, and WriteTo turns it back into JSON. Reading a const node may thus rebuild it
 * inside, so one thread at a time may use it.
 */
#include "services/data/DataNode.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "engine/data/JsonReader.h"
#include "engine/data/JsonValue.h"
#include "engine/data/JsonWriter.h"

namespace {
constexpr size_t SmallestPacked = 256;

/// Only the plain form counts as a number: "7", not "07" or "+7".
std::optional<int32_t> NumberOf(std::string_view key) {
  int32_t number = 0;
  // 11 characters are enough for "-2147483648". What doesn't fit 32 bits, such as "2147483648", is
  // a text as well.
  if (key.empty() || key.size() > 11 || (key[0] == '0' && key.size() > 1) || key.starts_with("-0")) return {};
  auto [end, error] = std::from_chars(key.data(), key.data() + key.size(), number);
  return error == std::errc() && end == key.data() + key.size() ? std::optional(number) : std::nullopt;
}
}  // namespace

// Numbers come first, by value, then all other keys by their bytes: "2", "10", "07", "a". WriteTo
// needs this to meet the items of a list in order.
bool DataNode::KeyOrder::operator()(std::string_view a, std::string_view b) const {
  // A quick test: digits and the minus sign are not above '9', so two keys that begin higher need
  // no parsing.
  auto mayBeNumber = [](std::string_view key) { return !key.empty() && key[0] <= '9'; };
  if (!mayBeNumber(a) && !mayBeNumber(b)) return a < b;
  auto numberA = NumberOf(a), numberB = NumberOf(b);
  if (numberA && numberB) return *numberA < *numberB;
  if (numberA || numberB) return numberA.has_value();
  return a < b;
}

DataNode::DataNode(const DataNode& other)
    : _value(other._value),
      _children(other._children ? std::make_unique<ChildMap>(*other._children) : nullptr),
      _packed(other._packed ? std::make_unique<PackedJson>(*other._packed) : nullptr),
      _listSize(other._listSize) {}

DataNode DataNode::OfJson(std::string json) {
  // A text value has no children to unpack, so it is read at once whatever its length. A
  // compressed one stays packed even if short, as it isn't readable JSON.
  const bool isShort = json.size() < SmallestPacked || json[0] == '"';
  if (isShort && !PackedJson::IsCompressed(json)) return JsonValue::Read(json);
  DataNode node;
  node._packed = std::make_unique<PackedJson>(std::move(json));
  return node;
}

/// One level only: what is large below it stays text.
void DataNode::Unpack() const {
  if (!_packed) return;
  // Has to outlive the reader, which only looks at it.
  const std::string json = _packed->Text();
  auto children = std::make_unique<ChildMap>();
  uint32_t listSize = 0;
  JsonReader reader(json);
  auto take = [&](std::string key) {
    DataNode child = OfJson(std::string(reader.Whole()));
    // The hint makes this quick for keys in order. The first of two equal names would stay, so a
    // packed text has to hold each name once.
    if (!child.IsEmpty()) children->emplace_hint(children->end(), std::move(key), std::move(child));
  };
  if (reader.Peek() == JsonReader::Kind::List) {
    // Empty items are counted although they get no child, so the others keep their numbers.
    for (reader.BeginList(); reader.NextItem();) take(std::to_string(listSize++));
  } else {
    reader.BeginObject();
    for (std::string_view name; reader.NextMember(name);) take(std::string(name));
  }
  // Only now, or a text that can't be read would count as nothing from then on.
  _packed = nullptr;
  _children = std::move(children);
  _listSize = listSize;
}

DataNode::DataNode(const JsonValue& json) {
  if (auto* value = json.As<bool>()) _value = *value;
  if (auto* value = json.As<int64_t>()) _value = *value;
  if (auto* value = json.As<double>()) _value = *value;
  if (auto* value = json.As<std::string>()) _value = *value;

  ChildMap children;
  if (auto* items = json.As<JsonValue::List>()) {
    for (size_t i = 0; i < items->size(); ++i) {
      DataNode child = (*items)[i];
      // [null,5] becomes the one child "1" with a list size of 2, from which WriteTo restores the
      // null.
      if (!child.IsEmpty()) children.emplace_hint(children.end(), std::to_string(i), std::move(child));
    }
    _listSize = children.empty() ? 0 : uint32_t(items->size());
  }
  if (auto* members = json.As<JsonValue::Members>()) {
    for (auto& [name, value] : *members) {
      DataNode child = value;
      if (child.IsEmpty()) {
        // The last member of a name counts, even an empty one, which takes the earlier away.
        children.erase(name);
      } else {
        children.insert_or_assign(name, std::move(child));
      }
    }
  }
  if (!children.empty()) _children = std::make_unique<ChildMap>(std::move(children));
}

const DataNode::ChildMap& DataNode::Children() const {
  static const ChildMap none;
  Unpack();
  return _children ? *_children : none;
}

// A bool or a text isn't converted; it gives the same as no value.
int64_t DataNode::ToInteger(int64_t absent) const {
  if (auto* value = std::get_if<int64_t>(&_value)) return *value;
  if (auto* value = std::get_if<double>(&_value)) return JsonValue(*value).ToInteger();
  return absent;
}

std::string DataNode::ToText() const {
  auto* text = std::get_if<std::string>(&_value);
  return text ? *text : "";
}

// An estimate, not the length of the JSON: an unpacked {"ab":"xyz"} counts 4 for itself, 4 + 2 for
// the key and 3 for the text, together 13. A packed node reports the size of its pack.
int64_t DataNode::Size() const {
  constexpr int64_t marks = 4;  // quotation marks, colon, comma
  if (_packed) return int64_t(_packed->Size());
  auto* text = std::get_if<std::string>(&_value);
  int64_t size = IsEmpty() ? 0 : text ? int64_t(text->size()) : marks;
  for (auto& [key, child] : Children()) size += marks + int64_t(key.size()) + child.Size();
  return size;
}

void DataNode::Pack(bool isCompressed) {
  // Writes the tree as one text and lets OfJson decide: below 256 bytes it comes back unpacked.
  if (_children) *this = OfJson(ToJson());
  if (_packed && isCompressed) _packed->Compress();
}

// Counts marks without parsing: {"a":1,"b":[2,3]} gives 4. Commas within texts count too, so the
// result may be too high, and a single plain value gives 0.
int64_t DataNode::CountValues(std::string_view json) {
  return std::ranges::count_if(json, [](char c) { return c == ',' || c == '[' || c == '{'; });
}

// Unpacks only the nodes along the path. Empty counts as absent and gives null, whereas the index
// operator gives a shared empty node, so that lookups can be chained.
const DataNode* DataNode::Find(const DataPath& path) const {
  const DataNode* node = this;
  for (auto& key : path.Keys()) {
    auto child = node->Children().find(key);
    if (child == node->Children().end()) return nullptr;
    node = &child->second;
  }
  return node->IsEmpty() ? nullptr : node;
}

const DataNode& DataNode::operator[](std::string_view key) const {
  static const DataNode none;
  auto child = Children().find(key);
  return child != Children().end() ? child->second : none;
}

void DataNode::Set(const DataPath& path, size_t depth, DataNode&& node) {
  if (depth == path.Size()) {
    *this = std::move(node);
    return;
  }
  Unpack();
  auto& key = path[depth];
  // Removing creates nothing on the way. Parents that become empty go too: without "c",
  // {"a":{"b":{"c":1}}} is empty as a whole. A list that keeps other items keeps its size, so
  // [1,2] without its last item is written as [1,null].
  if (node.IsEmpty()) {
    if (!_children) return;
    auto child = _children->find(key);
    if (child == _children->end()) return;
    child->second.Set(path, depth + 1, std::move(node));
    if (child->second.IsEmpty()) _children->erase(child);
    if (_children->empty()) *this = DataNode();
    return;
  }

  // A node has either a value or children: setting something below a plain value replaces that
  // value.
  _value = {};
  if (!_children) _children = std::make_unique<ChildMap>();
  if (_listSize > 0) {  // an item more keeps a list one, any other key makes it an object
    auto index = NumberOf(key);
    // In a list of 3, key "1" keeps the size and "3" makes it 4; "5" or "x" turns it into an
    // object.
    bool isItem = index && *index >= 0 && uint32_t(*index) <= _listSize;
    _listSize = isItem ? std::max(_listSize, uint32_t(*index) + 1) : 0;
  }
  (*_children)[key].Set(path, depth + 1, std::move(node));
}

void DataNode::WriteTo(JsonWriter& writer) const {
  if (_packed) {
    // Written as it stands, without unpacking.
    writer.Json(_packed->Text());
  } else if (_listSize > 0) {
    writer.BeginList();
    uint32_t next = 0;
    for (auto& [key, child] : Children()) {
      // Fills the gaps: a size of 3 with the one child "1" gives null, the child, null. Each key
      // is a number here, as Set ends the list at any other.
      for (uint32_t index = uint32_t(*NumberOf(key)); next < index; ++next) writer.Null();
      child.WriteTo(writer);
      ++next;
    }
    for (; next < _listSize; ++next) writer.Null();
    writer.EndList();
  } else if (_children) {
    writer.BeginObject();
    for (auto& [key, child] : *_children) {
      writer.Name(key);
      child.WriteTo(writer);
    }
    writer.EndObject();
  } else if (auto* value = std::get_if<bool>(&_value)) {
    writer.Bool(*value);
  } else if (auto* value = std::get_if<int64_t>(&_value)) {
    writer.Integer(*value);
  } else if (auto* value = std::get_if<double>(&_value)) {
    writer.Double(*value);
  } else if (auto* value = std::get_if<std::string>(&_value)) {
    writer.Text(*value);
  } else {
    writer.Null();
  }
}

std::string DataNode::ToJson() const {
  if (_packed) return _packed->Text();
  JsonWriter writer;
  WriteTo(writer);
  return writer.Take();
}
