/*
 * Writes a record as JSON for `ToJson`, whatever format the serializer itself has.
 */
#include "framework/serializer/ISerializer.h"

#include "engine/data/Json.h"

std::string ISerializer::WriteJson(Object& record) { return Json::Write(record); }
