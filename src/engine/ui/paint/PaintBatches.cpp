/*
 * Sorts quads into groups that share program, texture and clip, then draws each group with one
 * call. Begin starts a frame, Select picks or opens the group, Add appends to it, and Draw turns
 * the groups into indices, uploads the three vertex stores and issues the calls. Add relies on a
 * Select that returned true before it, since both share _selected. The groups and buffers outlive
 * Draw, which lets Repeat issue the same calls again until the next frame is begun.
 */
#include "engine/ui/paint/PaintBatches.h"

#include <algorithm>
#include <cstddef>
#include <type_traits>

#include "engine/render/gpu/Gpu.h"
#include "engine/render/gpu/Texture.h"

namespace {
constexpr size_t mostVertices = 65536;  // that indices of 16 bits can name

bool Overlap(const Rect& a, const Rect& b) {
  return a.Min.x < b.Min.x + b.Size.x && b.Min.x < a.Min.x + a.Size.x && a.Min.y < b.Min.y + b.Size.y &&
         b.Min.y < a.Min.y + a.Size.y;
}

bool Holds(const Rect& outer, const Rect& inner) {
  return inner.Min.x >= outer.Min.x && inner.Min.y >= outer.Min.y && inner.Max().x <= outer.Max().x &&
         inner.Max().y <= outer.Max().y;
}

Rect Around(const Rect& a, const Rect& b) {
  Vec2 low = glm::min(a.Min, b.Min);
  return {low, glm::max(a.Max(), b.Max()) - low};
}

#define AT(vertex, field) offsetof(vertex, field)
constexpr auto bytes = VertexField::Kind::Byte;
const VertexField frameFields[] = {{0, 2, AT(FrameVertex, Position)},
                                   {1, 4, AT(FrameVertex, Place)},
                                   {2, 4, AT(FrameVertex, Radii)},
                                   {3, 4, AT(FrameVertex, Widths)},
                                   {4, 1, AT(FrameVertex, Rim)},
                                   {5, 4, AT(FrameVertex, Fill), bytes},
                                   {6, 4, AT(FrameVertex, Outline), bytes},
                                   {7, 4, AT(FrameVertex, Light), bytes},
                                   {8, 4, AT(FrameVertex, Dark), bytes},
                                   {9, 4, AT(FrameVertex, Shadow), bytes},
                                   {14, 3, AT(FrameVertex, Mark.Part)},
                                   {15, 2, AT(FrameVertex, Mark.Shine)}};
const VertexField fieldFields[] = {{0, 2, AT(FieldVertex, Position)},     {1, 2, AT(FieldVertex, Uv)},
                                   {2, 4, AT(FieldVertex, Color), bytes}, {3, 2, AT(FieldVertex, Edge)},
                                   {14, 3, AT(FieldVertex, Mark.Part)},   {15, 2, AT(FieldVertex, Mark.Shine)}};
const VertexField pictureFields[] = {{0, 2, AT(PictureVertex, Position)},     {1, 2, AT(PictureVertex, Uv)},
                                     {2, 4, AT(PictureVertex, Color), bytes}, {3, 4, AT(PictureVertex, Added), bytes},
                                     {4, 2, AT(PictureVertex, Kind)},         {14, 3, AT(PictureVertex, Mark.Part)},
                                     {15, 2, AT(PictureVertex, Mark.Shine)}};
#undef AT
}  // namespace

PaintBatches::PaintBatches(PaintShaders& shaders)
    : _frames{.Triangles = Geometry(sizeof(FrameVertex), frameFields)},
      _fields{.Triangles = Geometry(sizeof(FieldVertex), fieldFields)},
      _pictures{.Triangles = Geometry(sizeof(PictureVertex), pictureFields)},
      _shaders(shaders) {}

template <class Visit>
void PaintBatches::WithStore(PaintProgram program, Visit visit) {
  switch (program) {
    case PaintProgram::Frame: return visit(_frames);
    case PaintProgram::Plain:
    case PaintProgram::Field: return visit(_fields);
    case PaintProgram::Picture: return visit(_pictures);
  }
}

void PaintBatches::Begin(Int2 pixels) {
  _pixels = pixels;
  // Clip 0 is the whole picture: it has no parent, no shapes and no Safe area, so the climb in
  // Select ends there.
  _clips.assign(1, {.Area = {{0, 0}, pixels}});
  _counts = {};
  _draws = 0;
}

int PaintBatches::AddClip(const Clip& clip) {
  auto found = std::ranges::find(_clips, clip);
  if (found == _clips.end()) found = _clips.insert(found, clip);
  return int(found - _clips.begin());
}

bool PaintBatches::Select(Kind kind, Rect bounds) {
  if (!Overlap(_clips[size_t(kind.Clip)].Area, bounds)) return false;
  // A quad that lies wholly in Safe looks the same under the parent clip; taking the parent lets
  // it join groups from outside and may spare it the marked program.
  while (_clips[size_t(kind.Clip)].Safe && Holds(*_clips[size_t(kind.Clip)].Safe, bounds)) {
    kind.Clip = _clips[size_t(kind.Clip)].Parent;
  }
  if (!_clips[size_t(kind.Clip)].Shapes.empty()) kind.Marked = true;
  // The marked program may return partly transparent pixels, which need blending.
  if (kind.Marked) kind.Opaque = false;

  // The earliest group of its kind that is still above all it overlaps: the latest would keep later quads from joining.
  constexpr size_t none = ~size_t(0);
  _selected = none;
  for (size_t i = _used; i-- > 0;) {
    const Batch& batch = _batches[i];
    // Taken before the overlap test, since a group may overlap its own newcomer: quads within a
    // group are drawn in the order they came. With frames, then text, a new frame clear of the
    // text joins the frames; one that overlaps the text stops there and opens a group above it.
    if (batch.What == kind) _selected = i;
    if (Overlap(batch.Around, bounds) &&
        std::ranges::any_of(batch.Bounds, [&](const Rect& other) { return Overlap(other, bounds); })) {
      break;
    }
  }
  if (_selected != none) {
    Batch& batch = _batches[_selected];
    // Shadow, outline and fill of a text select the same bounds in turn; one copy is enough for
    // the tests.
    if (batch.Bounds.back() != bounds) batch.Bounds.push_back(bounds);
    batch.Around = Around(batch.Around, bounds);
    return true;
  }
  _selected = _used++;
  if (_selected == _batches.size()) _batches.emplace_back();
  Batch& batch = _batches[_selected];
  batch.What = kind;
  batch.Around = bounds;
  batch.Bounds.assign(1, bounds);
  batch.Quads.clear();
  return true;
}

template <class Vertex>
void PaintBatches::Add(const Vertex (&corners)[4]) {
  auto& store = [this]() -> auto& {
    if constexpr (std::is_same_v<Vertex, FrameVertex>) return _frames;
    if constexpr (std::is_same_v<Vertex, FieldVertex>) return _fields;
    if constexpr (std::is_same_v<Vertex, PictureVertex>) return _pictures;
  }();
  // A store holds 16384 quads, the last with the corners 65532 to 65535. When it is full, what was
  // collected is drawn at once and an empty group of the same kind is opened; kind and bounds are
  // copied first, as Select overwrites the old group. The frame then takes more than one Draw, so
  // it can't be repeated.
  if (store.Vertices.size() + 4 > mostVertices) {
    Kind kind = _batches[_selected].What;
    Rect bounds = _batches[_selected].Around;
    Draw();
    (void)Select(kind, bounds);
  }
  _batches[_selected].Quads.push_back(uint16_t(store.Vertices.size() / 4));
  store.Vertices.insert(store.Vertices.end(), corners, corners + 4);
}
template void PaintBatches::Add(const FrameVertex (&)[4]);
template void PaintBatches::Add(const FieldVertex (&)[4]);
template void PaintBatches::Add(const PictureVertex (&)[4]);

void PaintBatches::Draw() {
  for (size_t i = 0; i < _used; ++i) {
    WithStore(_batches[i].What.Program, [&](auto& store) {
      _batches[i].First = store.Indices.size();
      for (uint16_t quad : _batches[i].Quads) {
        // Two triangles share the diagonal from corner 0 to 2: quad 5 gives 20, 21, 22 and 20, 22,
        // 23.
        for (int corner : {0, 1, 2, 0, 2, 3}) store.Indices.push_back(uint16_t(quad * 4 + corner));
      }
    });
  }
  // Plain is left out because its quads lie in the same store as Field's.
  for (auto program : {PaintProgram::Frame, PaintProgram::Field, PaintProgram::Picture}) {
    WithStore(program, [&](auto& store) {
      if (store.Vertices.empty()) return;
      store.Triangles.SetVertices(store.Vertices.data(), store.Vertices.size() * sizeof(store.Vertices[0]));
      store.Triangles.SetIndices(store.Indices);
      _counts.Quads += int(store.Vertices.size() / 4);
      store.Vertices.clear();
      store.Indices.clear();
    });
  }

  _counts.Calls += int(_used);
  // The groups stay as they are for Repeat; with _used at 0 the next Select starts over on them.
  _drawn = std::exchange(_used, 0);
  ++_draws;
  Repeat();
}

void PaintBatches::Repeat() {
  for (size_t i = 0; i < _drawn; ++i) DrawBatch(_batches[i]);
  Gpu::SetClip({});
}

void PaintBatches::DrawBatch(const Batch& batch) {
  const Clip& clip = _clips[size_t(batch.What.Clip)];
  Gpu::SetClip(clip.Area);
  Gpu::Set({.Mix = batch.What.Opaque ? Blend::None : Blend::Premultiplied,
            .Faces = Cull::None,
            .DepthTest = false,
            .DepthWrite = false});

  const Shader& shader = _shaders.Get(batch.What.Program, batch.What.Marked);
  shader.Use();
  shader.Set("pixels", Vec2(_pixels));
  if (batch.What.Marked) {
    // Set even at 0, as for a part without clip shapes, since a shader program keeps its uniforms
    // from the batch before.
    shader.Set("clipCount", int(clip.Shapes.size() / 3));
    if (!clip.Shapes.empty()) shader.Set("clips", clip.Shapes);
  }
  if (batch.What.Picture) batch.What.Picture->Bind();
  WithStore(batch.What.Program, [&](auto& store) { store.Triangles.Draw(batch.First, batch.Quads.size() * 6); });
}
