/*
 * Gathers JSON lines in one string and appends them to the file of the current UTC day. The first
 * line after a write starts a timer; the timer, a large buffer, the destructor or a caller then
 * leads to Flush. When the path has changed, Flush also removes old files.
 */
#include "platform/reports/ReportFile.h"

#include <cstdio>
#include <filesystem>
#include <set>

#include "engine/core/DateTime.h"
#include "engine/core/FrameLoop.h"

namespace {
constexpr float interval = 5;  // seconds between two writes
constexpr size_t manyBytes = 256 << 10;
constexpr size_t keptFiles = 14;
}  // namespace

ReportFile::ReportFile(std::string folder, std::string name) : _folder(std::move(folder)), _name(std::move(name)) {}

void ReportFile::Add(JsonValue::Members line) {
  if (_waiting.empty()) {
    // The handle is tested because this object may be gone when the timer fires.
    FrameLoop::After(interval, Clock::Real, [file = Handle<ReportFile>(this)] {
      if (file) file->Flush();
    });
  }
  line.emplace(line.begin(), "Time", DateTime::UtcNow().ToText("yyyy-MM-ddTHH:mm:ssZ"));
  _waiting += JsonValue(std::move(line)).Write() + "\n";
  if (_waiting.size() > manyBytes) Flush();
}

void ReportFile::Flush() {
  if (_waiting.empty()) return;
  std::error_code error;
  std::filesystem::create_directories(_folder, error);
  // The day is that of the write: a line added at 23:59:58 and flushed five seconds later is in
  // the next day's file.
  std::string path = _folder + "/" + _name + DateTime::UtcNow().ToText("-yyyy-MM-dd") + ".jsonl";
  if (std::FILE* file = std::fopen(path.c_str(), "ae")) {
    std::fwrite(_waiting.data(), 1, _waiting.size(), file);
    std::fclose(file);
  }
  _waiting.clear();  // on a full disk reports are the first to go
  // The path is empty at first, so the first write of a run cleans up too.
  if (std::exchange(_path, path) != path) DeleteOld();
}

void ReportFile::DeleteOld() const {
  std::error_code error;
  std::set<std::filesystem::path> files;  // their names sort by day
  for (auto& file : std::filesystem::directory_iterator(_folder, error)) {
    if (file.path().filename().string().starts_with(_name + "-")) files.insert(file.path());
  }
  // Begins with the earliest day: of 16 files two go and 14 stay.
  for (auto file = files.begin(); files.size() > keptFiles; file = files.erase(file)) {
    std::filesystem::remove(*file, error);
  }
}
