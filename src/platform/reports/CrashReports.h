#pragma once
#include <deque>
#include <exception>
#include <map>
#include <unordered_set>

#include "engine/core/Log.h"
#include "platform/reports/ReportFile.h"

/// What went wrong on this device, for those who mend the game. A report tells the error, its place, the player, the
/// keys set so far and the last lines of the log. Errors that the log tells by itself are reported as well, each once a
/// run.
class CrashReports : public Object {
public:
  explicit CrashReports(std::string folder);

  void SetUser(std::string id) { _user = std::move(id); }
  void SetKey(const std::string& key, std::string value) { _keys[key] = std::move(value); }
  /// A line for the next reports only; the game's log doesn't show it.
  void Log(std::string_view line);
  /// On the device when the call returns.
  void Report(const std::exception_ptr& error);

private:
  void Hear(LogLevel level, std::string_view text, std::string_view place);
  void Write(std::string_view error, std::string_view place);

  Ref<ReportFile> _file;
  std::string _user;
  std::map<std::string, std::string> _keys;
  std::deque<std::string> _lines;
  std::unordered_set<std::string> _heard;  // errors of the log
  LogListener _listener;
};
