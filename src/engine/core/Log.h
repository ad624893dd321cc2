#pragma once
#include <functional>
#include <string>
#include <string_view>

/// The game's log. Lines go to the standard error stream and to every listener (tests, crash reports).
enum class LogLevel { Debug, Info, Warning, Error };

void Log(LogLevel level, std::string_view text);
void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);

/// Receives each line of its own thread until the object goes.
class LogListener {
public:
  explicit LogListener(std::function<void(LogLevel, std::string_view)> receive);
  ~LogListener();
  LogListener(const LogListener&) = delete;
  LogListener& operator=(const LogListener&) = delete;

private:
  friend void Log(LogLevel level, std::string_view text);
  std::function<void(LogLevel, std::string_view)> _receive;
};
