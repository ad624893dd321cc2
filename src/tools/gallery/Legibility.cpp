#include "tools/gallery/Legibility.h"

#include <cmath>

#include "battle/view/overlay/FieldOverlay.h"
#include "engine/core/Contrast.h"
#include "engine/core/Format.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/PointerHandler.h"
#include "engine/ui/lists/CellScroller.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Toggle.h"
#include "framework/popup/PopupParent.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"
#include "tools/gallery/Lettering.h"

namespace {
constexpr float smallestText = 26, largeText = 40, smallestTarget = 100;
constexpr float leastContrastOfLarge = 3;
constexpr float thinnestOutline = 3;            ///< A finer one can't be seen at arm's length.
constexpr float thinnestRim = 4;                ///< Where it alone draws the letters: within it is the ground's colour.
constexpr float leastContrastInOutline = 1.5f;  ///< With the ground.
constexpr float leastUnveiled = 1 / 3.f, leastUnveiledOnField = 0.9f;
constexpr float rounding = 0.5f;
constexpr int mostCovered = 4;  ///< One letter of so many: some signs are hardly as high as a letter's body.

class Reader {
public:
  explicit Reader(Driver& game) : _game(game) {}

  std::vector<std::string> Read() {
    if (auto field = InputField::Edited()) field->EndEdit();  // the caret stands at its words
    LookAt(nullptr);
    for (size_t i = 0; i < _lists.size(); ++i) {
      if (_lists[i]) LeafThrough(*_lists[i]);
    }
    return std::move(_faults);
  }

private:
  /// What the list hides so far.
  void LeafThrough(Node& list) {
    constexpr float step = 0.8f;  // of its window: each line is whole on one page at least
    constexpr double arrivalSeconds = 0.5;
    auto look = [&] {
      _game.Wait(arrivalSeconds);
      LookAt(&list);
    };
    _game.Reveal(list);
    if (auto cells = list.Get<CellScroller>()) {
      for (int32_t cell = 1; cells && cell < cells->Count(); ++cell) cells->ScrollTo(cell), look();
    }
    auto view = list.Get<ScrollView>();
    auto range = [&] { return view->Range() * Vec2(view->IsHorizontal(), view->IsVertical()) - rounding; };
    for (Vec2 at(0); view && glm::any(glm::greaterThan(range(), at));) {
      at += view->GetBox().Size() * step;
      view->ScrollTo(at);
      look();
    }
  }

  /// At the topmost window, or only at what stands in it below a node.
  void LookAt(const Node* part) {
    std::vector<Lettering> words;
    const Screen& screen = _game.Sight();
    auto last = std::ranges::find_if(screen.Items().rbegin(), screen.Items().rend(), HidesAllBelow);
    auto first = last == screen.Items().rend() ? screen.Items().begin() : last.base() - 1;
    for (auto& item : std::ranges::subrange(first, screen.Items().end())) {
      if (part && !Screen::IsBelow(*item.Shown, *part)) continue;
      if (StandsAside(item)) continue;
      LookAtControl(item);
      if ((item.Shown->Get<ScrollView>() || item.Shown->Get<CellScroller>()) &&
          !std::ranges::count(_lists, item.Shown, [](auto& list) { return list.get(); })) {
        _lists.emplace_back(item.Shown);
      }
      if (!item.Words || !item.Words->IsEnabled()) continue;
      if (Lettering each(item); each.IsInView()) words.push_back(std::move(each));
    }
    Lettering::Measure(words, _game);
    _game.Wait(1.0 / _game.GetOptions().FrameRate);
    for (auto& each : words) {
      if (!each.HasChanged()) Judge(each);  // else it is coming or going
    }
  }

  /// A window, or what lies under one and dims the rest.
  static bool HidesAllBelow(const Screen::Item& item) {
    auto image = item.Shown->Get<Image>();
    const Rect place = item.Pixels();
    const bool isWide = image && image->GetColor().A > 0.5f && image->CatchesTouch(1) &&
                        glm::all(glm::greaterThanEqual(place.Size + rounding, Vec2(Interface::ScreenSize())));
    return isWide || item.Shown->Get<PopupParent>();
  }

  /// In a row of cells of which the chosen one has its full size, and is read then.
  static bool StandsAside(const Screen::Item& item) {
    constexpr float fullSize = 0.99f;
    return item.Shown->WorldScale().x < fullSize * Interface::ScreenScale() && item.Shown->GetAbove<CellScroller>();
  }

  void LookAtControl(const Screen::Item& item) {
    const Node& node = *item.Shown;
    auto control = node.Get<PointerHandler>();
    const bool isTapped = node.Get<Button>() || node.Get<Toggle>() || node.Get<Slider>() || node.Get<InputField>();
    if (!control || !isTapped || !control->TakesPress() || !_game.Sight().TryReach(node)) return;
    Vec2 low = item.Pixels().Min, high = item.Pixels().Max();
    for (auto& child : node.Children()) {
      auto area = std::ranges::find(_game.Sight().Items(), child.get(), &Screen::Item::Shown);
      if (area == _game.Sight().Items().end() || child->Get<PointerHandler>()) continue;
      if (!std::ranges::any_of(area->Area->Elements(), [](Element* element) { return element->CatchesTouch(1); }))
        continue;
      low = glm::min(low, area->Pixels().Min);
      high = glm::max(high, area->Pixels().Max());
    }
    const Vec2 units = (high - low) / Interface::ScreenScale();
    if (std::min(units.x, units.y) >= smallestTarget - rounding) return;
    Add(Format("{0} can be touched on {1:N0} x {2:N0} only", Screen::PathOf(node), units.x, units.y));
  }

  void Judge(const Lettering& words) {
    const bool isOnField(words.Shown()->GetNode().GetAbove<FieldOverlay>());
    // The other face of a switch, what can't be had any more, or a number that makes room for the hero.
    if (words.Unveiled() < (isOnField ? leastUnveiledOnField : leastUnveiled)) return;

    int seen = 0, covered = 0;
    float smallest = INFINITY, ofGround = INFINITY, ofOutline = INFINITY;
    for (auto& letter : words.Letters()) {
      ++(letter.IsSeen ? seen : covered);
      if (!letter.IsSeen) continue;
      smallest = std::min(smallest, letter.Size);
      ofGround = std::min(ofGround, Contrast(letter.Fill, letter.Ground));
      ofOutline = std::min(ofOutline, Contrast(letter.Fill, letter.Outline));
    }

    if (seen == 0) return;
    if (smallest < smallestText - rounding) Add(Format("{0} is only {1:N0} high", words.Name(), smallest));
    if (!isOnField && !words.IsCut() && covered * mostCovered > seen + covered)
      Add(words.Name() + " is covered in part");
    const float least = words.Size() < largeText - rounding ? LeastContrast : leastContrastOfLarge;
    const bool isHollow = !isOnField && ofGround < leastContrastInOutline;  // the field moves on
    const bool isCarried = words.OutlineWidth() >= (isHollow ? thinnestRim : thinnestOutline);
    isCarried ? Compare(words, ofOutline, least, "its outline") : Compare(words, ofGround, least, "what lies below");
  }

  void Compare(const Lettering& words, float contrast, float least, const char* with) {
    if (contrast < least) Add(Format("{0} has a contrast of {1:F1} with {2}", words.Name(), contrast, with));
  }

  void Add(std::string fault) {
    std::ranges::replace(fault, '\n', ' ');
    if (!std::ranges::count(_faults, fault)) _faults.push_back(std::move(fault));
  }

  Driver& _game;
  std::vector<Handle<Node>> _lists;
  std::vector<std::string> _faults;
};
}  // namespace

std::vector<std::string> LegibilityFaults(Driver& game) { return Reader(game).Read(); }
