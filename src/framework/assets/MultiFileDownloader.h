#pragma once
#include <functional>
#include <vector>

#include "engine/core/Subject.h"

/// Fetches several files at a time into one folder, each under the last name of its address.
class MultiFileDownloader : public Object {
public:
  explicit MultiFileDownloader(int32_t count) : _maxCount(std::max(1, count)) {}

  /// The part of the files that has ended, after each of them.
  Observable<float>& OnProgress() { return _subjectProgress; }

  /// Decides by name and content whether a complete file is the right one, before it takes its place.
  std::function<bool(const std::string& name, const std::string& path)> Accept;

  /// `folder` ends with "/". Ends when all files have ended; false where any is missing.
  Task<bool> DownloadAsync(std::vector<std::string> urls, std::string folder);

private:
  struct Batch;
  Task<> DownloadFile(Ref<Batch> batch, std::string url, std::string folder);

  Subject<float> _subjectProgress;
  int32_t _maxCount;
};
