#include "tools/gallery/Legibility.h"

#include <cmath>

#include "battle/view/overlay/FieldOverlay.h"
#include "engine/core/Contrast.h"
#include "engine/core/Format.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/PointerHandler.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Toggle.h"
#include "framework/popup/PopupParent.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"

namespace {
constexpr float smallestText = 26, largeText = 40, smallestTarget = 100;
constexpr float leastContrastOfLarge = 3;
constexpr float rounding = 0.5f;
constexpr int mostCovered = 4;  ///< One letter of so many: some signs are hardly as high as a letter's body.

constexpr float thinnestOutline = 2;

float Distance(Color one, Color other) {
  return std::abs(one.R - other.R) + std::abs(one.G - other.G) + std::abs(one.B - other.B);
}

template <class T>
T FieldOf(Text& text, const char* name) {
  return *static_cast<T*>(FindField(text, name).Value);
}

/// A letter on the screen, in pixels.
struct Letter {
  Rect Place;
  Color Fill;
};

struct Words {
  std::string Name;
  Rect Place;
  Handle<Text> Shown;
  float Size;  ///< In units.
  std::vector<Letter> Letters;
};

/// Each letter's body, without what hangs below its line.
std::vector<Letter> LettersOf(Text& text, const Screen::Item& item) {
  constexpr float bodyHeight = 0.6f;  // of the font size
  const Rect area = text.GetBox().Area(), pixels = item.Pixels();
  const Vec2 scale = pixels.Size / area.Size;
  float alpha = text.Alpha();
  for (Node* node = item.Shown; node; node = node->Parent().get()) {
    if (auto group = node->Get<CanvasGroup>()) alpha *= group->Alpha();
  }
  std::vector<Letter> letters;
  for (auto& glyph : text.Lines().Glyphs()) {
    if (glyph.Blank) continue;
    Color fill = glyph.Tint < 0 ? text.GetColor() : text.Lines().Tints()[size_t(glyph.Tint)];
    letters.push_back({{pixels.Min + glyph.Position * scale, Vec2(glyph.Advance, bodyHeight * glyph.Size) * scale},
                       fill.WithAlpha(alpha)});
  }
  return letters;
}

class Reader {
public:
  explicit Reader(Driver& game) : _game(game) {}

  std::vector<std::string> Read() {
    Look();
    CompareWithGround();
    return std::move(_faults);
  }

private:
  void Look() {
    const Screen& screen = _game.Sight();
    auto last = std::ranges::find_if(screen.Items().rbegin(), screen.Items().rend(), HidesAllBelow);
    auto first = last == screen.Items().rend() ? screen.Items().begin() : last.base() - 1;
    for (auto& item : std::ranges::subrange(first, screen.Items().end())) {
      if (item.Shown->GetAbove<FieldOverlay>()) continue;  // as large as the figures that it goes with
      LookAtControl(item);
      if (item.Words && item.Words->IsEnabled() && !item.Words->DrawnText().empty()) LookAtWords(item);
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

  void LookAtControl(const Screen::Item& item) {
    auto control = item.Shown->Get<PointerHandler>();
    const bool isTapped = item.Shown->Get<Button>() || item.Shown->Get<Toggle>();
    if (!control || !isTapped || !control->TakesPress() || !_game.Sight().TryReach(*item.Shown)) return;
    Vec2 low = item.Pixels().Min, high = item.Pixels().Max();
    for (auto& child : item.Shown->Children()) {
      auto area = std::ranges::find(_game.Sight().Items(), child.get(), &Screen::Item::Shown);
      if (area == _game.Sight().Items().end() || child->Get<PointerHandler>()) continue;
      if (!std::ranges::any_of(area->Area->Elements(), [](Element* element) { return element->CatchesTouch(1); }))
        continue;
      low = glm::min(low, area->Pixels().Min);
      high = glm::max(high, area->Pixels().Max());
    }
    const Vec2 units = (high - low) / Interface::ScreenScale();
    if (std::min(units.x, units.y) >= smallestTarget - rounding) return;
    Add(Format("{0} can be touched on {1:N0} x {2:N0} only", Screen::PathOf(*item.Shown), units.x, units.y));
  }

  void LookAtWords(const Screen::Item& item) {
    Text& text = *item.Words;
    const float scale = item.Pixels().Size.y / text.GetBox().Area().Size.y / Interface::ScreenScale();
    if (!(scale > 0)) return;
    Words words{Screen::PathOf(*item.Shown) + " \"" + text.DrawnText() + "\"", item.Pixels(), &text,
                text.Lines().Size() * scale, LettersOf(text, item)};
    // The other face of a switch or tab has its words in the same place, and shows instead.
    std::erase_if(_bare,
                  [&](const Words& below) { return below.Place.Contains(words.Place.Min + words.Place.Size / 2.f); });
    float smallest = words.Size;
    for (auto& glyph : text.Lines().Glyphs()) {
      if (!glyph.Blank) smallest = std::min(smallest, glyph.Size * scale);
    }
    if (smallest < smallestText - rounding) Add(Format("{0} is only {1:N0} high", words.Name, smallest));

    const Color outline = FieldOf<Color>(text, "_outlineColor");
    if (FieldOf<float>(text, "_outline") < thinnestOutline || outline.A < 1) return _bare.push_back(std::move(words));
    for (auto& letter : words.Letters) {
      if (Judge(words, Contrast(letter.Fill, outline), "its outline")) break;
    }
  }

  /// By two pictures, one without the words. What those don't bring closer to a letter's colour shows nothing of it: it
  /// is covered, or outside its list.
  void CompareWithGround() {
    const Bitmap written = _game.Picture();
    for (auto& words : _bare) {
      if (words.Shown) words.Shown->GetNode().Add<CanvasGroup>()->SetAlpha(0);
    }
    const Bitmap ground = _game.Picture();
    for (auto& words : _bare) {
      float least = INFINITY;
      int seen = 0, covered = 0;
      for (auto& letter : words.Letters) {
        if (!IsInView(*words.Shown, letter)) continue;  // something else shows there
        const float contrast = ContrastWithGround(letter, written, ground);
        least = std::min(least, contrast);
        ++(contrast < INFINITY ? seen : covered);
      }
      if (least < INFINITY) Judge(words, least, "what lies below");
      if (seen > 0 && covered * mostCovered > seen + covered) Add(words.Name + " is covered in part");
    }
  }

  /// Whether no list or other window around the words cuts it off.
  static bool IsInView(const Text& text, const Letter& letter) {
    const Vec2 middle = letter.Place.Min + letter.Place.Size / 2.f;
    for (Box* box = text.GetBox().Parent(); box; box = box->Parent()) {
      const Vec2 place = box->FromScreen(middle);
      if (std::ranges::any_of(box->Elements(), [&](Element* each) { return !each->ShowsChildrenAt(place); }))
        return false;
    }
    return true;
  }

  static float ContrastWithGround(const Letter& letter, const Bitmap& written, const Bitmap& ground) {
    constexpr float visible = 0.03f;
    Color sum{0, 0, 0, 0};
    const Int2 from = glm::max(Int2(letter.Place.Min), Int2(0));
    const Int2 to = glm::min(Int2(glm::ceil(letter.Place.Max())), Int2(ground.Width, ground.Height));
    for (int y = from.y; y < to.y; ++y) {
      for (int x = from.x; x < to.x; ++x) {
        const Color below = ground.At(x, y), with = written.At(x, y);
        if (Distance(below, letter.Fill) - Distance(with, letter.Fill) <= visible) continue;
        sum = {sum.R + below.R, sum.G + below.G, sum.B + below.B, sum.A + 1};
      }
    }
    if (sum.A == 0) return INFINITY;
    const Color mean{sum.R / sum.A, sum.G / sum.A, sum.B / sum.A};
    return Contrast(Lerp(mean, letter.Fill.WithAlpha(1), letter.Fill.A), mean);
  }

  /// Whether it is a fault.
  bool Judge(const Words& words, float contrast, const char* with) {
    if (contrast >= (words.Size < largeText - rounding ? LeastContrast : leastContrastOfLarge)) return false;
    Add(Format("{0} has a contrast of {1:F1} with {2}", words.Name, contrast, with));
    return true;
  }

  void Add(std::string fault) {
    std::ranges::replace(fault, '\n', ' ');
    if (!std::ranges::count(_faults, fault)) _faults.push_back(std::move(fault));
  }

  Driver& _game;
  std::vector<Words> _bare;
  std::vector<std::string> _faults;
};
}  // namespace

std::vector<std::string> LegibilityFaults(Driver& game) { return Reader(game).Read(); }
