#include "tools/gallery/Legibility.h"

#include <cmath>

#include "battle/view/overlay/FieldOverlay.h"
#include "engine/core/Contrast.h"
#include "engine/core/Format.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/lists/CellScroller.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "framework/popup/PopupParent.h"
#include "framework/ui/TabButtonController.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"
#include "tools/gallery/Lettering.h"

namespace {
constexpr float smallestText = 26, largeText = 40;
constexpr int smallestTarget = 100;
constexpr float leastContrastOfLarge = 3;
constexpr float thinnestOutline = 3;            ///< A finer one can't be seen at arm's length.
constexpr float thinnestRim = 4;                ///< Where it alone draws the letters: within it is the ground's colour.
constexpr float leastContrastInOutline = 1.5f;  ///< With the ground.
constexpr float leastUnveiled = 1 / 3.f, leastUnveiledOnField = 3 / 4.f;
constexpr float rounding = 0.5f;
constexpr double rowsArriveIn = 0.5;  ///< Seconds.
constexpr int mostCovered = 4;        ///< One letter of so many: some signs are hardly as high as a letter's body.

class Reader {
public:
  explicit Reader(Driver& game) : _game(game) {}

  std::vector<std::string> Read() {
    if (auto field = InputField::Edited()) field->EndEdit();  // the caret stands at its words
    ReadPage();
    for (size_t row = 0; row < _tabs.size(); ++row) {
      auto tabs = _tabs[row];
      for (size_t i = 0; tabs && i < tabs->Buttons().size(); ++i) {
        if (int32_t(i) != tabs->CurrentIndex()) Open(tabs->Buttons()[i]->GetNode());
      }
    }
    return std::move(_faults);
  }

private:
  void Open(const Node& tab) {
    const auto pixel = _game.Sight().TryReach(tab);
    if (!pixel) return;
    Pointer::Tap(*pixel);
    _game.Settle();
    _game.Wait(rowsArriveIn);
    ReadPage();
  }

  void ReadPage() {
    _lists.clear();
    LookAt(nullptr);
    for (size_t i = 0; i < _lists.size(); ++i) {
      if (_lists[i]) LeafThrough(*_lists[i]);
    }
  }

  /// All that the list holds, whatever it stood at.
  void LeafThrough(Node& list) {
    constexpr float step = 0.8f;  // of its window: each line is whole on one page at least
    auto look = [&] {
      _game.Wait(rowsArriveIn);
      LookAt(&list);
    };
    _game.Reveal(list);
    if (auto cells = list.Get<CellScroller>()) {
      for (int32_t cell = 0; cells && cell < cells->Count(); ++cell) {
        if (cells->Position() != float(cell)) cells->ScrollTo(cell), look();
      }
    }
    auto view = list.Get<ScrollView>();
    auto range = [&] { return view->Range() * Vec2(view->IsHorizontal(), view->IsVertical()) - rounding; };
    if (view && glm::length(view->Offset()) > rounding) view->ScrollTo(Vec2(0)), look();
    for (Vec2 at(0); view && glm::any(glm::greaterThan(range(), at));) {
      view->ScrollTo(at += view->GetBox().Size() * step);
      look();
    }
  }

  /// At the topmost window, or only at what stands in it below a node; again while words come or go.
  void LookAt(const Node* part) {
    constexpr int most = 8;  // what moves still, does so for ever
    constexpr double between = 0.25;
    for (int i = 1; !Look(part, i == most); ++i) _game.Wait(between);
  }

  /// False where some words have to be looked at again.
  bool Look(const Node* part, bool isLast) {
    std::vector<Lettering> words;
    const Screen& screen = _game.Sight();
    auto last = std::ranges::find_if(screen.Items().rbegin(), screen.Items().rend(), HidesAllBelow);
    auto first = last == screen.Items().rend() ? screen.Items().begin() : last.base() - 1;
    for (auto& item : std::ranges::subrange(first, screen.Items().end())) {
      if (part && !Screen::IsBelow(*item.Shown, *part)) continue;
      if (StandsAside(item)) continue;
      LookAtControl(item);
      if (auto tabs = item.Shown->Get<TabButtonController>(); tabs && !std::ranges::count(_tabs, tabs))
        _tabs.push_back(tabs);
      if ((item.Shown->Get<ScrollView>() || item.Shown->Get<CellScroller>()) &&
          !std::ranges::count(_lists, item.Shown, [](auto& list) { return list.get(); })) {
        _lists.emplace_back(item.Shown);
      }
      if (!item.Words || !item.Words->IsEnabled()) continue;
      Lettering each(item);
      if (IsHalvedByList(each)) Add(each.Name() + " is cut through by the end of its list");
      if (each.IsInView()) words.push_back(std::move(each));
    }
    Lettering::Measure(words, _game);
    _game.Wait(1.0 / _game.GetOptions().FrameRate);
    bool isSettled = true;
    for (auto& each : words) {
      if (!each.Shown() || !each.Shown()->IsActive()) continue;  // gone
      if (!each.HasChanged(_game.Sight()) || (isLast && !IsOnField(each))) {
        Judge(each);
      } else {
        isSettled &= IsOnField(each);  // there the next take their place
      }
    }
    return isSettled || isLast;
  }

  /// A window, or what lies under one and dims the rest.
  static bool HidesAllBelow(const Screen::Item& item) {
    auto image = item.Shown->Get<Image>();
    return item.Shown->Get<PopupParent>() ||
           (image && image->GetColor().A > 0.5f && image->CatchesTouch(1) && FillsScreen(item));
  }

  static bool FillsScreen(const Screen::Item& item) {
    return glm::all(glm::greaterThanEqual(item.Pixels().Size + rounding, Vec2(Interface::ScreenSize())));
  }

  /// In a row of cells of which the chosen one has its full size, and is read then.
  static bool StandsAside(const Screen::Item& item) {
    constexpr float fullSize = 0.99f;
    return item.Shown->WorldScale().x < fullSize * Interface::ScreenScale() && item.Shown->GetAbove<CellScroller>();
  }

  /// The node that a press there goes to.
  static const Node* PressedAt(Vec2 pixel) {
    const Box* touched = Pointer::FindTouched(pixel);
    for (const Node* node = touched ? &touched->GetNode() : nullptr; node; node = node->Parent().get()) {
      if (auto control = node->Get<PointerHandler>(); control && control->TakesPress()) return node;
    }
    return nullptr;
  }

  /// How many units a finger may be off to both sides together, and the control still gets the press.
  static int RoomAt(Vec2 pixel, Vec2 side, const Node& control) {
    int units = 0;
    for (Vec2 way : {side, -side}) {
      for (Vec2 at = pixel; PressedAt(at) == &control; at += way * Interface::ScreenScale()) ++units;
    }
    return units - 1;
  }

  /// Others may cover a part, or lie on it. What a list cuts off waits for its page. What fills the screen is no
  /// target, but takes the touches beside a window.
  void LookAtControl(const Screen::Item& item) {
    auto control = item.Shown->Get<PointerHandler>();
    const Rect area = item.Pixels();
    if (!control || !control->TakesPress() || FillsScreen(item)) return;
    if (item.IsClipped && !item.ShowsWhole(area)) return;
    int width = 0, height = 0;
    for (Vec2 part : {Vec2(0.5f), {0.5f, 0.98f}, {0.5f, 0.02f}, {0.02f, 0.5f}, {0.98f, 0.5f}}) {
      const Vec2 pixel = area.Min + area.Size * part;
      const int across = RoomAt(pixel, {1, 0}, *item.Shown), upwards = RoomAt(pixel, {0, 1}, *item.Shown);
      if (std::min(across, upwards) > std::min(width, height)) width = across, height = upwards;
      if (std::min(width, height) >= smallestTarget - 1) return;
    }
    if (width == 0) return;  // out of reach
    Add(Format("{0} can be touched on {1} x {2} only", Screen::PathOf(*item.Shown), width, height));
  }

  static bool IsOnField(const Lettering& words) { return bool(words.Shown()->GetNode().GetAbove<FieldOverlay>()); }

  /// A list that hasn't been moved yet ends at whole rows.
  static bool IsHalvedByList(const Lettering& words) {
    const auto list = words.Shown()->GetNode().GetAbove<ScrollView>();
    return words.IsHalved() && list && glm::length(list->Offset()) < rounding;
  }

  void Judge(const Lettering& words) {
    const bool isOnField = IsOnField(words);
    // The other face of a switch, what can't be had any more, or a number of the fight that passes beneath a notice.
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
    const float least = smallest < largeText - rounding ? LeastContrast : leastContrastOfLarge;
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
  std::vector<Handle<Node>> _lists;  // of the open tab
  std::vector<Handle<TabButtonController>> _tabs;
  std::vector<std::string> _faults;
};
}  // namespace

std::vector<std::string> LegibilityFaults(Driver& game) { return Reader(game).Read(); }
