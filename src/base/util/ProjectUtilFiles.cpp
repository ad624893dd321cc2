/*
 * Hashes, copies and clears files, and builds the links that Device::Open hands to the system. The
 * checksum functions build on one another: ValidateMD5 reads through GetMD5, which hashes the
 * whole content through ToMD5.
 */
#include "base/util/ProjectUtilFiles.h"

#include <filesystem>

#include "engine/data/Ciphers.h"
#include "engine/data/Files.h"
#include "engine/net/HttpRequest.h"
#include "framework/config/AppInfo.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "platform/device/Device.h"

std::string ProjectUtil::ToMD5(std::string_view input) { return Ciphers::ToHex(Ciphers::Md5(input)); }

std::string ProjectUtil::GetMD5(const std::string& fpath) {
  if (auto bytes = Files::Read(fpath)) return ToMD5(*bytes);
  throw std::runtime_error(fpath + " can't be read");
}

bool ProjectUtil::ValidateMD5(const std::string& fpath, std::string_view hash) {
  // A missing file is false rather than an exception, because existence is tested before GetMD5.
  // The hash must be in lower case to match.
  return !hash.empty() && Files::Exists(fpath) && GetMD5(fpath) == hash;
}

void ProjectUtil::CacheClear() {
  std::error_code missing;
  // With the error code, a missing folder gives an empty loop instead of an exception.
  for (auto& entry : std::filesystem::directory_iterator(Files::DataFolder(), missing)) Files::Delete(entry.path());
}

void ProjectUtil::DirectoryCopy(const std::string& sourceDirName, const std::string& destDirName, bool copySubDirs,
                                bool overwrite) {
  namespace fs = std::filesystem;
  if (!fs::is_directory(sourceDirName)) {
    throw std::runtime_error("Source directory does not exist or could not be found: " + sourceDirName);
  }
  fs::create_directories(destDirName);
  for (auto& entry : fs::directory_iterator(sourceDirName)) {
    fs::path target = destDirName / entry.path().filename();
    if (!entry.is_directory()) {
      // Without overwriting, a file in the way throws halfway, and what was copied before it
      // stays.
      fs::copy_file(entry, target, overwrite ? fs::copy_options::overwrite_existing : fs::copy_options::none);
    } else if (copySubDirs) {
      DirectoryCopy(entry.path(), target, true, overwrite);
    }
  }
}

void ProjectUtil::MoveStore() {
  std::string page = GlobalConfigMaster::GetString(E_GlobalConfig::UrlStoreGoogle);
  Device::Open(page.empty() ? "market://search?q=Brisolt" : page);
}

void ProjectUtil::SendEmail(const std::string& email, std::string_view title, std::string_view code) {
  std::string body = std::string("Version : ") + AppInfo::Version + "\r\n" + std::string(code);
  // Title and body are escaped, as a "&" or a line break in them would otherwise cut the link's
  // query short.
  Device::Open("mailto:" + email + "?subject=" + MyEscapeURL(title) + "&body=" + MyEscapeURL(body));
}

std::string ProjectUtil::MyEscapeURL(std::string_view url) { return UrlEscape(url); }
