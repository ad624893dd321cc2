#pragma once
#include <map>

#include "framework/assets/IAssetLoader.h"

/// Loads what was delivered with the app. A path may have an ending, which is passed over: "Effect/Hit.png" is
/// "Effect/Hit".
class ResourcesAssetLoader : public IAssetLoader {
public:
  Task<Ref<Object>> FindAsync(std::string path, const AssetKind* kind) override;

private:
  std::map<std::pair<const AssetKind*, std::string>, std::string> _files;  // that were found, as they are asked for often
};
