/*
 * Writes reports for exceptions given to Report and for errors heard in the log. Both ways end in
 * Write, which adds the user, the keys and the lines that Log has kept. Write flushes at once and
 * doesn't wait for the file's timer.
 */
#include "platform/reports/CrashReports.h"

#include "engine/core/Errors.h"

namespace {
constexpr size_t keptLines = 64;
constexpr size_t mostHeard = 100;  // a run that reports more has one fault that shows in many texts
}  // namespace

// The listener is the last member, so it is made after the fields that Hear uses and destroyed
// before them.
CrashReports::CrashReports(std::string folder)
    : _file(New<ReportFile>(std::move(folder), "crashes")),
      _listener([this](LogLevel level, std::string_view text, std::string_view place) { Hear(level, text, place); }) {}

void CrashReports::Log(std::string_view line) {
  _lines.emplace_back(line);
  if (_lines.size() > keptLines) _lines.pop_front();
}

void CrashReports::Report(const std::exception_ptr& error) { Write(ErrorText(error), ErrorPlace(error)); }

void CrashReports::Hear(LogLevel level, std::string_view text, std::string_view place) {
  if (level == LogLevel::Error && _heard.size() < mostHeard &&
      _heard.insert(std::string(text) + std::string(place)).second)
    Write(text, place);
  // Comes after Write, so that an error isn't repeated among the log lines of its own report.
  Log(text);
}

void CrashReports::Write(std::string_view error, std::string_view place) {
  JsonValue::Members keys;
  for (auto& [key, value] : _keys) keys.emplace_back(key, value);
  _file->Add({{"Error", std::string(error)},
              {"Place", std::string(place)},
              {"User", _user},
              {"Keys", std::move(keys)},
              {"Log", JsonValue::List(_lines.begin(), _lines.end())}});
  _file->Flush();
}
