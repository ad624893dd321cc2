#pragma once
#include <exception>
#include <stdexcept>
#include <string>
#include <typeinfo>
#include <utility>

/// Ends an operation whose wait can never be over: its button was destroyed, its stream closed, the game quits.
struct Cancelled : std::runtime_error {
  Cancelled() : std::runtime_error("cancelled") {}
};

/// Writes an error that nobody awaits into the log, with the place where it was thrown. Quiet ends stay silent.
void ReportError(std::exception_ptr error);

/// `Cancelled` and `Destroyed` are ordinary ends of an operation, not errors.
bool IsQuietEnd(const std::type_info& type);
/// Reports `Destroyed` too, for whoever wonders why an operation has stopped. SHOW_DESTROYED=1 in the environment does
/// the same.
void ShowDestroyed(bool show);

/// The text of an exception.
const char* ErrorText(const std::exception_ptr& error);
/// Function, file and line where it was thrown.
std::string ErrorPlace(const std::exception_ptr& error);

/// Runs a piece of work of which the frame must not depend: its error is reported, and the caller goes on.
template <class Work>
void Guard(Work&& work) {
  try {
    std::forward<Work>(work)();
  } catch (...) {
    ReportError(std::current_exception());
  }
}
