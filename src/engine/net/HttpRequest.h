#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/Task.h"
#include "engine/net/HttpResponse.h"

/// One question to a server:
///
///   auto answer = co_await HttpRequest{.Url = base + "login", .Method = "POST", .Body = json}.SendAsync();
///   if (!answer->Succeeded()) …
///
/// A path, with "file://" before it or without, reads that file in the same way; its answer is there at once.
struct HttpRequest {
  std::string Url;
  std::string Method = "GET";
  std::vector<std::pair<std::string, std::string>> Headers = {};  ///< None is added but what HTTP itself asks for.
  std::string Body = {};

  /// Seconds until it ends at the latest. With 0 it may last as long as it goes on, see `Silence`.
  float Timeout = 0;
  /// Seconds without a single byte after which it has failed, unless it has a `Timeout`: a server may well think that
  /// long.
  float Silence = 30;

  /// The body goes into this file, whose folder is made. It replaces an older one when it is complete, and only then.
  std::string File = {};
  /// Looks at the complete file, under another name, before it replaces the older one. With false the request has
  /// failed and the older one stays.
  std::function<bool(const std::string& path)> Accept = {};

  /// Once a frame while it runs, and at its successful end: the part of the body that is there, 0 to 1, and its bytes.
  /// The part stays 0 where the server doesn't tell the length.
  std::function<void(float part, int64_t bytes)> OnProgress = {};
  /// Gets the body piece by piece, instead of the response.
  std::function<void(std::string_view)> OnData = {};

  Task<Ref<HttpResponse>> SendAsync() const;
};

/// A text as part of an address: all but letters, digits and -._~ becomes %XX.
std::string UrlEscape(std::string_view text);
