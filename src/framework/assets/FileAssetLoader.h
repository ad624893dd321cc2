#pragma once
#include "framework/assets/IAssetLoader.h"

/// Reads textures and texts from any address, a server's or a file's. The path is put behind the base, unless it
/// already begins with the package folder.
class FileAssetLoader : public IAssetLoader {
public:
  explicit FileAssetLoader(std::string basePath) : _basePath(std::move(basePath)) {}

  /// The address that is read.
  std::string CheckPackageDataPath(const std::string& path) const;
  Task<Ref<Object>> FindAsync(std::string path, const AssetKind* kind) override;

private:
  std::string _basePath;
};
