/*
 * Reads a JSON file on a worker thread, walks down a path of member names and writes the object
 * found there to another file. The calling coroutine polls the worker instead of blocking on it.
 */
#include "base/extras/LargeJsonExtractorFast.h"

#include <future>

#include "base/util/ProjectUtilText.h"
#include "engine/core/Waits.h"
#include "engine/data/Files.h"
#include "engine/data/JsonReader.h"

Task<bool> LargeJsonExtractorFast::ExtractPathStreamingAsync(std::string inputPath, std::string path,
                                                             std::string outputPath) {
  if (!Files::Exists(inputPath)) co_return false;
  // The references stay valid because the parameters live in the coroutine's frame, and the future
  // of `std::async` waits for its thread when it is destroyed.
  auto work = std::async(std::launch::async, [&] {
    auto text = Files::Read(inputPath);
    if (!text) return false;
    JsonReader reader(*text);
    auto found = FindPathStreaming(reader, ProjectUtil::GetStringSplit(path, '/'));
    return found && Files::Write(outputPath, found->Write(true));
  });
  co_await Until([&] { return work.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
  // An exception from the worker is thrown again here.
  co_return work.get();
}

std::optional<JsonValue> LargeJsonExtractorFast::FindPathStreaming(JsonReader& reader,
                                                                   std::span<const std::string> path) {
  if (path.empty() || reader.Peek() != JsonReader::Kind::Object) return std::nullopt;
  reader.BeginObject();
  // `continue` still runs `Skip`, which passes over the value of a member that doesn't match.
  for (std::string_view name; reader.NextMember(name); reader.Skip()) {
    if (name != path.front() || reader.Peek() != JsonReader::Kind::Object) continue;
    // The first object with the right name decides: if the rest of the path isn't in it, a later
    // member of the same name isn't tried.
    return path.size() == 1 ? JsonValue::ReadFrom(reader) : FindPathStreaming(reader, path.subspan(1));
  }
  return std::nullopt;
}
