#include "engine/core/Log.h"

#include <algorithm>
#include <cstdio>
#include <vector>

namespace {
/// Each thread has its own: a listener is never called from another one.
std::vector<LogListener*>& Listeners() {
  thread_local std::vector<LogListener*> listeners;
  return listeners;
}
}  // namespace

void Log(LogLevel level, std::string_view text) {
  static constexpr const char* names[] = {"debug", "info", "warning", "error"};
  std::fprintf(stderr, "%s: %.*s\n", names[int(level)], int(text.size()), text.data());
  for (size_t i = 0; i < Listeners().size(); ++i) Listeners()[i]->_receive(level, text);
}

void LogInfo(std::string_view text) { Log(LogLevel::Info, text); }
void LogWarning(std::string_view text) { Log(LogLevel::Warning, text); }
void LogError(std::string_view text) { Log(LogLevel::Error, text); }

LogListener::LogListener(std::function<void(LogLevel, std::string_view)> receive) : _receive(std::move(receive)) {
  Listeners().push_back(this);
}

LogListener::~LogListener() { std::erase(Listeners(), this); }
