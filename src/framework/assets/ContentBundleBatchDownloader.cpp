/*
 * Downloads a list of files with a limit on how many run at once, and reports counts and bytes.
 * The loop starts DownloadFile without awaiting it; the shared Batch carries the numbers by which
 * the loop knows when to start the next one and when to end.
 */
#include "framework/assets/ContentBundleBatchDownloader.h"

#include "engine/core/Waits.h"

struct ContentBundleBatchDownloader::Batch : Object {
  int32_t Count = 0, Running = 0, Finished = 0;
  float TotalSize = 0, FinishedSize = 0;  // bytes
  std::unordered_map<std::string, float> PartialSizes;
  bool IsComplete = true;

  float Size() const {
    float size = FinishedSize;
    for (auto& [name, part] : PartialSizes) size += part;
    return size;
  }
};

Task<bool> ContentBundleBatchDownloader::BatchDownloadAsync(std::vector<ContentBundleManager::File> files) {
  auto batch = New<Batch>();
  batch->Count = int32_t(files.size());
  for (auto& file : files) batch->TotalSize += float(file.Size);
  for (auto& file : files) {
    co_await Until([this, batch] { return batch->Running < _parallelsCount; });
    DownloadFile(batch, file).Forget();
  }
  co_await Until([batch] { return batch->Finished == batch->Count; });
  // Comes before the reload, and just when no file failed. An empty batch counts as complete, too.
  if (batch->IsComplete) _manager->BatchCompleted();
  co_await _manager->ReloadContentBundleInfoAsync();
  co_return batch->IsComplete;
}

Task<> ContentBundleBatchDownloader::DownloadFile(Ref<Batch> batch, ContentBundleManager::File file) {
  ++batch->Running;
  auto report = [self = Ref(this), batch, file](float part) {
    batch->PartialSizes[file.Name] = float(file.Size) * part;
    self->_subjectCompleteSize.Send(batch->Size(), batch->TotalSize);
  };
  batch->IsComplete &= co_await _manager->DownloadAsync(file.Name, report);
  ++batch->Finished;
  --batch->Running;
  // The part gives way to the full size, so nothing counts twice: a file of 100 bytes at half
  // counts 50, then 100. A failed file counts in full as well, so that the sum still reaches the
  // total.
  batch->PartialSizes.erase(file.Name);
  batch->FinishedSize += float(file.Size);
  _subjectCompleteCount.Send(batch->Finished, batch->Count);
}
