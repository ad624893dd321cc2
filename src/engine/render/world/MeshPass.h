#pragma once
#include <cstdint>
#include <vector>

#include "engine/render/gpu/Shader.h"
#include "engine/render/world/DrawList.h"
#include "engine/render/world/View.h"

/// Draws the meshes of a list: those that a view can see, sorted so that one call draws all copies of a mesh.
class MeshPass {
public:
  /// Chooses and sorts. What follows draws from this choice.
  void Gather(const DrawList& list, const View& view, Int2 target);

  void DrawSolids();
  void DrawShadows();
  void DrawTransparent();

  int DrawnMeshes() const { return int(_instances.size()); }

private:
  enum class Stage : uint8_t { Toon, Unlit, Ground, Shadow, BodyShadow, ClearToon, ClearUnlit, Glowing };
  struct Entry {
    Stage When;
    bool HasOutline, IsMirrored;
    uint32_t Lights;  ///< One bit for each light of the list that reaches it.
    Mesh* Form;
    const Material* Look;  ///< Null where the material's picture doesn't matter.
    uint32_t Instance;

    bool SharesCall(const Entry& other) const;
  };

  void Add(const MeshItem& item, const DrawList& list);
  void Draw(Stage stage, const DrawState& state);
  void Begin(const Shader& shader);
  void SetLights(const Shader& shader, uint32_t lights);
  const Shader& ShaderOf(Stage stage);

  const DrawList* _list = nullptr;
  View _view;
  Int2 _target{1, 1};
  Mat4 _toClip{1};
  Vec4 _planes[6];
  float _outlineScale = 1;
  uint32_t _lightsOfLayer[32] = {}, _shadowLayers = 0;
  int _sun = -1;

  std::vector<Entry> _entries;
  std::vector<MeshInstance> _instances, _packed;
  Shader _shaders[4];
  Texture _white;
};
