/*
 * Translates between typed memory and JSON text, steered by FieldType descriptions. Writer visits
 * the fields of a record and hands each value to a JsonWriter by its kind, calling itself for
 * lists, maps and nested records. Reader goes the other way: it walks the text with a JsonReader
 * and looks up each key of a record in a FieldTable to find where the value belongs. A value of
 * the wrong kind is logged and passed over, while broken syntax throws. The Json functions at the
 * end make a Writer or Reader for each call.
 */
#include "engine/data/Json.h"

#include <charconv>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/JsonReader.h"
#include "engine/data/JsonWriter.h"

namespace {
using Kind = FieldType::Kind;
constexpr const char* VectorParts[] = {"x", "y", "z", "w"};
constexpr int MostDepth = 200;

class Writer : FieldVisitor {
public:
  explicit Writer(Json::Style style) : _out(style == Json::Style::Indented) {}

  void WriteRecord(Object& record) {
    // Counts nested records, so that a cycle ends in an exception and not in a stack overflow. A
    // throw leaves the count raised, but the Writer is given up with it.
    if (++_depth > MostDepth) throw std::logic_error("a record that holds itself can't be written");
    _out.BeginObject();
    record.VisitFields(*this);
    _out.EndObject();
    --_depth;
  }

  // The pointer is cast by the kind alone, so it must point to exactly what the type describes.
  void Write(const void* value, const FieldType& type) {
    switch (type.GetKind()) {
      case Kind::Bool: _out.Bool(*static_cast<const bool*>(value)); break;
      case Kind::Int32:
      case Kind::Enum: _out.Integer(*static_cast<const int32_t*>(value)); break;
      case Kind::UInt32: _out.Integer(*static_cast<const uint32_t*>(value)); break;
      case Kind::Int64: _out.Integer(*static_cast<const int64_t*>(value)); break;
      case Kind::UInt64: _out.Unsigned(*static_cast<const uint64_t*>(value)); break;
      case Kind::Float: _out.Float(*static_cast<const float*>(value)); break;
      case Kind::Double: _out.Double(*static_cast<const double*>(value)); break;
      case Kind::Text: _out.Text(*static_cast<const std::string*>(value)); break;
      case Kind::Parsed: _out.Text(static_cast<const ParsedType&>(type).Print(value)); break;
      case Kind::Vector: WriteVector(static_cast<const float*>(value), static_cast<const VectorType&>(type)); break;
      case Kind::List: WriteList(value, static_cast<const ListType&>(type)); break;
      case Kind::Map: WriteMap(value, static_cast<const MapType&>(type)); break;
      case Kind::Record:
        if (Object* record = static_cast<const RecordType&>(type).Get(value)) {
          WriteRecord(*record);
        } else {
          _out.Null();
        }
        break;
      case Kind::Handle: _out.Null(); break;  // stands for an object of this run alone
    }
  }

  std::string Take() { return _out.Take(); }

private:
  void Visit(const char* name, void* value, const FieldType& type) override {
    // A handle as a field is left out with its name. Inside a list or map it is written as null,
    // since the item or key there needs a value.
    if (type.GetKind() == Kind::Handle) return;
    _out.Name(name);
    Write(value, type);
  }

  void WriteVector(const float* parts, const VectorType& type) {
    _out.BeginObject();
    for (int i = 0; i < type.Count; ++i) {
      _out.Name(VectorParts[i]);
      _out.Float(parts[i]);
    }
    _out.EndObject();
  }

  void WriteList(const void* list, const ListType& type) {
    if (type.IsNull(list)) return _out.Null();
    _out.BeginList();
    for (size_t i = 0; i < type.Size(list); ++i) Write(type.At(list, i), type.Item);
    _out.EndList();
  }

  void WriteMap(const void* map, const MapType& type) {
    if (type.IsNull(map)) return _out.Null();
    _out.BeginObject();
    type.Each(map, [&](const void* key, void* value) {
      WriteKey(key, type.Key);
      Write(value, type.Value);
    });
    _out.EndObject();
  }

  // JSON allows only texts as names, so numbers become decimal text. An enum key goes by its
  // member name, unlike an enum value, which is a number; without a name it falls back to its
  // digits.
  void WriteKey(const void* key, const FieldType& type) {
    switch (type.GetKind()) {
      case Kind::Text: return _out.Name(*static_cast<const std::string*>(key));
      case Kind::Int32: return _out.Name(std::to_string(*static_cast<const int32_t*>(key)));
      case Kind::UInt32: return _out.Name(std::to_string(*static_cast<const uint32_t*>(key)));
      case Kind::Int64: return _out.Name(std::to_string(*static_cast<const int64_t*>(key)));
      case Kind::Enum: {
        int32_t value = *static_cast<const int32_t*>(key);
        const std::string* name = static_cast<const EnumType&>(type).Members.NameOf(value);
        return _out.Name(name ? *name : std::to_string(value));
      }
      default: throw std::logic_error("keys of a map in JSON are texts, integers or enums");
    }
  }

  JsonWriter _out;
  int _depth = 0;
};

/// The fields of one record by name. Texts mostly hold them in the order of the list, so that the search starts behind
/// the field that was found last.
class FieldTable : FieldVisitor {
public:
  explicit FieldTable(Object& record) {
    _fields.reserve(32);
    record.VisitFields(*this);
  }

  struct Field {
    std::string_view Name;
    void* Value;
    const FieldType* Type;
  };
  // Goes round the table once at most. With fields A, B, C and A just found, B is hit at the first
  // try; an unknown name costs a full turn and leaves _next at the same place.
  const Field* Find(std::string_view name) {
    for (size_t i = 0; i < _fields.size(); ++i) {
      // A hit on the last field leaves _next one past the end.
      if (_next == _fields.size()) _next = 0;
      const Field& field = _fields[_next++];
      if (field.Name == name) return &field;
    }
    return nullptr;
  }

private:
  void Visit(const char* name, void* value, const FieldType& type) override { _fields.push_back({name, value, &type}); }

  std::vector<Field> _fields;
  size_t _next = 0;
};

class Reader {
public:
  explicit Reader(std::string_view text) : _in(text) {}

  void End() { _in.End(); }

  void FillRecord(Object& record) {
    FieldTable fields(record);
    std::string_view name;
    _in.BeginObject();
    while (_in.NextMember(name)) {
      // The key is looked up before its value is read, because name may point into a buffer of the
      // JsonReader that the next text overwrites.
      if (const FieldTable::Field* field = fields.Find(name)) {
        _field = field->Name;
        Read(field->Value, *field->Type);
      } else {
        _in.Skip();
      }
    }
  }

  // Each way through must consume exactly one value of the text, by reading, Refuse or Skip.
  // Otherwise the loops that call this would find the rest of it where they expect a comma or a
  // closing bracket.
  void Read(void* value, const FieldType& type) {
    JsonReader::Kind found = _in.Peek();
    if (found == JsonReader::Kind::Null) return ReadNull(value, type);
    switch (type.GetKind()) {
      case Kind::Bool:
        if (found != JsonReader::Kind::Bool) return Refuse();
        *static_cast<bool*>(value) = _in.Bool();
        return;
      case Kind::Int32: return ReadNumber(found, static_cast<int32_t*>(value));
      case Kind::UInt32: return ReadNumber(found, static_cast<uint32_t*>(value));
      case Kind::Int64: return ReadNumber(found, static_cast<int64_t*>(value));
      case Kind::UInt64: return ReadNumber(found, static_cast<uint64_t*>(value));
      case Kind::Float: return ReadNumber(found, static_cast<float*>(value));
      case Kind::Double: return ReadNumber(found, static_cast<double*>(value));
      case Kind::Text:
        if (found != JsonReader::Kind::Text) return Refuse();
        *static_cast<std::string*>(value) = _in.Text();
        return;
      case Kind::Enum:
        if (found == JsonReader::Kind::Number) return ReadNumber(found, static_cast<int32_t*>(value));
        [[fallthrough]];
      case Kind::Parsed:
        if (found != JsonReader::Kind::Text) return Refuse();
        // The text has been consumed already, so this reports without the Skip that Refuse would
        // add.
        if (!SetFromText(value, type, _in.Text())) Report();
        return;
      case Kind::Vector:
        if (found != JsonReader::Kind::Object) return Refuse();
        return ReadVector(static_cast<float*>(value), static_cast<const VectorType&>(type));
      case Kind::List:
        if (found != JsonReader::Kind::List) return Refuse();
        return ReadList(value, static_cast<const ListType&>(type));
      case Kind::Map:
        if (found != JsonReader::Kind::Object) return Refuse();
        return ReadMap(value, static_cast<const MapType&>(type));
      case Kind::Record: {
        Object* record =
            found == JsonReader::Kind::Object ? static_cast<const RecordType&>(type).Renew(value) : nullptr;
        return record ? FillRecord(*record) : Refuse();
      }
      case Kind::Handle: return _in.Skip();
    }
  }

private:
  void ReadNull(void* value, const FieldType& type) {
    _in.Null();
    switch (type.GetKind()) {
      case Kind::Text: static_cast<std::string*>(value)->clear(); break;
      case Kind::List: static_cast<const ListType&>(type).SetNull(value); break;
      case Kind::Map: static_cast<const MapType&>(type).SetNull(value); break;
      case Kind::Record: static_cast<const RecordType&>(type).SetNull(value); break;
      default: break;  // plain values have no null and keep their default
    }
  }

  // First tries the direct conversion, which must use up the whole text, so that large 64-bit
  // integers keep every digit. For an int32_t, 3.0 stops at the point and 3000000000 is out of
  // range: both go on to Narrow, which takes the first as 3 and refuses the second. The field
  // changes only on success.
  template <class Number>
  void ReadNumber(JsonReader::Kind found, Number* value) {
    if (found != JsonReader::Kind::Number) return Refuse();
    std::string_view text = _in.Number();
    Number number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error == std::errc() && end == text.data() + text.size()) {
      *value = number;
    } else if (!Narrow(text, value)) {
      Report();
    }
  }

  /// Other writers put whole numbers as 3.0 or 1e5, and tiny ones that single precision takes for 0.
  template <class Number>
  static bool Narrow(std::string_view text, Number* value) {
    double real = 0;
    if (std::from_chars(text.data(), text.data() + text.size(), real).ec != std::errc()) return false;
    if constexpr (std::is_integral_v<Number>) {
      constexpr double most = 9007199254740992;  // from here on a double skips integers
      // The size is checked before the cast, as a double like 1e300 has no int64_t. 1e5 passes as
      // 100000, 2.5 fails because it isn't whole, and -1 fails for an unsigned field.
      if (real != std::floor(real) || std::abs(real) > most || !std::in_range<Number>(int64_t(real))) return false;
      *value = Number(int64_t(real));
      return true;
    } else {
      // 1e39 turns infinite as a float and is refused.
      if (!std::isfinite(Number(real))) return false;
      *value = Number(real);
      return true;
    }
  }

  // Parts that the text lacks keep their value. The search ends at Count, so a "w" for a vector of
  // three parts is skipped without a message, while a known part that isn't a number, null
  // included, is reported.
  void ReadVector(float* parts, const VectorType& type) {
    std::string_view name;
    _in.BeginObject();
    while (_in.NextMember(name)) {
      int part = 0;
      while (part < type.Count && name != VectorParts[part]) ++part;
      part < type.Count ? ReadNumber(_in.Peek(), &parts[part]) : _in.Skip();
    }
  }

  // An item that doesn't fit stays as Add made it, so those behind it keep their index.
  void ReadList(void* list, const ListType& type) {
    type.Renew(list);
    _in.BeginList();
    while (_in.NextItem()) Read(type.Add(list), type.Item);
  }

  void ReadMap(void* map, const MapType& type) {
    type.Renew(map);
    std::string_view name;
    _in.BeginObject();
    while (_in.NextMember(name)) {
      int64_t scratch;  // room for any key but a text
      bool isText = type.Key.GetKind() == Kind::Text;
      // Keys other than texts are tried on the scratch first, so that one that doesn't fit adds no
      // entry to the map.
      if (!isText && !SetFromText(&scratch, type.Key, name)) {
        Refuse();
        continue;
      }
      // The key is set before the value is read, as name may not outlast the next text. Where Add
      // gives null, the value is skipped.
      void* value = type.Add(map, [&](void* key) { (void)SetFromText(key, type.Key, name); });
      value ? Read(value, type.Value) : _in.Skip();
    }
  }

  // For a value that is still unread. After reading it, Report alone must be used, or the Skip
  // would hit whatever follows.
  void Refuse() {
    Report();
    _in.Skip();
  }
  void Report() const { LogWarning("JSON, " + _in.Place() + ": a value doesn't fit the field " + std::string(_field)); }

  JsonReader _in;
  std::string_view _field = "(none)";
};
}  // namespace

std::string Json::Write(const Object& record, Style style) {
  Writer writer(style);
  writer.WriteRecord(const_cast<Object&>(record));  // field lists show fields to readers and writers alike
  return writer.Take();
}

// Expects an object, so a null at the top throws here, while ReadValue accepts it. Fields are set
// as they are read: when a syntax error throws, the earlier ones have already changed.
void Json::Fill(Object& record, std::string_view text) {
  Reader reader(text);
  reader.FillRecord(record);
  reader.End();
}

std::string Json::WriteValue(const void* value, const FieldType& type, Style style) {
  Writer writer(style);
  writer.Write(value, type);
  return writer.Take();
}

void Json::ReadValue(void* value, const FieldType& type, std::string_view text) {
  Reader reader(text);
  reader.Read(value, type);
  reader.End();
}
