#pragma once
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

/// A folder for one test; it goes with the object.
class Folder {
public:
  Folder() {
    std::string name = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
    _path = mkdtemp(name.data());
  }
  ~Folder() { std::filesystem::remove_all(_path); }
  Folder(const Folder&) = delete;

  std::string operator/(const char* name) const { return _path + "/" + name; }

private:
  std::string _path;
};
