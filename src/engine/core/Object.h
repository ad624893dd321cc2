#pragma once
#include <cstdint>
#include <stdexcept>

class FieldVisitor;

/// Thrown by access through a null `Ref`, `List` or `Map`, or a `Handle` that was never set.
struct NullReference : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Thrown by access to something that has been destroyed. It ends the operation quietly: whoever worked for a window
/// that has closed has nothing left to do.
struct Destroyed : NullReference {
  using NullReference::NullReference;
};

/// What the game shares: models, records, services, components. Made by `New<T>(…)`, held by `Ref`, watched by
/// `Handle`. The count of its references stands inside, so that `Ref(this)` always works, also in a constructor; it
/// isn't atomic, since everything runs on the main thread.
class Object {
public:
  Object() = default;
  Object(const Object&) {}  ///< A copy is an object of its own: nobody refers to it yet.
  Object& operator=(const Object&) { return *this; }
  virtual ~Object();

  /// Shows the object's fields in the order of their declaration, those of its base class first. Written by `FIELDS`.
  virtual void VisitFields(FieldVisitor&) {}

  /// The full dotted name under which data and keys know the type; written by `TYPE`, empty where none is needed.
  virtual const char* FullTypeName() const { return ""; }

  /// Unlike that of any other object of this run.
  int32_t InstanceId() const;

  void Retain() const { ++_references; }
  void Release() const {
    if (--_references == 0) Free();
  }

protected:
  /// From now on every handle reads null, though the memory stays for those that still hold a `Ref`.
  void MarkDestroyed();

private:
  friend class Life;
  void Free() const;

  mutable int32_t _references = 1;  // that of the creator, which `New` takes over
  mutable class Life* _life = nullptr;
};

/// What handles know of an object: it outlives the object until the last handle has gone.
class Life {
public:
  static Life* Of(const Object* object);

  bool IsAlive() const { return _alive; }
  int32_t Id() const { return _id; }
  void Retain() { ++_handles; }
  void Release() {
    if (--_handles == 0) delete this;
  }

private:
  friend class Object;
  explicit Life(int32_t id) : _id(id) {}

  int32_t _handles = 1;  // that of the object
  int32_t _id;
  bool _alive = true;
};

[[noreturn]] void ThrowObjectNotFirst();
[[noreturn]] void ThrowNull();
[[noreturn]] void ThrowDestroyed();
