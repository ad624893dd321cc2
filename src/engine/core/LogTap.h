#pragma once
#include "engine/core/Log.h"

/// For tools: gets the lines of all threads, one at a time and on the thread that wrote it, errors with their place.
/// The latest tap alone hears.
class LogTap {
public:
  /// Where it answers false, the line isn't printed.
  using Receiver = std::function<bool(LogLevel, const std::string& line)>;

  explicit LogTap(Receiver receive);
  ~LogTap();
  LogTap(const LogTap&) = delete;

private:
  Receiver _before;
};
