/*
 * Starts a download whenever fewer than the allowed number are running. The tasks are detached and
 * report back only through the counters of their shared batch.
 */
#include "framework/assets/MultiFileDownloader.h"

#include "engine/core/Waits.h"
#include "framework/assets/FileDownloader.h"

struct MultiFileDownloader::Batch : Object {
  int32_t Count = 0, Running = 0, Finished = 0;
  bool IsComplete = true;
};

Task<bool> MultiFileDownloader::DownloadAsync(std::vector<std::string> urls, std::string folder) {
  auto batch = New<Batch>();
  batch->Count = int32_t(urls.size());
  for (auto& url : urls) {
    co_await Until([this, batch] { return batch->Running < _maxCount; });
    DownloadFile(batch, url, folder).Forget();
  }
  // With no addresses both counts are 0, so the condition holds from the start and the result is
  // true.
  co_await Until([batch] { return batch->Finished == batch->Count; });
  co_return batch->IsComplete;
}

Task<> MultiFileDownloader::DownloadFile(Ref<Batch> batch, std::string url, std::string folder) {
  // Without a slash `rfind` gives `npos`, and adding 1 wraps to 0: the whole address is the name.
  const std::string name = url.substr(url.rfind('/') + 1);
  ++batch->Running;
  FileDownloader::Options options;
  if (Accept) options.Accept = [accept = Accept, name](const std::string& path) { return accept(name, path); };
  // One failure makes the result false for good, but the other files still go on.
  batch->IsComplete &= co_await FileDownloader::DownloadAsync(url, folder + name, options);
  ++batch->Finished;
  --batch->Running;
  _subjectProgress.Send(float(batch->Finished) / float(batch->Count));
}
