/*
 * Describes for each asset type where its files lie, which endings they have and how they are
 * loaded. Of gives the one description of a type; LoadFileAsync takes a found file, strips its
 * ending and hands the rest to the loader, which puts an ending on again. Loaders that work at
 * once are wrapped as tasks, so that callers can await them all alike.
 */
#include "framework/assets/AssetKind.h"

#include "engine/animation/AnimatorController.h"
#include "engine/audio/AudioClip.h"
#include "engine/data/Content.h"
#include "engine/render/gpu/Texture.h"
#include "engine/render/world/Material.h"
#include "engine/scene/Prefab.h"
#include "engine/trees/BehaviourTree.h"
#include "engine/ui/paint/Sprite.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "framework/assets/FontAsset.h"
#include "framework/assets/TextAsset.h"

namespace {
const std::vector<std::string> texts{".txt", ".json", ".csv", ".xml", ".bytes", ".msgpack"};

Task<Ref<Object>> LoadText(std::string path) {
  // The first ending that can be read wins, so with both "a.txt" and "a.json" there, "a" gives the
  // text of "a.txt".
  for (auto& ending : texts) {
    if (auto text = Content::Read(path + ending)) co_return New<TextAsset>(std::move(*text));
  }
  co_return nullptr;
}

Ref<FontAsset> LoadFont(const std::string& path) {
  const std::string text = Content::Read(path + ".font").value_or("");
  // The first line of the file names the font. Without a line break, find gives npos and substr
  // takes the whole text.
  auto font = Font::Find(text.substr(0, text.find('\n')));
  return font ? New<FontAsset>(*font) : nullptr;
}

/// For what the engine loads at once.
template <auto LoadNow>
Task<Ref<Object>> Load(std::string path) {
  // The loader is a template argument, not a captured value, so each instance is a plain function
  // that fits the pointer in AssetKind::Load.
  co_return LoadNow(path);
}
}  // namespace

Task<Ref<Object>> AssetKind::LoadFileAsync(std::string file) const {
  for (auto& ending : Endings) {
    // "Prefab/Monster/Goblin.xml" goes on as "Prefab/Monster/Goblin". The folder is already in it
    // and isn't added again.
    if (file.ends_with(ending)) return Load(file.substr(0, file.size() - ending.size()));
  }
  // This method is no coroutine, so null has to be wrapped in a task that is already complete.
  Completion<Ref<Object>> none;
  none.Set(nullptr);
  return none.Wait();
}

template <>
const AssetKind& AssetKind::Of<AnimatorController>() {
  // "::Load" means the template above; a plain Load would name the member here. The static keeps
  // one object for each type, so kinds can be compared by address.
  static const AssetKind kind{"", {".xml"}, ::Load<AnimatorController::Load>};
  return kind;
}
template <>
const AssetKind& AssetKind::Of<AudioClip>() {
  static const AssetKind kind{"", {".ogg", ".wav"}, ::Load<AudioClip::Load>};
  return kind;
}
template <>
const AssetKind& AssetKind::Of<BehaviourTree>() {
  static const AssetKind kind{"", {".xml"}, ::Load<BehaviourTree::Load>};
  return kind;
}
template <>
const AssetKind& AssetKind::Of<ContentBundle>() {
  // Without endings Find gives nothing and LoadFileAsync gives null, so the null Load isn't
  // called. The bundle loader handles this kind itself.
  static const AssetKind kind;
  return kind;
}
template <>
const AssetKind& AssetKind::Of<FontAsset>() {
  static const AssetKind kind{"", {".font"}, ::Load<LoadFont>};
  return kind;
}
template <>
const AssetKind& AssetKind::Of<Material>() {
  static const AssetKind kind{"", {".xml"}, ::Load<Material::Load>};
  return kind;
}
template <>
const AssetKind& AssetKind::Of<Prefab>() {
  static const AssetKind kind{"Prefab/", {".xml"}, ::Load<Prefab::Load>};
  return kind;
}
template <>
const AssetKind& AssetKind::Of<Sprite>() {
  static const AssetKind kind{"", {".png"}, ::Load<Sprite::Load>};
  return kind;
}
template <>
const AssetKind& AssetKind::Of<SpriteAtlas>() {
  static const AssetKind kind{"", {".xml"}, ::Load<SpriteAtlas::Load>};
  return kind;
}
template <>
const AssetKind& AssetKind::Of<TextAsset>() {
  static const AssetKind kind{"", texts, LoadText};
  return kind;
}
template <>
const AssetKind& AssetKind::Of<Texture>() {
  static const AssetKind kind{"", {".png"}, ::Load<Texture::Load>};
  return kind;
}
