#pragma once
#include "engine/core/FieldType.h"
#include "engine/core/Macros.h"

/// Sees the fields of an object one by one, in the order of their declaration, base class first.
class FieldVisitor {
public:
  virtual ~FieldVisitor() = default;

  /// `value` points at the field, which is of this type.
  virtual void Visit(const char* name, void* value, const FieldType& type) = 0;

  template <class T>
  void Field(const char* name, T& value) {
    Visit(name, &value, TypeOf<T>());
  }
};

/// What is saved, sent or read from tables: an object with a field list.
struct Record : Object {};

/// Lists the fields of a class once, for all readers and writers: `FIELDS(Id, Level, Options)`. Those of the base class
/// come before them by themselves. It ends a private section: name the next one.
#define FIELDS(...)                                  \
public:                                              \
  void VisitFields(FieldVisitor& visitor) override { \
    __super::VisitFields(visitor);                   \
    EACH(FIELDS_ONE, __VA_ARGS__)                    \
  }
#define FIELDS_ONE(field) visitor.Field(#field, field);

/// The full dotted name under which saves and tables know a type: `TYPE(Brisolt.UserData.Option.OptionSaveData)`. It
/// never changes, whatever the class is called here.
#define TYPE(name) \
public:            \
  const char* FullTypeName() const override { return #name; }

struct FieldPlace {
  void* Value = nullptr;
  const FieldType* Type = nullptr;
};

/// All fields of an object, in their order.
std::vector<FieldPlace> FieldsOf(Object& object);

/// One field of an object by name; `Value` is null where there is none. Of two with one name, that of the derived
/// class.
FieldPlace FindField(Object& object, std::string_view name);

/// The fields that content means by a name: `_size` and `Size` answer to "size" as well. A derived class may have a
/// field of the same name as its base.
std::vector<FieldPlace> FieldsNamed(Object& object, std::string_view name);

/// Writes a value from its text: numbers, "true"/"false", enum members by name, vectors as "1 2 3", colours. The items
/// of a list stand between blanks, or between bars where they may hold blanks themselves: "1 2 3", "0 0.5 | 1 0.5".
/// False where the text doesn't fit the type; nothing changes then, but that a list is empty.
[[nodiscard]] bool SetFromText(void* value, const FieldType& type, std::string_view text);
