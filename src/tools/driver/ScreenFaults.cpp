#include "tools/driver/ScreenFaults.h"

#include <algorithm>
#include <cctype>

#include "battle/view/overlay/FieldOverlay.h"
#include "engine/core/Format.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/paint/Icons.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "tools/driver/Screen.h"

namespace {
constexpr float roundingUnits = 2;
constexpr float leastBeside = 10;  // units between a text and the side of the screen: an outline takes half of them
constexpr float lineAir = 0.3f;    // of the font size: a line is so much higher than its letters

/// How far one rectangle reaches beyond another, on each axis.
Vec2 Beyond(Rect inner, Rect outer) { return glm::max(outer.Min - inner.Min, inner.Max() - outer.Max()); }

bool IsWithin(Rect inner, Rect outer) { return std::max(Beyond(inner, outer).x, Beyond(inner, outer).y) <= 0; }

/// The letters of a text in the units of a box above it.
Rect LettersIn(const Box& box, Text& text) {
  const Node& node = text.GetNode();
  Rect lines = text.Lines().Area();
  Vec2 air(0, lineAir * text.Lines().Size() / 2), origin = text.GetBox().Area().Min;
  Vec2 low(box.GetNode().ToLocal(node.ToWorld(Vec3(origin + lines.Min + air, 0))));
  Vec2 high(box.GetNode().ToLocal(node.ToWorld(Vec3(origin + lines.Max() - air, 0))));
  return {glm::min(low, high), glm::abs(high - low)};
}

/// A word that one line begins and the next one ends; empty where there is none. Only scripts with spaces have such
/// words.
std::string WordCutIn(Text& text) {
  const std::string& drawn = text.DrawnText();
  const auto isLetter = [](char sign) { return std::isalpha(uint8_t(sign)); };
  for (auto& line : text.Lines().Lines()) {
    const size_t cut = line.Byte;
    if (cut == 0 || cut >= drawn.size() || !isLetter(drawn[cut - 1]) || !isLetter(drawn[cut])) continue;
    size_t first = cut, end = cut;
    while (first > 0 && isLetter(drawn[first - 1])) --first;
    while (end < drawn.size() && isLetter(drawn[end])) ++end;
    return drawn.substr(first, end - first);
  }
  return "";
}

/// The box that a row, column or grid has given this one's place in; null where it stands freely.
Box* ArrangerOf(const Box& box) {
  Box* parent = box.Parent();
  bool isArranged =
      parent && Layout::IsArranged(box, *parent) && std::ranges::any_of(parent->Elements(), &Element::Arranges);
  return isArranged ? parent : nullptr;
}

/// Whether a plate that belongs to the upper node hides this place: then what lies there is meant to be covered.
bool IsHiddenBy(const Node& upper, const Node& lower, Vec2 pixel, const Screen& screen) {
  for (const Node* plate = &upper; plate && !Screen::IsBelow(lower, *plate); plate = plate->Parent().get()) {
    auto image = plate->Get<Image>();
    if (plate->Get<Button>() || !image || !image->IsEnabled() || image->Alpha() < 1) continue;
    auto item = std::ranges::find(screen.Items(), plate, &Screen::Item::Shown);
    if (item != screen.Items().end() && item->Pixels().Contains(pixel)) return true;
  }
  return false;
}

class ScreenInspection {
public:
  ScreenInspection(const Screen& screen, const std::set<std::string>& missingKeys)
      : _screen(screen), _missingKeys(missingKeys) {}

  void Inspect(const Screen::Item& item) {
    if (item.Shown->GetAbove<FieldOverlay>()) return;  // it goes with the figures, off the screen too
    Node& node = *item.Shown;
    if (auto text = node.Get<Text>(); text && text->IsEnabled() && !text->GetText().empty()) InspectText(*text, item);
    if (auto image = node.Get<Image>(); image && image->IsEnabled()) InspectIcon(*image);
    auto control = node.Get<PointerHandler>();
    if (control && (control->TakesPress() || node.Get<Button>()) && IsOffScreen(item, item.Pixels())) {
      Add(node, "lies off the screen");
    }
    if (node.Get<Button>()) InspectPlace(item);
  }

  std::vector<std::string> Faults;

private:
  void InspectText(Text& text, const Screen::Item& item) {
    const Node& node = text.GetNode();
    for (auto& key : _missingKeys) {
      if (text.GetText().contains("[" + key + "]")) Add(node, "shows the missing key " + key);
    }
    if (node.Get<PlainText>() && node.GetAbove<InputField>()) return;  // it scrolls

    if (std::string word = node.Get<PlainText>() ? "" : WordCutIn(text); !word.empty())
      Add(node, "cuts \"" + word + "\" in two");

    // A text that takes the room it needs overflows not its own box, but one further up.
    for (Box* box = &text.GetBox(); box; box = ArrangerOf(*box)) {
      Vec2 beyond = Beyond(LettersIn(*box, text), box->Area());
      if (!(std::max(beyond.x, beyond.y) > roundingUnits)) continue;
      return Add(node, Format("\"{0}\" is {1:N0} too {2} for {3}", text.GetText(), std::max(beyond.x, beyond.y),
                              beyond.x > beyond.y ? "wide" : "high",
                              box == &text.GetBox() ? "its box" : box->GetNode().Name()));
    }
    const Rect letters = item.Pixels(LettersIn(text.GetBox(), text));
    const Vec2 beside(leastBeside * Interface::ScreenScale(), 0);
    if (IsOffScreen(item, {letters.Min - beside, letters.Size + beside * 2.0f})) {
      Add(node, "\"" + text.GetText() + "\" runs to the edge of the screen");
    }
  }

  void InspectIcon(const Image& image) {
    static Icons icons;
    if (std::string icon = image.Icon(); !icon.empty() && icons.Find(icon) < 0) {
      Add(image.GetNode(), "shows the missing icon " + icon);
    }
    if (image.LacksSprite() && image.Alpha() > 0) Add(image.GetNode(), "is switched on, but its sprite is missing");
  }

  void InspectPlace(const Screen::Item& button) {
    const Vec2 middle = button.Pixels().Min + button.Pixels().Size / 2.0f;
    Box* touched = button.IsClipped ? nullptr : Pointer::FindTouched(middle);
    auto other = touched ? touched->GetNode().GetAbove<Button>() : nullptr;
    if (!other) return;
    const Node &upper = other->GetNode(), &lower = *button.Shown;
    if (Screen::IsBelow(upper, lower) || Screen::IsBelow(lower, upper)) return;
    auto item = std::ranges::find(_screen.Items(), &upper, &Screen::Item::Shown);
    if (item == _screen.Items().end() || item->Window != button.Window) return;
    if (IsWithin(button.Pixels(), item->Pixels())) return;  // a lock
    if (IsWithin(item->Pixels(), button.Pixels())) return;  // an area behind, which can be touched beside it
    if (!IsHiddenBy(upper, lower, middle, _screen)) Add(lower, "lies under " + Screen::PathOf(upper));
  }

  static bool IsOffScreen(const Screen::Item& item, Rect pixels) {
    Vec2 beyond = Beyond(pixels, {{0, 0}, Vec2(Interface::ScreenSize())}) / Interface::ScreenScale();
    return !item.IsClipped && std::max(beyond.x, beyond.y) > roundingUnits;
  }

  void Add(const Node& node, const std::string& what) {
    std::string fault = Screen::PathOf(node) + " " + what;
    std::ranges::replace(fault, '\n', ' ');
    if (!std::ranges::count(Faults, fault)) Faults.push_back(std::move(fault));
  }

  const Screen& _screen;
  const std::set<std::string>& _missingKeys;
};
}  // namespace

std::vector<std::string> ScreenFaults(const Screen& screen, const std::set<std::string>& missingKeys) {
  ScreenInspection inspection(screen, missingKeys);
  for (auto& item : screen.Items()) inspection.Inspect(item);
  return std::move(inspection.Faults);
}
