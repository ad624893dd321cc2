/*
 * Turns one request to an address into a texture or a text, and answers null for other kinds, a
 * failed request or an image that can't be read.
 */
#include "framework/assets/FileAssetLoader.h"

#include "engine/data/Files.h"
#include "engine/net/HttpRequest.h"
#include "engine/render/gpu/Texture.h"
#include "framework/assets/TextAsset.h"

std::string FileAssetLoader::CheckPackageDataPath(const std::string& path) const {
  return path.starts_with(Files::PackageFolder()) ? path : _basePath + path;
}

Task<Ref<Object>> FileAssetLoader::FindAsync(std::string path, const AssetKind* kind) {
  const bool isTexture = kind == &AssetKind::Of<Texture>();
  // Checked before the request, so that a kind which can't be built here fetches nothing.
  if (!isTexture && kind != &AssetKind::Of<TextAsset>()) co_return nullptr;

  auto answer = co_await HttpRequest{.Url = CheckPackageDataPath(path)}.SendAsync();
  if (!answer->Succeeded()) co_return nullptr;
  if (!isTexture) co_return New<TextAsset>(answer->Body);
  auto image = Bitmap::FromPng(answer->Body, path);
  co_return image ? New<Texture>(*image) : nullptr;
}
