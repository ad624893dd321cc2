#include "framework/save/TemporaryHome.h"

#include <cstdlib>
#include <filesystem>
#include <stdexcept>

#include "engine/data/Files.h"
#include "framework/config/Config.h"
#include "framework/master/MasterLoader.h"
#include "framework/save/SaveDataManager.h"

TemporaryHome::TemporaryHome() : _before(Files::HomeFolder()) {
  // In memory where it can be: nothing here has to outlive a power failure, so nobody should wait for a disk.
  for (std::string folder : {std::string("/dev/shm"), std::filesystem::temp_directory_path().string()}) {
    folder += "/brisolt-XXXXXX";
    if (!mkdtemp(folder.data())) continue;
    MoveTo(folder);
    return;
  }
  throw std::runtime_error("there is no place for temporary files");
}

TemporaryHome::~TemporaryHome() {
  const std::string folder = Files::HomeFolder();
  MoveTo(_before);
  Files::Delete(folder);
}

void TemporaryHome::UseBuiltTables() {
  namespace fs = std::filesystem;
  fs::create_directories(Files::DataFolder());
  fs::create_directory_symlink(fs::path(Files::PackageFolder()).parent_path() / "store/Master",
                               Files::DataFolder() + "/Master");
  MasterLoader::ClearCacheAll();
}

/// What was read from the old folder is forgotten.
void TemporaryHome::MoveTo(std::string folder) {
  SaveDataManager::CloseStore();
  Config::Reload();
  MasterLoader::ClearCacheAll();
  Files::SetHomeFolder(std::move(folder));
}
