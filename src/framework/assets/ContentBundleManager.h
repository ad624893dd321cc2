#pragma once
#include <optional>
#include <vector>

#include "engine/core/Subject.h"
#include "framework/assets/ContentBundleRecords.h"
#include "framework/util/BusyFlag.h"
#include "framework/util/SyncObject.h"

/// Knows which content bundles are on this device, fetches those that are missing or out of date, and tells which one
/// holds an asset. Bundles whose name contains "ondemand" wait for their first use, the others come in one batch at the
/// start (`ContentBundleBatchDownloader`).
///
/// Whatever fails, the lists stay as they were, and a bundle's older file stays until the new one is complete.
class ContentBundleManager : public Object {
public:
  static constexpr const char* ResourceListName = "ResourceList.msgpack";

  struct File {
    std::string Name;
    int32_t Size;  ///< In bytes.
    bool operator==(const File&) const = default;
  };
  struct Place {
    std::string Bundle;
    std::vector<std::string> Dependencies;
    std::string Asset;  ///< Its whole path in the bundle.
  };

  /// The folder of the local copies, with "/" at the end.
  explicit ContentBundleManager(std::string localPath);
  /// Forgets all lists and reads the local one again.
  void Reload();

  /// Where the server keeps the bundles, with "/" at the end.
  void SetAssetUrl(std::string url) { _resourceUrl = std::move(url); }
  /// Every bundle on this device.
  void DeleteAssets();
  /// The version of all content together that was last complete here; 0 before the first time.
  int32_t GetVersion() const { return _downloadedItems.Get(ResourceListName); }

  /// Asks the server what there is. False where it can't tell; nothing changes then.
  Task<bool> UpdateResourceListAsync();
  /// What the next batch has to fetch.
  const std::vector<File>& NeedUpdateFiles() const { return _needUpdateFiles; }
  /// True when the file is here in the server's version.
  Task<bool> DownloadAsync(std::string fileName, std::function<void(float part)> onProgress = {});
  /// All that the server's list names is here.
  void BatchCompleted();
  /// List and batch in one, without a question to the player. True where anything was needed.
  Task<bool> TestDownloadAsync();

  using Info = Map<std::string, Ref<ContentBundleData>>;
  /// What the bundles hold, read at the first need; null where that isn't known.
  Task<Info> GetContentBundleListAsync();
  Task<> ReloadContentBundleInfoAsync();
  /// The first bundle with an asset whose path, without its ending, ends with this one.
  std::optional<Place> GetIncludedContentBundle(const std::string& path) const;

  BusyFlag IsDownloading() const { return BusyFlag(_downloadingCount); }

private:
  struct Asset {
    std::string Name;  // as the game knows it, see `GetIncludedContentBundle`
    std::string Path, Bundle;
  };

  bool IsCurrent(const std::string& fileName, const ContentBundleEntry& entry) const;
  void ListPackage();
  void Prune();
  void ListNeeded();
  void LoadContentBundleInfo(const std::string& path);
  void WriteLocalList();

  std::string _localPath, _resourceUrl;
  Map<std::string, int32_t> _downloadedItems;                        // versions on this device
  Map<std::string, Ref<ContentBundleEntry>> _serverItems = nullptr;  // null until they are known
  Info _contentBundleList = nullptr;
  std::vector<Asset> _assets;  // of that list, in its order
  std::vector<File> _needUpdateFiles;
  Reactive<int32_t> _downloadingCount;
  Ref<SyncObject> _loadings = New<SyncObject>();
};
