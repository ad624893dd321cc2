/*
 * Unwraps a text asset, so that a missing file stays distinct from an empty one.
 */
#include "framework/assets/IAssetLoader.h"

#include "framework/assets/TextAsset.h"

Task<std::optional<std::string>> IAssetLoader::LoadTextAsync(std::string path) {
  auto asset = co_await LoadAsync<TextAsset>(std::move(path));
  co_return asset ? std::optional(asset->Text) : std::nullopt;
}
