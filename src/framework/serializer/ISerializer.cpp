#include "framework/serializer/ISerializer.h"

#include "engine/data/Json.h"

std::string ISerializer::WriteJson(Object& record) { return Json::Write(record); }

std::string JsonUtilitySerializer::Serialize(Object& record) const { return Json::Write(record); }

void JsonUtilitySerializer::Deserialize(Object& record, std::string_view bytes) const { Json::Fill(record, bytes); }
