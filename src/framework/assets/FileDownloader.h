#pragma once
#include <optional>

#include "framework/network/RequestRecords.h"

struct HttpResponse;

/// Fetches files past every cache. A failure is told by the result; before that, the player may be asked whether to try
/// again. Of a download that fails nothing is left, and an older file stays.
class FileDownloader {
public:
  struct Options {
    std::function<void(float part)> OnProgress = {};  ///< 0 to 1, once a frame.
    bool AskRetry = true;                             ///< By `RetryConfirm`, where it is set.
    /// Looks at the complete file before it takes its place; false is a failure.
    std::function<bool(const std::string& path)> Accept = {};
  };

  /// True tries again.
  static void SetRetryConfirm(RetryConfirmErrorHandler handler) { _retryConfirm = std::move(handler); }
  static const RetryConfirmErrorHandler& RetryConfirm() { return _retryConfirm; }

  static Task<bool> DownloadAsync(std::string url, std::string localPath, Options options);
  static Task<std::optional<std::string>> DownloadAsync(std::string url, Options options);

private:
  static Task<Ref<HttpResponse>> SendAsync(std::string url, std::string localPath, Options options);
  static inline RetryConfirmErrorHandler _retryConfirm;
};
