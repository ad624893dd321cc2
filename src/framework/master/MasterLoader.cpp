#include "framework/master/MasterLoader.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "framework/config/Config.h"
#include "framework/crypto/EncrypterForCrossplatform.h"

std::string MasterLoader::PathOf(std::string_view className) {
  auto config = Config::Instance();
  EncrypterForCrossplatform names(config->CrossKey, config->CrossIV);
  return Files::DataFolder() + "/" + DirectoryName + names.EncryptForFileName(className);
}

std::optional<std::string> MasterLoader::LoadBytes(std::string_view className) {
  return Files::Read(PathOf(className));
}

void MasterLoader::Report(std::string_view className, std::string_view reason) {
  LogError(std::string(className) + " : " + std::string(reason));
}
