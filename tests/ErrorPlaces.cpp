#include <gtest/gtest.h>
#include <iostream>

#include "engine/core/Trace.h"

namespace {
/// Of an exception that ends a test, the framework tells only the text.
class ErrorPlaces : public testing::EmptyTestEventListener {
  void OnTestPartResult(const testing::TestPartResult& result) override {
    if (!result.failed() || result.file_name()) return;
    if (const auto trace = Trace::Of(std::current_exception())) std::cout << "thrown by\n" << trace->Lines();
  }
};

const bool isListening = [] {
  testing::UnitTest::GetInstance()->listeners().Append(new ErrorPlaces);
  return true;
}();
}  // namespace
