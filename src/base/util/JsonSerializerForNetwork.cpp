/*
 * Swaps the field's name in the finished text after writing and before reading, so the base
 * serializer works with a name C++ allows.
 */
#include "base/util/JsonSerializerForNetwork.h"

#include "framework/util/StringUtility.h"

std::string JsonSerializerForNetwork::Serialize(Object& record) const {
  return StringUtility::ReplaceAny(JsonUtilitySerializer::Serialize(record), {"py_object"}, "py/object");
}

void JsonSerializerForNetwork::Deserialize(Object& record, std::string_view bytes) const {
  JsonUtilitySerializer::Deserialize(record, StringUtility::ReplaceAny(std::string(bytes), {"py/object"}, "py_object"));
}
