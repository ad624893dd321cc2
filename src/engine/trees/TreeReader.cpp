/*
 * Turns the XML of a prefab file into a tree of nodes: attributes of the root element become start
 * values of variables, its child element becomes the root node, and ReadNode descends from there.
 * Read fills `_variables` before it reads a node, since SetParameter looks the start values up
 * there. Mistakes are logged with file, line and element, and reading goes on without the faulty
 * part.
 */
#include "engine/trees/TreeReader.h"

#include "engine/core/Log.h"
#include "engine/core/TypeRegistry.h"
#include "engine/trees/Parameter.h"

Ref<BehaviourTree> TreeReader::Read() {
  auto tree = New<BehaviourTree>();
  auto element = _file.Xml.document_element();
  for (auto attribute : element.attributes()) {
    // `Repeats` is the one attribute that sets the tree itself, so no variable can be declared
    // under that name.
    if (attribute.name() != std::string_view("Repeats")) {
      _variables[attribute.name()] = attribute.value();
    } else if (!SetFromText(&tree->_repeats, TypeOf<bool>(), attribute.value())) {
      Report(element, "has no Repeats that could be \"" + std::string(attribute.value()) + "\"");
    }
  }
  for (auto child : element.children()) {
    if (child.type() != pugi::node_element) continue;
    if (tree->_root) {
      Report(child, "is one root too many");
    } else {
      tree->_root = ReadNode(child);
    }
  }
  return tree->_root ? tree : nullptr;
}

Ref<TreeNode> TreeReader::ReadNode(pugi::xml_node element) {
  auto& types = TypeRegistry::Shared();
  auto node = types.Create<TreeNode>(element.name());
  // `Wait` is tried as it stands, then as `TreeWait`.
  if (!node) node = types.Create<TreeNode>(std::string("Tree") + element.name());
  if (!node) {
    Report(element, "is no node of behaviour trees");
    return nullptr;
  }
  node->_place = Where(element);
  for (auto attribute : element.attributes()) {
    if (!SetField(*node, attribute.name(), attribute.value())) {
      Report(element, "has no " + std::string(attribute.name()) + " that could be \"" + attribute.value() + "\"");
    }
  }
  for (auto inner : element.children()) {
    if (inner.type() != pugi::node_element) continue;
    // Room is asked for before the inner element is read, so a surplus one is reported once and
    // its own subtree is skipped.
    if (node->_children.size() == node->Room()) {
      Report(inner, "has no room in <" + std::string(element.name()) + ">");
    } else if (auto child = ReadNode(inner)) {
      node->_children.push_back(child);
    }
  }
  return node;
}

bool TreeReader::SetField(TreeNode& node, std::string_view name, std::string_view text) {
  auto fields = FieldsNamed(node, name);
  for (auto& field : fields) {
    // A text that starts with $ names a variable only where the field is a parameter; elsewhere it
    // is parsed as a plain value.
    bool isVariable = text.starts_with('$') && AnyParameter::Find(field);
    bool set =
        isVariable ? SetParameter(field, std::string(text.substr(1))) : SetFromText(field.Value, *field.Type, text);
    if (!set) return false;
  }
  return !fields.empty();
}

/// Variables for nodes of the scene come from the game; all others must be named in the file, with a value that fits.
bool TreeReader::SetParameter(const FieldPlace& field, const std::string& variable) {
  if (field.Type != &TypeOf<Parameter<Handle<Node>>>()) {
    auto start = _variables.find(variable);
    if (start == _variables.end() || !SetFromText(field.Value, *field.Type, start->second)) return false;
  }
  AnyParameter::Find(field)->SetVariable(variable);
  return true;
}

std::string TreeReader::Where(pugi::xml_node element) const {
  return _file.Path + ":" + std::to_string(_file.LineOf(element)) + ": <" + element.name() + ">";
}

void TreeReader::Report(pugi::xml_node element, const std::string& what) const {
  LogError(Where(element) + " " + what);
}
