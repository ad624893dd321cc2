#pragma once
#include "engine/render/components/Renderer.h"
#include "engine/render/mesh/MeshShape.h"

/// One rigid part of a toy, or a whole field: a shape with a colour.
///
///   <MeshRenderer shape="Capsule" size="0.26 0.5 0.26" color="#3E8FDE" position="0.2 0.25 0"/>
class MeshRenderer : public Renderer {
public:
  MeshKind Shape = MeshKind::Sphere;
  Vec3 Size{1, 1, 1};
  float Round = 0.08f, Taper = 0, Bend = 0, Arc = 360;  ///< As in MeshShape.
  ::Color Color;                                        ///< The part's own; `_AlbedoColor` dyes it.
  float Outline = 6, Shine = 0;
  bool CastsShadow = false;
  /// A shader's name, for parts that are no toon: "Ground", "Shadow", "Unlit", "Glowing".
  std::string Shader = "Toon";
  std::string MaterialPath;  ///< A material's file below the content folder, instead of a shader.
  FIELDS(Shape, Size, Round, Taper, Bend, Arc, Color, Outline, Shine, CastsShadow, Shader, MaterialPath)

  /// Call it after changing the shape by code.
  void Refresh() {
    _form = {};
    _stamp = ~0u;
  }
  Bounds WorldBounds() const override;
  bool MakesNode() const override { return true; }

protected:
  void OnFieldsSet() override;
  void Collect(DrawList& list) override;

private:
  const SizedMesh& Form() const;

  mutable SizedMesh _form;
  uint32_t _stamp = ~0u;
  Mat4 _place{1};
};
