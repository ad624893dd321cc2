#include "tools/gallery/Lettering.h"

#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Interface.h"
#include "engine/ui/widgets/Effect.h"
#include "tools/driver/Driver.h"

namespace {
template <class T>
T FieldOf(Text& text, const char* name) {
  return *static_cast<T*>(FindField(text, name).Value);
}

float AlphaOf(const Text& text) {
  float alpha = text.Alpha();
  for (const Node* node = &text.GetNode(); node; node = node->Parent().get()) {
    if (auto group = node->Get<CanvasGroup>()) alpha *= group->Alpha();
  }
  return alpha;
}

/// What nodes above do to the colours of a text.
PaintEffect EffectOn(const Node& node) {
  for (const Node* at = &node; at; at = at->Parent().get()) {
    Inherited inherited;
    if (auto effect = at->Get<Effect>(); effect && effect->IsEnabled()) effect->Affect(inherited);
    if (inherited.Effect) return *inherited.Effect;
  }
  return {};
}

Color Through(const PaintEffect& effect, Color color) {
  const float grey = color.R * 0.299f + color.G * 0.587f + color.B * 0.114f;
  return Lerp(Lerp(color, {grey, grey, grey}, effect.Grey), effect.Glow, effect.GlowAmount * effect.Glow.A);
}

/// Whether no list or other window around the text cuts this place off.
bool IsShownAt(const Text& text, Vec2 pixel) {
  if (!Rect{{0, 0}, Vec2(Interface::ScreenSize())}.Contains(pixel)) return false;
  for (Box* box = text.GetBox().Parent(); box; box = box->Parent()) {
    const Vec2 place = box->FromScreen(pixel);
    if (std::ranges::any_of(box->Elements(), [&](Element* each) { return !each->ShowsChildrenAt(place); }))
      return false;
  }
  return true;
}

bool Overlap(Rect one, Rect other) {
  return glm::all(glm::lessThan(one.Min, other.Max())) && glm::all(glm::lessThan(other.Min, one.Max()));
}

}  // namespace

/// What letters look like on two pictures, one with them in black and one in red, green or blue.
struct Print {
  const Bitmap &Black, &Bright;
  int Part;  ///< Of the colour: 0 for red.

  struct Pixel {
    Color Black;
    float Cover;   ///< How much there is of the letters,
    float Others;  ///< and of those in other colours.
  };
  template <class Visit>
  void ForEachPixel(Rect area, const Visit& visit) const {
    const Int2 from = glm::max(Int2(area.Min), Int2(0));
    const Int2 to = glm::min(Int2(glm::ceil(area.Max())), Int2(Black.Width, Black.Height));
    for (int y = from.y; y < to.y; ++y) {
      for (int x = from.x; x < to.x; ++x) {
        const Color black = Black.At(x, y), bright = Bright.At(x, y);
        const float covers[]{bright.R - black.R, bright.G - black.G, bright.B - black.B};
        visit(Pixel{black, covers[Part], covers[0] + covers[1] + covers[2] - covers[Part]});
      }
    }
  }
};

namespace {
Color Sum(Color to, Color color, float weight) {
  return {to.R + color.R * weight, to.G + color.G * weight, to.B + color.B * weight, to.A + weight};
}
}  // namespace

Lettering::Lettering(const Screen::Item& item)
    : _name(Screen::PathOf(*item.Shown) + " \"" + item.Words->DrawnText() + "\""), _text(item.Words) {
  constexpr float body = 0.6f, below = 0.25f, whole = 1.1f;  // heights by the font size
  Text& text = *item.Words;
  const Rect area = text.GetBox().Area(), pixels = item.Pixels();
  const Vec2 scale = pixels.Size / area.Size;
  const float units = scale.y / Interface::ScreenScale();
  if (!(units > 0)) return;
  _size = text.Lines().Size() * units;
  _outlineWidth = FieldOf<float>(text, "_outline") * units;

  _alpha = AlphaOf(text);
  _scale = text.GetNode().WorldScale();
  const PaintEffect effect = EffectOn(*item.Shown);
  const Color outline = Through(effect, FieldOf<Color>(text, "_outlineColor"));
  const Vec2 rim = FieldOf<float>(text, "_outline") * scale;
  Vec2 low(INFINITY), high(-INFINITY);
  for (auto& glyph : text.Lines().Glyphs()) {
    if (glyph.Blank) continue;
    const Vec2 start = pixels.Min + glyph.Position * scale, size = Vec2(glyph.Advance, glyph.Size) * scale;
    const Rect place{start, size * Vec2(1, body)};
    if (!IsShownAt(text, place.Min) || !IsShownAt(text, place.Max())) {
      _isCut = true;
      continue;
    }
    const Color fill = glyph.Tint < 0 ? text.GetColor() : text.Lines().Tints()[size_t(glyph.Tint)];
    const Rect ink{start - rim - Vec2(0, size.y * below), size * Vec2(1, whole) + rim * 2.f};
    _letters.push_back({place, ink, glyph.Size * units, false, Through(effect, fill), outline});
    low = glm::min(low, ink.Min);
    high = glm::max(high, ink.Max());
  }
  _area = {low, high - low};
}

bool Lettering::HasChanged() const {
  return !_text || !_text->IsActive() || AlphaOf(*_text) != _alpha || _text->GetNode().WorldScale() != _scale;
}

bool Lettering::Touches(const Lettering& other) const {
  if (!Overlap(_area, other._area)) return false;
  return std::ranges::any_of(_letters, [&](const Letter& letter) {
    return std::ranges::any_of(other._letters, [&](const Letter& each) { return Overlap(letter.Ink, each.Ink); });
  });
}

/// A picture with black letters and one with bright ones show by what they differ how much of each letter is to be
/// seen, whatever its colour and its ground are. Texts that touch each other get different colours, or, where there
/// aren't enough, other pictures.
void Lettering::Measure(std::span<Lettering> all, Driver& game) {
  constexpr size_t colors = 3;
  std::vector<std::vector<Lettering*>> apart;
  for (auto& each : all) {
    auto group = std::ranges::find_if(
        apart, [&](auto& group) { return std::ranges::none_of(group, [&](auto* one) { return each.Touches(*one); }); });
    (group == apart.end() ? apart.emplace_back() : *group).push_back(&each);
  }
  for (size_t first = 0; first < apart.size(); first += colors) {
    auto groups = std::span(apart).subspan(first, std::min(colors, apart.size() - first));
    std::vector<Handle<Effect>> inks;
    auto draw = [&](bool bright) {
      for (size_t part = 0, i = 0; part < groups.size(); ++part) {
        for (auto* each : groups[part]) {
          if (!bright) inks.push_back(each->_text->GetNode().Add<Effect>());
          if (auto& ink = inks[i++]) ink->SetGlow({bright && part == 0, bright && part == 1, bright && part == 2}, 1);
        }
      }
      return game.Picture();
    };
    const Bitmap black = draw(false), bright = draw(true);
    for (auto& ink : inks) {
      if (ink) ink->Destroy();
    }
    for (size_t part = 0; part < groups.size(); ++part) {
      for (auto* each : groups[part]) each->Measure(Print{black, bright, int(part)});
    }
  }
}

void Lettering::Measure(const Print& print) {
  constexpr float visible = 0.05f, seen = 0.3f;  // the latter of the clearest pixel
  constexpr float around = 3;                    // units
  constexpr float leastBare = 0.75f;             // thin strokes cover no pixel whole
  Color over;                                    // what veils the letters
  std::vector<float> covers;
  for (auto& letter : _letters) {
    float& cover = covers.emplace_back(0);
    print.ForEachPixel(letter.Place, [&](const Print::Pixel& pixel) {
      cover = std::max(cover, pixel.Cover);
      if (pixel.Cover <= _opacity) return;
      _opacity = pixel.Cover;
      over = pixel.Black;
    });
  }
  if (_opacity < visible) return;

  const Vec2 room((_outlineWidth + around) * Interface::ScreenScale());
  for (size_t i = 0; i < _letters.size(); ++i) {
    Letter& letter = _letters[i];
    letter.IsSeen = covers[i] >= _opacity * seen;
    Color ground{0, 0, 0, 0};
    print.ForEachPixel({letter.Place.Min - room, letter.Place.Size + room * 2.f}, [&](const Print::Pixel& pixel) {
      const float share = std::min(1.f, pixel.Cover / _opacity);
      if (pixel.Others < visible) ground = Sum(Sum(ground, pixel.Black, 1), over, -share);
    });
    letter.Ground = {ground.R / ground.A, ground.G / ground.A, ground.B / ground.A};
    for (Color* color : {&letter.Fill, &letter.Outline}) {
      *color = Unveiled() < leastBare ? Sum(over, *color, _opacity).WithAlpha(1) : Lerp(letter.Ground, *color, _alpha);
    }
  }
}
