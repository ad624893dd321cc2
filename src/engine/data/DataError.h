#pragma once
#include <stdexcept>

/// Data that can't be read: the text tells where and why. Whoever loads a file catches it and goes on without.
struct DataError : std::runtime_error {
  using std::runtime_error::runtime_error;
};
