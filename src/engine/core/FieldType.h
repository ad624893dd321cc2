/*
 * Describes field types by objects that work on untyped addresses, so that code without templates
 * can copy, read and fill any field. `TypeOf<T>()` picks the description at compile time and keeps
 * one static instance per type. A reader asks it for `GetKind()`, casts it to the class that
 * belongs to this kind and goes on through that class's methods. Lists and maps lead to the
 * descriptions of their items, so nested types are walked the same way. An address must point at
 * exactly the type described, for nothing checks it at run time.
 */
#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Color.h"
#include "engine/core/Enum.h"
#include "engine/core/Handle.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/TypeName.h"
#include "engine/core/Vector.h"

/// What is known of a field's type at run time: enough for readers and writers (JSON, MessagePack, prefabs) to handle
/// every value without templates of their own. `Kind` tells which of the classes below a type is.
class FieldType {
public:
  // The order matters: `SetList` in Fields.cpp takes each kind up to `Double` for an item without
  // blanks in its text. A new kind with blanks in its text belongs after `Double`.
  enum class Kind {
    Bool,
    Int32,
    UInt32,
    Int64,
    UInt64,
    Float,
    Double,
    Text,
    Enum,
    Vector,
    Parsed,
    List,
    Map,
    Record,
    Handle
  };

  explicit FieldType(Kind kind) : _kind(kind) {}
  virtual ~FieldType() = default;
  Kind GetKind() const { return _kind; }

  /// Gives one field the value of another. Lists and maps become their own with the same items; records stay shared.
  virtual void Copy(void* to, const void* from) const = 0;

private:
  Kind _kind;
};

/// An enum of `ENUM`; the value is an int32_t.
struct EnumType : FieldType {
  explicit EnumType(const EnumMembers& members) : FieldType(Kind::Enum), Members(members) {}
  void Copy(void* to, const void* from) const override {
    *static_cast<int32_t*>(to) = *static_cast<const int32_t*>(from);
  }
  // Only a reference is kept, so the members must outlive the description. Those of `MembersOf`
  // are static and do.
  const EnumMembers& Members;
};

/// `Count` floats in a row.
struct VectorType : FieldType {
  explicit VectorType(int count) : FieldType(Kind::Vector), Count(count) {}
  void Copy(void* to, const void* from) const override {
    // The type must hold its floats side by side from its first byte on, as this reads and writes
    // it as a plain array.
    std::copy_n(static_cast<const float*>(from), Count, static_cast<float*>(to));
  }
  const int Count;
};

/// A type with a text form of its own: `static std::optional<T> Parse(std::string_view)` and `std::string ToText()
/// const`.
struct ParsedType : FieldType {
  ParsedType() : FieldType(Kind::Parsed) {}
  /// False, and nothing changes, where it doesn't parse.
  virtual bool Parse(void* value, std::string_view text) const = 0;
  virtual std::string Print(const void* value) const = 0;
};

struct ListType : FieldType {
  explicit ListType(const FieldType& item) : FieldType(Kind::List), Item(item) {}
  virtual bool IsNull(const void* list) const = 0;
  virtual void SetNull(void* list) const = 0;
  virtual void Renew(void* list) const = 0;  ///< Replaces it by a new, empty one; other holders keep the old.
  virtual size_t Size(const void* list) const = 0;
  virtual void* At(const void* list, size_t index) const = 0;
  virtual void* Add(void* list) const = 0;  ///< Appends a default item. Valid until the next one.
  // Refers to the static description that `TypeOf` keeps for the item type, which is why a
  // reference is enough.
  const FieldType& Item;
};

struct MapType : FieldType {
  MapType(const FieldType& key, const FieldType& value) : FieldType(Kind::Map), Key(key), Value(value) {}
  virtual bool IsNull(const void* map) const = 0;
  virtual void SetNull(void* map) const = 0;
  virtual void Renew(void* map) const = 0;
  virtual size_t Size(const void* map) const = 0;
  // The value may be written during the visit, the key may not.
  virtual void Each(const void* map, const std::function<void(const void* key, void* value)>& visit) const = 0;
  /// `fill` gets a default key to write; the answer is the value to write, null where the key was there already.
  virtual void* Add(void* map, const std::function<void(void* key)>& fill) const = 0;
  const FieldType& Key;
  const FieldType& Value;
};

/// A `Ref` to an object with fields.
struct RecordType : FieldType {
  // No description of the inner type is kept here, unlike in lists and maps. The fields are
  // reached through the object itself, so a record can refer to its own type without its
  // description needing itself.
  RecordType() : FieldType(Kind::Record) {}
  virtual Object* Get(const void* ref) const = 0;
  virtual void SetNull(void* ref) const = 0;
  virtual Object* Renew(void* ref) const = 0;  ///< Null where the type can't be made without arguments.
};

/// A `Handle`: set by whoever finds objects by name.
struct HandleType : FieldType {
  HandleType() : FieldType(Kind::Handle) {}
  virtual Object* Get(const void* handle) const = 0;
  virtual bool Set(void* handle, Object* target) const = 0;  ///< False where the target is of another type.
  virtual std::string_view TargetName() const = 0;
  virtual bool IsOptional() const = 0;
};

/// A handle field that a prefab may leave unset.
template <class T>
struct Maybe : Handle<T> {
  using Handle<T>::Handle;
};

// Declared ahead, because the constructors of the list and map descriptions below call it for
// their items.
template <class T>
const FieldType& TypeOf();

namespace detail {
template <class T>
struct PlainTypeOf : FieldType {
  using FieldType::FieldType;
  // Serves the kinds from `Bool` to `Text`, whose values readers cast to the C++ type themselves.
  // Assignment is all they need from here.
  void Copy(void* to, const void* from) const override { *static_cast<T*>(to) = *static_cast<const T*>(from); }
};

// The concept looks at the two methods alone, so a type joins in by having them, with no base
// class or registration.
template <class T>
concept HasTextForm = requires(T value, std::string_view text) {
  { T::Parse(text) } -> std::convertible_to<std::optional<T>>;
  { value.ToText() } -> std::convertible_to<std::string>;
};

template <class T>
struct ParsedTypeOf : ParsedType {
  void Copy(void* to, const void* from) const override { *static_cast<T*>(to) = *static_cast<const T*>(from); }
  bool Parse(void* value, std::string_view text) const override {
    auto parsed = T::Parse(text);
    // The value is assigned only after the whole text has been parsed, which keeps the old one on
    // failure.
    if (parsed) *static_cast<T*>(value) = *parsed;
    return parsed.has_value();
  }
  std::string Print(const void* value) const override { return static_cast<const T*>(value)->ToText(); }
};

template <class L>
struct ListTypeOf : ListType {
  using Item = typename L::Item;
  ListTypeOf() : ListType(TypeOf<Item>()) {}
  // Takes a const address and gives a mutable list, so one helper serves the reading and the
  // writing methods. Whether a change is allowed is up to the method that calls it.
  static L& Cast(const void* list) { return *static_cast<L*>(const_cast<void*>(list)); }
  // A plain assignment would leave both fields sharing one list, hence `Copy()`. Null is kept
  // apart from empty: a null source gives `L(nullptr)`, not the new empty list that `L()` makes in
  // `Renew`.
  void Copy(void* to, const void* from) const override { Cast(to) = Cast(from) ? Cast(from).Copy() : L(nullptr); }
  bool IsNull(const void* list) const override { return !Cast(list); }
  void SetNull(void* list) const override { Cast(list) = nullptr; }
  void Renew(void* list) const override { Cast(list) = L(); }
  size_t Size(const void* list) const override { return Cast(list).size(); }
  void* At(const void* list, size_t index) const override { return &Cast(list)[index]; }
  void* Add(void* list) const override {
    // The item goes in first and is filled in place by the caller, so its address is taken from
    // the list and not from the temporary.
    Cast(list).Add(Item{});
    return &Cast(list).Last();
  }
};

// A `std::vector` is held by value: copying it copies the items, and it has no null state.
// `SetNull` therefore does the same as `Renew`, and a null that was read comes back as an empty
// vector. `std::vector<bool>` can't be used here, since its packed items have no address to
// return.
template <class V>
struct VectorListTypeOf : ListType {
  using Item = typename V::value_type;
  VectorListTypeOf() : ListType(TypeOf<Item>()) {}
  static V& Cast(const void* list) { return *static_cast<V*>(const_cast<void*>(list)); }
  void Copy(void* to, const void* from) const override { Cast(to) = Cast(from); }
  bool IsNull(const void*) const override { return false; }
  void SetNull(void* list) const override { Cast(list).clear(); }
  void Renew(void* list) const override { Cast(list).clear(); }
  size_t Size(const void* list) const override { return Cast(list).size(); }
  void* At(const void* list, size_t index) const override { return &Cast(list).at(index); }
  // Growing may move all items, so the address is to be used before the next `Add`.
  void* Add(void* list) const override { return &Cast(list).emplace_back(); }
};

template <class M>
struct MapTypeOf : MapType {
  using Key = typename M::Key;
  MapTypeOf() : MapType(TypeOf<Key>(), TypeOf<typename M::Value>()) {}
  static M& Cast(const void* map) { return *static_cast<M*>(const_cast<void*>(map)); }
  void Copy(void* to, const void* from) const override { Cast(to) = Cast(from) ? Cast(from).Copy() : M(nullptr); }
  bool IsNull(const void* map) const override { return !Cast(map); }
  void SetNull(void* map) const override { Cast(map) = nullptr; }
  void Renew(void* map) const override { Cast(map) = M(); }
  size_t Size(const void* map) const override { return Cast(map).size(); }
  void Each(const void* map, const std::function<void(const void*, void*)>& visit) const override {
    for (auto& [key, value] : Cast(map)) visit(&key, &value);
  }
  void* Add(void* map, const std::function<void(void*)>& fill) const override {
    // The key is completed before it goes into the map, because its place there depends on its
    // content. If the key exists already, `Add` refuses it, the first value stays and the caller
    // gets null.
    Key key{};
    fill(&key);
    return Cast(map).Add(key, {}) ? Cast(map).Find(key) : nullptr;
  }
};

template <class T>
struct RecordTypeOf : RecordType {
  static Ref<T>& Cast(const void* ref) { return *static_cast<Ref<T>*>(const_cast<void*>(ref)); }
  // Copies the reference, so both fields then hold the same object.
  void Copy(void* to, const void* from) const override { Cast(to) = Cast(from); }
  Object* Get(const void* ref) const override { return Cast(ref).get(); }
  void SetNull(void* ref) const override { Cast(ref) = nullptr; }
  Object* Renew(void* ref) const override {
    // Decided at compile time, so that `New<T>()` isn't even instantiated for abstract types or
    // those that need arguments.
    if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) Cast(ref) = New<T>();
    return Cast(ref).get();
  }
};

template <class T, bool optional>
struct HandleTypeOf : HandleType {
  void Copy(void* to, const void* from) const override { Cast(to) = Cast(from); }
  bool IsOptional() const override { return optional; }
  static Handle<T>& Cast(const void* handle) { return *static_cast<Handle<T>*>(const_cast<void*>(handle)); }
  // The cast allows a `T` that is an interface not derived from `Object`, as long as it has
  // virtual methods.
  Object* Get(const void* handle) const override { return dynamic_cast<Object*>(Cast(handle).get()); }
  bool Set(void* handle, Object* target) const override {
    // A null target fails the cast too: the answer is false and the handle keeps what it had.
    T* object = dynamic_cast<T*>(target);
    if (object) Cast(handle) = object;
    return object;
  }
  std::string_view TargetName() const override { return TypeName<T>(); }
};

// Has no general definition, so a field of a type that nothing here describes fails to compile
// instead of being skipped at run time.
template <class T>
struct Match;
template <class T>
struct Match<List<T>> : std::type_identity<ListTypeOf<List<T>>> {};
template <class T>
struct Match<std::vector<T>> : std::type_identity<VectorListTypeOf<std::vector<T>>> {};
template <class K, class V>
struct Match<Map<K, V>> : std::type_identity<MapTypeOf<Map<K, V>>> {};
template <class T>
struct Match<Ref<T>> : std::type_identity<RecordTypeOf<T>> {};
template <class T>
struct Match<Handle<T>> : std::type_identity<HandleTypeOf<T, false>> {};
template <class T>
struct Match<Maybe<T>> : std::type_identity<HandleTypeOf<T, true>> {};

// Zero means that the type is no vector. `SetVector` in Fields.cpp has room for four parts, so a
// longer vector needs a change there too.
template <class T>
constexpr int VectorCount = std::is_same_v<T, Vec2>   ? 2
                            : std::is_same_v<T, Vec3> ? 3
                            : std::is_same_v<T, Vec4> ? 4
                                                      : 0;

// Gives -1 for a type that isn't plain. The comparison is exact: a `short` or a `char` gets -1 as
// well and finds no description further down.
template <class T>
constexpr int PlainKind() {
  using Kind = FieldType::Kind;
  if constexpr (std::is_same_v<T, bool>) return int(Kind::Bool);
  if constexpr (std::is_same_v<T, int32_t>) return int(Kind::Int32);
  if constexpr (std::is_same_v<T, uint32_t>) return int(Kind::UInt32);
  if constexpr (std::is_same_v<T, int64_t>) return int(Kind::Int64);
  if constexpr (std::is_same_v<T, uint64_t>) return int(Kind::UInt64);
  if constexpr (std::is_same_v<T, float>) return int(Kind::Float);
  if constexpr (std::is_same_v<T, double>) return int(Kind::Double);
  if constexpr (std::is_same_v<T, std::string>) return int(Kind::Text);
  return -1;
}
}  // namespace detail

/// The one description of a type that may stand in a field list.
template <class T>
const FieldType& TypeOf() {
  // The first branch that fits wins, and only that one is compiled. For `List<int32_t>` the first
  // four don't fit, so `Match` names `ListTypeOf`, whose constructor calls `TypeOf<int32_t>()` and
  // gets the description with `Kind::Int32`. Each static is made on the first call, so no order of
  // initialization between files matters.
  if constexpr (detail::PlainKind<T>() >= 0) {
    static const detail::PlainTypeOf<T> type{FieldType::Kind(detail::PlainKind<T>())};
    return type;
  } else if constexpr (NamedEnum<T>) {
    // The value `T{}` only selects the overload of `MembersOf`; it needn't be a member.
    static const EnumType type{MembersOf(T{})};
    return type;
  } else if constexpr (detail::VectorCount<T> > 0) {
    static const VectorType type{detail::VectorCount<T>};
    return type;
  } else if constexpr (detail::HasTextForm<T>) {
    static const detail::ParsedTypeOf<T> type;
    return type;
  } else {
    static const typename detail::Match<T>::type type;
    return type;
  }
}
