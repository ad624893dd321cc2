#include "engine/core/Errors.h"

#include <string>

#include "engine/core/Log.h"
#include "engine/core/Object.h"

void ReportError(std::exception_ptr error) {
  try {
    std::rethrow_exception(error);
  } catch (const Cancelled&) {
  } catch (const Destroyed&) {
  } catch (const std::exception& e) {
    LogError(std::string("unhandled: ") + e.what());
  } catch (...) {
    LogError("unhandled: an exception of unknown type");
  }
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
