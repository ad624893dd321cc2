#pragma once
#include "framework/assets/ContentBundleManager.h"

/// Fetches many bundles, several at a time, and tells how far it is. It serves one batch at a time.
class ContentBundleBatchDownloader : public Object {
public:
  ContentBundleBatchDownloader(Ref<ContentBundleManager> manager, int32_t parallelsCount)
      : _manager(std::move(manager)), _parallelsCount(parallelsCount) {}

  /// Files that have ended, and all.
  Observable<int32_t, int32_t>& OnCompleteCount() { return _subjectCompleteCount; }
  /// Bytes that have come, and all.
  Observable<float, float>& OnCompleteSize() { return _subjectCompleteSize; }
  static float ToMB(float bytes) { return bytes / 1024 / 1024; }

  /// Ends when every file has come or failed, with the content's version noted and the list of assets renewed. False
  /// where a file is missing: the next list update names it again, and the version isn't noted yet.
  Task<bool> BatchDownloadAsync(std::vector<ContentBundleManager::File> files);

private:
  struct Batch;
  Task<> DownloadFile(Ref<Batch> batch, ContentBundleManager::File file);

  Subject<int32_t, int32_t> _subjectCompleteCount;
  Subject<float, float> _subjectCompleteSize;
  Ref<ContentBundleManager> _manager;
  int32_t _parallelsCount;
};
