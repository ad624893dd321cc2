/*
 * Reads, replaces, copies and deletes whole files through POSIX calls and std::filesystem. Write
 * and WriteTwin go through a Draft: the content is put into a neighbouring ".new" file, synced,
 * and then renamed over the target. The twin functions keep a second copy under ".twin". Home and
 * Package hold the two base folders, worked out on first use and replaceable by the setters.
 */
#include "engine/data/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "engine/core/Log.h"

namespace fs = std::filesystem;

namespace {
void Report(std::string_view what, const std::string& path, std::string_view why) {
  LogError(std::string(what).append(" ").append(path).append(": ").append(why));
}

/// Closes itself.
struct Descriptor {
  int Number;
  ~Descriptor() {
    if (Number >= 0) close(Number);
  }
};

// A single write may take just a part, so the rest is offered again until nothing is left; a call
// broken off by a signal (EINTR) is repeated.
bool WriteAll(int file, std::string_view content) {
  while (!content.empty()) {
    ssize_t written = write(file, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    content.remove_prefix(written);
  }
  return true;
}

std::error_code MakeFolderOf(const fs::path& path) {
  std::error_code error;
  if (path.has_parent_path()) fs::create_directories(path.parent_path(), error);
  return error;
}

/// Lies beside the file until it takes its place, or goes with this object.
class Draft {
public:
  Draft(const std::string& path, std::string_view content) : _path(path) {
    if (auto error = MakeFolderOf(path)) {
      Report("Can't make the folder of", path, error.message());
      return;
    }
    Descriptor file{open(_draft.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666)};
    // Without the sync a power failure could leave the new name with no content behind it.
    _isWritten = file.Number >= 0 && WriteAll(file.Number, content) && fsync(file.Number) == 0;
    if (!_isWritten) Report("Can't write", path, std::strerror(errno));
  }
  Draft(const Draft&) = delete;
  // Also removes a draft that was written well but never put, as when its twin failed.
  ~Draft() {
    if (!_isPut) unlink(_draft.c_str());
  }

  bool IsWritten() const { return _isWritten; }
  // Call it after IsWritten has told true: rename takes the draft as it is, and an incomplete one
  // would replace good content.
  bool Put() {
    _isPut = rename(_draft.c_str(), _path.c_str()) == 0;
    if (!_isPut) Report("Can't write", _path, std::strerror(errno));
    return _isPut;
  }

private:
  // _draft is built from _path and so must be declared after it.
  std::string _path, _draft = _path + ".new";
  bool _isWritten = false, _isPut = false;
};

std::string TwinOf(const std::string& path) { return path + ".twin"; }

std::string& Home() {
  static std::string path = [] {
    const char *data = std::getenv("XDG_DATA_HOME"), *user = std::getenv("HOME");
    // A relative path is passed over and HOME serves instead: /home/u leads to a folder below
    // /home/u/.local/share.
    if (data && *data == '/') return std::string(data) + "/brisolt";
    return std::string(user ? user : "/tmp") + "/.local/share/brisolt";
  }();
  return path;
}

std::string& Package() {
  static std::string path = [] {
    std::error_code error;
    return (fs::read_symlink("/proc/self/exe", error).parent_path() / "content").string();
  }();
  return path;
}
}  // namespace

std::optional<std::string> Files::Read(const std::string& path) {
  Descriptor file{open(path.c_str(), O_RDONLY | O_CLOEXEC)};
  struct stat about;
  // Asked of the open descriptor, so that type and size belong to the very file that is read. A
  // folder can be opened too, but isn't a regular file.
  if (file.Number < 0 || fstat(file.Number, &about) != 0 || !S_ISREG(about.st_mode)) return {};

  std::string content(about.st_size, '\0');
  size_t length = 0;
  while (length < content.size()) {
    ssize_t count = read(file.Number, content.data() + length, content.size() - length);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return {};
    // The file has become shorter since its size was taken; what was read is returned.
    if (count == 0) break;
    length += count;
  }
  content.resize(length);
  return content;
}

bool Files::Write(const std::string& path, std::string_view content) {
  Draft draft(path, content);
  return draft.IsWritten() && draft.Put();
}

std::optional<std::string> Files::ReadTwin(const std::string& path,
                                           const std::function<bool(const std::string& content)>& isWhole) {
  const auto first = Read(path), second = Read(TwinOf(path));
  for (auto& content : {first, second}) {
    if (!content || !isWhole(*content)) continue;
    // The copies differ where one is missing, damaged or older, and the chosen content then
    // replaces both. Should that fail, the content is still returned.
    if (first != second && !WriteTwin(path, *content)) LogWarning("There is only one good copy of " + path);
    return content;
  }
  return {};
}

/// A full disk is met before either changes. Readers prefer the first, so it comes last: until it is there, all is as
/// it was.
bool Files::WriteTwin(const std::string& path, std::string_view content) {
  Draft first(path, content), second(TwinOf(path), content);
  // If the last rename fails, the first file still holds the old content, which ReadTwin prefers.
  return first.IsWritten() && second.IsWritten() && second.Put() && first.Put();
}

bool Files::Exists(const std::string& path) {
  std::error_code error;
  return fs::exists(path, error);
}

bool Files::Delete(const std::string& path) {
  std::error_code error;
  bool isComplete = true;
  // symlink_status doesn't follow links: a link to a folder is itself removed, and the folder
  // behind it stays.
  if (fs::is_directory(fs::symlink_status(path, error))) {
    // Names are gathered first, so that nothing is deleted while the folder is being walked.
    std::vector<std::string> inside;
    for (fs::directory_iterator entry(path, error), end; !error && entry != end; entry.increment(error)) {
      inside.push_back(entry->path());
    }
    for (auto& name : inside) isComplete &= Delete(name);
  }
  // Something inside has stayed and was reported there; removing the folder would fail too.
  if (!isComplete) return false;
  fs::remove(path, error);
  if (error) Report("Can't delete", path, error.message());
  return !error;
}

bool Files::Copy(const std::string& from, const std::string& to) {
  std::error_code error = MakeFolderOf(to);
  if (!error) fs::copy(from, to, fs::copy_options::recursive | fs::copy_options::overwrite_existing, error);
  if (error) Report("Can't copy to", to, error.message());
  return !error;
}

const std::string& Files::HomeFolder() { return Home(); }
void Files::SetHomeFolder(std::string path) { Home() = std::move(path); }
std::string Files::DataFolder() { return Home() + "/files"; }
const std::string& Files::PackageFolder() { return Package(); }
void Files::SetPackageFolder(std::string path) { Package() = std::move(path); }
