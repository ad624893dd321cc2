#pragma once
#include <cstdint>
#include <vector>

#include "engine/render/gpu/Geometry.h"
#include "engine/render/gpu/Shader.h"
#include "engine/render/mesh/Mesh.h"
#include "engine/render/world/CameraView.h"

/// The dark lines around the parts of toys: behind each body lies its silhouette, wider by the line. It is worked out
/// here and not on the GPU, because a silhouette has a few corners where a body has many.
class OutlinePass {
public:
  struct Line {
    float Width = 0;     ///< In pixels.
    float Lift = 0;      ///< How much nearer to the viewer than it is the line is sorted, in world units.
    uint32_t Color = 0;  ///< Four bytes, red first.
  };

  /// Forgets what was added for the last picture.
  void Begin(const CameraView& view, Int2 target);
  /// `rows` are the upper ones of the matrix that places the form in the world.
  void Add(const Mesh& form, const Vec4 (&rows)[3], const Line& line);
  void Draw(DrawState state);

private:
  struct Vertex {
    Vec3 Position;  ///< In the picture: from -1 to 1 on each axis.
    uint32_t Color;
  };

  bool Project(const std::vector<Mesh::Corner>& body, const Mat4& toClip);
  void FindSilhouette();
  void AddWidened(const std::vector<Mesh::Corner>& body, const Line& line);

  Mat4 _toClip{1};
  Vec3 _ahead{0, 0, 1};
  Vec2 _halfPicture{1, 1};  // in pixels
  float _depthWeight = 0;

  // Of the present body: its corners in pixels from the picture's middle, with their depth; and the numbers of those
  // that lie on its silhouette, in order around it.
  std::vector<Vec3> _corners;
  std::vector<uint32_t> _silhouette;

  std::vector<Vertex> _vertices;
  std::vector<uint32_t> _indices;
  bool _isOnGpu = false;
  Geometry _geometry;
  Shader _shader;
};
