#pragma once
#include <map>
#include <memory>
#include <pugixml.hpp>
#include <string>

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
/// The path of the prefab that an element of this name stands for; empty where there is none.
std::string FindByName(std::string_view name);
bool Exists(const std::string& path);
void Clear();
}  // namespace PrefabFiles
