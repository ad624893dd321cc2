#pragma once
#include <array>
#include <limits>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/BoxFields.h"

class Canvas;
class Element;
struct CanvasView;

/// The rectangle of an interface node. Every text, image, row or canvas brings one along.
///
/// It hangs on a part of its parent's rectangle, the anchors; where these are stretched, it grows with the parent. The
/// node's own position is the place of the pivot, the point about which it turns and scales. Size and place hold at
/// once, on inactive nodes too; only what the content or a row decides waits for the layout (see `Layout`).
class Box final : public Component {
public:
  /// Null where the node is no interface node.
  static Box* Of(const Node& node);
  /// That of the node's parent, if it has one. On a plain node, anchors mean nothing.
  Box* Parent() const;

  /// As it stands now, in its own units, before scaling.
  Vec2 Size() const { return _actual; }
  /// Gives it this size whatever its anchors are. The content no longer decides it.
  void SetSize(Vec2 size);
  void SetWidth(float width);
  void SetHeight(float height);
  /// Takes the size that its content needs.
  void FitContent(bool width, bool height);

  /// The place of the pivot, counted from the anchors. Moving the node itself changes it too.
  Vec2 Position() const;
  void SetPosition(Vec2 position);
  void SetX(float x) { SetPosition({x, Position().y}); }
  void SetY(float y) { SetPosition({Position().x, y}); }

  Anchors GetAnchors() const { return _anchor; }
  /// Where they are stretched, it fills what they cover; elsewhere it keeps its size. The position begins at zero.
  void SetAnchors(Anchors anchors);
  /// Where none is set, the middle of the anchors: a box that hangs on the upper right corner is placed by that corner.
  Vec2 Pivot() const;
  void SetPivot(Vec2 pivot);  ///< The position stays, so the rectangle moves.
  /// Room left free on stretched axes.
  void SetMargins(Edges margins);

  /// The rectangle in the node's own space.
  Rect Area() const { return {-Pivot() * _actual, _actual}; }
  /// In the world, clockwise from the lower left one. On the main canvas these are pixels of the screen.
  std::array<Vec3, 4> Corners() const;
  /// A pixel of the screen in the box's own space; depth means nothing. No number where the box has no extent.
  Vec2 FromScreen(Vec2 pixel) const;
  Vec2 FromScreen(Vec2 pixel, const CanvasView& view) const;

  /// The parent's row or column, or its own content, changed: it is laid out anew before the next drawing. Cheap enough
  /// for each frame.
  void MarkForLayout();

  /// Something that shows on it has changed: its canvas is drawn anew.
  void Redraw();

  /// Takes no part in the row or column around it, as a badge in the corner.
  bool IsFree() const { return _free; }

  bool MakesNode() const override { return true; }
  void VisitFields(FieldVisitor& visitor) override;

  // ---- For elements and layouts
  const std::vector<Element*>& Elements() const { return _elements; }
  void AddElement(Element* element) { _elements.push_back(element); }
  void RemoveElement(Element* element) { std::erase(_elements, element); }
  /// The next boxes below that show, whatever is above them, in the order of drawing. Plain nodes between are looked
  /// through.
  template <class Visit>
  void ForEachChild(const Visit& visit) const {
    ForEachBelow(GetNode(), visit);
  }

protected:
  void OnAdded() override;
  void OnFieldsSet() override;
  void OnNodeChanged(NodeChange change) override;
  void OnEnable() override;
  void OnDisable() override;

private:
  friend class Canvas;
  friend class Layout;
  static constexpr float unset = std::numeric_limits<float>::quiet_NaN();

  template <class Visit>
  static void ForEachBelow(const Node& node, const Visit& visit) {
    auto& children = node.Children();
    for (size_t i = 0; i < children.size(); ++i) {
      if (!children[i]->IsSelfActive()) continue;
      if (Box* box = Of(*children[i])) {
        visit(*box);
      } else {
        ForEachBelow(*children[i], visit);
      }
    }
  }
  Canvas* TopCanvas() const;
  Canvas* FindTopCanvas() const;
  void Refresh();
  void RefreshChildren();
  void Place();
  Vec2 Reference() const;
  void FixAxis(int axis, float size);

  Anchors _anchor;
  Vec2 _pivot{unset, unset};
  Vec2 _position{0, 0};
  BoxSize _size;
  bool _free = false;
  Edges _margin{Vec4(unset)};  // until the other fields are there

  Vec2 _actual{100, 100};
  Vec2 _given{unset, unset};             // by the layout
  Vec2 _reference{0, 0}, _placed{0, 0};  // where the anchors and the node were when the position was last applied
  const Node* _under = nullptr;          // the parent then
  std::vector<Element*> _elements;
  float _content[2] = {-1, -1};  // what it needs; -1 where there is nothing to measure
  bool _marked = false;          // waits for the layout
  Canvas* _canvas = nullptr;     // on the same node

  // Asked for at each change of what shows. It holds until there is another parent above, or another canvas anywhere.
  mutable Canvas* _top = nullptr;
  mutable uint32_t _topStamp = 0;
  static inline uint32_t canvasStamp = 1;
};
