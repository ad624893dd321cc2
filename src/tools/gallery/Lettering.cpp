/*
 * Turns a text on the screen into letters with places and colours, then measures in pictures what
 * shows of them. The constructor takes what the layout tells: places in pixels, the outline and
 * the colours after effects, without blanks and letters cut off by a list. The static Measure
 * draws groups of texts black and white and hands both pictures to the member Measure, which sets
 * the opacity, the ground and the final colours. Until then the letters count as unseen.
 */
#include "tools/gallery/Lettering.h"

#include "battle/view/overlay/ScreenArea.h"
#include "engine/ui/Interface.h"
#include "engine/ui/widgets/Effect.h"
#include "tools/driver/Driver.h"

namespace {
template <class T>
T FieldOf(Text& text, const char* name) {
  // The value is untyped, so T must be exactly the type of the named field; the cast checks
  // nothing.
  return *static_cast<T*>(FindField(text, name).Value);
}

// Greys first and then blends in the glow, so the glow keeps its hue. The grey weights add up to
// 1, which leaves white as it is. A GlowAmount of 0.5 with a glow alpha of 0.5 goes a quarter of
// the way.
Color Through(const PaintEffect& effect, Color color) {
  const float grey = color.R * 0.299f + color.G * 0.587f + color.B * 0.114f;
  return Lerp(Lerp(color, {grey, grey, grey}, effect.Grey), effect.Glow, effect.GlowAmount * effect.Glow.A);
}

// Alpha gathers the weights, so dividing by it gives the mean; a negative weight takes a share out
// again.
Color Sum(Color to, Color color, float weight) {
  return {to.R + color.R * weight, to.G + color.G * weight, to.B + color.B * weight, to.A + weight};
}
}  // namespace

Lettering::Lettering(const Screen::Item& item)
    : _name(Screen::PathOf(*item.Shown) + " \"" + item.Words->DrawnText() + "\""), _text(item.Words) {
  constexpr float body = 0.6f, below = 0.25f, whole = 1.1f;  // heights by the font size
  Text& text = *item.Words;
  const float units = item.Pixels({{0, 0}, {1, 1}}).Size.y / Interface::ScreenScale();
  const float rim = FieldOf<float>(text, "_outline");
  _outlineWidth = rim * units;

  _alpha = item.Look.Alpha * text.Alpha();
  _scale = item.Shown->WorldScale();
  const PaintEffect effect = item.Look.Effect ? *item.Look.Effect : PaintEffect();
  const Color outline = Through(effect, FieldOf<Color>(text, "_outlineColor"));
  for (auto& glyph : text.Lines().Glyphs()) {
    if (glyph.Blank) continue;
    const Vec2 start = text.GetBox().Area().Min + glyph.Position, size{glyph.Advance, glyph.Size};
    // With a glyph size of 40 the body reaches from the line to 24 above it, while the ink goes
    // from 10 below to 34 above, with the rim added on each side.
    const Rect place = item.Pixels({start, size * Vec2(1, body)});
    if (!item.ShowsWhole(place)) {
      _isCut = true;
      _isHalved |= item.ShowsWhole({place.Min + Vec2(0, place.Size.y), {place.Size.x, 0}});
      continue;
    }
    const Color fill = glyph.Tint < 0 ? text.GetColor() : text.Lines().Tints()[size_t(glyph.Tint)];
    const Rect ink = item.Pixels({start - Vec2(rim, rim + size.y * below), size * Vec2(1, whole) + rim * 2});
    _letters.push_back({place, ink, glyph.Size * units, false, Through(effect, fill), outline});
  }
}

// A text no longer among the items counts as changed. Exact comparison will do, as the constructor
// formed the same product.
bool Lettering::HasChanged(const Screen& now) const {
  auto item = std::ranges::find(now.Items(), _text.get(), &Screen::Item::Words);
  return item == now.Items().end() || item->Look.Alpha * _text->Alpha() != _alpha ||
         item->Shown->WorldScale() != _scale;
}

bool Lettering::Touches(const Lettering& other) const {
  return std::ranges::any_of(_letters, [&](const Letter& letter) {
    return std::ranges::any_of(other._letters,
                               [&](const Letter& each) { return ScreenArea::Overlap(letter.Ink, each.Ink); });
  });
}

/// A picture with black letters and one with white ones show by what they differ how much of each letter is to be seen,
/// whatever its colour and its ground are. Texts that touch each other get pictures of their own.
void Lettering::Measure(std::span<Lettering> all, Driver& game) {
  std::vector<std::vector<Lettering*>> apart;
  for (auto& each : all) {
    // Each text joins the first group in which it touches none. If A touches B and C stands apart,
    // the groups are {A, C} and {B}, which takes four pictures.
    auto group = std::ranges::find_if(
        apart, [&](auto& group) { return std::ranges::none_of(group, [&](auto* one) { return each.Touches(*one); }); });
    (group == apart.end() ? apart.emplace_back() : *group).push_back(&each);
  }
  for (auto& group : apart) {
    std::vector<Handle<Effect>> inks;
    for (auto* each : group) {
      if (each->_text) inks.push_back(each->_text->GetNode().Add<Effect>());
    }
    auto draw = [&](Color color) {
      for (auto& ink : inks) {
        if (ink) ink->SetGlow(color, 1);
      }
      return game.Picture();
    };
    const Bitmap black = draw({0, 0, 0}), white = draw({1, 1, 1});
    // The effects must go before the next group is drawn, where these texts show their own colours
    // again.
    for (auto& ink : inks) {
      if (ink) ink->Destroy();
    }
    for (auto* each : group) each->Measure(black, white);
  }
}

void Lettering::Measure(const Bitmap& black, const Bitmap& white) {
  constexpr float visible = 0.05f, seen = 0.3f;  // the latter of the clearest pixel
  constexpr float around = 3;                    // units
  constexpr float leastBare = 0.75f;             // thin strokes cover no pixel whole
  /// With what is there below black letters, and how much of it they cover.
  auto forEachPixel = [&](Rect area, const auto& visit) {
    const Int2 from = glm::max(Int2(area.Min), Int2(0));
    const Int2 to = glm::min(Int2(glm::ceil(area.Max())), Int2(black.Width, black.Height));
    for (int y = from.y; y < to.y; ++y) {
      // The difference in green is the share the letter has in the pixel: 0.2 with black and 0.7
      // with white give a cover of 0.5.
      for (int x = from.x; x < to.x; ++x) visit(black.At(x, y), white.At(x, y).G - black.At(x, y).G);
    }
  };

  Color over;  // what veils the letters
  std::vector<float> covers;
  for (auto& letter : _letters) {
    float& most = covers.emplace_back(0);
    forEachPixel(letter.Place, [&](Color pixel, float cover) {
      most = std::max(most, cover);
      // Opacity and veil come from the same pixel, the clearest of the whole text, so they change
      // together.
      if (cover <= _opacity) return;
      _opacity = cover;
      over = pixel;
    });
  }
  if (_opacity < visible) return;

  const Vec2 room((_outlineWidth + around) * Interface::ScreenScale());
  for (size_t i = 0; i < _letters.size(); ++i) {
    Letter& letter = _letters[i];
    letter.IsSeen = covers[i] >= _opacity * seen;
    Color ground{0, 0, 0, 0};
    forEachPixel({letter.Place.Min - room, letter.Place.Size + room * 2.f}, [&](Color pixel, float cover) {
      // A pixel with half the cover of the clearest one loses half the veil and counts half, so
      // what is left is bare ground.
      ground = Sum(Sum(ground, pixel, 1), over, -std::min(1.f, cover / _opacity));
    });
    letter.Ground = {ground.R / ground.A, ground.G / ground.A, ground.B / ground.A};
    // An opacity of 0.5 at alpha 1 means a veil: half the colour is added to what black letters
    // showed. From a ratio of 0.75 up, the loss is put down to thin strokes and the colour is
    // blended over the ground.
    for (Color* color : {&letter.Fill, &letter.Outline}) {
      *color = Unveiled() < leastBare ? Sum(over, *color, _opacity).WithAlpha(1) : Lerp(letter.Ground, *color, _alpha);
    }
  }
}
