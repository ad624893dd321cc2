#pragma once
#include "engine/core/Asset.h"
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
  Asset<Material> Look;  ///< A material's file, instead of a shader.
  FIELDS(Shape, Size, Round, Taper, Bend, Arc, Color, Outline, Shine, CastsShadow, Shader, Look)

  Bounds WorldBounds() const override;
  bool MakesNode() const override { return true; }

protected:
  void OnFieldsSet() override;
  void Collect(DrawList& list) override;

private:
  const SizedMesh& Form() const;

  Ref<Material> _asked;  // by the fields: code may have put another in its place since
  mutable MeshShape _shape;
  mutable SizedMesh _form;        // of that shape
  mutable float _outgrownAt = 0;  // the square of the scale from which on it needs another mesh
  uint32_t _stamp = ~0u;          // of the node's place, when _place was worked out
  Vec3 _placedScale{0, 0, 0};
  Mat4 _place{1};
};
