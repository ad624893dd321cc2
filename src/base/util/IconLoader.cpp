/*
 * Early subscribers wait for a single send; later ones get the stored sprite within the call, and
 * an empty link.
 */
#include "base/util/IconLoader.h"

#include "base/App.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "framework/assets/IAssetLoader.h"

Link IconLoader::SpriteStream::Subscribe(const Object* owner, std::function<void(Ref<Sprite>)> handler) const {
  if (!_value) return _arrival.SubscribeOnce(owner, std::move(handler));
  handler(*_value);
  return {};
}

Task<> IconLoader::LoadAsync(std::string atlasName, std::string iconName) {
  if (std::exchange(_isLoading, true)) co_return;
  auto atlas = co_await App::Loader()->LoadAsync<SpriteAtlas>("SpriteAtlas/" + atlasName);
  if (!atlas) co_return;
  // Stored before it is sent, so a handler that subscribes again is served at once.
  _sprite._value = atlas->Find(iconName);
  _sprite._arrival.Send(*_sprite._value);
}
