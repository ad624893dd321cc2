#pragma once
#include <string>

#include "engine/core/Task.h"
#include "engine/scene/Node.h"

/// A tree of nodes that is written once and used many times. It is an XML file of the content folder:
///
///   <Frame style="panel">                                     the root node, here from the prefab Frame.xml
///     <TreasurePopup _txtName="#name" _buttons="#up #down"/>  behaviour of the node around it
///     <Text id="name" text="Treasure" size="300 60"/>         a node of its own
///     <Node id="lamp" position="0 1 0" active="false">…</Node>
///     <ButtonYes id="up" text="Buy"/>                         another prefab, with values for its parameters
///   </Frame>
///
/// An element names a component class, `Node`, or another prefab. An attribute sets the field of that name (`_size` and
/// `Size` answer to "size" as well) of the element's component, else of another one of its node, else of the node
/// itself: id, active, position, rotation, scale, layer, tag. `#name` is the node with this id or one of its
/// components;
/// `#name/part` goes on below it.
/// An element inside one that is no node is a record in the field of its name, or the next of a list of them:
/// `<Changer><entities renderer="#hat"/><entities renderer="#coat"/></Changer>`.
/// Where a class has the name of a prefab, the element means the class; `<Use prefab="Gauge"/>` means the prefab.
/// Inside a prefab that others use, `$text` stands for the value of their attribute `text`, `<Defaults text="OK"/>`
/// names what it is without one, and `<Slot/>` is where their elements go; without one they
/// come last below its root.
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
