/*
 * Finds and reads table files by the enciphered name of their record class, in the data folder or
 * among the shipped ones. Both places share that name.
 */
#include "framework/master/MasterLoader.h"

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "framework/config/Config.h"
#include "framework/crypto/EncrypterForCrossplatform.h"

namespace {
// Another key or IV in the config gives other names, and files stored under the old ones are no
// longer found.
std::string FileNameOf(std::string_view className) {
  auto config = Config::Instance();
  return EncrypterForCrossplatform(config->CrossKey, config->CrossIV).EncryptForFileName(className);
}
}  // namespace

std::string MasterLoader::PathOf(std::string_view className) {
  return Files::DataFolder() + "/" + DirectoryName + FileNameOf(className);
}

std::optional<std::string> MasterLoader::LoadBytes(std::string_view className) {
  return Files::Read(PathOf(className));
}

std::optional<std::string> MasterLoader::LoadShippedBytes(std::string_view className) {
  // A package folder "/app/package" leads to "/app/store/Master/".
  const auto folder = std::filesystem::path(Files::PackageFolder()).parent_path() / "store" / DirectoryName;
  return Files::Read(folder / FileNameOf(className));
}

void MasterLoader::Report(std::string_view className, std::string_view reason) {
  LogError(std::string(className) + " : " + std::string(reason));
}
