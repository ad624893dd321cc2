#pragma once
#include <string>
#include <vector>

#include "engine/core/Task.h"

class AnimatorController;
class AudioClip;
class BehaviourTree;
class ContentBundle;
class Material;
class Prefab;
class Sprite;
class SpriteAtlas;
class Texture;
struct FontAsset;
struct TextAsset;

/// What loaders have to know of a type of assets. The game names an asset without its ending and, for prefabs, below
/// their common folder: "Monster/Goblin" is "Prefab/Monster/Goblin.xml".
struct AssetKind {
  std::string Folder;                ///< In the content folder, with "/" at the end.
  std::vector<std::string> Endings;  ///< In the order in which they are tried.
  /// By the whole path below the content folder, without the ending.
  Task<Ref<Object>> (*Load)(std::string path) = nullptr;

  /// Where an asset's file lies; empty where `exists` knows none.
  template <class Exists>
  std::string Find(const std::string& path, Exists exists) const {
    for (auto& ending : Endings) {
      if (exists(Folder + path + ending)) return Folder + path + ending;
    }
    return "";
  }
  /// Loads a file that is there; null where it is of another kind.
  Task<Ref<Object>> LoadFileAsync(std::string file) const;

  template <class T>
  static const AssetKind& Of();
};

template <>
const AssetKind& AssetKind::Of<AnimatorController>();
template <>
const AssetKind& AssetKind::Of<AudioClip>();
template <>
const AssetKind& AssetKind::Of<BehaviourTree>();
template <>
const AssetKind& AssetKind::Of<ContentBundle>();  ///< Found by any asset in it.
template <>
const AssetKind& AssetKind::Of<FontAsset>();
template <>
const AssetKind& AssetKind::Of<Material>();
template <>
const AssetKind& AssetKind::Of<Prefab>();
template <>
const AssetKind& AssetKind::Of<Sprite>();  ///< A whole picture.
template <>
const AssetKind& AssetKind::Of<SpriteAtlas>();
template <>
const AssetKind& AssetKind::Of<TextAsset>();
template <>
const AssetKind& AssetKind::Of<Texture>();
