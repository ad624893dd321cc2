#pragma once
#include <cstdint>
#include <vector>

#include "engine/render/gpu/Shader.h"
#include "engine/render/world/CameraView.h"
#include "engine/render/world/DrawList.h"
#include "engine/render/world/Lighting.h"
#include "engine/render/world/OutlinePass.h"
#include "engine/render/world/Surface.h"
#include "engine/render/world/SurfaceShader.h"

/// Draws the meshes of a list: those that a view can see, sorted so that one call draws all copies of a mesh.
class MeshPass {
public:
  /// The ground and the shadows on it give way to what lies a little below, in world units: feet, their outlines,
  /// marks.
  static constexpr float GroundSink = 0.4f;

  /// Chooses, colours and sorts. What follows draws from this choice.
  void Gather(const DrawList& list, const CameraView& view, Int2 target);

  void DrawSolids();
  void DrawShadows();
  void DrawTransparent();

private:
  enum class Stage : uint8_t { Toon, Unlit, Ground, Shadow, BodyShadow, ClearToon, ClearUnlit, Glowing };
  struct Entry {
    Stage When;
    int Order = 0;  ///< Within the stage, for those that cover each other.
    bool IsMirrored, IsIridescent;
    int8_t Sun;
    Mesh* Form;
    const Material* Look;  ///< Null where the material's picture doesn't matter.
    uint32_t Instance;

    auto Call() const { return std::tie(When, Order, IsIridescent, Sun, IsMirrored, Form, Look); }
  };

  static Stage StageOf(Material::Kind kind, bool isClear);
  void Add(const MeshItem& item);
  bool ThrowsShadow(const MeshItem& item) const;
  /// Places and colours it, and gives its number.
  uint32_t AddInstance(const MeshItem& item, const Surface& surface, Vec3 center);
  uint32_t MoveNearer(uint32_t instance, float distance);
  void Draw(Stage stage, DrawState state);
  const Shader& Begin(SurfaceShader kind);
  void SetGround(const Shader& shader, const Material& look);

  const DrawList* _list = nullptr;
  CameraView _view;
  Int2 _target{1, 1};
  Mat4 _toClip{1};
  ViewRoom _room;
  float _outlineScale = 1, _pixelsPerUnit = 1;  // the second at a distance of 1, where that matters
  int _shadowSun = -1;
  Lighting _lighting;

  std::vector<Entry> _entries;
  std::vector<MeshInstance> _instances, _packed;
  OutlinePass _outlines, _clearOutlines;  // the second around toys that one can see through
  Shader _shaders[SurfaceShaderCount];
  Texture _white;
};
