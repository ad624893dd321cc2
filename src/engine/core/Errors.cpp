/*
 * Decides which errors reach the log and finds their text and place. An exception is rethrown
 * inside a `try` to learn its type, since an `exception_ptr` can't be asked directly.
 */
#include "engine/core/Errors.h"

#include <cstdlib>

#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Trace.h"

namespace {
// The variable's presence counts, not its value.
bool showsDestroyed = std::getenv("SHOW_DESTROYED");
}

void ShowDestroyed(bool show) { showsDestroyed = show; }

bool IsQuietEnd(const std::type_info& type) {
  // The types are compared exactly, so a class derived from `Cancelled` is still reported.
  return type == typeid(Cancelled) || (type == typeid(Destroyed) && !showsDestroyed);
}

void ReportError(std::exception_ptr error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& exception) {
    if (IsQuietEnd(typeid(exception))) return;
  } catch (...) {
  }
  Log(LogLevel::Error, std::string("unhandled: ") + ErrorText(error), ErrorPlace(error));
}

const char* ErrorText(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& e) {
    return e.what();  // the exception lives as long as `error`
  } catch (...) {
    return "an exception of unknown type";
  }
}

std::string ErrorPlace(const std::exception_ptr& error) {
  // Without a recorded trace, the place of this call stands in.
  const auto trace = Trace::Of(error);
  return (trace ? *trace : Trace::Here()).Place();
}
