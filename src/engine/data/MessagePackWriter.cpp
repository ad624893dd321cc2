/*
 * Packs a value into MessagePack bytes by walking its field type, the counterpart of the reader.
 * Write picks the form by kind; lists and maps call it for their items, and a record's fields come
 * back to it through Visit, as the packer is itself the visitor. Lengths always stand before
 * contents, so each count must be known before the first element is written.
 */
#include <bit>

#include "engine/data/MessagePack.h"

namespace {
using Kind = FieldType::Kind;

class Packer : FieldVisitor {
public:
  void Write(const void* value, const FieldType& type) {
    switch (type.GetKind()) {
      case Kind::Bool: Byte(*static_cast<const bool*>(value) ? 0xC3 : 0xC2); break;
      case Kind::Int32:
      case Kind::Enum: Integer(*static_cast<const int32_t*>(value)); break;
      case Kind::UInt32: Unsigned(*static_cast<const uint32_t*>(value)); break;
      case Kind::Int64: Integer(*static_cast<const int64_t*>(value)); break;
      case Kind::UInt64: Unsigned(*static_cast<const uint64_t*>(value)); break;
      case Kind::Float: Float(*static_cast<const float*>(value)); break;
      case Kind::Double: Fixed(0xCB, std::bit_cast<uint64_t>(*static_cast<const double*>(value))); break;
      case Kind::Text: Text(*static_cast<const std::string*>(value)); break;
      case Kind::Parsed: Text(static_cast<const ParsedType&>(type).Print(value)); break;
      case Kind::Vector: Vector(static_cast<const float*>(value), static_cast<const VectorType&>(type)); break;
      case Kind::List: List(value, static_cast<const ListType&>(type)); break;
      case Kind::Map: Map(value, static_cast<const MapType&>(type)); break;
      case Kind::Record: Record(static_cast<const RecordType&>(type).Get(value)); break;
      case Kind::Handle: Nil(); break;  // stands for an object of this run alone
    }
  }

  std::string Take() { return std::move(_bytes); }

private:
  // Goes over the fields once before they are written, only to learn the number for the array
  // header. Both visits must therefore meet the same fields.
  struct Counter : FieldVisitor {
    size_t Count = 0;
    void Visit(const char*, void*, const FieldType&) override { ++Count; }
  };

  // The name is dropped; the order alone ties a value to its field.
  void Visit(const char*, void* value, const FieldType& type) override { Write(value, type); }

  void Byte(uint8_t byte) { _bytes += char(byte); }
  void Nil() { Byte(0xC0); }

  /// A leading byte and a number, the highest byte first.
  template <class Number>
  void Fixed(uint8_t lead, Number number) {
    Byte(lead);
    // For 16 bits the shifts are 8 and 0, so 0x0102 goes out as 01 02. A single byte has just the
    // shift 0.
    for (int shift = sizeof(Number) * 8 - 8; shift >= 0; shift -= 8) Byte(uint8_t(number >> shift));
  }

  void Unsigned(uint64_t value) {
    // Each branch takes the shortest form that holds the value: 127 is 7F, 128 is CC 80 and 256 is
    // CD 01 00.
    if (value < 0x80) {
      Byte(uint8_t(value));
    } else if (value <= UINT8_MAX) {
      Fixed(0xCC, uint8_t(value));
    } else if (value <= UINT16_MAX) {
      Fixed(0xCD, uint16_t(value));
    } else if (value <= UINT32_MAX) {
      Fixed(0xCE, uint32_t(value));
    } else {
      Fixed(0xCF, value);
    }
  }

  void Integer(int64_t value) {
    if (value >= 0) {
      // Numbers from 0 on take the unsigned forms, so 5 is the same byte from a signed and an
      // unsigned field.
      Unsigned(uint64_t(value));
    } else if (value >= -32) {
      // The low byte of -1 is FF and that of -32 is E0, which the reader knows as numbers by
      // themselves. -33 needs a lead byte: D0 DF.
      Byte(uint8_t(value));
    } else if (value >= INT8_MIN) {
      Fixed(0xD0, uint8_t(value));
    } else if (value >= INT16_MIN) {
      Fixed(0xD1, uint16_t(value));
    } else if (value >= INT32_MIN) {
      Fixed(0xD2, uint32_t(value));
    } else {
      Fixed(0xD3, uint64_t(value));
    }
  }

  void Float(float value) { Fixed(0xCA, std::bit_cast<uint32_t>(value)); }

  void Text(std::string_view text) {
    if (text.size() < 32) {
      Byte(uint8_t(0xA0 | text.size()));
    } else if (text.size() <= UINT8_MAX) {
      // Only texts have a form with an 8-bit length; for arrays and maps, Header starts at 16
      // bits.
      Fixed(0xD9, uint8_t(text.size()));
    } else {
      Header(text.size(), 0xDA);
    }
    _bytes += text;
  }

  /// The length in 16 bits behind `lead`, or in 32 behind the next one.
  void Header(size_t count, uint8_t lead) {
    if (count <= UINT16_MAX) {
      Fixed(lead, uint16_t(count));
    } else {
      // Relies on the 32-bit form having the code right behind the 16-bit one: DA and DB, DC and
      // DD, DE and DF.
      Fixed(lead + 1, uint32_t(count));
    }
  }
  // Up to 15, the count sits in the low four bits: 3 gives 93, while 16 gives DC 00 10.
  void ArrayHeader(size_t count) { count < 16 ? Byte(uint8_t(0x90 | count)) : Header(count, 0xDC); }
  void MapHeader(size_t count) { count < 16 ? Byte(uint8_t(0x80 | count)) : Header(count, 0xDE); }

  void Record(Object* record) {
    // Nil keeps a missing record apart from one without fields, which is 90. The reader turns it
    // back into null.
    if (!record) return Nil();
    Counter counter;
    record->VisitFields(counter);
    ArrayHeader(counter.Count);
    record->VisitFields(*this);
  }

  void Vector(const float* parts, const VectorType& type) {
    ArrayHeader(type.Count);
    for (int i = 0; i < type.Count; ++i) Float(parts[i]);
  }

  void List(const void* list, const ListType& type) {
    if (type.IsNull(list)) return Nil();
    ArrayHeader(type.Size(list));
    for (size_t i = 0; i < type.Size(list); ++i) Write(type.At(list, i), type.Item);
  }

  void Map(const void* map, const MapType& type) {
    if (type.IsNull(map)) return Nil();
    // Must match the number of entries that Each hands over, or whatever follows is read at the
    // wrong place.
    MapHeader(type.Size(map));
    type.Each(map, [&](const void* key, void* value) {
      Write(key, type.Key);
      Write(value, type.Value);
    });
  }

  std::string _bytes;
};
}  // namespace

std::string MessagePack::WriteValue(const void* value, const FieldType& type) {
  Packer writer;
  writer.Write(value, type);
  return writer.Take();
}
