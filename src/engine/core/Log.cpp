/*
 * Writes log lines to the standard error stream and hands them on. `Log` first asks the tap, one
 * for all threads and guarded by `tapMutex`, whether to print, then calls the listeners of its own
 * thread, whatever the tap answered.
 */
#include "engine/core/Log.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#include <mutex>
#include <utility>
#include "engine/core/LogTap.h"
#include "engine/core/Trace.h"

namespace {
/// Each thread has its own: a listener is never called from another one.
std::vector<LogListener*>& Listeners() {
  // A listener must end on the thread that made it, as its destructor searches only that thread's
  // list.
  thread_local std::vector<LogListener*> listeners;
  return listeners;
}

std::mutex tapMutex;
LogTap::Receiver& Tap() {
  static auto* receive = new LogTap::Receiver();  // lines come until the very end
  return *receive;
}

bool PassesTap(LogLevel level, const std::string& line) {
  // The lock is held while the receiver runs, so a receiver must not call `Log` itself.
  std::lock_guard lock(tapMutex);
  return !Tap() || Tap()(level, line);
}
}  // namespace

void Log(LogLevel level, std::string_view text, std::string_view place) {
  // Indexed by `LogLevel`, so the order must match: a warning "late" at "Run" prints "warning:
  // late; in Run".
  static constexpr const char* names[] = {"debug", "info", "warning", "error"};
  const std::string line = std::string(text) + (place.empty() ? "" : "; in ") + std::string(place);
  if (PassesTap(level, line)) std::fprintf(stderr, "%s: %s\n", names[int(level)], line.c_str());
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

LogTap::LogTap(Receiver receive) {
  std::lock_guard lock(tapMutex);
  // Keeps the earlier receiver for the destructor to put back, so nested taps must end in reverse
  // order.
  _before = std::exchange(Tap(), std::move(receive));
}

LogTap::~LogTap() {
  std::lock_guard lock(tapMutex);
  Tap() = std::move(_before);
}
