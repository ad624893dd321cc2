#pragma once
#include <optional>

#include "framework/assets/AssetKind.h"

/// Gives the game what it shows and plays, by path, wherever that lies:
///
///   auto prefab = co_await App::Loader().LoadAsync<Prefab>("Monster/Goblin");
///
/// Null is the normal answer for what there isn't.
class IAssetLoader : public Object {
public:
  template <class T>
  Task<Ref<T>> LoadAsync(std::string path) {
    co_return As<T>(co_await FindAsync(std::move(path), &AssetKind::Of<T>()));
  }
  /// A file's text or bytes.
  Task<std::optional<std::string>> LoadTextAsync(std::string path);

  virtual Task<Ref<Object>> FindAsync(std::string path, const AssetKind* kind) = 0;
};
