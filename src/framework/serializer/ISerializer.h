#pragma once
#include <string>
#include <string_view>

#include "engine/core/Fields.h"

/// Turns records into bytes and back.
class ISerializer : public Object {
public:
  virtual std::string Serialize(Object& record) const = 0;
  /// Fills a new record. Throws `DataError` for bytes that are no record at all.
  virtual void Deserialize(Object& record, std::string_view bytes) const = 0;

  template <class T>
  Ref<T> Deserialize(std::string_view bytes) const {
    auto record = New<T>();
    Deserialize(*record, bytes);
    return record;
  }
  /// What the bytes hold of a `T`, as JSON.
  template <class T>
  std::string ToJson(std::string_view bytes) const {
    return WriteJson(*Deserialize<T>(bytes));
  }

private:
  static std::string WriteJson(Object& record);
};
