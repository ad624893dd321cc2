/*
 * Reads MessagePack bytes from front to back straight into memory that a field type describes.
 * Read chooses by the kind of the field, not by the lead byte, and each helper then refuses lead
 * bytes that don't suit it. Records, lists and maps come back to Read for their contents, while
 * Skip passes over values that have no field. Bytes are taken in Take alone, which checks the
 * length and counts the position for messages. The first error throws and ends the reading, so the
 * depth needn't be put right then.
 */
#include <bit>

#include "engine/data/DataError.h"
#include "engine/data/MessagePack.h"

namespace {
using Kind = FieldType::Kind;
// Each level is a recursive call, so a file of nothing but one-element arrays (0x91 0x91 ...)
// would otherwise use up the stack.
constexpr int MostPackDepth = 200;

/// One integer of the file. Only those above the signed range are `IsLarge`, and then stand in `Value` by their bits.
struct Integer {
  int64_t Value;
  bool IsLarge = false;

  template <class Number>
  bool Fits() const {
    // Compares by value, not by bits: -1 fits no unsigned type, and 300 no 8-bit one.
    return IsLarge ? std::is_same_v<Number, uint64_t> : std::in_range<Number>(Value);
  }
};

class PackReader {
public:
  explicit PackReader(std::string_view bytes) : _bytes(bytes) {}

  void Read(void* value, const FieldType& type) {
    switch (type.GetKind()) {
      case Kind::Bool: *static_cast<bool*>(value) = ReadBool(); break;
      case Kind::Int32:
      // An enum is held as its 32-bit number; whether that number names one of its values isn't
      // checked.
      case Kind::Enum: *static_cast<int32_t*>(value) = ReadInteger<int32_t>(); break;
      case Kind::UInt32: *static_cast<uint32_t*>(value) = ReadInteger<uint32_t>(); break;
      case Kind::Int64: *static_cast<int64_t*>(value) = ReadInteger<int64_t>(); break;
      case Kind::UInt64: *static_cast<uint64_t*>(value) = ReadInteger<uint64_t>(); break;
      case Kind::Float: *static_cast<float*>(value) = ReadReal<float>(); break;
      case Kind::Double: *static_cast<double*>(value) = ReadReal<double>(); break;
      case Kind::Text: *static_cast<std::string*>(value) = TakeNil() ? std::string_view() : ReadText(); break;
      case Kind::Parsed:
        if (!static_cast<const ParsedType&>(type).Parse(value, ReadText())) Fail("a text of another form");
        break;
      case Kind::Vector: ReadVector(static_cast<float*>(value), static_cast<const VectorType&>(type)); break;
      case Kind::List: ReadList(value, static_cast<const ListType&>(type)); break;
      case Kind::Map: ReadMap(value, static_cast<const MapType&>(type)); break;
      case Kind::Record: ReadRecord(value, static_cast<const RecordType&>(type)); break;
      // The element is passed over and the field left alone, so that the fields behind it still
      // meet their own elements.
      case Kind::Handle: Skip(); break;
    }
  }

private:
  /// Takes the elements of an array into the fields of a record, in their order.
  struct Filler : FieldVisitor {
    PackReader& In;
    size_t Left;
    Filler(PackReader& reader, size_t count) : In(reader), Left(count) {}

    void Visit(const char*, void* value, const FieldType& type) override {
      // The array was shorter than the record. With 3 elements for 5 fields, the first three are
      // read and the last two cleared.
      if (Left == 0) return Clear(value, type);
      --Left;
      In.Read(value, type);
    }
  };

  static void Clear(void* value, const FieldType& type) {
    switch (type.GetKind()) {
      case Kind::Bool: *static_cast<bool*>(value) = false; break;
      case Kind::Int32:
      case Kind::Enum:
      case Kind::UInt32: *static_cast<uint32_t*>(value) = 0; break;
      case Kind::Int64:
      case Kind::UInt64: *static_cast<uint64_t*>(value) = 0; break;
      case Kind::Float: *static_cast<float*>(value) = 0; break;
      case Kind::Double: *static_cast<double*>(value) = 0; break;
      case Kind::Text: static_cast<std::string*>(value)->clear(); break;
      case Kind::Vector:
        std::fill_n(static_cast<float*>(value), static_cast<const VectorType&>(type).Count, 0.0f);
        break;
      case Kind::List: static_cast<const ListType&>(type).SetNull(value); break;
      case Kind::Map: static_cast<const MapType&>(type).SetNull(value); break;
      case Kind::Record: static_cast<const RecordType&>(type).SetNull(value); break;
      case Kind::Parsed:
      case Kind::Handle: break;
    }
  }

  void ReadRecord(void* value, const RecordType& type) {
    if (TakeNil()) return type.SetNull(value);
    size_t count = Enter(ArrayHeader());
    Object* record = type.Renew(value);
    if (!record) Fail("a record that can't be made");
    Filler filler(*this, count);
    record->VisitFields(filler);
    // Elements beyond the last field must still be taken, or the next value would start in the
    // middle of this record.
    for (; filler.Left > 0; --filler.Left) Skip();
    --_depth;
  }

  void ReadList(void* list, const ListType& type) {
    if (TakeNil()) return type.SetNull(list);
    type.Renew(list);
    // The header is read once, in the loop's start. Add answers the place of the new item, which
    // is filled at once.
    for (size_t left = Enter(ArrayHeader()); left > 0; --left) Read(type.Add(list), type.Item);
    --_depth;
  }

  void ReadMap(void* map, const MapType& type) {
    if (TakeNil()) return type.SetNull(map);
    type.Renew(map);
    for (size_t left = Enter(MapHeader()); left > 0; --left) {
      // Has to be asked here, because Read would take nil for a text key as an empty one.
      if (!_bytes.empty() && uint8_t(_bytes[0]) == 0xC0) Fail("nil as a key");
      // Add calls back to have the key read, before the value's bytes are touched. It answers null
      // where the map has that key already.
      void* value = type.Add(map, [&](void* key) { Read(key, type.Key); });
      if (!value) Fail("a key given twice");
      Read(value, type.Value);
    }
    --_depth;
  }

  void ReadVector(float* parts, const VectorType& type) {
    size_t count = ArrayHeader();
    // Elements beyond the parts of the vector are skipped whole, whatever their kind.
    for (size_t i = 0; i < count; ++i) i < size_t(type.Count) ? void(parts[i] = ReadReal<float>()) : Skip();
  }

  bool ReadBool() {
    uint8_t lead = Byte();
    if (lead != 0xC2 && lead != 0xC3) Fail("no yes or no");
    return lead == 0xC3;
  }

  template <class Number>
  Number ReadInteger() {
    auto integer = TakeInteger(Byte());
    if (!integer) Fail("no integer");
    if (!integer->template Fits<Number>()) Fail("an integer beyond its field's range");
    return Number(integer->Value);
  }

  template <class Number>
  Number ReadReal() {
    uint8_t lead = Byte();
    // The 32 bits are taken over as they are, so a float in the file is exact in a double field as
    // well.
    if (lead == 0xCA) return std::bit_cast<float>(Fixed<uint32_t>());
    if (lead == 0xCB) return Number(std::bit_cast<double>(Fixed<uint64_t>()));
    auto integer = TakeInteger(lead);
    if (!integer) Fail("no number");
    // The bits of a large integer must become unsigned again first; 2^64 - 1 would otherwise read
    // as -1.
    return integer->IsLarge ? Number(uint64_t(integer->Value)) : Number(integer->Value);
  }

  std::optional<Integer> TakeInteger(uint8_t lead) {
    // The lead byte is the number itself: 0x05 is 5, 0xFF is -1 and 0xE0 is -32. The signed cast
    // covers both ranges.
    if (lead < 0x80 || lead >= 0xE0) return Integer{int8_t(lead)};
    switch (lead) {
      case 0xCC: return Integer{Fixed<uint8_t>()};
      case 0xCD: return Integer{Fixed<uint16_t>()};
      case 0xCE: return Integer{Fixed<uint32_t>()};
      case 0xCF: {
        uint64_t value = Fixed<uint64_t>();
        // From 2^63 on, the signed value turns negative, and the flag tells it from a number that
        // is really below zero.
        return Integer{int64_t(value), value > INT64_MAX};
      }
      // The cast to the signed type of the same width brings the sign back: 0x80 becomes -128, not
      // 128.
      case 0xD0: return Integer{int8_t(Fixed<uint8_t>())};
      case 0xD1: return Integer{int16_t(Fixed<uint16_t>())};
      case 0xD2: return Integer{int32_t(Fixed<uint32_t>())};
      case 0xD3: return Integer{int64_t(Fixed<uint64_t>())};
      default: return {};
    }
  }

  std::string_view ReadText() {
    uint8_t lead = Byte();
    // The low five bits are the length, so 0xA3 has three bytes behind it. The answer is a view
    // into the input, which the caller must copy to keep.
    if ((lead & 0xE0) == 0xA0) return Take(lead & 31);
    if (lead == 0xD9) return Take(Fixed<uint8_t>());
    if (lead == 0xDA) return Take(Fixed<uint16_t>());
    if (lead == 0xDB) return Take(Fixed<uint32_t>());
    Fail("no text");
  }

  size_t ArrayHeader() {
    uint8_t lead = Byte();
    size_t count = 0;
    if ((lead & 0xF0) == 0x90) {
      count = lead & 15;
    } else if (lead == 0xDC) {
      count = Fixed<uint16_t>();
    } else if (lead == 0xDD) {
      count = Fixed<uint32_t>();
    } else {
      Fail("no array");
    }
    // An element takes at least one byte, so a higher count can't be true. It fails here before
    // any item is added.
    if (count > _bytes.size()) Fail("an array longer than the file");
    return count;
  }

  size_t MapHeader() {
    uint8_t lead = Byte();
    size_t count = 0;
    if ((lead & 0xF0) == 0x80) {
      count = lead & 15;
    } else if (lead == 0xDE) {
      count = Fixed<uint16_t>();
    } else if (lead == 0xDF) {
      count = Fixed<uint32_t>();
    } else {
      Fail("no map");
    }
    // An entry takes at least two bytes, one for the key and one for the value. This also keeps
    // the doubled count in Skip within the size of the input.
    if (count > _bytes.size() / 2) Fail("a map longer than the file");
    return count;
  }

  void Skip() {
    if (_bytes.empty()) Fail("the file ends too early");
    // Only looked at, because the header methods and ReadText take the lead byte themselves.
    uint8_t lead = uint8_t(_bytes[0]);
    bool isArray = (lead & 0xF0) == 0x90 || lead == 0xDC || lead == 0xDD;
    if (isArray || (lead & 0xF0) == 0x80 || lead == 0xDE || lead == 0xDF) {
      // A map is passed over as a run of keys and values, two for each entry.
      for (size_t left = Enter(isArray ? ArrayHeader() : 2 * MapHeader()); left > 0; --left) Skip();
      --_depth;
      return;
    }
    if ((lead & 0xE0) == 0xA0 || (lead >= 0xD9 && lead <= 0xDB)) return void(ReadText());
    Byte();
    switch (lead) {
      case 0xC0:
      case 0xC2:
      case 0xC3: return;
      case 0xC4: return void(Take(Fixed<uint8_t>()));
      case 0xC5: return void(Take(Fixed<uint16_t>()));
      case 0xC6: return void(Take(Fixed<uint32_t>()));
      case 0xC7: return void(Take(Fixed<uint8_t>() + 1));  // extensions have a byte for their type
      case 0xC8: return void(Take(Fixed<uint16_t>() + 1));
      // Widened before the 1 is added, as 0xFFFFFFFF + 1 would wrap to 0 in 32 bits. The shorter
      // lengths above are added as int anyway.
      case 0xC9: return void(Take(size_t(Fixed<uint32_t>()) + 1));
      case 0xCA: return void(Take(4));
      case 0xCB: return void(Take(8));
      case 0xD4:
      case 0xD5:
      case 0xD6:
      case 0xD7:
      // These five hold 1, 2, 4, 8 or 16 bytes and one for the type: 0xD6 gives 1 << 2 = 4, so 5
      // are taken.
      case 0xD8: return void(Take((size_t(1) << (lead - 0xD4)) + 1));
      default:
        // What remains are the integers, whose bytes TakeInteger takes, and 0xC1, which the format
        // leaves unused.
        if (!TakeInteger(lead)) Fail("an unknown form");
    }
  }

  /// Counts the nesting of what follows; the caller counts it down.
  size_t Enter(size_t count) {
    if (++_depth > MostPackDepth) Fail("nested too deeply");
    return count;
  }

  bool TakeNil() {
    // Takes the byte only if it is nil. At the end of the input it answers false, and the read
    // that follows reports the end.
    bool isNil = !_bytes.empty() && uint8_t(_bytes[0]) == 0xC0;
    if (isNil) Take(1);
    return isNil;
  }

  std::string_view Take(size_t count) {
    if (count > _bytes.size()) Fail("the file ends too early");
    std::string_view taken = _bytes.substr(0, count);
    _bytes.remove_prefix(count);
    _position += count;
    return taken;
  }
  uint8_t Byte() { return uint8_t(Take(1)[0]); }

  template <class Number>
  Number Fixed() {
    Number value = 0;
    // The highest byte comes first: 01 02 gives 1 << 8 | 2 = 258. Without the unsigned cast, a
    // byte from 0x80 on could spread its sign over the higher bits.
    for (char byte : Take(sizeof(Number))) value = Number(value << 8 | uint8_t(byte));
    return value;
  }

  [[noreturn]] void Fail(const char* why) const {
    // The position counts the bytes already taken, so a refused lead byte at 0 is reported as byte
    // 1.
    throw DataError("MessagePack, byte " + std::to_string(_position) + ": " + why);
  }

  std::string_view _bytes;
  size_t _position = 0;
  int _depth = 0;
};
}  // namespace

void MessagePack::ReadValue(void* value, const FieldType& type, std::string_view bytes) {
  PackReader(bytes).Read(value, type);
}
