/*
 * Hands records to the engine's JSON code; reading fills the caller's record in place.
 */
#include "framework/serializer/JsonUtilitySerializer.h"

#include "engine/data/Json.h"

std::string JsonUtilitySerializer::Serialize(Object& record) const { return Json::Write(record); }

void JsonUtilitySerializer::Deserialize(Object& record, std::string_view bytes) const { Json::Fill(record, bytes); }
