#include "engine/core/Log.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#include "engine/core/Trace.h"

namespace {
/// Each thread has its own: a listener is never called from another one.
std::vector<LogListener*>& Listeners() {
  thread_local std::vector<LogListener*> listeners;
  return listeners;
}
}  // namespace

void Log(LogLevel level, std::string_view text, std::string_view place) {
  static constexpr const char* names[] = {"debug", "info", "warning", "error"};
  const std::string line = std::string(text) + (place.empty() ? "" : "; in ") + std::string(place);
  std::fprintf(stderr, "%s: %s\n", names[int(level)], line.c_str());
  for (size_t i = 0; i < Listeners().size(); ++i) Listeners()[i]->_receive(level, text, place);
}

void LogInfo(std::string_view text) { Log(LogLevel::Info, text); }
void LogWarning(std::string_view text) { Log(LogLevel::Warning, text); }
void LogError(std::string_view text) { Log(LogLevel::Error, text, Trace::Here().Place()); }

LogListener::LogListener(std::function<void(LogLevel, std::string_view)> receive)
    : LogListener([receive](LogLevel level, std::string_view text, std::string_view) { receive(level, text); }) {}

LogListener::LogListener(std::function<void(LogLevel, std::string_view, std::string_view)> receive)
    : _receive(std::move(receive)) {
  Listeners().push_back(this);
}

LogListener::~LogListener() { std::erase(Listeners(), this); }
