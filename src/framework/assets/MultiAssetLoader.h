#pragma once
#include <vector>

#include "framework/assets/IAssetLoader.h"

/// Asks several loaders in turn and takes the first answer.
class MultiAssetLoader : public IAssetLoader {
public:
  explicit MultiAssetLoader(std::vector<Ref<IAssetLoader>> loaders) : _loaders(std::move(loaders)) {}
  Task<Ref<Object>> FindAsync(std::string path, const AssetKind* kind) override;

private:
  std::vector<Ref<IAssetLoader>> _loaders;
};
