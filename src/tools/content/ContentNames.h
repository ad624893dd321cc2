#pragma once
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/ui/paint/Icons.h"

class Problems;

/// What tables may name besides their own rows, as far as it is there: prefabs, scenes, behaviour trees, animators,
/// sounds, pictures, and sprites as "ItemIcon/coin".
class ContentNames {
public:
  /// `content` is the folder with prefabs, scenes and so on. Atlases that
  /// can't be read or that name an unknown icon are problems.
  ContentNames(const std::string& content, Problems& problems);

  /// "Prefab", "Scene", "Tree", "Animator", "Sound", "Picture", "Sprite" and "Table".
  void Add(const std::string& kind, const std::string& name) { _names[kind].insert(name); }

  bool Exists(const std::string& kind, const std::string& name) const;

private:
  using Names = std::map<std::string, std::set<std::string>>;
  void AddAtlas(const std::filesystem::path& path, Problems& problems);
  void AddFiles(const std::string& kind, const std::string& folder, std::initializer_list<const char*> endings);

  Names _names;
  std::set<std::string> _iconAtlases;  // those that have every icon of the icon set
  mutable Icons _icons;
};
