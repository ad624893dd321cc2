#pragma once
#include <map>

#include "framework/assets/IAssetLoader.h"

/// Loads what was delivered with the app. A path may have an ending, which is passed over: "Effect/Hit.png" is
/// "Effect/Hit".
class ResourcesAssetLoader : public IAssetLoader {
public:
  Task<Ref<Object>> FindAsync(std::string path, const AssetKind* kind) override;

private:
  /// Of assets that were found: the same ones are asked for again and again.
  std::map<std::pair<const AssetKind*, std::string>, std::string> _files;
};
