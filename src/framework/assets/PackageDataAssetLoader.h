#pragma once
#include "engine/data/Files.h"
#include "framework/assets/FileAssetLoader.h"

/// Reads textures and texts from the package folder, by their path with its ending.
class PackageDataAssetLoader : public FileAssetLoader {
public:
  PackageDataAssetLoader() : FileAssetLoader(Files::PackageFolder() + "/") {}
};
