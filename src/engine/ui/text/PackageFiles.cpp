/*
 * Climbs from the working folder up to the root, then likewise from the running program's folder,
 * and returns the first place where the path exists.
 */
#include "engine/ui/text/PackageFiles.h"

#include <filesystem>

namespace files = std::filesystem;

std::string FindPackageFile(std::string_view path) {
  std::error_code error;
  for (auto folder : {files::current_path(error), files::read_symlink("/proc/self/exe", error).parent_path()}) {
    while (!folder.empty()) {
      if (files::exists(folder / path, error)) return folder / path;
      if (folder == folder.parent_path()) break;
      folder = folder.parent_path();
    }
  }
  return "";
}
