#pragma once
#include <map>
#include <memory>
#include <pugixml.hpp>
#include <string>
#include <vector>

/// A prefab's file as it was read.
struct PrefabFile {
  std::string Path;  ///< Below the content folder, for messages.
  std::string Text;
  pugi::xml_document Xml;
  std::map<std::string, std::string, std::less<>> Defaults;  ///< Parameters with their values; empty where it has none.

  int LineOf(pugi::xml_node element) const;
};

/// Finds and reads the files of prefabs.
namespace PrefabFiles {
/// Null, with a report, where it is missing or no XML.
std::shared_ptr<const PrefabFile> Read(const std::string& path);
/// The paths of the prefabs of this name, "Goblin", in whatever folder; or of this path, "Monster/Goblin".
std::vector<std::string> FindByName(std::string_view name);
bool Exists(const std::string& path);
void Clear();
}  // namespace PrefabFiles
