#pragma once
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/ui/paint/Icons.h"

class Problems;

/// What tables may name besides their own rows, as far as it is there: prefabs, scenes, behaviour trees, sounds,
/// pictures, and sprites as "ItemIcon/coin".
///
/// What is still to come stands in the list `ToCome.csv`, kind and name a line, so that tables can already speak of it.
/// The list stays exact: a name that exists by now, or that nobody asks for, is a problem.
class ContentNames {
public:
  /// `content` is the folder with prefabs, scenes and so on. `acceptMissing` lets every name pass. Atlases that
  /// can't be read or that name an unknown icon are problems.
  ContentNames(const std::string& content, bool acceptMissing, Problems& problems);

  /// "Prefab", "Scene", "Tree", "Sound", "Picture", "Sprite" and "Table".
  void Add(const std::string& kind, const std::string& name) { _names[kind].insert(name); }

  void ReadToCome(const std::string& path, const std::string& file, Problems& problems);
  /// Writes the list anew: all that was asked for and isn't there.
  [[nodiscard]] bool WriteToCome(const std::string& path) const;

  /// Whether the name may be used: it is there or is to come.
  bool Ask(const std::string& kind, const std::string& name);
  bool Exists(const std::string& kind, const std::string& name) const;

  /// Once everything was asked for.
  void CheckToCome(Problems& problems) const;

  static constexpr const char* ToComeFile = "ToCome.csv";

private:
  using Names = std::map<std::string, std::set<std::string>>;
  void AddAtlas(const std::filesystem::path& path, Problems& problems);
  void AddFiles(const std::string& kind, const std::string& folder, std::initializer_list<const char*> endings);

  struct Expected {
    std::string kind, name;
    int32_t line;
  };

  const bool _acceptMissing;
  Names _names, _missing;
  std::set<std::string> _iconAtlases;  // those that have every icon of the icon set
  mutable Icons _icons;
  std::vector<Expected> _toCome;
  std::string _toComeFile;
};
