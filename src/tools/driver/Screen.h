#pragma once
#include <string>
#include <vector>

#include "engine/ui/widgets/Text.h"

/// What the interface shows at this moment, laid out. It holds plain pointers: no frame may pass while it lives.
class Screen {
public:
  struct Item {
    Node* Shown;
    const Box* Area;
    const Canvas* On;
    const Node* Window;  ///< The frame of its window, or its canvas.
    bool IsClipped;      ///< It stands in a mask, as the rows of a list do.
    Inherited Look;      ///< What it and those above do to how it is drawn.
    Text* Words;         ///< The node's own; null for none.

    /// What it covers on the screen, or a part of it, which is given in the box's own space.
    Rect Pixels() const { return Pixels(Area->Area()); }
    Rect Pixels(Rect part) const;
    /// Whether neither a list around it nor the screen's edge cuts anything off there.
    bool ShowsWhole(Rect pixels) const;
  };

  Screen();
  /// In the order of drawing.
  const std::vector<Item>& Items() const { return _items; }

  /// By its id in the prefab, else by the words that it shows. Of the topmost
  /// window that has such a thing the first as one reads; "row[2]" is the third. "list/row[2]/buy" goes on anywhere
  /// below each step. Empty where nothing of this name shows.
  Handle<Node> Find(std::string_view name) const;
  /// The node's own text, or the first that shows below it.
  Handle<Text> TextAt(const Node& node) const;
  /// A pixel at which a touch goes to the node. Throws, and tells what is in the way, where there is none.
  Vec2 Reach(const Node& node, const std::string& name) const;

  /// The same, but nothing where there is none.
  std::optional<Vec2> TryReach(const Node& node) const;
  /// Where what `Find` finds lies.
  std::optional<Rect> PixelsOf(std::string_view name) const;

  /// For messages: the ids and words in the topmost window, and where a node stands.
  std::string Names() const;
  static std::string PathOf(const Node& node);
  /// Or the same.
  static bool IsBelow(const Node& node, const Node& above);

private:
  std::optional<Vec2> FindWayTo(const Node& node, std::string& why) const;
  void Add(Box& box, const Canvas& canvas, Inherited inherited, const Node* window, bool isClipped);
  std::vector<const Item*> Named(std::string_view step, const std::vector<const Item*>* below) const;

  std::vector<Item> _items;
};
