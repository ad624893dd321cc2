/*
 * Keeps the bundles on this device in step with a list from the server or the package, and tells
 * which bundle holds an asset. UpdateResourceListAsync sets _serverItems; Prune and ListNeeded
 * compare it with _downloadedItems, the record of what is here. DownloadAsync fetches one file and
 * notes its version in that record, which is also written to disk. The info file gives
 * _contentBundleList and the index _assets, which GetIncludedContentBundle searches. After Reload
 * the server's list is unknown, and downloads fail until it is updated.
 */
#include "framework/assets/ContentBundleManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/data/Content.h"
#include "engine/data/ContentBundle.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"
#include "framework/assets/ContentBundleBatchDownloader.h"
#include "framework/assets/FileDownloader.h"
#include "framework/config/Config.h"

namespace {
/// Null where the bytes are no such list. Names become paths on this device, so those that leave its folder go.
template <class Table>
Table ReadList(std::string_view bytes, const std::string& source) {
  try {
    auto list = MessagePack::Read<Table>(bytes);
    // An empty result takes the same way out as damaged bytes: logged with its source, then null.
    if (!list) throw DataError("it is empty");
    for (auto& [name, entry] : list) {
      if (Content::IsInside(name)) continue;
      LogError(source + ": \"" + name + "\" is no name of a bundle");
      list.Remove(name);
    }
    return list;
  } catch (const DataError& error) {
    LogError(source + ": " + error.what());
    return nullptr;
  }
}

bool IsOnDemand(std::string name) {
  // The cast to unsigned char matters, as tolower is undefined for negative values, which a plain
  // char may hold.
  std::ranges::transform(name, name.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  return name.find("ondemand") != std::string::npos;
}

/// An asset's path as the game knows it: folders that only tell how it is packed don't count.
std::string NameOf(std::string asset) {
  // "SingleAssets/Prefab/Monster/Goblin.xml" becomes "Prefab/Monster/Goblin". The inner loop also
  // takes out a folder that occurs more than once.
  for (std::string_view folder : {"OnDemand/", "SingleAssets/"}) {
    for (size_t at; (at = asset.find(folder)) != std::string::npos;) asset.erase(at, folder.size());
  }
  return asset.substr(0, asset.rfind('.'));
}

/// Counts as long as it lives.
struct Counted {
  Reactive<int32_t>& Count;
  explicit Counted(Reactive<int32_t>& count) : Count(count) { Count.Set(Count + 1); }
  // A copy would count down a second time.
  Counted(const Counted&) = delete;
  ~Counted() { Count.Set(Count - 1); }
};

std::vector<std::string> ItemsOf(const List<std::string>& list) {
  return list ? list.Items() : std::vector<std::string>();
}

bool IsPackaged() { return Config::Instance()->ContentBundlesPathType == ContentBundlePath::PackageData; }
const std::string& InfoFileName() { return Config::Instance()->ContentBundleInfoFileName; }
}  // namespace

ContentBundleManager::ContentBundleManager(std::string localPath) : _localPath(std::move(localPath)) { Reload(); }

void ContentBundleManager::Reload() {
  const std::string path = _localPath + ResourceListName;
  auto bytes = Files::Read(path);
  _downloadedItems = bytes ? ReadList<Map<std::string, int32_t>>(*bytes, path) : nullptr;
  // Without a readable record nothing counts as downloaded, and the files are fetched anew.
  if (!_downloadedItems) _downloadedItems = {};
  _serverItems = nullptr;
  _contentBundleList = nullptr;
  _assets.clear();
  _needUpdateFiles.clear();
}

void ContentBundleManager::DeleteAssets() {
  Files::Delete(_localPath);
  // The record goes with the files, or IsCurrent would vouch for what is deleted.
  _downloadedItems = {};
}

// ---- Lists

Task<bool> ContentBundleManager::UpdateResourceListAsync() {
  if (IsPackaged()) {
    ListPackage();
    if (!_contentBundleList) co_return false;
  } else {
    const std::string url = _resourceUrl + ResourceListName;
    auto bytes = co_await FileDownloader::DownloadAsync(url, {.AskRetry = false});
    auto items = bytes ? ReadList<decltype(_serverItems)>(*bytes, url) : nullptr;
    if (!items) co_return false;
    for (auto& [name, entry] : items) {
      // Prune and ListNeeded read the entries without a check for null.
      if (!entry) items.Remove(name);
    }
    if (!items.Contains(ResourceListName)) {
      LogError(url + ": the list doesn't name itself, so it isn't whole");  // every bundle it lacks would be deleted
      co_return false;
    }
    // Set after the checks, so a failed update leaves the former list and the files on disk as
    // they were.
    _serverItems = items;
  }
  Prune();
  ListNeeded();
  co_return true;
}

void ContentBundleManager::ListPackage() {
  _serverItems = {};
  // Comes first, because the names of the bundles are taken from this file. It doesn't list itself
  // and is added at the end.
  LoadContentBundleInfo(Config::Instance()->ContentBundlesPackageDataPath() + "/" + InfoFileName());
  if (!_contentBundleList) return;
  auto add = [this](const std::string& name) {
    auto entry = New<ContentBundleEntry>();
    entry->Size = 100;  // for the progress; nobody has counted
    _serverItems.Set(name, entry);
  };
  for (auto& [name, data] : _contentBundleList) add(name);
  add(InfoFileName());
}

void ContentBundleManager::Prune() {
  for (auto& [name, version] : _downloadedItems) {
    auto entry = _serverItems.Get(name);
    if (name == ResourceListName) {
      // With version 3 noted and 4 on the server the note goes, and ListNeeded names the list as
      // well.
      if (!entry || version < entry->Version) _downloadedItems.Remove(name);
    } else if (!entry) {  // an outdated file serves on, and stays listed, until the new one replaces it
      Files::Delete(_localPath + name);
      _downloadedItems.Remove(name);
    }
  }
}

void ContentBundleManager::ListNeeded() {
  _needUpdateFiles.clear();
  for (auto& [name, entry] : _serverItems) {
    // Bundles on demand stay out of the batch; DownloadAsync fetches them when they are first
    // asked for.
    if (!IsCurrent(name, *entry) && !IsOnDemand(name)) _needUpdateFiles.push_back({name, entry->Size});
  }
}

void ContentBundleManager::BatchCompleted() {
  auto list = _serverItems ? _serverItems.Get(ResourceListName) : nullptr;
  if (!list) return;
  // Noted after a complete batch, so one that broke off leaves the list itself among the needed
  // files at the next update.
  _downloadedItems.Set(ResourceListName, list->Version);
  WriteLocalList();
}

void ContentBundleManager::WriteLocalList() {
  // Where it can't be written, which the log tells, the next start fetches anew what it lacks.
  (void)Files::Write(_localPath + ResourceListName, MessagePack::Write(_downloadedItems));
}

// ---- Downloads

Task<bool> ContentBundleManager::DownloadAsync(std::string fileName, std::function<void(float)> onProgress) {
  // ListNeeded may put the list into a batch, but its content has already come with the update.
  // True counts it as done; BatchCompleted notes its version.
  if (fileName == ResourceListName) co_return true;
  // Asks again after each wait, as another waiter may have taken the lock first. Nothing is
  // awaited between here and Lock, and whoever waited for a successful download finds the file
  // current below.
  while (co_await _loadings->WaitUnlock(fileName)) {
  }
  auto entry = _serverItems ? _serverItems.Get(fileName) : nullptr;
  if (!entry) co_return false;
  if (IsCurrent(fileName, *entry)) co_return true;

  auto lock = _loadings->Lock(fileName);
  Counted counted(_downloadingCount);
  FileDownloader::Options options{.OnProgress = std::move(onProgress)};
  // Whoever stands between, a hotel's login page for one, answers with something else. The size doesn't tell it: the
  // server may have a newer version by now.
  options.Accept = [isInfo = fileName == InfoFileName()](const std::string& path) {
    auto bytes = Files::Read(path);
    return bytes && (isInfo ? bool(ReadList<Info>(*bytes, path)) : ContentBundle::IsIntact(*bytes));
  };
  const bool isHere = co_await FileDownloader::DownloadAsync(_resourceUrl + fileName, _localPath + fileName, options);
  if (isHere) {
    // Noted once the file is in place, so a download that broke off isn't taken for a finished
    // one. The version is that of the entry read before the download, even if the list has been
    // renewed meanwhile.
    _downloadedItems.Set(fileName, entry->Version);
    WriteLocalList();
  }
  co_return isHere;
}

Task<bool> ContentBundleManager::TestDownloadAsync() {
  (void)co_await UpdateResourceListAsync();
  // False means that nothing was needed; true tells that a batch ran, not that each file came.
  if (_needUpdateFiles.empty()) co_return false;
  (void)co_await New<ContentBundleBatchDownloader>(Ref(this), 4)->BatchDownloadAsync(_needUpdateFiles);
  co_return true;
}

bool ContentBundleManager::IsCurrent(const std::string& fileName, const ContentBundleEntry& entry) const {
  const int32_t* version = _downloadedItems.Find(fileName);
  // Version 5 here satisfies an entry of 4 or 5, but not of 6. A file without a note isn't
  // current.
  return version && *version >= entry.Version;
}

// ---- What the bundles hold

Task<ContentBundleManager::Info> ContentBundleManager::GetContentBundleListAsync() {
  if (!_contentBundleList) co_await ReloadContentBundleInfoAsync();
  co_return _contentBundleList;
}

Task<> ContentBundleManager::ReloadContentBundleInfoAsync() {
  (void)co_await DownloadAsync(InfoFileName());  // else an older one serves
  LoadContentBundleInfo(_localPath + InfoFileName());
}

void ContentBundleManager::LoadContentBundleInfo(const std::string& path) {
  auto bytes = Files::Read(path);
  auto info = bytes ? ReadList<Info>(*bytes, path) : nullptr;
  // An unreadable file leaves the former list and index in use.
  if (!info) return;
  _contentBundleList = info;
  _assets.clear();
  for (auto& [bundle, data] : info) {
    // GetIncludedContentBundle reads the data without a check, so null gives way to an empty one.
    if (!data) data = New<ContentBundleData>();
    for (auto& path : ItemsOf(data->Assets)) _assets.push_back({NameOf(path), path, bundle});
  }
}

std::optional<ContentBundleManager::Place> ContentBundleManager::GetIncludedContentBundle(
    const std::string& path) const {
  // Each name ends with the empty string, so an empty path would match the first asset.
  if (path.empty()) return {};
  for (auto& asset : _assets) {
    // Compares the end, so "Monster/Goblin" finds "Prefab/Monster/Goblin". The first match in the
    // index wins.
    if (!asset.Name.ends_with(path)) continue;
    return Place{asset.Bundle, ItemsOf(_contentBundleList[asset.Bundle]->Dependencies), asset.Path};
  }
  return {};
}
