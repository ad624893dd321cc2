#include "engine/ui/lists/RowMask.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/paint/Painter.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

namespace {
constexpr float tallestRow = 240;   ///< Of what is taller, as a card in the shop, only words and signs stay whole.
constexpr float mostLeftFree = 90;  ///< Units of a window; rather than more, cells show without their captions.
constexpr float leastOfRow = 60;    ///< Less of it is a sliver.
constexpr float tallestSign = 60;
constexpr float overhang = 10;  ///< The rim of a chosen cell in the next row.
constexpr float rounding = 0.5f;

/// A row, a cell or a card; false for what only holds some.
bool IsRow(const Box& box) {
  const bool isGroup = !box.GetNode().Get<Graphic>() &&
                       std::ranges::any_of(box.Elements(), [](Element* each) { return each->Arranges(); });
  return !isGroup && box.Size().y <= tallestRow;
}

/// Words, a small sign or a gauge.
bool IsCaption(const Box& box) { return box.Size().y <= (box.GetNode().Get<Text>() ? tallestRow : tallestSign); }

bool IsFrameOrCaption(const Box& box) {
  const auto image = box.GetNode().Get<Image>();
  return IsCaption(box) || (image && image->EndsWidth() > 0 && box.Size().y <= tallestRow);
}

/// Visits what begins above an edge. Heights count from the upper edge of the content down.
template <class Visit>
void ForEachAbove(const Box& box, float top, const float& edge, const Visit& visit) {
  box.ForEachChild([&](Box& child) {
    const float upper = top + box.Area().Max().y - child.GetNode().LocalPosition().y - child.Area().Max().y;
    if (child.Parent() == &box && upper < edge - rounding) visit(child, upper, upper + child.Size().y);
  });
}

/// Moves an edge up to where it cuts through no line of words and nothing that has to stay whole, and parts no heading
/// from what it stands above.
float Lift(const Box& box, float top, float edge, bool (*staysWhole)(const Box&)) {
  for (float before = INFINITY; edge < before;) {
    before = edge;
    ForEachAbove(box, top, edge, [&](const Box& child, float upper, float lower) {
      const bool isHeading = bool(child.GetNode().Get<Heading>());
      if (lower + (isHeading ? leastOfRow : 0) < edge + rounding) return;
      const bool isSliver = child.Size().y > tallestRow && edge - upper < leastOfRow;
      if (isHeading || staysWhole(child) || isSliver) {
        edge = upper;
      } else if (auto text = child.GetNode().Get<Text>()) {
        const float line = child.Size().y / float(text->Lines().Lines().size());
        edge = upper + std::floor((edge - upper) / line) * line;
      } else {
        edge = Lift(child, upper, edge, child.GetNode().Get<Graphic>() ? IsCaption : staysWhole);
      }
    });
  }
  return edge;
}

/// Where the last thing above an edge ends that was lifted.
float EndAbove(const Box& box, float top, float edge) {
  float end = 0;
  ForEachAbove(box, top, edge, [&](const Box& child, float upper, float lower) {
    if (lower > edge + rounding) lower = child.GetNode().Get<Text>() ? edge : EndAbove(child, upper, edge);
    end = std::max(end, lower);
  });
  return end;
}
}  // namespace

float RowMask::WholeRows(float height) const {
  const Box& content = GetNode().Get<ScrollView>()->Content();
  const float rows = Lift(content, -Start(), height, IsRow);
  if (rows == height || rows < leastOfRow) return height;
  return std::max(rows - overhang, EndAbove(content, -Start(), rows));
}

float RowMask::Start() const { return GetNode().Get<ScrollView>()->Offset().y == 0 ? 0 : _opened; }

float RowMask::FreeBelow(const ScrollView& list) {
  const auto mask = list.GetNode().Get<RowMask>();
  return mask ? mask->Free() : 0;
}

float RowMask::Free() const {
  const auto view = GetNode().Get<ScrollView>();
  const float height = GetBox().Size().y, start = Start(), moved = std::abs(view->Offset().y - start);
  if (!view->IsVertical() || moved > height) return 0;

  float whole = WholeRows(height);
  if (height - whole > mostLeftFree) {
    const float pieces = Lift(view->Content(), -start, height, IsFrameOrCaption);
    if (pieces - whole > leastOfRow) whole = pieces;
  }
  const float free = height - whole;
  const float way = std::min(free, view->Range().y - start);  // at the end of the list all of the window shows
  return moved < way ? free * (1 - moved / way) : 0;
}

Rect RowMask::Window() const {
  const Rect window = GetBox().Area();
  const float free = Free();
  return {{window.Min.x, window.Min.y + free}, {window.Size.x, window.Size.y - free}};
}

void RowMask::BeginClip(Painter& painter) {
  const float offset = GetNode().Get<ScrollView>()->Offset().y;
  const bool isAsLeft = std::abs(offset - std::exchange(_seen, offset)) < rounding;
  if (std::exchange(_isNew, false) && !isAsLeft) _opened = offset;
  painter.PushClip(Window());
}
