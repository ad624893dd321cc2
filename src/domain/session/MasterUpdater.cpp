/*
 * Compares the store's list with the versions noted on this device and with the hashes of the
 * files, downloads what differs, and writes the new versions last. If it breaks off before that,
 * the old record stands and the next update compares again. `CopyShippedTables` works apart from
 * this and only replaces tables that can't be read.
 */
#include "domain/session/MasterUpdater.h"

#include "base/App.h"
#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"
#include "framework/assets/FileDownloader.h"
#include "framework/assets/MultiFileDownloader.h"
#include "framework/master/MasterListEntry.h"
#include "framework/master/MasterLoader.h"
#include "master/Tables.h"
#include "master/url/IUrl.h"
#include "platform/Platform.h"

namespace {
constexpr int32_t parallelTables = 3;
constexpr std::string_view masterListName = MasterListEntry::FileName;

/// Whether the device's file can be read, each row of it: the title and the login need tables before the download could
/// mend them.
bool IsReadable(const MasterTable& table) {
  // The table is read in full and the result dropped, since only a `DataError` on the way tells of
  // damage.
  auto bytes = MasterLoader::LoadBytes(table.Name);
  if (!bytes) return false;
  try {
    (void)table.Read(*bytes);
    return true;
  } catch (const DataError&) {
    return false;
  }
}
}  // namespace

void MasterUpdater::CopyShippedTables() {
  for (auto& table : Tables::All()) {
    if (IsReadable(table)) continue;
    auto bytes = MasterLoader::LoadShippedBytes(table.Name);
    if (!bytes || !Files::Write(MasterLoader::PathOf(table.Name), *bytes))
      LogWarning("The table " + std::string(table.Name) + " has to be downloaded.");
  }
}

MasterUpdater::MasterUpdater() : _folder(Files::DataFolder() + "/" + MasterLoader::DirectoryName) {
  try {
    // Whether decoding throws or yields nothing, the device starts from the cleared record instead
    // of failing here.
    _downloadItems =
        MessagePack::Read<decltype(_downloadItems)>(Files::Read(_folder + MasterListEntry::FileName).value_or(""));
    if (!_downloadItems) ClearMaster();
  } catch (const DataError&) {
    ClearMaster();
  }
}

uint32_t MasterUpdater::GetVersion() const { return uint32_t(_downloadItems.Get(MasterListEntry::FileName)); }

// With only the list's own entry left, no table counts as current. The next update then notes each
// version again, but a file that still matches its listed hash isn't downloaded.
void MasterUpdater::ClearMaster() { _downloadItems = {{MasterListEntry::FileName, 0}}; }

bool MasterUpdater::IsCurrent(const std::string& name, const MasterListEntry& entry) const {
  // Only a lower version is outdated: with 7 noted, a listed 5 or 7 passes and a listed 8 doesn't.
  if (!_downloadItems.Contains(name) || _downloadItems[name] < entry.Version) return false;
  // The list's own name is judged by version alone, because the file of that name here has other
  // content than the store's.
  if (name == masterListName || entry.Matches(_folder + name)) return true;
  App::Platform().CrashReports->Log(name + " is not " + entry.Md5);
  return false;
}

Task<> MasterUpdater::UpdateAsync() {
  const std::string base = App::Url()->Master();
  auto bytes = co_await FileDownloader::DownloadAsync(base + MasterListEntry::FileName, {});
  auto listed = MessagePack::Read<Map<std::string, Ref<MasterListEntry>>>(bytes.value_or(""));

  // Changes go into a copy, so a failed update leaves `_downloadItems` and `GetVersion` as they
  // were.
  auto versions = _downloadItems.Copy();
  std::vector<std::string> urls;
  bool isCurrent = true;
  for (auto& [name, entry] : listed) {
    if (IsCurrent(name, *entry)) continue;
    isCurrent = false;
    // Noted even when no download follows: with 4 noted, 5 listed and a file that already matches,
    // the version becomes 5 and no URL is added.
    versions.Set(name, entry->Version);
    // The file of the list's name here is the record of versions. What came with the app may be the newest already.
    if (name != masterListName && !entry->Matches(_folder + name)) urls.push_back(base + name);
  }

  auto downloader = New<MultiFileDownloader>(parallelTables);
  downloader->OnProgress().Subscribe(this, [this](float part) { _subjectProgress.Send(part); });
  downloader->Accept = [listed](const std::string& name, const std::string& path) {
    return listed.Contains(name) && listed[name]->Matches(path);
  };
  const bool hasAll = co_await downloader->DownloadAsync(std::move(urls), _folder);
  // Cleared before the result is looked at, since even a failed download may have replaced some
  // files, and tables cached earlier would no longer fit them.
  MasterLoader::ClearCacheAll();
  // A start that brings nothing new writes nothing, and so takes no room on a full disk.
  if (!hasAll || (!isCurrent && !Files::Write(_folder + MasterListEntry::FileName, MessagePack::Write(versions)))) {
    throw DataError("the tables can't be brought up to date");
  }
  _downloadItems = versions;
}
