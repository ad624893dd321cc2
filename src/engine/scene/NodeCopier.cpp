/*
 * Copies a tree in two passes. CopyTree makes the nodes, components and field values, noting in
 * _copies which original became which copy and in _handles where the new handles lie. Once all of
 * that is known, handles into the original are turned to the copy, and then the components hear
 * that their fields are set. The copy stands outside any scene meanwhile, so neither Awake nor
 * OnEnable runs.
 */
#include <algorithm>
#include <unordered_map>

#include "engine/scene/Node.h"

/// Copies a tree of nodes, then turns the references that point into the original to the copy.
class NodeCopier {
public:
  Ref<Node> Copy(const Node& original) {
    Ref<Node> copy = CopyTree(original);
    // Waits for the whole tree, as a handle may point to a node or component that is copied later.
    for (auto [handle, type] : _handles) Redirect(handle, *type);
    for (Component* component : _components) component->OnFieldsSet();
    return copy;
  }

private:
  Ref<Node> CopyTree(const Node& original) {
    Ref<Node> copy = Node::Make(original._name);
    copy->_tag = original._tag;
    copy->_layer = original._layer;
    copy->_selfActive = original._selfActive;
    copy->_position = original._position;
    copy->_rotation = original._rotation;
    copy->_scale = original._scale;
    _copies.emplace(&original, copy.get());
    const size_t first = _components.size();
    for (auto& component : original._components) CopyComponent(*component, *copy, first);
    // Link is enough here, without SetParent: outside a scene there is no activity to refresh. The
    // returned reference lasts until the parent has stored its own.
    for (auto& child : original._children) CopyTree(*child)->Link(copy.get());
    return copy;
  }

  /// The node's own copies begin at `first`.
  void CopyComponent(Component& original, Node& node, size_t first) {
    // One that an earlier component brought along is there already.
    Component* copy = nullptr;
    // If A adds B in OnAdded, copying A brings a B along. When the original's B has its turn, that
    // one is taken instead of a second. Those already paired with an original are left out, so two
    // components of one class get a copy each.
    for (auto& present : node._components) {
      Component* candidate = present.get();
      if (typeid(*candidate) != typeid(original)) continue;
      if (std::find(_components.begin() + ptrdiff_t(first), _components.end(), candidate) == _components.end())
        copy = candidate;
    }
    if (!copy) {
      auto made = As<Component>(TypeRegistry::Shared().CreateLike(original));
      if (!made) throw std::logic_error("a component of an unregistered class can't be copied, on node " + node.Name());
      node.Attach(made);
      copy = made.get();
    }
    // Written directly: the node is inactive, so no hook has to follow.
    copy->_enabled = original._enabled;
    _copies.emplace(&original, copy);
    _components.push_back(copy);

    CopyFields(original, *copy);
  }

  void CopyFields(Object& original, Object& copy) {
    auto from = FieldsOf(original), to = FieldsOf(copy);
    for (size_t i = 0; i < to.size(); ++i) {
      // The value is copied with its old targets first; NoteHandles then keeps the address inside
      // the copy, which must not move until Redirect has used it.
      to[i].Type->Copy(to[i].Value, from[i].Value);
      NoteHandles(to[i].Value, *to[i].Type);
    }
  }

  void NoteHandles(void* value, const FieldType& type) {
    if (type.GetKind() == FieldType::Kind::Handle) {
      _handles.emplace_back(value, static_cast<const HandleType*>(&type));
    } else if (type.GetKind() == FieldType::Kind::List) {
      auto& list = static_cast<const ListType&>(type);
      // Passes over lists of plain values without visiting each item.
      if (!MayHoldHandles(list) || list.IsNull(value)) return;
      for (size_t i = 0; i < list.Size(value); ++i) NoteHandles(list.At(value, i), list.Item);
    } else if (type.GetKind() == FieldType::Kind::Record) {
      // Records are shared, but one with handles belongs to its tree.
      auto& record = static_cast<const RecordType&>(type);
      // Keeps the original record alive while its place in the copy is given another.
      Ref<Object> original(record.Get(value));
      if (!original || !HoldsHandles(*original)) return;
      if (Object* copy = record.Renew(value); copy != original.get()) CopyFields(*original, *copy);
    }
  }

  static bool MayHoldHandles(const ListType& list) {
    const auto kind = list.Item.GetKind();
    return kind == FieldType::Kind::Handle || kind == FieldType::Kind::Record || kind == FieldType::Kind::List;
  }

  static bool HoldsHandles(Object& record) {
    return std::ranges::any_of(FieldsOf(record), [](const FieldPlace& field) {
      auto kind = field.Type->GetKind();
      if (kind == FieldType::Kind::List) kind = static_cast<const ListType*>(field.Type)->Item.GetKind();
      return kind == FieldType::Kind::Handle;
    });
  }

  void Redirect(void* handle, const HandleType& type) {
    auto copy = _copies.find(type.Get(handle));
    // A handle to something outside the copied tree isn't found and keeps its target.
    if (copy != _copies.end()) type.Set(handle, copy->second);
  }

  std::unordered_map<const Object*, Object*> _copies;
  std::vector<Component*> _components;
  std::vector<std::pair<void*, const HandleType*>> _handles;
};

Ref<Node> Node::Copy() const { return NodeCopier().Copy(*this); }

Handle<Node> Node::CopyTo(Node& parent) const {
  Ref<Node> copy = Copy();
  // Keeps the local place under the new parent. If that parent is active, the hooks of the copy
  // run here, with all fields already set.
  copy->SetParent(&parent, false);
  return copy;
}
