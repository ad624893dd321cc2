#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/core/Vector.h"
#include "engine/render/gpu/Geometry.h"
#include "engine/ui/paint/Matrix2D.h"
#include "engine/ui/paint/PaintShaders.h"

class Texture;

/// What every vertex carries for the marked programs: a part's two half planes, the place in a shine's band.
struct PaintMark {
  Vec3 Part{1e6f, 1e6f, 0};
  Vec2 Shine{9, 0};
};

struct FrameVertex {
  Vec2 Position;
  Vec4 Place, Radii, Widths;
  float Rim;
  uint32_t Fill, Outline, Light, Dark, Shadow;
  PaintMark Mark;
};
struct FieldVertex {
  Vec2 Position, Uv;
  uint32_t Color;
  Vec2 Edge;
  PaintMark Mark;
};
struct PictureVertex {
  Vec2 Position, Uv;
  uint32_t Color, Added;
  Vec2 Kind;
  PaintMark Mark;
};

/// Collects a frame's quads and draws them in few calls. The order of drawing holds wherever quads overlap; where they
/// don't, a quad joins an earlier group of its own kind: so the cells of a list cost as many calls as a single cell.
///
/// Clips form a tree: each one narrows its parent. Everything here is in pixels.
class PaintBatches {
public:
  struct Clip {
    int Parent = -1;
    Rect Area;                 ///< Nothing shows outside; whole pixels.
    std::optional<Rect> Safe;  ///< What lies in here is not cut by this clip's own shape.
    std::vector<Vec4> Shapes;  ///< Three each, as the shader wants them; the parents' first.
    bool operator==(const Clip&) const = default;
  };
  struct Kind {
    PaintProgram Program;
    const Texture* Picture = nullptr;  ///< Must live until Draw().
    int Clip = 0;
    bool Marked = false;
    bool Opaque = false;  ///< Needs no look at the pixels below, which is faster.
    bool operator==(const Kind&) const = default;
  };

  explicit PaintBatches(PaintShaders& shaders);

  void Begin(Int2 pixels);
  int AddClip(const Clip& clip);  ///< An equal one is used again.
  const Clip& ClipAt(int index) const { return _clips[size_t(index)]; }

  /// Quads added from now on belong to this kind and lie within `bounds`. False when nothing of it would show.
  [[nodiscard]] bool Select(Kind kind, Rect bounds);
  template <class Vertex>
  void Add(const Vertex (&corners)[4]);

  void Draw();
  /// Draws the same once more, unless it was too much for one go.
  void Repeat();
  bool CanRepeat() const { return _draws == 1; }

  struct Counts {
    int Calls = 0, Quads = 0;
  };
  Counts LastFrame() const { return _counts; }

private:
  struct Batch {
    Kind What;
    Rect Around;
    std::vector<Rect> Bounds;
    std::vector<uint16_t> Quads;
    size_t First = 0;  ///< Index on the GPU.
  };
  template <class Vertex>
  struct Store {
    std::vector<Vertex> Vertices;
    std::vector<uint16_t> Indices;
    Geometry Triangles;
  };

  template <class Visit>
  void WithStore(PaintProgram program, Visit visit);
  void DrawBatch(const Batch& batch);

  Int2 _pixels{0, 0};
  std::vector<Clip> _clips;
  std::vector<Batch> _batches;  // the first _used; the others keep their memory for the next frame
  size_t _used = 0, _selected = 0;
  size_t _drawn = 0;  // in the last Draw()
  int _draws = 0;     // since Begin()
  Store<FrameVertex> _frames;
  Store<FieldVertex> _fields;
  Store<PictureVertex> _pictures;
  PaintShaders& _shaders;
  Counts _counts;
};
