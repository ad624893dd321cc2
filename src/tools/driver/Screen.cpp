/*
 * Takes a flat list of all that shows on the canvases and answers questions about it: which node
 * has a name or words, where it lies in pixels, and where a touch would get to it. The constructor
 * runs the layout and then walks the boxes, parents before children, so that the list is in
 * drawing order; the searches rely on this order to tell the topmost window. Whether a touch
 * arrives is asked of `Pointer` at the time of the call, not read from the list.
 */
#include "tools/driver/Screen.h"

#include <ranges>
#include <set>

#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/widgets/Mask.h"
#include "framework/popup/PopupParent.h"

namespace {
/// Prefabs write ids in lower case; a node without one is called as its class.
bool HasId(const Node& node) { return std::islower(static_cast<unsigned char>(node.Name()[0])); }
}  // namespace

// Takes all four corners through the node's transform and the canvas view, then the bounds around
// them, since a turned or mirrored node may swap them. Corners that land at x 300 and 100 give a
// left edge of 100 and a width of 200.
Rect Screen::Item::Pixels(Rect part) const {
  const CanvasView view = On->View();
  Vec2 low(INFINITY), high(-INFINITY);
  for (Vec2 corner : {part.Min, part.Max(), Vec2(part.Min.x, part.Max().y), Vec2(part.Max().x, part.Min.y)}) {
    Vec2 pixel = view.Direction(Shown->ToWorld(Vec3(corner, 0))) + view.Move;
    low = glm::min(low, pixel);
    high = glm::max(high, pixel);
  }
  return {low, high - low};
}

// Tries the lowest and the highest corner against the screen and against each box above. The walk
// starts at the parent, so the item's own mask doesn't count. Each box is asked in its own space,
// hence the new conversion at every step.
bool Screen::Item::ShowsWhole(Rect pixels) const {
  for (Vec2 corner : {pixels.Min, pixels.Max()}) {
    if (!Rect{{0, 0}, Vec2(Interface::ScreenSize())}.Contains(corner)) return false;
    for (Box* box = Area->Parent(); box; box = box->Parent()) {
      const Vec2 place = box->FromScreen(corner);
      if (std::ranges::any_of(box->Elements(), [&](Element* each) { return !each->ShowsChildrenAt(place); }))
        return false;
    }
  }
  return true;
}

Screen::Screen() {
  Layout::Run();
  for (Canvas* canvas : Interface::Canvases()) Add(canvas->GetBox(), *canvas, {}, &canvas->GetNode(), false);
}

// `inherited`, `window` and `isClipped` are copies, so what one branch changes doesn't reach its
// siblings. A disabled switch or an alpha of zero leaves out the box with everything below it.
void Screen::Add(Box& box, const Canvas& canvas, Inherited inherited, const Node* window, bool isClipped) {
  for (Element* element : box.Elements()) {
    if (element->IsEnabled()) element->Affect(inherited);
    if (!element->IsEnabled() && element->IsSwitch()) return;
  }
  if (inherited.Alpha <= 0) return;
  // Set before the item is stored, so a popup's frame has itself as its window; `Names` relies on
  // that.
  if (box.Get<PopupParent>()) window = &box.GetNode();
  _items.push_back({&box.GetNode(), &box, &canvas, window, isClipped, inherited, box.Get<Text>().get()});
  // Set after the item is stored: a mask clips what is below it, not its own box.
  isClipped = isClipped || box.Get<Mask>();
  box.ForEachChild([&](Box& child) { Add(child, canvas, inherited, window, isClipped); });
}

// Each step searches below the finds of the step before; the first searches everywhere. Once a
// step finds nothing, the later ones find nothing either.
Handle<Node> Screen::Find(std::string_view name) const {
  std::vector<const Item*> found;
  bool isFirst = true;
  for (auto step : std::views::split(name, '/')) {
    found = Named(std::string_view(step.begin(), step.end()), std::exchange(isFirst, false) ? nullptr : &found);
  }
  return found.empty() ? nullptr : found[0]->Shown;
}

std::vector<const Screen::Item*> Screen::Named(std::string_view step, const std::vector<const Item*>* below) const {
  std::optional<size_t> index;
  // "row[2]" becomes the step "row" with index 2, counted from 0. Without a digit after the
  // bracket the whole step is taken as a name.
  if (size_t open = step.rfind('['); step.ends_with(']') && open != step.npos && std::isdigit(step[open + 1])) {
    index = std::stoul(std::string(step.substr(open + 1)));
    step = step.substr(0, open);
  }

  std::vector<const Item*> found, byWords;
  for (const Item& item : _items) {
    const bool isNamed = item.Shown->Name() == step;
    if (!isNamed && !(item.Words && item.Words->GetText() == step)) continue;
    // An item isn't below itself here, so "row/row" needs two nested nodes.
    auto isAbove = [&](const Item* above) { return above != &item && IsBelow(*item.Shown, *above->Shown); };
    if (below && std::ranges::none_of(*below, isAbove)) continue;
    (isNamed ? found : byWords).push_back(&item);
  }
  // Words count only where no node has the name.
  if (found.empty()) found = std::move(byWords);
  if (found.empty()) return {};

  // The last find is drawn last, so its window is the topmost. This must come before the sort,
  // which gives up the drawing order. Rounded tops put items on one line despite fractions: 500.2
  // and 499.8 both count as 500, and then the left edge decides.
  std::erase_if(found, [top = found.back()->Window](const Item* item) { return item->Window != top; });
  // Lists use their rows again, so the order of the nodes says nothing.
  std::ranges::stable_sort(
      found, {}, [](const Item* item) { return std::pair(-std::round(item->Pixels().Max().y), item->Pixels().Min.x); });
  if (!index) return found;
  return *index < found.size() ? std::vector{found[*index]} : std::vector<const Item*>();
}

// Parents stand before their children in the list, so the node's own text comes first.
Handle<Text> Screen::TextAt(const Node& node) const {
  for (const Item& item : _items) {
    if (item.Words && IsBelow(*item.Shown, node)) return item.Words;
  }
  return nullptr;
}

std::optional<Rect> Screen::PixelsOf(std::string_view name) const {
  auto item = std::ranges::find(_items, Find(name).get(), &Item::Shown);
  return item == _items.end() ? std::nullopt : std::optional(item->Pixels());
}

Vec2 Screen::Reach(const Node& node, const std::string& name) const {
  std::string why;
  if (auto pixel = FindWayTo(node, why)) return *pixel;
  throw std::runtime_error("\"" + name + "\" " + why);
}

std::optional<Vec2> Screen::TryReach(const Node& node) const {
  std::string why;
  return FindWayTo(node, why);
}

// `why` must come in empty. It keeps the reason of the first failure, that of the middle, whatever
// the other places run into.
std::optional<Vec2> Screen::FindWayTo(const Node& node, std::string& why) const {
  auto item = std::ranges::find(_items, &node, &Item::Shown);
  if (item == _items.end()) {
    why = "no longer shows";
    return std::nullopt;
  }
  // The middle first, then a place 2% in from each edge, for nodes that are partly covered. For a
  // node 200 pixels wide from x 100 on, the side places are at 104 and 296.
  for (Vec2 part : {Vec2(0.5f), {0.5f, 0.98f}, {0.5f, 0.02f}, {0.02f, 0.5f}, {0.98f, 0.5f}}) {
    Vec2 pixel = item->Pixels().Min + item->Pixels().Size * part;
    bool isOnScreen = Rect{{0, 0}, Vec2(Interface::ScreenSize())}.Contains(pixel);
    Box* touched = isOnScreen ? Pointer::FindTouched(pixel) : nullptr;
    // A caption lets the touch through to its button.
    bool isMeant = touched && (IsBelow(touched->GetNode(), node) || IsBelow(node, touched->GetNode()));
    if (isMeant && touched->GetNode().GetAbove<PointerHandler>()) return pixel;
    if (!why.empty()) continue;
    why = !isOnScreen           ? "lies off the screen"
          : touched && !isMeant ? "is covered by " + PathOf(touched->GetNode())
                                : "takes no touch";
  }
  return std::nullopt;
}

// The topmost window is that of the last item with an id, other than the window's own node. The
// set sorts the names and drops duplicates; the quotes tell words from ids.
std::string Screen::Names() const {
  const Node* top = nullptr;
  for (const Item& item : _items) {
    if (HasId(*item.Shown) && item.Shown != item.Window) top = item.Window;
  }
  std::set<std::string> ids;
  for (const Item& item : _items) {
    if (item.Window != top) continue;
    if (HasId(*item.Shown)) ids.insert(item.Shown->Name());
    if (item.Words && !item.Words->GetText().empty()) ids.insert('"' + item.Words->GetText() + '"');
  }
  std::string names;
  for (auto& id : ids) names += (names.empty() ? "" : ", ") + id;
  return names.empty() ? "none" : names;
}

// Nodes without an id are skipped on the way up. "buy" in "Content" in "row" in "list" in "shop"
// gives "list/row/buy".
std::string Screen::PathOf(const Node& node) {
  constexpr int mostIds = 3;
  std::string path = node.Name();
  int ids = 1;
  for (Handle<Node> above = node.Parent(); above && ids < mostIds; above = above->Parent()) {
    if (HasId(*above)) path = above->Name() + "/" + path, ++ids;
  }
  return path;
}

bool Screen::IsBelow(const Node& node, const Node& above) {
  for (const Node* at = &node; at; at = at->Parent().get()) {
    if (at == &above) return true;
  }
  return false;
}
