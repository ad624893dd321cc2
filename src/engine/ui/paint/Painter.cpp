/*
 * Turns drawing calls for frames, icons, texts, sprites and pictures into quads for PaintBatches.
 * Begin chooses a sheet and resets the state; the setters then change transform, alpha, part,
 * effect and the clip stack, which later draw calls read. A draw call leaves early when nothing
 * would show, selects a group by bounds in pixels, and adds quads whose corners are transformed on
 * the CPU. Letters and icons become distance fields in a shared atlas, and End uploads its changed
 * rows before it draws the batches. Drawing needs a Begin before it, since that sets the sheet.
 */
#include "engine/ui/paint/Painter.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/render/gpu/Texture.h"
#include "engine/ui/paint/Icons.h"
#include "engine/ui/paint/PaintBatches.h"
#include "engine/ui/paint/Sprite.h"
#include "engine/ui/text/FieldAtlas.h"
#include "engine/ui/text/Fonts.h"
#include "engine/ui/text/TextLayout.h"

namespace {
constexpr size_t mostShapes = 4 * 3;  // what the shader has room for
// Letters and icons share one atlas: letter ids fit in 32 bits and icon numbers are ints, so bit
// 40 keeps their keys apart.
constexpr uint64_t iconKeys = uint64_t(1) << 40;

uint32_t Pack(Color c) {
  auto byte = [](float part) { return uint32_t(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
  return byte(c.R) | byte(c.G) << 8 | byte(c.B) << 16 | byte(c.A) << 24;
}

float Clamp01(float value) { return value > 0 ? std::min(value, 1.0f) : 0; }  // no number counts as 0

/// The rectangle's piece between two corners given as 0 to 1.
Rect Piece(Rect rect, Rect share) { return {rect.Min + rect.Size * share.Min, rect.Size * share.Size}; }
}  // namespace

// What the draw calls share. Clips is a stack of indices into the sheet's clips, with 0, the whole
// picture, at the bottom. Transform already includes Scale, and PixelsPerUnit holds the lengths of
// its two axes.
struct Painter::State {
  explicit State(Fonts& fonts) : Letters(fonts) {}

  Fonts& Letters;
  Icons Pictograms;
  FieldAtlas Atlas;
  std::vector<std::unique_ptr<Texture>> Pages;  // of the atlas, on the GPU
  PaintShaders Shaders;
  PaintSheet OwnSheet;
  PaintSheet* Sheet = nullptr;             // that is being filled
  std::vector<const FieldSprite*> Shapes;  // of the text being drawn

  float Scale = 1;
  Matrix2D Transform;  // to pixels
  Vec2 PixelsPerUnit{1, 1};
  float Alpha = 1;
  PaintPart Part;
  PaintEffect Effect;
  Matrix2D EffectTransform;
  std::vector<int> Clips;

  PaintBatches& Batches() { return *Sheet->_batches; }
  // Relies on the two round kinds standing last in the enum. A full circle doesn't count as round,
  // so it needs no marks.
  bool IsRound() const { return Part.From >= PaintPart::Kind::Clockwise && Part.Amount < 1; }
  bool IsHidden() const { return Alpha <= 0 || Part.Amount <= 0 || PixelsPerUnit.x <= 0 || PixelsPerUnit.y <= 0; }
  bool Shines() const { return Effect.Shine > 0 && Effect.Shine < 1; }
  float Thickness() const { return std::min(PixelsPerUnit.x, PixelsPerUnit.y); }

  /// Edges that run along the pixels' rows and columns are moved onto them: so they are sharp, and neighbours stay
  /// flush.
  Rect Snap(Rect area) const {
    if (!Transform.IsUpright()) return area;
    Vec2 scale(Transform.X.x, Transform.Y.y), a = glm::round(Transform.Point(area.Min)),
                                              b = Transform.Point(area.Max());
    b = glm::round(b);
    for (int axis : {0, 1}) {
      // A side that would round away keeps one pixel: 10.2 and 10.4 both give 10, so the far end
      // moves to 11, or to 9 when mirrored, which keeps the size in units positive.
      if (a[axis] == b[axis]) b[axis] += scale[axis] < 0 ? -1 : 1;
    }
    Vec2 corner = (a - Transform.Move) / scale;
    return {corner, (b - Transform.Move) / scale - corner};
  }
  /// The pixels of a line's width: whole ones, and never none.
  float Width(float units) const {
    float width = units * Thickness();
    return units > 0 && Transform.IsUpright() ? std::max(1.0f, std::round(width)) : width;
  }

  /// What a straight part leaves of a thing, as 0 to 1.
  Rect Share() const {
    float a = Part.Amount;
    switch (Part.From) {
      case PaintPart::Kind::FromLeft: return {{0, 0}, {a, 1}};
      case PaintPart::Kind::FromRight: return {{1 - a, 0}, {a, 1}};
      case PaintPart::Kind::FromBottom: return {{0, 0}, {1, a}};
      case PaintPart::Kind::FromTop: return {{0, 1 - a}, {1, a}};
      default: return {{0, 0}, {1, 1}};
    }
  }

  Color Shade(Color color) const {
    float grey = color.R * 0.299f + color.G * 0.587f + color.B * 0.114f;
    color = Lerp(color, {grey, grey, grey, color.A}, Effect.Grey);
    color = Lerp(color, Effect.Glow.WithAlpha(color.A), Effect.GlowAmount * Effect.Glow.A);
    return color.WithAlpha(color.A * Alpha);
  }
  uint32_t Ink(Color color) const { return Pack(Shade(color)); }

  /// `whole` is the thing that a round part turns about.
  PaintMark MarkAt(Vec2 point, Vec2 pixel, Rect whole) const {
    PaintMark mark;
    if (IsRound()) {
      bool back = Part.From == PaintPart::Kind::CounterClockwise;
      Vec2 at = (point - whole.Center()) * PixelsPerUnit * Vec2(back ? -1 : 1, 1);
      float angle = glm::radians(360 * Part.Amount);
      // The half planes are bounded by the vertical through the centre and by the line at the
      // part's angle. At a quarter they are x > 0 and y > 0, and both must hold; at three quarters
      // x > 0 and y < 0, where either will do. Counter-clockwise mirrors x first. The distances
      // are linear, so interpolation between the corners stays exact.
      mark.Part = {at.x, at.y * std::sin(angle) - at.x * std::cos(angle), Part.Amount > 0.5f ? 1 : 0};
    }
    if (Shines()) {
      // The band leans to the right and starts and ends wholly outside.
      Vec2 side = EffectTransform.Direction({Effect.Area.Size.x, 0}),
           up = EffectTransform.Direction({0, Effect.Area.Size.y});
      Vec2 from = pixel - EffectTransform.Point(Effect.Area.Min);
      float x = glm::dot(from, side) / std::max(1.0f, glm::dot(side, side));
      float y = glm::dot(from, up) / std::max(1.0f, glm::dot(up, up));
      constexpr float lean = 0.35f, half = 0.18f;
      // Over the area, x plus the lean runs from 0 to 1.35. The middle goes from -0.18 to 1.53, so
      // at both ends the band just clears it; at 0.5 it stands at 0.675.
      float middle = -half + Effect.Shine * (1 + lean + 2 * half);
      mark.Shine = {(x + (1 - y) * lean - middle) / half, Clamp01(Effect.ShineLight)};
    }
    return mark;
  }

  PaintBatches::Kind Kind(PaintProgram program, const Texture* picture = nullptr) const {
    return {program, picture, Clips.back(), IsRound() || Shines()};
  }

  /// Fills the four corners of a quad, counter-clockwise from the lower left, and adds them.
  template <class Vertex, class Each>
  void AddQuad(Vertex vertex, Rect area, Rect whole, Each each) {
    Vertex corners[4];
    for (int i = 0; i < 4; ++i) {
      // Corners run (0,0), (1,0), (1,1), (0,1), the order that the indices in PaintBatches::Draw
      // expect. A group must have been selected before.
      Vec2 share(i == 1 || i == 2, i >= 2), point = area.Min + area.Size * share;
      vertex.Position = Transform.Point(point);
      each(vertex, share, point);
      // Otherwise the mark keeps its defaults, which hide nothing and shine nowhere; Select may
      // still pick the marked program for a clip's shapes.
      if (IsRound() || Shines()) vertex.Mark = MarkAt(point, vertex.Position, whole);
      corners[i] = vertex;
    }
    Batches().Add(corners);
  }

  // Owned through pointers, so a texture keeps its address while the list grows; batches hold that
  // address until they are drawn. End fills in the texels.
  const Texture* Page(int index) {
    while (int(Pages.size()) <= index) {
      Pages.push_back(std::make_unique<Texture>(Int2(FieldAtlas::PageSize), Texture::Options{Texture::Format::Gray}));
    }
    return Pages[size_t(index)].get();
  }

  const FieldSprite& Letter(uint32_t id) {
    if (auto* found = Atlas.Find(id)) return *found;
    return Atlas.Add(id, Letters.MakeField(id));
  }

  struct Stroke {
    float Grow = 0, Blur = 0;  // pixels
    Color Fill;
  };

  /// Cuts off what a straight part of the whole thing hides, from the picture too. False where nothing is left.
  bool CutToPart(Rect& area, Rect& uv, Rect whole) const {
    if (Part.Amount >= 1 || IsRound()) return true;
    Rect shown = Piece(whole, Share());
    Vec2 low = glm::max(area.Min, shown.Min), high = glm::min(area.Max(), shown.Max());
    if (low.x >= high.x || low.y >= high.y) return false;
    // The picture is cut by the same share: a piece from 0 to 10 of which the first 8 units remain
    // keeps the first 0.8 of its uv.
    uv = Piece(uv, {(low - area.Min) / area.Size, (high - low) / area.Size});
    area = {low, high - low};
    return true;
  }

  /// A quad for one letter or icon, no larger than its stroke needs. `origin` and `scale` place its texels in units.
  void AddField(const FieldSprite& field, Vec2 origin, float scale, const Stroke& stroke, Rect whole) {
    float pixelsPerTexel = scale * Thickness();
    // Texels around the shape that the stroke can reach, with one pixel for the soft edge: growing
    // by 2 pixels at half a pixel per texel takes 6. What the field holds beyond that is trimmed
    // as spare, so quads stay small.
    float room = (stroke.Grow + stroke.Blur / 2 + 1) / pixelsPerTexel;
    float spare = std::max(0.0f, DistanceField::Outside - 0.5f - room);
    Rect texels{field.Area.Min + spare, field.Area.Size - 2 * spare};
    Rect area{origin + texels.Min * scale, texels.Size * scale};
    Rect uv{field.Uv0 + spare / FieldAtlas::PageSize, field.Uv1 - field.Uv0 - 2 * spare / FieldAtlas::PageSize};
    if (!CutToPart(area, uv, whole)) return;

    FieldVertex vertex;
    vertex.Color = Ink(stroke.Fill);
    // The soft ramp is one pixel wide, plus the blur. The edge sinks as the stroke grows, but
    // stops where a sample of 0 still gives no cover; otherwise the quad itself would show as a
    // box.
    float sharpness = DistanceField::Range * pixelsPerTexel / (1 + stroke.Blur);
    float edge = DistanceField::Edge - stroke.Grow / pixelsPerTexel / DistanceField::Range;
    vertex.Edge = {std::max(edge, 0.5f / sharpness), sharpness};  // a stroke ends where the field does
    AddQuad(vertex, area, whole, [&](FieldVertex& v, Vec2 share, Vec2) { v.Uv = uv.Min + uv.Size * share; });
  }

  /// Shadow, outline and fill, each below the next for all of a text or icon.
  template <class Each>
  void ForEachStroke(const ::Ink& ink, Each each) {
    // With an outline, the shadow grows by the same amount. The last argument marks strokes
    // beneath the fill, which lets DrawText apply letter tints to the fill alone.
    float outline = ink.Outline * Thickness();
    if (ink.Drop > 0 || ink.Blur > 0)
      each(Stroke{outline, ink.Blur * Thickness(), ink.Shadow}, Vec2(0, -ink.Drop), true);
    if (outline > 0) each(Stroke{outline, 0, ink.OutlineColor}, Vec2(0), true);
    each(Stroke{0, 0, ink.Fill}, Vec2(0), false);
  }

  void AddPicture(Rect area, Rect uv, const PictureVertex& look, Rect whole) {
    if (!CutToPart(area, uv, whole)) return;
    AddQuad(look, area, whole, [&](PictureVertex& v, Vec2 share, Vec2) { v.Uv = uv.Min + uv.Size * share; });
  }

  PictureVertex PictureLook(Color tint, bool premultiplied) const {
    PictureVertex vertex;
    vertex.Color = Pack(tint.WithAlpha(tint.A * Alpha));
    vertex.Added = Pack(Effect.Glow.WithAlpha(Effect.Glow.A * Effect.GlowAmount));
    // A 1 in second place asks the shader to multiply by alpha. Grey and glow go along as numbers
    // because a picture's colours differ from pixel to pixel; shapes of one colour get them in
    // Shade.
    vertex.Kind = {Clamp01(Effect.Grey), premultiplied ? 0 : 1};
    return vertex;
  }

  /// `half` is half its size in pixels.
  FrameVertex FrameLook(const Frame& frame, Vec2 half) const {
    FrameVertex vertex;
    vertex.Radii = glm::min(frame.Radii * Thickness(), Vec4(std::min(half.x, half.y)));
    vertex.Widths = {Width(frame.Outline), Width(frame.Edge), Width(frame.Lip), Width(frame.Drop)};
    vertex.Rim = Width(frame.Rim);
    vertex.Fill = Ink(frame.Fill);
    // Even with no outline the shader blends this colour in along the edge's soft pixel, so it has
    // to match the fill.
    vertex.Outline = frame.Outline > 0 ? Ink(frame.OutlineColor) : vertex.Fill;
    // Edge, rim and lip fade as the glow rises, leaving one flat colour at full glow. Alpha is not
    // applied to them, since the shader scales them by the fill's.
    float relief = 1 - Effect.GlowAmount * Effect.Glow.A;
    vertex.Light = frame.Edge > 0 || frame.Rim > 0 ? Pack(frame.Light.WithAlpha(frame.Light.A * relief)) : 0;
    vertex.Dark = frame.Lip > 0 ? Pack(frame.Dark.WithAlpha(frame.Dark.A * relief)) : 0;
    vertex.Shadow = frame.Drop > 0 ? Ink(frame.Shadow) : 0;
    return vertex;
  }

  /// What a frame needs to be drawn: a pixel around it for the soft edge, and its shadow below. A straight part of it
  /// has that only at the frame's own edges.
  Rect FrameRoom(Rect area, const Frame& frame) const {
    Vec2 room = 1.0f / PixelsPerUnit;
    Rect drawn{area.Min - room - Vec2(0, frame.Drop), area.Size + 2.0f * room + Vec2(0, frame.Drop)};
    if (Part.Amount >= 1 || IsRound()) return drawn;
    Rect share = Share(), shown = Piece(area, share);
    for (int axis : {0, 1}) {
      // A side cut by the part ends exactly there: at FromLeft 0.5 the right side gets no room
      // while the other three do.
      float low = share.Min[axis] > 0 ? shown.Min[axis] : drawn.Min[axis];
      float high = share.Max()[axis] < 1 ? shown.Max()[axis] : drawn.Max()[axis];
      drawn.Min[axis] = low, drawn.Size[axis] = high - low;
    }
    return drawn;
  }

  /// The rectangle inside a frame that shows nothing but its fill; empty where drawing it apart isn't worth it.
  Rect PlainPart(Rect area, const Frame& frame) const {
    constexpr float leastPixels = 16000;
    if (!Transform.IsUpright() || Part.Amount < 1 || Shines()) return {};
    Vec2 pixel = 2.0f / PixelsPerUnit;  // of room, since widths are rounded
    float width = frame.Outline + frame.Rim, largest = std::min(area.Size.x, area.Size.y) / 2;
    float radius = std::min(std::max({frame.Radii.x, frame.Radii.y, frame.Radii.z, frame.Radii.w}), largest);
    // With radius 20 and width 4 this is 20 - 16 * 0.7 = 8.8; the inner arc meets the diagonal at
    // about 8.7, so the plain rectangle stays clear of it.
    float corner = std::max(width, radius - std::max(0.0f, radius - width) * 0.7f);  // where the round corner ends
    Rect inner{area.Min + corner + pixel + Vec2(0, frame.Lip),
               area.Size - 2.0f * (corner + pixel) - Vec2(0, frame.Lip + frame.Edge)};
    Vec2 size = inner.Size * PixelsPerUnit;
    return size.x > 0 && size.y > 0 && size.x * size.y > leastPixels ? inner : Rect{};
  }

  void PushShape(Rect area, Vec4 radii, bool hole) {
    PaintBatches::Clip clip = Batches().ClipAt(Clips.back());
    clip.Parent = Clips.back();
    clip.Safe.reset();
    Rect box = Transform.Around(area);
    bool plain = Transform.IsUpright() && radii == Vec4(0);

    if (!hole) {
      Vec2 low = glm::max(glm::round(box.Min), clip.Area.Min), high = glm::min(glm::round(box.Max()), clip.Area.Max());
      clip.Area = {low, glm::max(high - low, Vec2(0))};
      if (plain) clip.Safe = clip.Area;
    }
    // An upright rectangle without round corners is handled by Area alone. Once four shapes are in
    // use, a further one is left out: a clip then still narrows Area, and a hole has no effect.
    if ((hole || !plain) && clip.Shapes.size() < mostShapes) {
      Vec2 center = Transform.Point(area.Center()), half = glm::abs(area.Size * PixelsPerUnit) * 0.5f;
      Vec2 along = PixelsPerUnit.x > 0 ? Transform.X / PixelsPerUnit.x : Vec2(1, 0);
      radii = glm::min(radii * Thickness(), Vec4(std::min(half.x, half.y)));
      clip.Shapes.insert(clip.Shapes.end(), {Vec4(center, along), Vec4(half, hole ? -1 : 1, 0), radii});
      if (!hole && Transform.IsUpright()) {
        float round = std::max({radii.x, radii.y, radii.z, radii.w}) * 0.3f + 1;  // a corner's arc stays within this
        clip.Safe = Rect{clip.Area.Min + round, clip.Area.Size - 2 * round};
      }
    }
    Clips.push_back(Batches().AddClip(clip));
  }
};

PaintSheet::PaintSheet() = default;
PaintSheet::~PaintSheet() = default;
PaintSheet::PaintSheet(PaintSheet&&) noexcept = default;
PaintSheet& PaintSheet::operator=(PaintSheet&&) noexcept = default;

Painter::Painter(Fonts& fonts) : _state(std::make_unique<State>(fonts)) {}
Painter::~Painter() = default;

void Painter::Begin(Int2 pixels, float scale) { Begin(pixels, scale, _state->OwnSheet); }

void Painter::Begin(Int2 pixels, float scale, PaintSheet& sheet) {
  auto& s = *_state;
  // The batches keep a reference to this Painter's shaders, so a sheet may only be drawn or
  // repeated while the Painter lives.
  if (!sheet._batches) sheet._batches = std::make_unique<PaintBatches>(s.Shaders);
  s.Sheet = &sheet;
  s.Scale = scale;
  s.Batches().Begin(pixels);
  s.Atlas.NextFrame();
  s.Clips.assign(1, 0);
  SetTransform({});
  SetAlpha(1);
  SetPart({});
  SetEffect({});
}

void Painter::End() {
  auto& s = *_state;
  auto pages = s.Atlas.Pages();
  for (size_t i = 0; i < pages.size(); ++i) {
    auto& page = pages[i];
    // Equal bounds mean that no row changed. Only the rows in between are sent, and before Draw,
    // which samples them.
    if (page.ChangedFrom == page.ChangedTo) continue;
    (void)s.Page(int(i));
    s.Pages[i]->Update({0, page.ChangedFrom}, {FieldAtlas::PageSize, page.ChangedTo - page.ChangedFrom},
                       &page.Texels[size_t(page.ChangedFrom * FieldAtlas::PageSize)]);
    page.ChangedFrom = page.ChangedTo = 0;
  }
  s.Sheet->_pages = s.Atlas.UsedPages();
  s.Sheet->_age = s.Atlas.Age();
  s.Batches().Draw();
}

bool Painter::Repeat(PaintSheet& sheet) {
  auto& s = *_state;
  // False means that the caller has to paint the sheet anew: it was never filled, took more than
  // one Draw, or the atlas has another age than at the sheet's End.
  if (!sheet._batches || !sheet._batches->CanRepeat() || sheet._age != s.Atlas.Age()) return false;
  s.Atlas.UsePages(sheet._pages);
  sheet._batches->Repeat();
  return true;
}

void Painter::SetTransform(const Matrix2D& transform) {
  auto& s = *_state;
  s.Transform = {transform.X * s.Scale, transform.Y * s.Scale, transform.Move * s.Scale};
  s.PixelsPerUnit = {glm::length(s.Transform.X), glm::length(s.Transform.Y)};
}

Matrix2D Painter::Transform() const {
  const auto& s = *_state;
  return {s.Transform.X / s.Scale, s.Transform.Y / s.Scale, s.Transform.Move / s.Scale};
}

void Painter::SetAlpha(float alpha) { _state->Alpha = Clamp01(alpha); }

void Painter::SetPart(const PaintPart& part) { _state->Part = {part.From, Clamp01(part.Amount)}; }

void Painter::SetEffect(const PaintEffect& effect) {
  _state->Effect = effect;
  // Copied, so the band stays in place over its area while later SetTransform calls move what is
  // drawn.
  _state->EffectTransform = _state->Transform;
}

void Painter::PushClip(Rect area, Vec4 radii) { _state->PushShape(area, radii, false); }
void Painter::PushHole(Rect area, Vec4 radii) { _state->PushShape(area, radii, true); }
void Painter::PopClip() {
  if (_state->Clips.size() > 1) _state->Clips.pop_back();
}

void Painter::DrawFrame(Rect area, const Frame& frame) {
  auto& s = *_state;
  if (s.IsHidden() || area.Size.x <= 0 || area.Size.y <= 0) return;

  area = s.Snap(area);
  const Vec2 half = area.Size * s.PixelsPerUnit * 0.5f;
  const FrameVertex vertex = s.FrameLook(frame, half);
  const Rect drawn = s.FrameRoom(area, frame);
  auto add = [&](Rect part) {
    if (part.Size.x <= 0 || part.Size.y <= 0) return;
    if (!s.Batches().Select(s.Kind(PaintProgram::Frame), s.Transform.Around(part))) return;
    s.AddQuad(vertex, part, area, [&](FrameVertex& v, Vec2, Vec2 point) {
      // Measured from the centre of the whole frame, not of the strip, so that the strips join
      // into one frame.
      v.Place = Vec4((point - area.Center()) * s.PixelsPerUnit, half);
    });
  };

  // Large frames are one colour nearly everywhere: only their rim needs the frame's costly shader.
  Rect inner = s.PlainPart(area, frame);
  if (inner.Size.x <= 0) return add(drawn);
  Vec2 low = drawn.Min, high = drawn.Max(), from = inner.Min, to = inner.Max();
  // Bottom and top strips take the full width, left and right only the inner height, so none
  // overlaps another and transparent fills aren't blended twice.
  add({low, {drawn.Size.x, from.y - low.y}});
  add({{low.x, to.y}, {drawn.Size.x, high.y - to.y}});
  add({{low.x, from.y}, {from.x - low.x, inner.Size.y}});
  add({{to.x, from.y}, {high.x - to.x, inner.Size.y}});

  auto kind = s.Kind(PaintProgram::Plain);
  kind.Opaque = vertex.Fill >> 24 == 255;
  if (!s.Batches().Select(kind, s.Transform.Around(inner))) return;
  s.AddQuad(FieldVertex{.Color = vertex.Fill}, inner, area, [](FieldVertex&, Vec2, Vec2) {});
}

void Painter::DrawIcon(Rect area, std::string_view icon, const Ink& ink) {
  auto& s = *_state;
  int id = s.IsHidden() ? -1 : s.Pictograms.Find(icon);
  if (id < 0) return;
  auto* field = s.Atlas.Find(iconKeys | uint64_t(id));
  if (!field) field = &s.Atlas.Add(iconKeys | uint64_t(id), s.Pictograms.MakeField(id));
  if (field->Page < 0) return;

  float side = std::min(area.Size.x, area.Size.y), scale = side / Icons::Texels;
  Rect square{area.Center() - side / 2, Vec2(side)};
  // The bounds must hold the largest stroke, since Select judges overlap by them alone. One Select
  // serves shadow, outline and fill: they share a texture and are drawn in the order added.
  float room = ink.Outline + ink.Blur + 1;
  Rect drawn{square.Min - room - Vec2(0, ink.Drop), square.Size + 2 * room + Vec2(0, ink.Drop)};
  if (!s.Batches().Select(s.Kind(PaintProgram::Field, s.Page(field->Page)), s.Transform.Around(drawn))) return;
  s.ForEachStroke(ink, [&](const State::Stroke& stroke, Vec2 offset, bool) {
    s.AddField(*field, square.Min + offset, scale, stroke, square);
  });
}

void Painter::DrawText(Vec2 corner, const TextLayout& text, const Ink& ink) {
  auto& s = *_state;
  if (s.IsHidden() || text.Glyphs().empty()) return;

  if (s.Transform.IsUpright()) {  // letters stand on a row of pixels
    Vec2 start = corner + Vec2(0, text.Lines()[0].Baseline);
    float row = s.Transform.Point(start).y;
    // A baseline at row 20.3 moves to 20, by 0.3 pixels turned back into units. Only the first
    // line is aligned; the others keep their distance to it.
    corner.y += (std::round(row) - row) / s.Transform.Y.y;
  }
  Rect area = text.Area();
  area.Min += corner;
  float room = ink.Outline + ink.Blur + text.Size() * 0.3f;  // letters may reach out of their line
  Rect drawn{area.Min - room - Vec2(0, ink.Drop), area.Size + 2 * room + Vec2(0, ink.Drop)};
  Rect bounds = s.Transform.Around(drawn);

  s.Shapes.clear();
  for (auto& glyph : text.Glyphs()) s.Shapes.push_back(glyph.Blank ? nullptr : &s.Letter(glyph.Id));
  s.ForEachStroke(ink, [&](const State::Stroke& stroke, Vec2 offset, bool below) {
    int page = -1;
    for (size_t i = 0; i < s.Shapes.size(); ++i) {
      const FieldSprite* shape = s.Shapes[i];
      if (!shape || shape->Page < 0) continue;
      // A group has one texture, so each change of atlas page needs a new Select.
      if (page != shape->Page) {
        page = shape->Page;
        if (!s.Batches().Select(s.Kind(PaintProgram::Field, s.Page(page)), bounds)) return;
      }
      auto& glyph = text.Glyphs()[i];
      State::Stroke own = stroke;
      if (!below && glyph.Tint >= 0) own.Fill = text.Tints()[size_t(glyph.Tint)];
      s.AddField(*shape, corner + glyph.Position + offset, glyph.Size / Fonts::TexelsPerEm, own, area);
    }
  });
}

void Painter::DrawSprite(Rect area, const Sprite& sprite, Color tint) {
  auto& s = *_state;
  if (!sprite.Picture) {
    Ink ink = sprite.Look;
    for (Color* color : {&ink.Fill, &ink.OutlineColor, &ink.Shadow}) *color = *color * tint;
    return DrawIcon(area, sprite.Icon, ink);
  }
  if (s.IsHidden() || area.Size.x <= 0 || area.Size.y <= 0) return;
  if (!s.Batches().Select(s.Kind(PaintProgram::Picture, sprite.Picture.get()), s.Transform.Around(area))) return;

  PictureVertex look = s.PictureLook(tint, false);
  Vec2 texture = sprite.Picture->Size();
  auto uv = [&](Rect pixels) { return Rect{pixels.Min / texture, pixels.Size / texture}; };
  if (!sprite.IsSliced()) {  // it keeps its proportions, as icons do
    // The smaller scale wins: a 32 by 32 picture in 100 by 50 is drawn 50 by 50 in the middle.
    const Vec2 scales = area.Size / sprite.Pixels.Size, size = sprite.Pixels.Size * std::min(scales.x, scales.y);
    area = {area.Center() - size / 2.f, size};
    return s.AddPicture(area, uv(sprite.Pixels), look, area);
  }

  // Edges keep their size unless two of them need more room than there is.
  Vec4 border = sprite.Border;
  Vec2 both(border.x + border.z, border.y + border.w);
  // Borders of 20 and 20 in a width of 30 shrink by 0.75 to 15 each, which leaves no middle. The
  // lower limit avoids dividing by 0 without borders.
  Vec2 shrink = glm::min(area.Size / glm::max(both, Vec2(1e-3f)), Vec2(1));
  float x[2][4], y[2][4];
  for (int to : {0, 1}) {
    Rect rect = to ? area : sprite.Pixels;
    Vec2 factor = to ? shrink : Vec2(1);
    float columns[] = {rect.Min.x, rect.Min.x + border.x * factor.x, rect.Max().x - border.z * factor.x, rect.Max().x};
    float rows[] = {rect.Min.y, rect.Min.y + border.y * factor.y, rect.Max().y - border.w * factor.y, rect.Max().y};
    std::copy_n(columns, 4, x[to]);
    std::copy_n(rows, 4, y[to]);
  }
  for (int row = 0; row < 3; ++row) {
    for (int column = 0; column < 3; ++column) {
      auto piece = [&](int to) {
        return Rect{{x[to][column], y[to][row]}, {x[to][column + 1] - x[to][column], y[to][row + 1] - y[to][row]}};
      };
      Rect place = piece(1);
      // Columns or rows without a size are left out. The whole area is passed on, so a part runs
      // across the pieces as if they were one.
      if (place.Size.x > 0 && place.Size.y > 0) s.AddPicture(place, uv(piece(0)), look, area);
    }
  }
}

// The batch keeps only the address, so the picture must live until End, and for as long as its
// sheet is repeated.
void Painter::DrawPicture(Rect area, const Texture& picture, Color tint, bool premultiplied, Rect uv) {
  auto& s = *_state;
  if (s.IsHidden() || area.Size.x <= 0 || area.Size.y <= 0) return;
  if (!s.Batches().Select(s.Kind(PaintProgram::Picture, &picture), s.Transform.Around(area))) return;
  s.AddPicture(area, uv, s.PictureLook(tint, premultiplied), area);
}

Painter::Counts Painter::LastFrame() const {
  if (!_state->Sheet) return {};
  return {_state->Batches().LastFrame().Calls, _state->Batches().LastFrame().Quads};
}
