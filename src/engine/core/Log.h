#pragma once
#include <functional>
#include <string>
#include <string_view>

/// The game's log. Lines go to the standard error stream and to every listener (tests, crash reports).
enum class LogLevel { Debug, Info, Warning, Error };

/// `place` is where in the code it happened.
void Log(LogLevel level, std::string_view text, std::string_view place = {});
void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
/// With the function, file and line of the call.
void LogError(std::string_view text);

/// Receives each line of its own thread until the object goes.
class LogListener {
public:
  explicit LogListener(std::function<void(LogLevel, std::string_view)> receive);
  /// The same with the place, which errors have.
  explicit LogListener(std::function<void(LogLevel, std::string_view text, std::string_view place)> receive);
  ~LogListener();
  LogListener(const LogListener&) = delete;
  LogListener& operator=(const LogListener&) = delete;

private:
  friend void Log(LogLevel level, std::string_view text, std::string_view place);
  std::function<void(LogLevel, std::string_view, std::string_view)> _receive;
};
