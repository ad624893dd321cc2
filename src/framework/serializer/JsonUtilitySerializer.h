#pragma once
#include "framework/serializer/ISerializer.h"

/// JSON with the fields by name, in the order of their declaration.
class JsonUtilitySerializer : public ISerializer {
public:
  using ISerializer::Deserialize;
  std::string Serialize(Object& record) const override;
  void Deserialize(Object& record, std::string_view bytes) const override;
};
