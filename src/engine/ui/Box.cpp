/*
 * Keeps the rectangle of an interface node in step with its parent's rectangle, its anchors and
 * the node's local position. Setters change the asked-for values and end in Place, which derives
 * the actual size and the node's place; when the area changes, it refreshes the child boxes, tells
 * the elements and marks the box for layout. Since the node can also be moved directly, code that
 * must keep the position first reads Position(), which compares the node with `_placed`. A size
 * from the layout arrives in `_given`, which is not a number where unset.
 */
#include "engine/ui/Box.h"

#include <cmath>

#include "engine/ui/Canvas.h"
#include "engine/ui/layout/Layout.h"

Box* Box::Of(const Node& node) {
  for (auto& component : node.Components()) {
    Component* candidate = component.get();
    if (&typeid(*candidate) == &typeid(Box)) return static_cast<Box*>(candidate);
  }
  return nullptr;
}

Box* Box::Parent() const {
  Handle<Node> parent = GetNode().Parent();
  return parent ? Of(*parent) : nullptr;
}

// ---- Place

/// The node may have been moved since: where it stands now counts.
Vec2 Box::Position() const {
  Vec2 at(GetNode().LocalPosition());
  // If the node was moved, the offset is taken from the reference of the last Place, not from the
  // parent's present rectangle.
  return at == _placed ? _position : at - _reference;
}

Vec2 Box::Pivot() const { return std::isnan(_pivot.x) ? (_anchor.Min + _anchor.Max) * 0.5f : _pivot; }

void Box::Refresh() {
  _position = Position();
  Place();
}

Vec2 Box::Reference() const {
  Box* parent = Parent();
  if (!parent) return Vec2(0);
  Rect around = parent->Area();
  // With anchors from 0 to 1, a pivot of 0.5 and a parent 200 wide, the reference lies 100 from
  // the parent's left side.
  return around.Min + (_anchor.Min + (_anchor.Max - _anchor.Min) * Pivot()) * around.Size;
}

void Box::Place() {
  Box* parent = Parent();
  Rect before = Area();

  Vec2 span = parent ? (_anchor.Max - _anchor.Min) * parent->Size() : Vec2(0);
  // A given size wins; otherwise a parent 200 wide, anchors from 0 to 1 and a value of -20 make
  // 180.
  for (int axis : {0, 1}) _actual[axis] = std::isnan(_given[axis]) ? span[axis] + _size.Value[axis] : _given[axis];
  _reference = Reference();
  _placed = _reference + _position;
  Node& node = GetNode();
  _under = node.Parent().get();
  node.SetLocalPosition(Vec3(_placed, node.LocalPosition().z));

  if (Area() == before) return;
  RefreshChildren();
  for (size_t i = 0; i < _elements.size(); ++i) _elements[i]->OnResized();
  if (!Layout::IsRunning()) MarkForLayout();
}

void Box::SetPosition(Vec2 position) {
  _position = position;
  Place();
}

void Box::SetPivot(Vec2 pivot) {
  _position = Position();
  Rect before = Area();
  _pivot = pivot;
  Place();
  // Place measures its own `before` with the new pivot already set, so a change that comes from
  // the pivot alone shows only here.
  if (Area() != before) RefreshChildren();
}

void Box::RefreshChildren() {
  Redraw();
  for (auto& child : GetNode().Children()) {
    if (Box* box = Of(*child)) box->Refresh();
  }
}

void Box::SetAnchors(Anchors anchors) {
  Rect before = Area();
  for (int axis : {0, 1}) {
    bool stretched = anchors.IsStretched(axis);
    // An axis that stops being stretched keeps its present size as a fixed value; a stretched one
    // starts with nothing on top of the stretch.
    if (stretched || _anchor.IsStretched(axis)) _size.Value[axis] = stretched ? 0 : _actual[axis];
    if (stretched) _size.Auto[axis] = false;
  }
  _anchor = anchors;
  _position = Vec2(0);
  Place();
  if (Area() != before) RefreshChildren();  // the pivot may have gone with the anchors
}

void Box::SetMargins(Edges margins) {
  Vec2 pivot = Pivot();
  _position = Position();
  for (int axis : {0, 1}) {
    if (!_anchor.IsStretched(axis)) continue;
    float low = margins.Widths[axis], high = margins.Widths[axis + 2];
    _size.Value[axis] = -low - high;
    // Margins of 10 and 30 with a pivot of 0.5 in a parent 200 wide give size 160 and position
    // -10, so the box runs from 10 to 170.
    _position[axis] = low * (1 - pivot[axis]) - high * pivot[axis];
  }
  Place();
}

// ---- Size

void Box::FixAxis(int axis, float size) {
  Box* parent = Parent();
  float span = parent ? (_anchor.Max[axis] - _anchor.Min[axis]) * parent->_actual[axis] : 0;
  // The value holds only what comes on top of the stretch: 150 asked for over a span of 200 is
  // stored as -50.
  _size.Value[axis] = size - span;
  _size.Auto[axis] = false;
  _given[axis] = unset;
}

void Box::SetSize(Vec2 size) {
  FixAxis(0, size.x);
  FixAxis(1, size.y);
  Refresh();
}

void Box::SetWidth(float width) {
  FixAxis(0, width);
  Refresh();
}

void Box::SetHeight(float height) {
  FixAxis(1, height);
  Refresh();
}

void Box::FitContent(bool width, bool height) {
  _size.Auto[0] = width;
  _size.Auto[1] = height;
  MarkForLayout();
}

void Box::MarkForLayout() { Layout::Mark(*this); }

Canvas* Box::TopCanvas() const {
  // Canvases raise the shared stamp as they come and go, which outdates the kept answers of all
  // boxes at once.
  if (std::exchange(_topStamp, canvasStamp) != canvasStamp) _top = FindTopCanvas();
  return _top;
}

Canvas* Box::FindTopCanvas() const {
  Canvas* canvas = nullptr;
  for (Node* node = &GetNode(); node; node = node->Parent().get()) {
    Box* box = Of(*node);
    // The walk does not end at the first canvas but goes on to the root, so the outermost one
    // wins.
    if (box && box->_canvas) canvas = box->_canvas;
  }
  return canvas;
}

void Box::Redraw() {
  if (Canvas* canvas = TopCanvas()) canvas->_isOld = true;
}

// ---- In the world

std::array<Vec3, 4> Box::Corners() const {
  Rect area = Area();
  Vec2 low = area.Min, high = area.Max();
  const Node& node = GetNode();
  return {node.ToWorld({low, 0}), node.ToWorld({low.x, high.y, 0}), node.ToWorld({high, 0}),
          node.ToWorld({high.x, low.y, 0})};
}

Vec2 Box::FromScreen(Vec2 pixel) const {
  Canvas* canvas = TopCanvas();
  return FromScreen(pixel, canvas ? canvas->View() : CanvasView{});
}

Vec2 Box::FromScreen(Vec2 pixel, const CanvasView& view) const {
  auto [right, up, origin] = view.Of(GetNode().LocalToWorld());
  Vec2 from = pixel - origin;
  float extent = right.x * up.y - right.y * up.x;
  // Solves from = x * right + y * up; `extent` is the determinant, 0 where the box is seen edge-on
  // or scaled to nothing.
  return extent == 0 ? Vec2(unset) : Vec2(from.x * up.y - from.y * up.x, right.x * from.y - right.y * from.x) / extent;
}

// ---- Hooks

void Box::VisitFields(FieldVisitor& visitor) {
  _position = Position();
  Component::VisitFields(visitor);
  visitor.Field("_anchor", _anchor);
  visitor.Field("_pivot", _pivot);
  visitor.Field("_position", _position);
  visitor.Field("_size", _size);
  visitor.Field("_margin", _margin);
  visitor.Field("_free", _free);
}

/// A node that was moved before keeps its place.
void Box::OnAdded() {
  WatchNode();
  _placed = Vec2(GetNode().LocalPosition());
  if (_placed == Vec2(0)) return Place();
  _reference = Reference();
  _position = _placed - _reference;
}

void Box::OnFieldsSet() {
  for (int axis : {0, 1}) {
    if (_size.Fill[axis]) _anchor.Min[axis] = 0, _anchor.Max[axis] = 1;
    if (!_size.Fill[axis] && !(_size.Auto[axis] && _anchor.IsStretched(axis))) continue;
    _size.Value[axis] = 0;
    _size.Auto[axis] = _size.Fill[axis] = false;
  }
  Place();
  // Exchanged for unset, so that margins from the fields are applied once and a later call leaves
  // the position alone.
  if (!std::isnan(_margin.Widths.x)) SetMargins(std::exchange(_margin, Edges{Vec4(unset)}));
}

void Box::OnNodeChanged(NodeChange change) {
  if (change == NodeChange::Parent) _topStamp = 0;
  Redraw();
  if (change == NodeChange::Parent && GetNode().Parent() != _under) {
    _given = Vec2(unset);
    Refresh();
  }
  if (change == NodeChange::Children) MarkForLayout();
}

void Box::OnEnable() {
  Redraw();
  MarkForLayout();
}

void Box::OnDisable() {
  Redraw();
  if (Box* parent = Parent()) parent->MarkForLayout();
}
