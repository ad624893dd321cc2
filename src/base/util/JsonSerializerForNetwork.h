#pragma once
#include "framework/serializer/JsonUtilitySerializer.h"

/// JSON for the game server, which writes "py/object" where a field can only be called `py_object`.
class JsonSerializerForNetwork : public JsonUtilitySerializer {
public:
  using JsonUtilitySerializer::Deserialize;
  std::string Serialize(Object& record) const override;
  void Deserialize(Object& record, std::string_view bytes) const override;
};
