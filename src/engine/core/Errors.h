#pragma once
#include <exception>
#include <stdexcept>
#include <utility>

/// Ends an operation whose wait can never be over: its button was destroyed, its stream closed, the game quits.
struct Cancelled : std::runtime_error {
  Cancelled() : std::runtime_error("cancelled") {}
};

/// Writes an error that nobody awaits into the log, once. `Cancelled` and `Destroyed` are ordinary ends and stay
/// silent.
void ReportError(std::exception_ptr error);

/// The text of an exception.
const char* ErrorText(const std::exception_ptr& error);

/// Runs a piece of work of which the frame must not depend: its error is reported, and the caller goes on.
template <class Work>
void Guard(Work&& work) {
  try {
    std::forward<Work>(work)();
  } catch (...) {
    ReportError(std::current_exception());
  }
}
