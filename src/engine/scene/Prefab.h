#pragma once
#include <string>

#include "engine/core/Task.h"
#include "engine/scene/Node.h"

/// A tree of nodes that is written once and used many times. It is an XML file of the content folder:
///
///   <Column size="868 auto">                                 the root node
///     <TreasurePopup txtName="#name" buttons="#up #down"/>   behaviour of the node around it
///     <Text id="name" key="TREASURE" style="Heading"/>       a node of its own
///     <Node id="lamp" position="0 1 0" active="false"/>
///     <ButtonYes id="up" key="LEVEL_UP"/>                    another prefab, with values for its parameters
///     <ButtonNo id="down" key="RESET"/>
///   </Column>
///
/// An element names a component class, `Node`, or another prefab. An attribute sets the field of that name (`_size` and
/// `Size` answer to "size" as well) of the element's component, else of another one of its node, else of the node
/// itself: id, active, position, rotation, scale, layer, tag. `style` stands for the attributes that Styles.xml lists
/// under this name. `#name` is the node with this id or one of its components.
/// An element inside one that is no node is a record in the field of its name, or the next of a list of them:
/// `<Changer><entities renderer="#hat"/><entities renderer="#coat"/></Changer>`.
/// Where a class has the name of a prefab, the element means the class; `<Use prefab="Gauge"/>` means the prefab.
/// In a prefab that others use, `<Defaults text="OK"/>` names the parameters and `$text` stands for the value of one.
/// `<Slot/>` is where the user's elements go; without one they come last below the root. `<Parts label="#label"/>`
/// names what users may bind inside it: as `#up.label`, or as `#up` where no component of its root fits the field.
/// With `<Slot nodesOnly="true"/>` the behaviours among the user's elements go to the root.
///
/// What is wrong is reported with file, line and element; the rest loads.
class Prefab : public Object {
public:
  /// By its path below the content folder without ".xml": "Prefab/Popup/TreasurePopup". Null, with a report, where
  /// there is no such file. It is read once.
  static Ref<Prefab> Load(const std::string& path);
  /// Whether there is a file of this path.
  static bool Exists(const std::string& path);
  /// Forgets all that was read; those who hold a prefab keep it.
  static void ClearCache();

  /// The tree that copies are made of. It lies outside any scene and was never active.
  Node& Template() const { return *_template; }
  Ref<Node> Copy() const { return _template->Copy(); }
  Handle<Node> CopyTo(Node& parent) const { return _template->CopyTo(parent); }

private:
  template <class T, class... A>
  friend Ref<T> New(A&&...);
  explicit Prefab(Ref<Node> root) : _template(std::move(root)) {}
  Ref<Node> _template;
};
