#pragma once
#include <array>
#include <cstdint>
#include <exception>
#include <optional>
#include <string>

/// The calls that led to a point of the program. Taking one is cheap; names and lines are looked up when it is read.
class Trace {
public:
  static Trace Here();
  /// Where the error was thrown. Nothing for one that never was, and for the ordinary ends of an operation.
  static std::optional<Trace> Of(const std::exception_ptr& error);

  /// "Open (src/ui/Shop.cpp:12)": the innermost call in our own code. Where that lies in engine or framework, the call
  /// of the game that led there follows. Empty where nothing is known.
  std::string Place() const;
  /// All calls in our own code, a line each, the innermost first.
  std::string Lines() const;

  /// From now on a signal that ends the program is first written to the log, with the calls that led to it.
  static void LogFatalSignals();

private:
  std::array<uintptr_t, 48> _addresses;
  size_t _count = 0;
};
