#pragma once
#include <map>
#include <memory>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/scene/PrefabFiles.h"

/// Builds the nodes of one prefab from its file and those that it uses.
class PrefabReader {
public:
  /// Null where there is no such file, or its root is no node.
  Ref<Node> Read(const std::string& path);

private:
  using Parameters = std::map<std::string, std::string, std::less<>>;
  using Ids = std::map<std::string, Handle<Node>, std::less<>>;

  /// Where an element stands: its file, the values of the parameters there, the ids of its nodes, and the element whose
  /// children fill the slot.
  struct Place {
    std::shared_ptr<const PrefabFile> file;
    Parameters parameters;
    std::shared_ptr<Ids> ids;
    const Place* user = nullptr;
    pugi::xml_node use;
  };

  /// A handle field whose target may stand further down.
  struct Reference {
    std::string text, where;
    std::shared_ptr<Ids> ids;
    void* value;
    const FieldType* type;
  };

  /// Something inside a shared piece that its users may bind.
  struct Part {
    std::string name, target, where;
    std::shared_ptr<Ids> ids;
  };

  Ref<Node> ReadNode(pugi::xml_node element, const Place& place);
  Ref<Node> ReadUsed(pugi::xml_node element, const Place& place, const std::string& path);
  static bool IsBehaviour(pugi::xml_node element);
  void ReadChildren(pugi::xml_node element, const Place& place, Node& node);
  void ReadChild(pugi::xml_node element, const Place& place, Node& node);
  void SetAttributes(pugi::xml_node element, const Place& place, Node& node, Component* component,
                     const Parameters* taken);
  void SetAttribute(std::string_view name, const std::string& text, const Place& place, Node* node,
                    Component* component, const std::string& where);
  static std::optional<std::string> OriginOf(std::string_view value, const Place& place);
  void ReadParts(const Place& place, const Node& root);
  void ReadRecords(pugi::xml_node element, const Place& place, Object& owner);
  bool SetField(Object& owner, std::string_view name, const std::string& text, const Place& place,
                const std::string& where);
  bool SetNodeAttribute(Node& node, std::string_view name, const std::string& text, const Place& place,
                        const std::string& where);

  Handle<Node> FindTarget(std::string_view name, const Ids& ids) const;
  bool Bind(Node* node, const HandleType& type, void* value) const;
  void Resolve(const Reference& reference);
  void CheckHandles();

  std::vector<Reference> _references;
  std::map<const Node*, std::vector<Part>> _parts;              // by the root of their piece
  std::vector<std::pair<Component*, std::string>> _components;  // with their places, for reports
  std::vector<std::pair<Ref<Object>, std::string>> _records;
};
