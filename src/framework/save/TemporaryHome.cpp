#include "framework/save/TemporaryHome.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "engine/data/Files.h"
#include "framework/config/Config.h"
#include "framework/master/MasterLoader.h"
#include "framework/save/SaveDataManager.h"

namespace {
constexpr std::string_view Prefix = "brisolt-home-";

/// A process that uses a folder holds its lock, which ends with it, however it ends.
int Open(const std::string& folder) { return open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); }

/// Removes what killed processes have left.
void RemoveDeserted(const std::string& place) {
  std::error_code error;
  for (auto& entry : std::filesystem::directory_iterator(place, error)) {
    if (!entry.path().filename().string().starts_with(Prefix)) continue;
    const int lock = Open(entry.path());
    if (lock < 0) continue;
    if (flock(lock, LOCK_EX | LOCK_NB) == 0) std::filesystem::remove_all(entry.path(), error);
    close(lock);
  }
}
/// The name of a new folder, and its lock.
std::pair<std::string, int> MakeFolder(const std::string& place) {
  for (;;) {
    std::string folder = place + "/" + std::string(Prefix) + "XXXXXX";
    if (!mkdtemp(folder.data())) return {};
    const int lock = Open(folder);
    flock(lock, LOCK_EX);
    if (std::filesystem::exists(folder)) return {folder, lock};
    close(lock);  // before it was locked, another process took it for deserted
  }
}
}  // namespace

TemporaryHome::TemporaryHome() : _before(Files::HomeFolder()) {
  // In memory where it can be: nothing here has to outlive a power failure, so nobody should wait for a disk.
  for (const std::string& place : {std::string("/dev/shm"), std::filesystem::temp_directory_path().string()}) {
    RemoveDeserted(place);
    auto [folder, lock] = MakeFolder(place);
    if (folder.empty()) continue;
    _lock = lock;
    MoveTo(_folder = folder);
    return;
  }
  throw std::runtime_error("there is no place for temporary files");
}

TemporaryHome::~TemporaryHome() {
  MoveTo(_before);
  Files::Delete(_folder);
  close(_lock);
}

/// Each file by a link of its own: what a run writes or deletes takes the link's place, never the build's table.
void TemporaryHome::UseBuiltTables() {
  namespace fs = std::filesystem;
  const fs::path tables = Files::DataFolder() + "/" + MasterLoader::DirectoryName;
  fs::create_directories(tables);
  for (auto& built : fs::directory_iterator(fs::path(Files::PackageFolder()).parent_path() / "store/Master")) {
    fs::create_symlink(built.path(), tables / built.path().filename());
  }
  MasterLoader::ClearCacheAll();
}

void TemporaryHome::MoveTo(std::string folder) {
  SaveDataManager::CloseStore();
  Config::Reload();
  MasterLoader::ClearCacheAll();
  Files::SetHomeFolder(std::move(folder));
}
