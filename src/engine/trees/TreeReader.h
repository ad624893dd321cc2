#pragma once
#include <map>
#include <string>

#include "engine/scene/PrefabFiles.h"
#include "engine/trees/BehaviourTree.h"

/// Builds a behaviour tree from its file.
class TreeReader {
public:
  explicit TreeReader(const PrefabFile& file) : _file(file) {}

  /// Null where the file holds nothing that could run.
  Ref<BehaviourTree> Read();

private:
  Ref<TreeNode> ReadNode(pugi::xml_node element);
  bool SetField(TreeNode& node, std::string_view name, std::string_view text);
  bool SetParameter(const FieldPlace& field, const std::string& variable);
  std::string Where(pugi::xml_node element) const;
  void Report(pugi::xml_node element, const std::string& what) const;

  const PrefabFile& _file;
  std::map<std::string, std::string> _variables;  // with the values they start with
};
