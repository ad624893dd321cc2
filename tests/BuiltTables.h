#pragma once
#include <filesystem>

#include "engine/data/Files.h"
#include "framework/master/MasterLoader.h"

/// Lets a test read the game's own tables, as the build has made them. Its home folder must be a new one.
inline void UseBuiltTables() {
  namespace fs = std::filesystem;
  fs::create_directories(Files::DataFolder());
  fs::create_directory_symlink(fs::path(Files::PackageFolder()).parent_path() / "store/Master",
                               Files::DataFolder() + "/Master");
  MasterLoader::ClearCacheAll();
}
