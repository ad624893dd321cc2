#pragma once
#include <chrono>
#include <string>

/// Times a block of work for whoever looks at it with a debugger. It reports nothing.
class StopwatchDisposable {
public:
  explicit StopwatchDisposable(std::string name) : _name(std::move(name)) {}
  ~StopwatchDisposable() { Dispose(); }

  void Dispose() {
    if (!_elapsed) _elapsed = std::chrono::steady_clock::now() - _start;
  }

private:
  std::string _name;
  std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
  std::optional<std::chrono::nanoseconds> _elapsed;
};
