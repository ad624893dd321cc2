/*
 * Both downloads share one loop that sends the same request until it succeeds, nobody can be
 * asked, or the answer to the question is no. The last response then becomes a bool for a file or
 * an optional body for a text.
 */
#include "framework/assets/FileDownloader.h"

#include "engine/core/Log.h"
#include "engine/net/HttpRequest.h"

Task<Ref<HttpResponse>> FileDownloader::SendAsync(std::string url, std::string localPath, Options options) {
  HttpRequest request{.Url = url,
                      .Headers = {{"Cache-Control", "max-age=0, no-cache, no-store"}, {"Pragma", "no-cache"}},
                      .File = localPath,
                      .Accept = options.Accept};
  if (options.OnProgress) {
    request.OnProgress = [report = options.OnProgress](float part, int64_t) { report(part); };
  }
  while (true) {
    auto answer = co_await request.SendAsync();
    if (answer->Succeeded()) co_return answer;
    LogWarning("Can't fetch " + url + ": " + answer->Error);
    if (!options.AskRetry || !_retryConfirm) co_return answer;
    // Stays false when the handler throws, so the loop ends with the failed response instead of
    // trying on without consent.
    bool again = false;
    try {
      // The copy keeps the running handler alive until its answer is here, even when
      // `SetRetryConfirm` replaces the shared one meanwhile.
      auto ask = _retryConfirm;  // which may set another one
      again = co_await ask(RequestException(uint32_t(answer->Status), answer->Error));
    } catch (...) {
      ReportError(std::current_exception());  // nobody could be asked: a scene closed the window, for one
    }
    if (!again) co_return answer;
  }
}

Task<bool> FileDownloader::DownloadAsync(std::string url, std::string localPath, Options options) {
  auto answer = co_await SendAsync(std::move(url), std::move(localPath), std::move(options));
  co_return answer->Succeeded();
}

Task<std::optional<std::string>> FileDownloader::DownloadAsync(std::string url, Options options) {
  auto answer = co_await SendAsync(std::move(url), "", std::move(options));
  co_return answer->Succeeded() ? std::optional(answer->Body) : std::nullopt;
}
