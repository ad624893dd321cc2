#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Object.h"

/// What came back of an `HttpRequest`. There always is one: failures are told by it, not thrown.
struct HttpResponse : Object {
  int32_t Status = 0;  ///< 0: no connection, or it broke off or took too long.
  std::string Error;   ///< What went wrong, for the log; empty where nothing did.
  std::string Body;    ///< Also that of an error status. Empty where it went into a file.
  std::vector<std::pair<std::string, std::string>> Headers;

  bool IsConnectionError() const { return Status == 0; }
  bool IsStatusError() const { return Status >= 400; }
  bool Succeeded() const { return !IsConnectionError() && !IsStatusError(); }

  /// The value of a header, whatever the case of its name; empty where it is missing.
  std::string Header(std::string_view name) const;
};
