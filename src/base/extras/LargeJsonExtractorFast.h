#pragma once
#include "engine/core/Task.h"
#include "engine/data/JsonValue.h"

/// Cuts one object out of a large JSON file, such as a player out of a dump of the database, without building the rest.
namespace LargeJsonExtractorFast {
/// `path` names members from the top down: "1/userinfo/abc". The search runs on a thread of its own. False, and nothing
/// is written, where the file or the object is missing.
Task<bool> ExtractPathStreamingAsync(std::string inputPath, std::string path, std::string outputPath);
/// Only objects are found, and only through objects.
std::optional<JsonValue> FindPathStreaming(JsonReader& reader, std::span<const std::string> path);
}  // namespace LargeJsonExtractorFast
