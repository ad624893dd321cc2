#pragma once
#include <stdexcept>
#include <string>

/// A service of the device or its cloud could not do what it was asked. The code is the service's own word for it
/// ("EMAIL_EXISTS"), empty where none answered.
struct PlatformError : std::runtime_error {
  PlatformError(const std::string& what, std::string code = {}) : std::runtime_error(what), Code(std::move(code)) {}
  std::string Code;
};
